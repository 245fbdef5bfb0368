/*
 * Keeps a web socket over TLS going for either side, from dialling to the goodbye. A client passes
 * through `connect`, `greet`, `ask` and `shaken_hands`, a server enters at `accept`; from then on
 * one read follows another and queued texts leave one at a time. Callbacks hold the Connection by
 * shared pointer, so it can outlast its WebSocket, and a null `_owner` means that nobody is told
 * any more. `_state` only moves forward, which shows late callbacks that they are late. Nothing is
 * locked, so all of it belongs on the thread that runs the network loop.
 */
#include "engine/net/websocket.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/address.h"
#include "engine/net/dial.h"
#include "engine/net/loop.h"
#include "engine/net/tls_stream.h"
#include "engine/net/trust.h"
#include "engine/net/websocket_accept.h"

#include <boost/asio/ssl/context.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

#include <chrono>
#include <deque>
#include <optional>

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using Error = boost::system::error_code;
using Done = std::function<void(const Error&)>;
using Moved = std::function<void(const Error&, size_t)>;

constexpr int NO_CODE = 1005;
constexpr int ABNORMAL = 1006;
// A control frame carries at most 125 bytes, and the code takes two of them.
constexpr size_t MAX_REASON = 123;
// What even an empty message, or a ping that has to be answered, counts as in the work of a frame.
constexpr size_t MESSAGE_COST = 1024, PING_COST = 8192;
// So often a line is looked at, within the time after which it counts as dead.
constexpr int LOOKS = 12;
// A receive buffer that grew beyond this for one long message is given back instead of kept for
// the next.
constexpr size_t MAX_KEPT = 1 << 20;

asio::ssl::context& client_context() {
    static auto* context = [] {
        auto* made = new asio::ssl::context(asio::ssl::context::tls_client);
        check_certificates(made->native_handle());
        return made;
    }();
    return *context;
}

auto duration(double seconds) {
    return std::chrono::duration_cast<std::chrono::steady_clock::duration>(std::chrono::duration<double>(seconds));
}

// The code that we told the other side when it broke the rules.
int code_of(const Error& error) {
    if (error == websocket::error::message_too_big) {
        return websocket::close_code::too_big;
    }
    if (error == websocket::error::bad_frame_payload) {
        return websocket::close_code::bad_payload;
    }
    // What is no breach of the rules, such as a connection that was reset, comes out as 1006.
    return error == websocket::condition::protocol_violation ? int(websocket::close_code::protocol_error) : ABNORMAL;
}

// Cuts at the start of a character, never inside one. With 122 letters and then a two-byte "é",
// `end` starts at 123, finds the second byte of the "é" there and steps back to 122, so the whole
// "é" is left out.
std::string fitting_reason(std::string_view reason) {
    std::string whole = repaired_utf8(reason);
    size_t end = std::min(whole.size(), MAX_REASON);
    while (end < whole.size() && (whole[end] & 0xC0) == 0x80) {
        --end;
    }
    return whole.substr(0, end);
}

}  // namespace

// Lives on through what it waits for, so that a goodbye can still go out when its WebSocket is gone.
class WebSocket::Connection : public std::enable_shared_from_this<Connection> {
public:
    // The limits are copied here; changing those of the WebSocket later has no effect on this
    // connection.
    Connection(WebSocket& owner, std::string name)
        : _owner(&owner), _name(std::move(name)), _limits(owner.limits), _deadline(net_loop()) {}

    State state() const { return _state; }

    // Kept apart from the constructor, because `shared_from_this` works only once a shared pointer
    // owns the object.
    void connect(const Address& address, Headers headers) {
        limit_time(_limits.connecting);
        _dial = Dial::start(address.host, address.port,
                            [self = shared_from_this(), address, headers = std::move(headers)](
                                const std::string& problem, Dial::Socket socket) {
                                self->greet(address, headers, problem, std::move(socket));
                            });
    }

