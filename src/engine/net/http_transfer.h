// One exchange over HTTP, from the look-up of the name to the last byte: what requests and downloads share.
#pragma once

#include "engine/net/address.h"
#include "engine/net/headers.h"
#include "engine/net/loop.h"
#include "engine/net/net.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct curl_slist;

namespace engine {

class HttpTransfer {
public:
    struct Query {
        std::string address;
        Headers headers;
        std::optional<std::string> posted;  // the body of a POST; without one it is a GET
        double time_limit = 0;              // seconds for all of it; 0: none
        bool packed = true;                 // takes gzip and unpacks it
        bool allow_plain = false;           // also without TLS
    };
    enum class Step { CONNECTING, CONNECTED, ANSWERED };
    enum class Taken { ALL, NOTHING_NOW, STOP };

    // None of these may free the transfer, except `ended`.
    class Listener {
    public:
        // ANSWERED comes when the head of the answer is complete.
        virtual void reached(Step) {}
        // A line of the answer's head. One that begins with "HTTP/" begins a new head.
        virtual void take_header(std::string_view) {}
        virtual Taken take_body(std::string_view part) = 0;
        // After NOTHING_NOW: may the body go on?
        virtual bool has_room() const { return true; }
        virtual void ended(NetError error) = 0;

    protected:
        ~Listener() = default;
    };

    // None when it can't begin; `error` says why.
    static std::unique_ptr<HttpTransfer> start(Query query, Listener& listener, NetError& error);
    HttpTransfer(const HttpTransfer&) = delete;
    HttpTransfer& operator=(const HttpTransfer&) = delete;
    // Breaks it off.
    ~HttpTransfer();

    int status() const;
    // Of the body, as announced.
    std::optional<uint64_t> length() const;

private:
    friend void poll_transfers();

    HttpTransfer(Query query, Address address, Listener& listener);
    void set_up();
    void listen();
    void find_host();
    // With the addresses that are known by now.
    void begin();
    // Why it ends by itself; 0 while it may go on.
    int problem() const;
    size_t take_header(std::string_view line);
    size_t take_body(std::string_view part);
    void go_on();
    void end(int result);

    Query _query;
    Address _address;
    Listener& _listener;
    void* _curl;
    curl_slist* _lines = nullptr;
    double _looked;  // at the clock last: what this program sleeps between two frames doesn't count as waiting
    double _waited = 0;
    // ---- until it begins; times are those of `real_now()`
    std::shared_ptr<HttpTransfer*> _self;  // for who looks up the host: null when this is gone
    curl_slist* _places = nullptr;
    std::string _known_places;
    std::optional<double> _begins;  // once the host was found, or can't be
    bool _has_begun = false;
    char _problem[256] = "";
    size_t _head_size = 0;
    bool _paused = false;
    Counted _open{open_connections};
};

}  // namespace engine
