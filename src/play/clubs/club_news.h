// What the server tells of the own club beyond its name and members: its history, who is online, what happened lately,
// and whether it is about to be dissolved.
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <cstdint>
#include <string>
#include <vector>

namespace velkor {

class ClubNews {
public:
    explicit ClubNews(GameHost& game);

    struct LogEntry {
        int64_t n, at;
        std::string text;
    };
    // The newest first.
    std::vector<LogEntry> logs() const;
    void log_req() const;

    Record cinfo;     // "org", when it was founded, and "w", "l", "d", its wars
    Record cex;       // "at" and "by": who wrote the notice, and when
    int64_t dis = 0;  // when the club ends; 0 as long as nobody wants that

private:
    void take_info(const Value& m);
    void take_more(const Value& m);
    void take_end(const Value& m);
    void take_master(const Value& m);
    void take_online(const Value& m);
    void come_or_go(const Value& m, bool comes);
    void take_log(const Value& m);
    void take_notice(const Value& m);
    void take_nick(const Value& m);
    void take_end_fb(const Value& m);
    void ask_to_lead(const Value& m);
    void take_new_leader(const Value& m);

    void set_end(int64_t at);
    void set_master(const Value& m);

    GameHost& _game;
    std::vector<LogEntry> _logs;
    Life _life;
};

}  // namespace velkor
