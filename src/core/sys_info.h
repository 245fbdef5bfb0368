// What the server tells on request about competitions, attendance, achievements and the like: its last word for each
// key.
//
//     void AttendanceWindow::opened() { sys_info.ask("att"); }           // once a frame, however many ask
//     for (const Value& task : list(sys_info.info("att"), "tasks")) ...  // empty until it has answered
//     sys_info.changed.connect(life, [this](const std::string& key) { redraw(); });
#pragma once

#include "engine/base/event.h"
#include "engine/net/dispatcher.h"

#include <map>
#include <string>

namespace velkor {

using namespace engine;

class SysInfo {
public:
    explicit SysInfo(Dispatcher& dispatcher);
    SysInfo(const SysInfo&) = delete;
    SysInfo& operator=(const SysInfo&) = delete;

    // "ctf", "arena", "att" or "act"; "char" comes without being asked for.
    void ask(const std::string& key);
    // The whole answer.
    const Record& info(std::string_view key) const { return record(_answers, key); }

    // Another character has come, of whom nothing is known.
    void forget();

    Event<const std::string&> changed;  // with its key

private:
    Record _answers;
    std::map<std::string, uint64_t> _asked;  // in which frame
    Life _life;
};

}  // namespace velkor
