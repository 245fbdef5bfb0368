// Packets of the game's servers with whatever is in the bytes, while the windows that show them are open. Run it from the
// project's folder, and give it a folder with some thousand files of 1500 random bytes: by itself it makes short ones.
#include "app_core/app.h"
#include "app_core/current_world.h"
#include "app_core/net.h"
#include "app_core/own_character.h"
#include "app_core/screens.h"
#include "engine/app/app.h"
#include "engine/base/bytes.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"
#include "hud/hud_actions.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <filesystem>

namespace velkor {
namespace {

constexpr const char* NAMES[] = {"ACTIVITY_CHANGE_BADGE_FB",
                                 "ACTIVITY_COMPLETED",
                                 "ACTIVITY_COMPLETED_FF",
                                 "ACTIVITY_NOTIFY_COMPLETED",
                                 "ACTIVITY_NOTIFY_COMPLETED_FF",
                                 "ACTIVITY_REWARD_BADGE_SYNC",
                                 "ACTIVITY_REWARD_POINT_SYNC",
                                 "ACTIVITY_UPDATE_COMPLETED",
                                 "ACTIVITY_UPDATE_VALUE",
                                 "ATTENDANCE_RESET_FAC",
                                 "ATTENDANCE_SYNC_FAC",
                                 "ATTENDANCE_TAKEREWARD_FB",
                                 "ATTENDANCE_TASK_COMPLETED_FC",
                                 "ATTENDANCE_TASK_UPDATE_FC",
                                 "CLUB_CD_CERTIFY_ING_BRD",
                                 "CTF_CROW_AUTHED",
                                 "CTF_DONE_AF_AC",
                                 "CTF_JOIN_RESULT_AC",
                                 "CTF_MOVESTATE_BY_GM_CA_FB",
                                 "CTF_NEXT_READY_TIME",
                                 "CTF_RANKING_FAC",
                                 "CTF_READY_AC",
                                 "CTF_REWARD_FC",
                                 "CTF_REWARD_INFO",
                                 "CTF_START_2ALL_AC",
                                 "CTF_START_2PLAYERS_FC",
                                 "CTF_STATISTICS_FC",
                                 "CTF_STOP_AC",
                                 "CTF_SYNC_STATUS_AC",
                                 "CTF_UPDATE_PLAYERS_VECTOR_FC",
                                 "CTF_UPDATE_QUEUE_AC",
                                 "CTF_WARNING4DROP_FC",
                                 "GCTRL_CLUB_ARENA_END_BRD",
                                 "GCTRL_CLUB_ARENA_MYRANK_UPDATE",
                                 "GCTRL_CLUB_ARENA_RANKING_UPDATE",
                                 "GCTRL_CLUB_ARENA_REMAIN_BRD",
                                 "GCTRL_CLUB_ARENA_START_BRD",
                                 "GCTRL_CLUB_CD_CERTIFY_BRD",
                                 "GCTRL_CLUB_CD_CERTIFY_FB",
                                 "GCTRL_CLUB_GUID_BATTLE_END_BRD",
                                 "GCTRL_CLUB_GUID_BATTLE_REMAIN_BRD",
                                 "GCTRL_CLUB_GUID_BATTLE_START_BRD",
                                 "GCTRL_DROP_SUMMON",
                                 "GCTRL_FAILED_DROP_SUMMON",
                                 "GCTRL_INSTANCE_CONTENTS",
                                 "GCTRL_INSTANCE_CONTENTS_MSGPACK",
                                 "GCTRL_INSTANCE_SYSTEM_MSGPACK",
                                 "GCTRL_MATCHING_MSGPACK_SYSTEM",
                                 "GCTRL_MATCHING_SYSTEM",
                                 "GCTRL_MATCHING_UPDATE_JOIN_COUNT_AC",
                                 "GCTRL_SERVER_CLUB_ARENA_INFO",
                                 "GCTRL_SUMMON_ATTACK",
                                 "GCTRL_SUMMON_ATTACK_AVOID",
                                 "GCTRL_SUMMON_ATTACK_DAMAGE",
                                 "GCTRL_SUMMON_GOTO",
                                 "GCTRL_SUMMON_SKILL",
                                 "GCTRL_SUMMON_UPDATE_STATE",
                                 "PVE_ENTRANCE_ACK_AC",
                                 "PVE_ENTRANCE_CONFIRM_ACK_AC",
                                 "PVE_ENTRANCE_STATE_FC",
                                 "PVE_MAPTABLE_ACK_AC",
                                 "PVE_MSG_START_STAGE_FC",
                                 "PVE_REMOVE_INDUN_AC",
                                 "PVE_STAGE_RESULT_FC",
                                 "PVE_STAGE_STATE_FC",
                                 "REQ_USE_SUMMON_FB",
                                 "TITLE_NOTIFY_CHANGE"};
constexpr std::array<const char*, 5> WINDOWS{"COMP", "PVE", "ATTEND", "RECORD", "TITLE"};

class Input {
public:
    explicit Input(std::string_view bytes) : _rest(bytes) {}

