#include "engine/net/http_transfer.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/look_up.h"
#include "engine/net/trust.h"

#include <curl/curl.h>

#include <algorithm>
#include <utility>
#include <vector>

namespace engine {
namespace {

constexpr size_t MAX_HEAD = 256 << 10;
// Of one frame, for all transfers.
constexpr double WORK_TIME = 0.004;

// Never destroyed: a request may belong to something that lives as long as the program.
std::vector<HttpTransfer*>& running = *new std::vector<HttpTransfer*>;

CURLM* multi() {
    static CURLM* made = [] {
        curl_global_init(CURL_GLOBAL_DEFAULT);
        return curl_multi_init();
    }();
    return made;
}

bool more_is_waiting() {
    int ready = 0;
    curl_multi_wait(multi(), nullptr, 0, 0, &ready);
    return ready > 0;
}

NetError error_of(int result) {
    switch (result) {
        case CURLE_OK:
            return NetError::NONE;
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_CONNECT:
        case CURLE_SSL_CONNECT_ERROR:
            return NetError::NO_CONNECTION;
        case CURLE_PEER_FAILED_VERIFICATION:
            return NetError::NOT_TRUSTED;
        case CURLE_OPERATION_TIMEDOUT:
            return NetError::TIMED_OUT;
        case CURLE_WRITE_ERROR:
            return NetError::TOO_LARGE;
        default:
            return NetError::CUT_OFF;
    }
}

}  // namespace

std::unique_ptr<HttpTransfer> HttpTransfer::start(Query query, Listener& listener, NetError& error) {
    auto address = parse_address(query.address);
    bool allowed = address && (address->scheme == "https" || (address->scheme == "http" && query.allow_plain));
    error = !allowed ? NetError::BAD_ADDRESS : !valid_headers(query.headers) ? NetError::BAD_HEADER : NetError::NONE;
    if (error != NetError::NONE) {
        return nullptr;
    }
    return std::unique_ptr<HttpTransfer>(new HttpTransfer(std::move(query), std::move(*address), listener));
}

HttpTransfer::HttpTransfer(Query query, Address address, Listener& listener)
    : _query(std::move(query)),
      _address(std::move(address)),
      _listener(listener),
      _curl(curl_easy_init()),
      _looked(real_now()),
      _self(std::make_shared<HttpTransfer*>(this)) {
    set_up();
    listen();
    running.push_back(this);
    find_host();
}

HttpTransfer::~HttpTransfer() {
    *_self = nullptr;
    std::erase(running, this);
    curl_multi_remove_handle(multi(), _curl);
    curl_easy_cleanup(_curl);
    curl_slist_free_all(_lines);
    curl_slist_free_all(_places);
}

// The library would ask for both kinds of addresses at once (see look_up.h).
void HttpTransfer::find_host() {
    look_up(_address.host, _address.port, [self = _self](const Places& places, bool last) {
        constexpr double FOR_THE_OTHER_KIND = 0.3;
        HttpTransfer* transfer = *self;
        if (!transfer) {
            return;
        }
        std::string& known = transfer->_known_places;
        for (const auto& place : places) {
            std::string text = place.address().to_string();
            known += (known.empty() ? "" : ",") + (place.address().is_v6() ? "[" + text + "]" : text);
        }
        if (last || !known.empty()) {
            transfer->_begins = last ? 0 : real_now() + FOR_THE_OTHER_KIND;
        }
    });
}

void HttpTransfer::begin() {
    _has_begun = true;
    _places = curl_slist_append(nullptr, format("%s:%d:%s", _address.host, _address.port, _known_places).c_str());
    curl_easy_setopt(_curl, CURLOPT_RESOLVE, _places);
    curl_multi_add_handle(multi(), _curl);
}

int HttpTransfer::problem() const {
    bool is_late = _query.time_limit > 0 && _waited > _query.time_limit;
    bool found_nothing = !_has_begun && _begins && _known_places.empty();
    return found_nothing ? CURLE_COULDNT_RESOLVE_HOST : is_late ? CURLE_OPERATION_TIMEDOUT : CURLE_OK;
}

void HttpTransfer::set_up() {
    // Nobody expects to be asked whether he wants the body of a POST.
    _lines = curl_slist_append(_lines, "Expect:");
    for (const auto& [name, value] : _query.headers) {
        _lines = curl_slist_append(_lines, format(value.empty() ? "%s;" : "%s: %s", name, value).c_str());
    }
    curl_easy_setopt(_curl, CURLOPT_URL, _query.address.c_str());
    curl_easy_setopt(_curl, CURLOPT_HTTPHEADER, _lines);
    curl_easy_setopt(_curl, CURLOPT_PROTOCOLS_STR, _query.allow_plain ? "http,https" : "https");
    curl_easy_setopt(_curl, CURLOPT_FOLLOWLOCATION, 0L);
    curl_easy_setopt(_curl, CURLOPT_PROXY, "");
    // A paused HTTP/2 stream would pile up megabytes within the library.
    curl_easy_setopt(_curl, CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
    curl_easy_setopt(_curl, CURLOPT_ACCEPT_ENCODING, _query.packed ? "gzip" : nullptr);
    if (_query.posted) {
        curl_easy_setopt(_curl, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(_query.posted->size()));
        curl_easy_setopt(_curl, CURLOPT_POSTFIELDS, _query.posted->data());
    }
    // Without this, breaking off would wait until the name service has answered.
    curl_easy_setopt(_curl, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(_curl, CURLOPT_NOSIGNAL, 1L);

    // Certificates come from our own store.
    curl_easy_setopt(_curl, CURLOPT_CAINFO, nullptr);
    curl_easy_setopt(_curl, CURLOPT_CAPATH, nullptr);
    auto trust = [](CURL*, void* context, void*) {
        check_certificates(static_cast<ssl_ctx_st*>(context));
        return CURLE_OK;
    };
    curl_easy_setopt(_curl, CURLOPT_SSL_CTX_FUNCTION, +trust);
}

void HttpTransfer::listen() {
    auto connecting = [](void* me, curl_socket_t, curlsocktype) -> int {
        static_cast<HttpTransfer*>(me)->_listener.reached(Step::CONNECTING);
        return CURL_SOCKOPT_OK;
    };
    auto connected = [](void* me, char*, char*, int, int) -> int {
        static_cast<HttpTransfer*>(me)->_listener.reached(Step::CONNECTED);
        return CURL_PREREQFUNC_OK;
    };
    auto header = [](char* line, size_t, size_t size, void* me) {
        return static_cast<HttpTransfer*>(me)->take_header({line, size});
    };
    auto body = [](char* part, size_t, size_t size, void* me) {
        return static_cast<HttpTransfer*>(me)->take_body({part, size});
    };
    curl_easy_setopt(_curl, CURLOPT_PRIVATE, this);
    curl_easy_setopt(_curl, CURLOPT_ERRORBUFFER, _problem);
    curl_easy_setopt(_curl, CURLOPT_SOCKOPTDATA, this);
    curl_easy_setopt(_curl, CURLOPT_SOCKOPTFUNCTION, +connecting);
    curl_easy_setopt(_curl, CURLOPT_PREREQDATA, this);
    curl_easy_setopt(_curl, CURLOPT_PREREQFUNCTION, +connected);
    curl_easy_setopt(_curl, CURLOPT_HEADERDATA, this);
    curl_easy_setopt(_curl, CURLOPT_HEADERFUNCTION, +header);
    curl_easy_setopt(_curl, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(_curl, CURLOPT_WRITEFUNCTION, +body);
}

size_t HttpTransfer::take_header(std::string_view line) {
    size_t size = line.size();
    _head_size += size;
    if (_head_size > MAX_HEAD) {
        return 0;
    }
    while (line.ends_with('\n') || line.ends_with('\r')) {
        line.remove_suffix(1);
    }
    if (!line.empty()) {
        _listener.take_header(line);
    } else if (status() >= 200) {
        _listener.reached(Step::ANSWERED);
    }
    return size;
}

size_t HttpTransfer::take_body(std::string_view part) {
    switch (_listener.take_body(part)) {
        case Taken::ALL:
            return part.size();
        case Taken::NOTHING_NOW:
            _paused = true;
            return CURL_WRITEFUNC_PAUSE;
        case Taken::STOP:
            break;
    }
    return 0;
}

void HttpTransfer::go_on() {
    constexpr double LONGEST_FRAME = 1;
    double before = std::exchange(_looked, real_now());
    _waited += std::min(_looked - before, LONGEST_FRAME);
    if (!_has_begun && _begins && real_now() >= *_begins && !_known_places.empty()) {
        begin();
    }
    if (_paused && _listener.has_room()) {
        _paused = false;
        curl_easy_pause(_curl, CURLPAUSE_CONT);
    }
}

void HttpTransfer::end(int result) {
    if (result == CURLE_WRITE_ERROR) {
        log_warn("broke off an answer of " + _address.host + " with status " + std::to_string(status()));
    } else if (result != CURLE_OK) {
        log_warn("request to " + _address.host +
                 " failed: " + (*_problem ? _problem : curl_easy_strerror(CURLcode(result))));
    }
    _listener.ended(error_of(result));
}

int HttpTransfer::status() const {
    long status = 0;
    curl_easy_getinfo(_curl, CURLINFO_RESPONSE_CODE, &status);
    return int(status);
}

std::optional<uint64_t> HttpTransfer::length() const {
    curl_off_t length = -1;
    curl_easy_getinfo(_curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
    return length < 0 ? std::nullopt : std::optional(uint64_t(length));
}

void poll_transfers() {
    if (running.empty()) {
        return;
    }
    for (HttpTransfer* transfer : running) {
        transfer->go_on();
    }
    for (HttpTransfer* transfer : std::vector(running)) {
        bool is_there = std::ranges::find(running, transfer) != running.end();  // whoever hears of an end may free it
        if (int problem = is_there ? transfer->problem() : CURLE_OK; problem != CURLE_OK) {
            transfer->end(problem);
        }
    }
    double end = real_now() + WORK_TIME;
    int left = 0;
    do {
        curl_multi_perform(multi(), &left);
    } while (more_is_waiting() && real_now() < end);
    while (const CURLMsg* message = curl_multi_info_read(multi(), &left)) {
        HttpTransfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);
        transfer->end(message->data.result);
    }
}

}  // namespace engine
