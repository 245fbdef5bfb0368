// What a player reads out when something is missing on his device: versions, skills that went unanswered, and whether
// things, pets and the own clothes are there. It changes nothing.
//
//     diagnostics.pack_status = [this](std::string_view id) { return updater.queue.pack_status(id); };
//     label.set_text(diagnostics.fx_diag());                       // two lines, in Thai
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace velkor {

class Settings;
class World;
struct CurrentWorld;

class Diagnostics {
public:
    Diagnostics(const CurrentWorld& now, const Settings& settings) : _now(now), _settings(settings) {}

    std::string fx_diag();
    // Its second line. It looks through files and models, so it does that every two seconds at most.
    const std::string& sys_check();

    // How far the download of a pack is.
    std::function<std::string(std::string_view pack)> pack_status = [](std::string_view) { return std::string("?"); };
    // Whether the own character is a game master who can't be seen, in bits of messages.
    std::function<int64_t()> vis_me = [] { return 0; };

private:
    std::string clothes(const World& world) const;

    const CurrentWorld& _now;
    const Settings& _settings;
    std::string _checked;
    double _checked_at = 0;
};

}  // namespace velkor
