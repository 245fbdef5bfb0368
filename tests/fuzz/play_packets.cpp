// Feeds the whole game with packets of the game's servers, whatever is in them. An input is a row of packets: which one
// (of all that the game takes), how it comes, how long it is, and its body, bytes or values. None may crash the game,
// and none may leave more records behind than it had room for. Give it a folder with some thousand files of random
// bytes: by itself it makes short ones.
#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/base/bytes.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "lobby/screens.h"
#include "play/events/club_arena/arena_rank_window.h"
#include "play/events/club_arena/club_arena.h"
#include "play/events/comp_tab.h"
#include "play/events/land_war/land_war.h"
#include "play/events/match/match_results.h"
#include "play/events/match/matches.h"
#include "play/events/records/attendance.h"
#include "play/events/records/titles.h"
#include "play/events/school_war/base_war_result_window.h"
#include "play/events/school_war/base_war_results.h"
#include "play/events/score_board.h"
#include "whole_game.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"

#include <fuzzer/FuzzedDataProvider.h>
#include <array>
#include <cstdio>
#include <cstdlib>

namespace velkor {
namespace {

// Keeps one game running through all inputs and feeds it packets made from their bytes. For each
// input `play` opens a window, then builds a packet, hands it to the dispatcher and compares the
// number of kept records before and after with what the packet had room for. Between packets a
// frame may pass. When the bytes are used up, scores, tabs and windows are shown with all that has
// gathered, and the character is replaced before the next input.
struct Game : WholeGame {
    std::vector<std::pair<std::string, std::optional<int64_t>>> packets;

    Game() {
        app.own_character.arrived.disconnect_all();  // no world is entered
        app.screens.show(Screen::GAME);
        app.now.in_world = true;
        app.own_character.write(
            {{"id", 7}, {"gaea", 70}, {"name", "ลม"}, {"school", 1}, {"level", 9}, {"map", {180, 0}}});
        // Each name is listed once without a kind and once with each of its kinds: a name with
        // kinds 1 and 2 makes three entries.
        for (const auto& [name, kinds] : app.part<Relayed>().names()) {
            packets.emplace_back(name, std::nullopt);
            for (int64_t kind : kinds) {
                packets.emplace_back(name, kind);
            }
        }
    }

    void pass(double seconds) {
        // The clock moves first, so that timers due within these seconds run now, and the layout
        // then sees what they changed.
        step_clock(seconds);
        Timers::main().run();
        Ui::main().lay_out();
        Tree::main().end_frame();
    }

