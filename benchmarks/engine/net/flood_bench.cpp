// The longest frame while a server sends far more than anyone could use: empty pings, and then small messages.
#include "engine/base/bytes.h"
#include "engine/net/certificate.h"
#include "engine/net/net.h"
#include "engine/net/websocket.h"

#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <fcntl.h>
#include <openssl/pem.h>
#include <openssl/sha.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <ctime>
#include <thread>

namespace engine {
namespace {

// Two bytes for each ping and three for each message make 4,700,000 bytes, all but 300,000 of them
// pings.
constexpr int PINGS = 2'200'000, MESSAGES = 100'000;

std::string flood() {
    std::string bytes;
    bytes.reserve(size_t(PINGS) * 2 + size_t(MESSAGES) * 3);
    for (int i = 0; i < PINGS; ++i) {
        // A final ping frame without content. The length is given because the second byte is zero,
        // which would end a plain C string.
        bytes.append("\x89\0", 2);
    }
    for (int i = 0; i < MESSAGES; ++i) {
        // A final text frame with one byte of content, the dot. Frames from a server carry no
        // mask, so nothing comes between length and content.
        bytes.append("\x81\x01.");
    }
    return bytes;
}

// The answer to a request for a web socket.
std::string agreement(std::string_view request) {
    constexpr std::string_view NAME = "Sec-WebSocket-Key: ";
    size_t begin = request.find(NAME) + NAME.size();
    std::string key(request.substr(begin, request.find("\r\n", begin) - begin));
    // The web socket protocol fixes this text. The client computes the same hash over its key and
    // compares, so any change here makes it refuse the connection.
    key += "258EAFA5-E914-47DA-95CA-C5AB0DC85B11";
    unsigned char digest[SHA_DIGEST_LENGTH];
    SHA1(reinterpret_cast<const unsigned char*>(key.data()), key.size(), digest);
    return "HTTP/1.1 101 \r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: " +
           to_base64({reinterpret_cast<const char*>(digest), sizeof digest}) + "\r\n\r\n";
}

// A server with a thread of its own, which throws away what it hears. Ours would wait for its turn in the same frame.
class Flooder {
public:
    explicit Flooder(const Certificate& certificate) : _context(SSL_CTX_new(TLS_server_method())) {
        // Such a BIO reads the given memory without copying it, so the certificate has to stay
        // alive until it is parsed below.
        BIO* text = BIO_new_mem_buf(certificate.text.data(), int(certificate.text.size()));
        BIO* key = BIO_new_mem_buf(certificate.key.data(), int(certificate.key.size()));
        SSL_CTX_use_certificate(_context, PEM_read_bio_X509(text, nullptr, nullptr, nullptr));
        SSL_CTX_use_PrivateKey(_context, PEM_read_bio_PrivateKey(key, nullptr, nullptr, nullptr));
        BIO_free(text);
        BIO_free(key);
        _address.sin_family = AF_INET;
        _address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof _address;
        // The port is still 0, so the system picks a free one. `getsockname` then writes it back
        // into `_address`, where `port` reads it.
        bind(_door, reinterpret_cast<sockaddr*>(&_address), size);
        listen(_door, 1);
        getsockname(_door, reinterpret_cast<sockaddr*>(&_address), &size);
        // Comes last, as the thread uses the door and the context at once. The door already
        // listens, so a client may connect before the thread gets to `accept4`.
        _thread = std::thread([this] { run(); });
    }
    ~Flooder() {
        // `run` ends when its client is gone, so the client must have connected and left before
        // this. Only then may the door and the context go, as the thread uses both.
        _thread.join();
        close(_door);
        SSL_CTX_free(_context);
    }
    int port() const { return ntohs(_address.sin_port); }

private:
    void run() {
        int line = accept4(_door, nullptr, nullptr, 0);
        SSL* tls = SSL_new(_context);
        SSL_set_fd(tls, line);
        SSL_accept(tls);
        char heard[16384];
        int size = SSL_read(tls, heard, sizeof heard);
        // One string for the answer and the flood, so the first frames follow the answer without a
        // pause.
        std::string bytes = agreement({heard, size_t(std::max(size, 0))}) + flood();
        // With partial writes `SSL_write` reports what it got rid of so far, by which `sent`
        // advances.
        SSL_set_mode(tls, SSL_MODE_ENABLE_PARTIAL_WRITE | SSL_MODE_ACCEPT_MOVING_WRITE_BUFFER);
        BIO_set_nbio(SSL_get_rbio(tls), 1);
        // The handshake and the request could block; from here on reading and writing take turns
        // in one thread, and neither may hold up the other.
        fcntl(line, F_SETFL, O_NONBLOCK);
        for (size_t sent = 0;;) {
            // Empties the line before each write. Answers to the pings would otherwise pile up
            // until neither side could send.
            while ((size = SSL_read(tls, heard, sizeof heard)) > 0) {
            }
            if (SSL_get_error(tls, size) != SSL_ERROR_WANT_READ) {
                break;  // the client left
            }
            if (sent < bytes.size()) {
                // At most 16384 bytes at a time. A failed write returns a negative number, which
                // counts as 0, and the same bytes are tried again after the wait.
                sent +=
                    size_t(std::max(0, SSL_write(tls, &bytes[sent], int(std::min(bytes.size() - sent, sizeof heard)))));
            }
            // Asks for room to write only while something is left to send. Otherwise `poll` would
            // return at once each time and the thread would spin.
            pollfd wait{line, short(sent < bytes.size() ? POLLIN | POLLOUT : POLLIN), 0};
            poll(&wait, 1, -1);
        }
        SSL_free(tls);
        close(line);
    }

    SSL_CTX* _context;
    int _door = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in _address{};
    std::thread _thread;
};

// What this thread worked, whatever else the machine had to do meanwhile.
double worked() {
    // Processor time of the calling thread only, so the work of the server's thread isn't in it.
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

void net_flood(benchmark::State& state) {
    Certificate certificate = make_certificate({"localhost"});
    // Has to come before `open`, because the client connects by TLS to a certificate made just
    // now.
    trust_certificates(certificate.text);
    for (auto _ : state) {
        Flooder server(certificate);
        WebSocket client;
        client.limits.closing = 0.05;  // it says no goodbye
        int heard = 0;
        bool lost = false;
        client.received.connect([&](std::string_view) { ++heard; });
        client.closed.connect([&](int, const std::string&) { lost = true; });
        client.open("wss://localhost:" + std::to_string(server.port()) + "/");
        double longest = 0;
        // Each call of `poll_net` stands for one frame. The loop ends with the last message or
        // when the connection closes.
        while (heard < MESSAGES && !lost) {
            double begin = worked();
            poll_net();
            // Keeps the worst call, not the sum: with calls of 2, 9 and 3 ms the result is 9 ms.
            longest = std::max(longest, worked() - begin);
        }
        state.SetIterationTime(longest);
        // The client must be gone before `server` is destroyed at the end of the round, whose
        // destructor waits for the thread.
        client.close();
        finish_net();
        if (lost) {
            state.SkipWithError("the connection broke");
            return;
        }
    }
}
// Manual time takes the value set above instead of the clock. The single iteration is needed
// because one round runs through many frames but reports just one, so a target time would take
// very many rounds to fill.
BENCHMARK(net_flood)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(1)->Repetitions(1);

}  // namespace
}  // namespace engine
