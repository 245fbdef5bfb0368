/*
 * Runs one request at a time and gathers its answer, which goes to the flow that awaits get() or
 * post(), or to `done` when no flow waits. The transfer brings headers and body piece by piece
 * into `_answer`, and ended() passes the whole on. A waiting flow and the request point at each
 * other, and both pointers are cut together as soon as either side is through.
 */
#include "engine/net/http_request.h"

namespace engine {

// The one flow that asked. It lies in that flow's frame; when the frame goes, nobody wants the answer any more.
class HttpRequest::Waiting {
public:
    explicit Waiting(HttpRequest& request) : _request(&request) {}
    Waiting(const Waiting&) = delete;
    ~Waiting() {
        // Still set only when the frame goes before an answer or a cancel; then the transfer is
        // dropped with it.
        if (_request) {
            _request->_transfer.reset();
            leave();
        }
    }

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<> at) {
        _request->_waiting = this;
        _flow = Flow::current();
        _waiter.wait(at);
    }
    HttpAnswer await_resume() { return std::move(_answer); }

    void wake(HttpAnswer answer) {
        leave();
        _answer = std::move(answer);
        // Waking comes last, because once the flow goes on, this object may be gone.
        _waiter.wake();
    }
    void end() {
        leave();
        _flow->end();
    }

private:
    // Clears both directions at once. `_request` must still be set, so this can run only once for
    // each wait.
    void leave() { std::exchange(_request, nullptr)->_waiting = nullptr; }

    HttpRequest* _request;
    Flow* _flow = nullptr;
    Waiter _waiter;
    HttpAnswer _answer;
};

Task<HttpAnswer> HttpRequest::get(std::string address, Headers headers) {
    return ask(std::move(address), std::move(headers), {});
}

Task<HttpAnswer> HttpRequest::post(std::string address, std::string body, Headers headers) {
    return ask(std::move(address), std::move(headers), std::move(body));
}

Task<HttpAnswer> HttpRequest::ask(std::string address, Headers headers, std::optional<std::string> posted) {
    NetError error = start(std::move(address), std::move(headers), std::move(posted));
    if (error != NetError::NONE) {
        // No wait begins here: on BUSY the running request may have a flow of its own, whose
        // pointer a second Waiting would overwrite.
        co_return HttpAnswer{error};
    }
    co_return co_await Waiting(*this);
}

NetError HttpRequest::start(std::string address, Headers headers, std::optional<std::string> posted) {
    if (running()) {
        return NetError::BUSY;
    }
    _answer = {};
    NetError error = NetError::NONE;
    _transfer = HttpTransfer::start({.address = std::move(address),
                                     .headers = std::move(headers),
                                     .posted = std::move(posted),
                                     .time_limit = time_limit,
                                     .allow_plain = allow_plain},
                                    *this, error);
    return error;
}

void HttpRequest::cancel() {
    _transfer.reset();
    if (_waiting) {
        // The flow is ended where it waits and gets no answer.
        _waiting->end();
    }
}

void HttpRequest::take_header(std::string_view line) {
    // A status line begins a new set, so when a 100 Continue comes before the real answer, only
    // the headers of the last one remain.
    if (line.starts_with("HTTP/")) {
        _answer.headers.clear();
    } else {
        _answer.headers.emplace_back(line);
    }
}

HttpTransfer::Taken HttpRequest::take_body(std::string_view part) {
    // A body of exactly `largest_body` bytes still fits; one byte more stops the transfer.
    if (_answer.body.size() + part.size() > largest_body) {
        return HttpTransfer::Taken::STOP;
    }
    _answer.body += part;
    return HttpTransfer::Taken::ALL;
}

void HttpRequest::ended(NetError error) {
    HttpAnswer answer = std::move(_answer);
    answer.error = error;
    // The status has to be read before the transfer goes. The transfer in turn goes before the
    // answer is handed on, or the reset would destroy a new request started from `done`.
    answer.status = _transfer->status();
    if (error != NetError::NONE) {
        // A broken body is not passed on, while status and headers are kept.
        answer.body.clear();
    }
    _transfer.reset();
    if (_waiting) {
        _waiting->wake(std::move(answer));
    } else {
        done(answer);
    }
}

}  // namespace engine
