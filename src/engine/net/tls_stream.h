// One TLS connection with its socket. Beast talks through it, and so does our own server. What waits for an
// operation is handed on as a plain function, so that TLS is compiled once and not for each of Beast's operations.
#pragma once

#include <boost/asio/buffer.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/role.hpp>

#include <functional>
#include <memory>
#include <string>

namespace boost::asio::ssl {
class context;
}

namespace engine {

class TlsStream {
public:
    using executor_type = boost::asio::io_context::executor_type;
    using Error = boost::system::error_code;
    using Moved = std::function<void(const Error&, size_t)>;
    using Done = std::function<void(const Error&)>;

    TlsStream(boost::asio::ip::tcp::socket socket, boost::asio::ssl::context& context);
    TlsStream(TlsStream&&) noexcept;
    ~TlsStream();

    // As a client, and only with whom may call himself `host`.
    void greet(const std::string& host, Done done);
    // As a server.
    void accept(Done done);
    void read(boost::asio::mutable_buffer into, Moved done);
    void write(boost::asio::const_buffer bytes, Moved done);
    // Says goodbye and waits for the other side's.
    void end(Done done);
    // Drops the connection at once.
    void close();
    // Since the connection began, whatever they were.
    uint64_t bytes_heard() const;
    // Why the other side's certificate was not accepted; empty when it was.
    std::string distrust() const;

    // ---- what Beast asks of a stream
    executor_type get_executor();

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        read(first_of<boost::asio::mutable_buffer>(buffers), shared(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        // The head of a frame and its payload leave as one piece.
        size_t size = boost::asio::buffer_copy(boost::asio::buffer(piece(), MAX_PIECE), buffers);
        write(boost::asio::const_buffer(piece(), size), shared(std::forward<Handler>(handler)));
    }
    // A web socket has its own goodbye; whoever doesn't hang up after it is not waited for.
    template <class Handler>
    friend void async_teardown(boost::beast::role_type, TlsStream&, Handler&& handler) {
        soon(shared(std::forward<Handler>(handler)));
    }
    friend void beast_close_socket(TlsStream& stream) { stream.close(); }

private:
    static constexpr size_t MAX_PIECE = 16 * 1024;
    struct Parts;

    template <class Buffer, class Buffers>
    static Buffer first_of(const Buffers& buffers) {
        auto end = boost::asio::buffer_sequence_end(buffers);
        for (auto i = boost::asio::buffer_sequence_begin(buffers); i != end; ++i) {
            if (Buffer buffer = *i; buffer.size() > 0) {
                return buffer;
            }
        }
        return {};
    }
    // Beast's handlers can only be moved, and plain functions want to be copied.
    template <class Handler>
    static auto shared(Handler&& handler) {
        auto kept = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler));
        return [kept](const auto&... results) { std::move (*kept)(results...); };
    }
    static void soon(Done done);
    char* piece();

    std::unique_ptr<Parts> _parts;
};

}  // namespace engine