    void accept(TlsStream stream, std::string request) {
        limit_time(_limits.connecting);
        set_up(std::move(stream));
        _request = std::move(request);
        // The head of the request has already been read from the stream, so Beast gets it from
        // this buffer. The TLS handshake has to be over by now, as none is made here.
        _stream->async_accept(asio::buffer(_request),
                              Done([self = shared_from_this()](const Error& e) { self->shaken_hands(e); }));
    }

    bool send(std::string_view text) {
        if (_state != State::OPEN) {
            return false;
        }
        // Both limits are needed: empty texts add no bytes, but still take a place in the queue.
        // With the default of 262144 bytes and 200000 waiting, a text of 60000 is taken and one of
        // 70000 refused.
        bool fits = _unsent_bytes + text.size() <= _limits.unsent_bytes && _unsent.size() < _limits.unsent_texts;
        if (!fits || !valid_utf8(text)) {
            tell_once(fits ? "a broken text was not sent" : "too much is waiting to be sent");
            return false;
        }
        _unsent_bytes += text.size();
        _unsent.emplace_back(text);
        // A text stays in the queue until it is written, so a size of one means that no write is
        // under way. Beast allows only one at a time; otherwise `written` goes on with the next.
        if (_unsent.size() == 1) {
            write();
        }
        return true;
    }

    void close(int code, std::string_view reason) {
        // Cleared before anything else, so that nothing that follows can reach a listener.
        _owner = nullptr;
        if (_state == State::CONNECTING) {
            drop();
        }
        if (_state != State::OPEN) {
            return;
        }
        // Has to change before `limit_time`, which remembers the state that it was started in and
        // gives up its count when that has changed.
        _state = State::CLOSING;
        _ending.emplace(ending_connections);
        _goodbye.code = uint16_t(code);
        _goodbye.reason = fitting_reason(reason);
        // Also ends the wait of `watch`, as both use the same timer.
        limit_time(_limits.closing);
        // With texts still waiting, `written` says the goodbye after the last of them.
        if (_unsent.empty()) {
            say_goodbye();
        }
    }

private:
    using Stream = websocket::stream<TlsStream, false>;

    void set_up(TlsStream stream) {
        _stream.emplace(std::move(stream));
        _stream->auto_fragment(false);
        _stream->read_message_max(_limits.received_text);
        _stream->text(true);
        // Runs for pongs and goodbyes as well as for pings, and each costs the same.
        _stream->control_callback([](auto...) { taken_in_this_frame += PING_COST; });
    }

    void greet(const Address& address, const Headers& headers, const std::string& problem, Dial::Socket socket) {
        if (!problem.empty()) {
            return fail(problem);
        }
        set_up(TlsStream(std::move(socket), client_context()));
        // The headers are copied, as Beast asks for them only when the upgrade request is built.
        // `set` replaces, so of two headers with the same name the last one stays.
        _stream->set_option(websocket::stream_base::decorator([headers](websocket::request_type& request) {
            for (const auto& [name, value] : headers) {
                request.set(name, value);
            }
        }));
        _stream->next_layer().greet(address.host,
                                    [self = shared_from_this(), address](const Error& e) { self->ask(address, e); });
    }

    void ask(const Address& address, const Error& error) {
        if (error) {
            // A refused certificate also shows up as a failed handshake, but its own reason says
            // more than the general error.
            std::string distrust = _stream->next_layer().distrust();
            return fail(distrust.empty() ? error.message() : distrust);
        }
        // The usual port is left out of the Host header: "play.example" for 443, but
        // "play.example:8443" for 8443.
        bool usual_port = address.port == 443;
        std::string host = usual_port ? address.host : address.host + ":" + std::to_string(address.port);
        _stream->async_handshake(_answer, host, address.target,
                                 Done([self = shared_from_this()](const Error& e) { self->shaken_hands(e); }));
    }

