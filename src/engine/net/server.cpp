#include "engine/net/server.h"

#include "engine/base/calendar.h"
#include "engine/base/log.h"
#include "engine/base/ring.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/address.h"
#include "engine/net/loop.h"
#include "engine/net/tls_stream.h"
#include "engine/net/websocket_accept.h"

#include <boost/asio/ssl/context.hpp>

#include <optional>

namespace engine {
namespace {

namespace asio = boost::asio;
using Tcp = asio::ip::tcp;
using Error = boost::system::error_code;

constexpr size_t MAX_HEAD = 64 << 10;
constexpr size_t MAX_BODY = 16 << 20;
constexpr std::string_view END_OF_HEAD = "\r\n\r\n";

}  // namespace

// Where callers arrive. It stays for as long as one of them is talking.
class Server::Door : public std::enable_shared_from_this<Door> {
public:
    explicit Door(Server& owner) : server(&owner) {}

    bool open(const Certificate& certificate, int port) {
        try {
            context.use_certificate_chain(asio::buffer(certificate.text));
            context.use_private_key(asio::buffer(certificate.key), asio::ssl::context::pem);
            _acceptor.emplace(net_loop(), Tcp::endpoint(asio::ip::address_v4::loopback(), uint16_t(port)));
        } catch (const boost::system::system_error& error) {
            log_warn("can't listen on port " + std::to_string(port) + ": " + error.what());
            return false;
        }
        let_in();
        return true;
    }
    void close();
    int port() const { return _acceptor->local_endpoint().port(); }

    Server* server;  // none once it is gone
    asio::ssl::context context{asio::ssl::context::tls_server};
    Link callers;

private:
    void let_in();

    std::optional<Tcp::acceptor> _acceptor;
};

// One connection, over which one thing after another may be asked.
class Caller : public std::enable_shared_from_this<Caller>, public Link {
public:
    Caller(std::shared_ptr<Server::Door> door, Tcp::socket socket)
        : _door(std::move(door)), _stream(std::in_place, std::move(socket), _door->context) {
        enter_before(_door->callers);
    }

    void greet() {
        _stream->accept([self = shared_from_this()](const Error& e) { e ? self->cut() : self->next_call(); });
    }

    void next_call() {
        if (!_stream || _then != Then::GO_ON || !_door->server) {
            return;
        }
        size_t head = _heard.find(END_OF_HEAD);
        if (head == _heard.npos) {
            return _heard.size() < MAX_HEAD ? listen() : cut();
        }
        head += END_OF_HEAD.size();
        size_t body = body_size(std::string_view(_heard).substr(0, head));
        if (_heard.size() < head + body) {
            return body <= MAX_BODY ? listen() : cut();
        }
        auto call = std::make_shared<HttpCall>(shared_from_this(), _heard.substr(0, head), _heard.substr(head, body));
        _heard.erase(0, head + body);
        _door->server->called(call);
    }

    void write(std::string_view bytes) {
        _unsent += bytes;
        if (_sending.empty()) {
            send();
        }
    }
    void hang_up() { finish(Then::SAY_GOODBYE); }
    void cut_after_writing() { finish(Then::CUT); }
    void cut() {
        leave();
        if (_stream) {
            _stream->close();
        }
    }
    TlsStream take_stream() {
        leave();
        TlsStream stream = std::move(*_stream);
        _stream.reset();
        return stream;
    }

private:
    enum class Then { GO_ON, SAY_GOODBYE, CUT };

    static size_t body_size(std::string_view head) {
        return size_t(std::max<int64_t>(0, whole_number(header_value(split(head, "\r\n"), "Content-Length"))));
    }

    void listen() {
        _stream->read(asio::buffer(_piece), [self = shared_from_this()](const Error& e, size_t size) {
            if (e) {
                return self->cut();
            }
            self->_heard.append(self->_piece, size);
            self->next_call();
        });
    }

