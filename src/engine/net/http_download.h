// Fetches a large file piece by piece, from the beginning or from where an earlier attempt broke off.
//
//     HttpDownload download;
//     if (download.start(address, have) != NetError::NONE) ...
//     while (download.running()) {
//         for (std::string_view piece; !(piece = download.read()).empty();) file.write(piece);
//         co_await next_frame();
//     }
//     if (download.state() == HttpDownload::State::IDLE) ...   // all of it came
//
// A frame brings at most 8 pieces. While nobody reads, the other side has to wait: nothing piles up here.
#pragma once

#include "engine/net/http_transfer.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

class HttpDownload final : HttpTransfer::Listener {
public:
    static constexpr size_t PIECE = 262144;
    static constexpr size_t PIECES_A_FRAME = 8;

    enum class State {
        IDLE,  // nothing was asked for yet, or all of it came and was read
        RESOLVING,
        CONNECTING,
        REQUESTING,  // the request goes out as soon as the connection stands
        BODY,
        CLOSED,  // it failed or broke off; `error` and `status` tell why
    };

    // Begins at byte `from`, if the server can: status 206 says that it does, 200 that the whole file comes.
    // Any other status is a failure.
    NetError start(std::string address, uint64_t from = 0, Headers headers = {});
    void cancel();

    State state() const { return _state; }
    bool running() const { return _state != State::IDLE && _state != State::CLOSED; }
    NetError error() const { return _error; }
    int status() const { return _status; }  // 0 until there is an answer
    // Of what this answer brings, when it was announced.
    std::optional<uint64_t> length() const { return _length; }

    // The next piece, there until the next frame; empty when this frame has no more.
    std::string_view read();

    bool allow_plain = false;  // also addresses without TLS

private:
    void reached(HttpTransfer::Step step) override;
    HttpTransfer::Taken take_body(std::string_view part) override;
    bool has_room() const override { return _read == _body.size(); }
    void ended(NetError error) override;
    void settle();

    std::unique_ptr<HttpTransfer> _transfer;
    State _state = State::IDLE;
    NetError _error = NetError::NONE;
    int _status = 0;
    std::optional<uint64_t> _length;
    std::string _body;
    size_t _read = 0;
};

}  // namespace engine
