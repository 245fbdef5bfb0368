/*
 * Holds a buffer between a transfer that fills it and a reader who empties it piece by piece. When
 * the buffer is full, take_body turns parts away, so the transfer has to wait for the reader. The
 * final state comes only when the transfer has ended and everything was read, so the last bytes
 * are not lost.
 */
#include "engine/net/http_download.h"

namespace engine {

NetError HttpDownload::start(std::string address, uint64_t from, Headers headers) {
    if (running()) {
        return NetError::BUSY;
    }
    // After a refusal the old transfer may still be there, and after a failure unread bytes; both
    // must go before a new start.
    cancel();
    // Without compression, byte `from` counts in the file itself.
    headers.emplace_back("Accept-Encoding", "identity");
    if (from > 0) {
        headers.emplace_back("Range", "bytes=" + std::to_string(from) + "-");
    }
    _status = 0;
    _length.reset();
    _transfer = HttpTransfer::start(
        {.address = std::move(address), .headers = std::move(headers), .packed = false, .allow_plain = allow_plain},
        *this, _error);
    _state = _transfer ? State::RESOLVING : State::CLOSED;
    return _error;
}

void HttpDownload::cancel() {
    _transfer.reset();
    _state = State::CLOSED;
    _body.clear();
    _read = 0;
}

std::string_view HttpDownload::read() {
    std::string_view piece = std::string_view(_body).substr(_read, PIECE);
    // The piece stays in the buffer; advancing only allows take_body to clear it later.
    _read += piece.size();
    settle();
    return piece;
}

void HttpDownload::reached(HttpTransfer::Step step) {
    switch (step) {
        case HttpTransfer::Step::CONNECTING:
            _state = State::CONNECTING;
            return;
        case HttpTransfer::Step::CONNECTED:
            _state = State::REQUESTING;
            return;
        case HttpTransfer::Step::ANSWERED:
            break;
    }
    _status = _transfer->status();
    _length = _transfer->length();
    _state = State::BODY;
    if (_status != 200 && _status != 206) {
        // The transfer is not dropped here; it is told to stop at its next part, when take_body
        // finds the state closed.
        _state = State::CLOSED;
        _error = NetError::REFUSED;
    }
}

HttpTransfer::Taken HttpDownload::take_body(std::string_view part) {
    if (_state == State::CLOSED) {
        return HttpTransfer::Taken::STOP;
    }
    if (has_room()) {
        _body.clear();
        _read = 0;
    }
    // Bytes already read count too until all are read and the buffer is cleared; the limit is 8 *
    // 262144 = 2097152 bytes.
    if (_body.size() + part.size() > PIECE * PIECES_A_FRAME) {
        return HttpTransfer::Taken::NOTHING_NOW;
    }
    _body += part;
    return HttpTransfer::Taken::ALL;
}

void HttpDownload::ended(NetError error) {
    _transfer.reset();
    // A refusal has closed the state already, and its error must not be overwritten.
    if (_state != State::CLOSED) {
        _error = error;
        settle();
    }
}

// What came before the end is still there to be read.
void HttpDownload::settle() {
    if (running() && !_transfer && has_room()) {
        _state = _error == NetError::NONE ? State::IDLE : State::CLOSED;
    }
}

}  // namespace engine