    void send() {
        if (!_stream) {
            return;
        }
        if (_sent == _sending.size()) {
            _sending = std::exchange(_unsent, {});
            _sent = 0;
        }
        if (_sending.empty()) {
            return finish(_then);
        }
        _stream->write(asio::buffer(_sending) + _sent, [self = shared_from_this()](const Error& e, size_t size) {
            self->_sent += size;
            e ? self->cut() : self->send();
        });
    }

    void finish(Then then) {
        _then = then;
        if (!_sending.empty() || !_stream) {
            return;
        }
        if (then == Then::SAY_GOODBYE) {
            _stream->end([self = shared_from_this()](const Error&) { self->cut(); });
        } else if (then == Then::CUT) {
            cut();
        }
    }

    std::shared_ptr<Server::Door> _door;
    std::optional<TlsStream> _stream;  // none once a web socket has it
    char _piece[16 << 10];
    std::string _heard;
    std::string _unsent, _sending;
    size_t _sent = 0;
    Then _then = Then::GO_ON;
};

void Server::Door::let_in() {
    _acceptor->async_accept([self = shared_from_this()](const Error& error, Tcp::socket socket) {
        if (!self->server) {
            return;
        }
        if (!error) {
            std::make_shared<Caller>(self, std::move(socket))->greet();
        }
        self->let_in();
    });
}

void Server::Door::close() {
    server = nullptr;
    _acceptor.reset();
    while (!callers.alone()) {
        static_cast<Caller*>(callers.next)->cut();
    }
}

Server::~Server() {
    if (_door) {
        _door->close();
    }
}

bool Server::listen(const Certificate& certificate, int port) {
    auto door = std::make_shared<Door>(*this);
    if (!door->open(certificate, port)) {
        return false;
    }
    if (_door) {
        _door->close();
    }
    _door = std::move(door);
    return true;
}

int Server::port() const { return _door ? _door->port() : 0; }

HttpCall::HttpCall(std::shared_ptr<Caller> caller, std::string head, std::string content)
    : body(std::move(content)), _caller(std::move(caller)), _head(std::move(head)), _headers(split(_head, "\r\n")) {
    std::vector<std::string> words = split(_headers.front(), " ");
    words.resize(2);
    method = words[0];
    target = words[1];
}

HttpCall::~HttpCall() {
    if (!_answered) {
        answer(404);
    }
    _caller->next_call();
}

std::string HttpCall::query(std::string_view key) const { return query_value(target, key); }

void HttpCall::answer(int status, std::string_view text, const Headers& headers) {
    std::string head = "HTTP/1.1 " + std::to_string(status) + " \r\nContent-Length: " + std::to_string(text.size());
    for (const auto& [name, value] : headers) {
        head += format("\r\n%s: %s", name, value);
    }
    head += "\r\nDate: " + web_date(unix_time());
    write(head + std::string(END_OF_HEAD) + std::string(text));
}

void HttpCall::answer_file(std::string_view bytes) {
    std::string_view range = header("Range");
    if (!range.starts_with("bytes=")) {
        return answer(200, bytes);
    }
    size_t from = size_t(whole_number(range.substr(6)));
    std::string size = std::to_string(bytes.size());
    if (from >= bytes.size()) {
        return answer(416, {}, {{"Content-Range", "bytes */" + size}});
    }
    std::string part = "bytes " + std::to_string(from) + "-" + std::to_string(bytes.size() - 1) + "/" + size;
    answer(206, bytes.substr(from), {{"Content-Range", part}});
}

std::unique_ptr<WebSocket> HttpCall::accept_socket(const WebSocket::Limits& limits) {
    if (_answered || !same_letters(header("Upgrade"), "websocket")) {
        return nullptr;
    }
    _answered = true;
    return accept_websocket(_caller->take_stream(), _head, limits);
}

void HttpCall::write(std::string_view bytes) {
    _answered = true;
    _caller->write(bytes);
}

void HttpCall::hang_up() {
    _answered = true;
    _caller->hang_up();
}

void HttpCall::cut() {
    _answered = true;
    _caller->cut_after_writing();
}

}  // namespace engine