    void shaken_hands(const Error& error) {
        // `close` or the deadline may have come first. Then `_owner` is null, and calling `opened`
        // would go through a null pointer.
        if (_state != State::CONNECTING) {
            return;
        }
        if (error) {
            bool refused = error == websocket::error::upgrade_declined;
            return fail(refused ? "answered " + std::to_string(_answer.result_int()) : error.message());
        }
        _state = State::OPEN;
        // Before `opened`, because a listener may close at once, and the deadline for the goodbye
        // must not be replaced by this one.
        watch();
        _owner->opened();
        read();
    }

    void read() {
        _stream->async_read(_received, Moved([self = shared_from_this()](const Error& e, size_t) { self->take(e); }));
    }

    void take(const Error& error) {
        if (error) {
            return take_end(error);
        }
        taken_in_this_frame += std::max(_received.size(), MESSAGE_COST);
        if (!_stream->got_text()) {
            tell_once("a message that is no text was ignored");
        } else if (_owner) {
            // The view points into `_received`, which is cleared right after the call. The
            // listener may also close or free the socket here; the running callback keeps this
            // object alive.
            _owner->received({static_cast<const char*>(_received.data().data()), _received.size()});
        }
        _received.clear();
        if (_received.capacity() > MAX_KEPT) {
            _received.shrink_to_fit();
        }
        // Also while closing: the other side's goodbye comes after all that it had sent.
        if (_state != State::CLOSED) {
            read();
        }
    }

    void take_end(const Error& error) {
        // While closing, the callback of the goodbye or the deadline drops the connection, so a
        // failed read has nothing to do.
        if (_state != State::OPEN) {
            return;
        }
        if (error != websocket::error::closed) {
            return fail(error.message(), code_of(error));
        }
        const websocket::close_reason& reason = _stream->reason();
        end(reason ? int(reason.code) : NO_CODE, std::string(reason.reason.data(), reason.reason.size()));
    }

    void write() {
        // The buffer points into the queue's front. A deque leaves its elements in place when more
        // are added at the end, so `send` may go on meanwhile.
        _stream->async_write(asio::buffer(_unsent.front()),
                             Moved([self = shared_from_this()](const Error& e, size_t) { self->written(e); }));
    }

    void written(const Error& error) {
        if (error) {
            // Reading fails too, and tells why.
            return;
        }
        _unsent_bytes -= _unsent.front().size();
        _unsent.pop_front();
        if (!_unsent.empty()) {
            write();
        } else if (_state == State::CLOSING) {
            say_goodbye();
        }
    }

    void say_goodbye() {
        // Completes only after the other side's goodbye or an error; the deadline set in `close`
        // bounds the wait. Either way the connection is dropped.
        _stream->async_close(_goodbye, Done([self = shared_from_this()](const Error&) { self->drop(); }));
    }

    // Looks are counted here too, see `watch`.
    void limit_time(double seconds, int looks = LOOKS) {
        // Fifteen seconds become twelve waits of 1.25 seconds, and the twelfth to run out fails
        // the connection.
        _deadline.expires_after(duration(seconds / LOOKS));
        _deadline.async_wait([self = shared_from_this(), state = _state, seconds, looks](const Error& e) {
            // A timer set anew or cancelled reports an error. The state is compared too, since a
            // wait that had already run out can no longer be cancelled.
            if (e || self->_state != state) {
                return;
            }
            looks > 1 ? self->limit_time(seconds, looks - 1) : self->fail("no answer in time");
        });
    }

    // A network can go away without a word. Beast could watch for that too, but sets a timer for every read, and a
    // text that takes its time to arrive would look like silence. Only looks are counted, so that nobody is given up
    // because this program was asleep.
    void watch() {
        _deadline.expires_after(duration(_limits.silence / LOOKS));
        _deadline.async_wait([self = shared_from_this()](const Error& e) {
            if (!e && self->_state == State::OPEN) {
                self->look();
            }
        });
    }