    bool empty() const { return _rest.empty(); }
    uint8_t byte() { return uint8_t(take(1).empty() ? 0 : _taken[0]); }
    std::string_view take(size_t count) {
        _taken = _rest.substr(0, count);
        _rest.remove_prefix(_taken.size());
        return _taken;
    }
    // Small numbers are the ones that mean something.
    Value value(int depth = 0) {
        constexpr int DEEPEST = 3;
        uint8_t kind = byte();
        switch (kind % (depth < DEEPEST ? 9 : 6)) {
            case 0:
                return nullptr;
            case 1:
                return s32_at(take(4), 0);
            case 2:
                return double(f32_at(take(4), 0));
            case 3:
                return Value{{"hex", to_hex(take(byte() % 40))}};
            case 4:
                return kind % 2 == 0;
            case 5:
                return byte() % 30;
            case 6:
                return Value{{"value", value(depth + 1)}};
            default:
                return many(kind % 12, depth + 1);
        }
    }

private:
    List many(int count, int depth) {
        List all;
        while (count-- > 0) {
            all.push_back(value(depth));
        }
        return all;
    }

    std::string_view _rest, _taken;
};

void pass(double seconds) {
    step_clock(seconds);
    Timers::main().run();
    Ui::main().lay_out();
    Tree::main().end_frame();
}

App& game() {
    // Never freed: at the end of the process nobody is left whom it needs.
    static engine::App& program =
        *new engine::App({.packaged = {"build/dev/packaged", "build/dev/assets"},
                          .user_folder = std::filesystem::temp_directory_path() / "fuzz_packets",
                          .headless = true});
    static App* app = nullptr;
    if (!app) {
        app = &Tree::main().root().add<App>(program);
        Ui::main().resize({1600, 720});
        app->start();
        app->own_character.arrived.disconnect_all();  // no world is entered
        app->screens.show(Screen::GAME);
        app->now.in_world = true;
        net().test_sink = [](const Value&) {};
    }
    return *app;
}

void say(App& app, Input& input) {
    Record m{{"t", "sys"}, {"name", std::string("NET_MSG_") + NAMES[input.byte() % std::size(NAMES)]}};
    uint8_t how = input.byte();
    if (how % 2 == 0) {
        m["mp"] = input.value();
    } else {
        m["hex"] = to_hex(input.take(how));
    }
    if (how % 8 == 7) {
        m["replay"] = true;
    }
    app.dispatcher.take(m);
}

void play(Input input) {
    App& app = game();
    app.own_character.me = {{"id", 7}, {"name", "ลม"}, {"school", 1}, {"level", 9}, {"map", {input.byte(), 0}}};
    app.hud_actions.open(WINDOWS[input.byte() % WINDOWS.size()]);
    while (!input.empty()) {
        say(app, input);
        pass(0.02);
    }
    pass(1.1);
    app.winl.close();
    app.own_character.replaced();
    pass(0.02);
}

}  // namespace
}  // namespace velkor

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    return std::freopen("/dev/null", "w", stdout) ? 0 : 1;  // the log
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    velkor::play(velkor::Input({reinterpret_cast<const char*>(data), size}));
    return 0;
}