    // All that packets add to.
    size_t kept() {
        // Only the difference between two calls matters. Whatever else packets can add to has to
        // be counted here, or its growth goes unnoticed.
        const auto& war = app.part<BaseWarResults>();
        const auto& arena = app.part<ClubArena>();
        const auto& results = app.part<MatchResults>().last;
        size_t count = war.top.size() + war.buffs.size() + (war.result ? war.result->lines.size() : 0) +
                       app.part<BaseWar>().allies.size() + arena.clubs.size() + arena.places().size() +
                       arena.news.ranks.size() + app.part<LandWar>().areas.size() +
                       app.part<Matches>().like({""}).size() + app.part<Attendance>().tasks().size() +
                       app.part<Titles>().owned().size();
        // A table counts as one record besides its rows: two tables with 3 and 5 rows make 10.
        // Without results the loop runs over an empty list.
        for (const MatchResults::Table& table : results ? results->tables : std::vector<MatchResults::Table>()) {
            count += 1 + table.rows.size();
        }
        return count;
    }
};

Value any_value(FuzzedDataProvider& from, int depth = 0) {
    // LIST has to stay last: at the greatest depth the range ends at BYTES, which is what stops
    // the nesting.
    enum { NOTHING, TRUTH, SMALL, LARGE, REAL, WORDS, BYTES, LIST };
    constexpr int DEEPEST = 5, MOST = 24;
    // With no bytes left the provider returns the lowest value, so the rest of a value becomes
    // null and lists come out empty.
    switch (from.ConsumeIntegralInRange<int>(0, depth < DEEPEST ? LIST : BYTES)) {
        case TRUTH:
            return from.ConsumeBool();
        case SMALL:
            return from.ConsumeIntegralInRange<int>(-1, 30);
        case LARGE:
            return from.ConsumeIntegral<int64_t>();
        case REAL:
            return from.ConsumeFloatingPointInRange<double>(-1e300, 1e300);
        case WORDS:
            return Value(from.ConsumeRandomLengthString(40));
        case BYTES:
            // A record with the field "hex", as `any_packet` also writes a body of bytes.
            return {{"hex", to_hex(from.ConsumeRandomLengthString(40))}};
        case LIST: {
            List all;
            for (int count = from.ConsumeIntegralInRange<int>(0, MOST); count > 0; --count) {
                all.push_back(any_value(from, depth + 1));
            }
            return all;
        }
        default:
            return nullptr;
    }
}

// How many records may be in it: none is shorter than this.
size_t room_in(const Value& message) {
    constexpr size_t SHORTEST = 8;
    if (const Value& body = at(message, "mp"); !body.is_null()) {
        // A generous limit: one record for each character of the JSON.
        return write_json(body).size();
    }
    // Two digits are a byte: 80 digits are 40 bytes, which have room for 5 records.
    return text(message, "hex").size() / 2 / SHORTEST;
}

Value any_packet(Game& game, FuzzedDataProvider& from) {
    // There must be at least one packet, or the upper end would wrap around.
    const auto& [name, kind] = game.packets[from.ConsumeIntegralInRange<size_t>(0, game.packets.size() - 1)];
    Record m{{"t", "sys"}, {"name", name}};
    if (from.ConsumeBool()) {
        m["replay"] = true;
    }
    if (from.ConsumeBool()) {
        Value body = any_value(from);
        if (kind && body.is_array() && !body.as_array().empty()) {
            // The kind takes the first place in a list, so that the body can pass for one of that
            // kind. Other bodies stay as they were drawn.
            body.as_array()[0] = *kind;
        }
        m["mp"] = std::move(body);
    } else {
        constexpr size_t LONGEST = 3000;
        // Eight zero bytes, followed by four for the kind if there is one; what the input gives
        // comes after them.
        std::string start = std::string(8, '\0') + (kind ? u32_bytes(uint32_t(*kind)) : "");
        // The limit is only the most: the provider may end the string earlier, at a mark in the
        // input.
        m["hex"] = to_hex(start + from.ConsumeRandomLengthString(LONGEST));
    }
    return m;
}

void play(FuzzedDataProvider from) {
    constexpr double A_FRAME = 0.02;
    constexpr std::array<std::string_view, 5> WINDOWS = {"COMP", "PVE", "ATTEND", "RECORD", "TITLE"};
    // Made with the first input and kept, so what an input leaves in the game can matter to later
    // ones.
    static Game game;
    // The result is used unchecked, here and below, so each name in WINDOWS must be that of a menu
    // entry.
    MenuEntry::find(WINDOWS[from.ConsumeIntegralInRange<size_t>(0, WINDOWS.size() - 1)])->act(game.app);
    // Each packet takes at least one byte for its yes-or-no choices, so the loop ends.
    while (from.remaining_bytes() > 0) {
        Value packet = any_packet(game, from);
        // Counted right before and after `take`, with no frame between, so that timers can't add
        // to the difference.
        size_t before = game.kept();
        game.app.dispatcher.take(packet);
        // Added rather than subtracted: a packet may also shorten the lists, and an unsigned
        // difference would then be huge.
        if (game.kept() > before + room_in(packet)) {
            std::fprintf(stderr, "%zu records out of %s\n", game.kept() - before, write_json(packet).c_str());
            std::abort();
        }
        // Without a frame, the next packet meets a game that has not yet laid out the last one.
        if (from.ConsumeBool()) {
            game.pass(A_FRAME);
        }
    }
    // All of it is shown.
    for (const Scores* scores : Scores::all()) {
        scores->write(game.app);
    }
    for (const CompTab* tab : CompTab::all()) {
        open_competitions(game.app, tab->key);
        game.pass(A_FRAME);
    }
    for (std::string_view key : WINDOWS) {
        MenuEntry::find(key)->act(game.app);
        // A frame after each window, so that each is laid out before the next one is opened.
        game.pass(A_FRAME);
    }
    game.app.part<MatchResults>().open();
    game.pass(A_FRAME);
    game.app.winl.open(game.app.part<ArenaRankWindow>());
    game.pass(A_FRAME);
    game.app.winl.open(game.app.part<BaseWarResultWindow>());
    game.pass(A_FRAME);
    game.app.winl.leave_world();
    game.app.own_character.replaced();
    // A whole second instead of a frame: timers due within it run before the next input comes to
    // the same game.
    game.pass(1);
}

}  // namespace
}  // namespace velkor

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    // Only stdout is silenced; the report that `play` writes before it aborts goes to stderr.
    return std::freopen("/dev/null", "w", stdout) ? 0 : 1;  // the log
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    velkor::play({data, size});
    return 0;
}