    void look() {
        uint64_t heard = _stream->next_layer().bytes_heard();
        // Counts the looks in a row that found no new byte. With 60 seconds of silence allowed,
        // there is a look every 5 seconds: the sixth quiet one sends a ping, the eleventh gives
        // up. As the last byte came up to one look before the count began, that is after 55 to 60
        // seconds.
        _quiet_looks = heard == std::exchange(_heard, heard) ? _quiet_looks + 1 : 0;
        if (_quiet_looks == LOOKS - 1) {
            return fail("silence");
        }
        // Equal and not greater, so that one stretch of silence gets a single ping. A pong brings
        // new bytes and sets the count back to zero.
        if (_quiet_looks == LOOKS / 2) {
            _stream->async_ping({}, Done([self = shared_from_this()](const Error&) {}));
        }
        watch();
    }

    void fail(const std::string& why, int code = ABNORMAL) {
        if (_owner) {
            log_warn("connection to " + _name + " failed: " + why);
        }
        end(code, why);
    }

    void end(int code, const std::string& reason) {
        // Everything is shut before the listener hears of it, and `_owner` is taken away first, so
        // `closed` comes at most once and its listener may open anew or free the socket.
        drop();
        if (_owner) {
            std::exchange(_owner, nullptr)->closed(code, reason);
        }
    }

    // May run more than once. Closing the socket makes pending operations fail, and with their
    // callbacks go the last holds on this object. `_stream` itself stays, as those operations
    // still use it.
    void drop() {
        _state = State::CLOSED;
        _open.reset();
        _ending.reset();
        _deadline.cancel();
        if (_dial) {
            _dial->stop();
        }
        if (_stream) {
            _stream->next_layer().close();
        }
    }

    void tell_once(std::string_view what) {
        // One flag for all kinds of trouble: after the first warning, a different one is not
        // logged either.
        if (!std::exchange(_told, true)) {
            log_warn("connection to " + _name + ": " + std::string(what));
        }
    }

    WebSocket* _owner;  // none once nobody listens any more
    std::string _name;
    Limits _limits;
    State _state = State::CONNECTING;
    std::optional<Counted> _open{std::in_place, open_connections};
    std::optional<Counted> _ending;
    asio::steady_timer _deadline;
    uint64_t _heard = 0;  // bytes until the last look
    int _quiet_looks = 0;
    bool _told = false;

    std::shared_ptr<Dial> _dial;
    std::string _request;
    websocket::response_type _answer;
    std::optional<Stream> _stream;
    beast::flat_buffer _received;
    std::deque<std::string> _unsent;
    size_t _unsent_bytes = 0;
    websocket::close_reason _goodbye;
};

// Only a timer could throw here, and only without memory.
WebSocket::~WebSocket() { close(); }  // NOLINT(bugprone-exception-escape)

NetError WebSocket::open(const std::string& address, Headers headers) {
    // The present connection ends even when the new address or its headers are then turned down.
    close();
    auto parsed = parse_address(address);
    if (!parsed || parsed->scheme != "wss") {
        return NetError::BAD_ADDRESS;
    }
    if (!valid_headers(headers)) {
        return NetError::BAD_HEADER;
    }
    // The former connection may still be saying goodbye; its own callbacks keep it alive, and it
    // no longer knows this WebSocket.
    _connection = std::make_shared<Connection>(*this, parsed->host);
    _connection->connect(*parsed, std::move(headers));
    return NetError::NONE;
}

bool WebSocket::send(std::string_view text) { return _connection && _connection->send(text); }

void WebSocket::close(int code, std::string_view reason) {
    if (_connection) {
        _connection->close(code, reason);
    }
}

std::unique_ptr<WebSocket> accept_websocket(TlsStream stream, std::string request, const WebSocket::Limits& limits) {
    auto socket = std::make_unique<WebSocket>();
    // Must come before the Connection is made, which copies the limits.
    socket->limits = limits;
    socket->_connection = std::make_shared<WebSocket::Connection>(*socket, "a client");
    // The handshake finishes in a later turn of the loop, so the caller still has time to connect
    // its listeners to the returned socket.
    socket->_connection->accept(std::move(stream), std::move(request));
    return socket;
}

WebSocket::State WebSocket::state() const { return _connection ? _connection->state() : State::CLOSED; }

}  // namespace engine
