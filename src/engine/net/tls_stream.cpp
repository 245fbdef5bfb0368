/*
 * Runs TLS over one TCP socket with asio and hands the outcome of what waits to a callback. A
 * client begins with `greet`, a server with `accept`, and data can flow once that callback came
 * without an error. `end` is the polite way out; `close` drops the socket under whatever is
 * pending, which then comes back with an error.
 */
#include "engine/net/tls_stream.h"

#include "engine/net/loop.h"

#include <boost/asio/post.hpp>
#include <boost/asio/ssl.hpp>

namespace engine {

namespace asio = boost::asio;

// Lives on the heap, so that moving a TlsStream leaves the addresses held by pending operations as
// they were.
struct TlsStream::Parts {
    asio::ssl::stream<asio::ip::tcp::socket> stream;
    char piece[MAX_PIECE];
};

TlsStream::TlsStream(asio::ip::tcp::socket socket, asio::ssl::context& context)
    : _parts(new Parts{{std::move(socket), context}, {}}) {
    Error ignored;
    ignored = _parts->stream.next_layer().set_option(asio::ip::tcp::no_delay(true), ignored);
}
TlsStream::TlsStream(TlsStream&&) noexcept = default;
TlsStream::~TlsStream() = default;

void TlsStream::greet(const std::string& host, Done done) {
    SSL* tls = _parts->stream.native_handle();
    X509_VERIFY_PARAM* wanted = SSL_get0_param(tls);
    // Succeeds only when `host` is an IP address, which the certificate then has to list. No
    // server name is sent for one, as that extension takes names alone.
    if (X509_VERIFY_PARAM_set1_ip_asc(wanted, host.c_str()) != 1) {
        X509_VERIFY_PARAM_set1_host(wanted, host.data(), host.size());
        X509_VERIFY_PARAM_set_hostflags(wanted, X509_CHECK_FLAG_NO_PARTIAL_WILDCARDS);
        SSL_set_tlsext_host_name(tls, host.c_str());
    }
    _parts->stream.async_handshake(asio::ssl::stream_base::client, std::move(done));
}

void TlsStream::accept(Done done) { _parts->stream.async_handshake(asio::ssl::stream_base::server, std::move(done)); }

void TlsStream::read(asio::mutable_buffer into, Moved done) { _parts->stream.async_read_some(into, std::move(done)); }
void TlsStream::write(asio::const_buffer bytes, Moved done) { _parts->stream.async_write_some(bytes, std::move(done)); }
void TlsStream::end(Done done) { _parts->stream.async_shutdown(std::move(done)); }

void TlsStream::close() {
    Error ignored;
    ignored = _parts->stream.next_layer().close(ignored);
}

// Counts bytes as they came in, still encrypted, so handshakes and pongs show too.
uint64_t TlsStream::bytes_heard() const { return BIO_number_read(SSL_get_rbio(_parts->stream.native_handle())); }

std::string TlsStream::distrust() const {
    // Also OK when no certificate was looked at, so an empty answer doesn't mean that the
    // handshake went well.
    long result = SSL_get_verify_result(_parts->stream.native_handle());
    return result == X509_V_OK ? "" : X509_verify_cert_error_string(result);
}

TlsStream::executor_type TlsStream::get_executor() { return net_loop().get_executor(); }
void TlsStream::soon(Done done) {
    asio::post(net_loop(), [done = std::move(done)] { done({}); });
}
char* TlsStream::piece() { return _parts->piece; }

}  // namespace engine
