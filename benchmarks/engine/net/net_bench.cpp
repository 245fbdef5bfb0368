#include "engine/net/net.h"
#include "engine/net/server.h"
#include "engine/net/websocket.h"

#include <benchmark/benchmark.h>

namespace engine {
namespace {

// A client and a server within one loop.
struct Line {
    Server server;
    WebSocket client;
    std::unique_ptr<WebSocket> other;

    Line() {
        Certificate certificate = make_certificate({"localhost"});
        trust_certificates(certificate.text);
        server.listen(certificate);
        server.called.connect([this](const std::shared_ptr<HttpCall>& call) { other = call->accept_socket(); });
        client.open("wss://localhost:" + std::to_string(server.port()) + "/");
        while (!client.is_open() || !other->is_open()) {
            poll_net();
        }
    }
};

void net_idle(benchmark::State& state) {
    Line line;
    for (auto _ : state) {
        poll_net();
    }
}
BENCHMARK(net_idle);

// What the arrival in a busy map brings: sending included, as both ends are here.
void net_burst(benchmark::State& state) {
    Line line;
    std::string text(1000, 'a');
    int heard = 0;
    line.client.received.connect([&](std::string_view) { ++heard; });
    for (auto _ : state) {
        heard = 0;
        for (int i = 0; i < 8000; ++i) {
            line.other->send(text);
        }
        while (heard < 8000) {
            poll_net();
        }
    }
}
BENCHMARK(net_burst)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
