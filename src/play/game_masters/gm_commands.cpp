// What game masters type into the chat: "/m2c_cn ชื่อ". Everything else that begins with "/" goes on as it is.
#include "core/game_host.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "hud/chat.h"
#include "play/game_masters/game_master.h"
#include "play/game_masters/visibility.h"

#include <algorithm>
#include <map>

namespace velkor {
namespace {

// Written by hand and not drawn from COMMANDS, so a new command has to be entered in both. The
// other names /gm, /gmhelp, /move2char_cn, /m2p and /m2g work without being listed here.
constexpr std::string_view GMHELP =
    "/visible on|off|none · /m2c_cn ชื่อ · /genchar_cn ชื่อ · /move2pos mid sid x y · /move2gate n · "
    "/mob_gen mid sid [x y] · /mob_del [mid sid] · /makeitem [ชื่อ] mid sid [n] · /charinfo_cn ชื่อ · "
    "/chatblock_cn ชื่อ นาที · /kickuser_cn ชื่อ · /whisper on|off · /eventexp_begin x · /eventexp_end · "
    "/eventitem_begin x · /eventitem_end · /eventmoney_begin x · /eventmoney_end · /vk_mark โน้ต";

// One leading sign is allowed, but digits must follow: "-12" passes, "+", "12a" and an empty word
// don't. make_item tells an item's number from a player's name by this.
bool is_whole(std::string_view word) {
    std::string_view digits = word.substr(word.starts_with('-') || word.starts_with('+') ? 1 : 0);
    return !digits.empty() && std::ranges::all_of(digits, [](char c) { return is_digit(char32_t(c)); });
}

// The words behind the command; what is missing reads as 0 or as nothing.
class Words {
public:
    explicit Words(std::vector<std::string> words) : _words(std::move(words)) {}

    size_t count() const { return _words.size(); }
    std::string text(size_t i) const { return i < _words.size() ? _words[i] : std::string(); }
    int64_t number(size_t i) const { return whole_number(text(i)); }
    std::string joined() const { return join(_words, " "); }

private:
    std::vector<std::string> _words;
};

// Hooks into the chat, looks up the first word of a line in COMMANDS and runs the member found
// there with the remaining words. Nothing is kept between two lines; what lasts lies in GameMaster
// and Visibility.
class GmCommands {
public:
    explicit GmCommands(GameHost& game) : _game(game), _gm(game.part<GameMaster>()) {
        // The chat keeps a callback that holds `this`, so the object must not move and must live
        // as long as the chat may call it.
        game.chat.takers.push_back([this](std::string_view line) { return gm_chat(line); });
    }

private:
    using Command = void (GmCommands::*)(const Words&);
    static const std::map<std::string, Command, std::less<>> COMMANDS;

    // Whether the line was one.
    bool gm_chat(std::string_view line) {
        // Anybody below the level gets false even for a known command, and his line goes on like
        // other text.
        if (!_gm.is_gm() || !line.starts_with('/')) {
            return false;
        }
        std::vector<std::string> words = split_filled(trimmed(line), " ");
        // The line begins with "/", so there is a first word; a bare "/" leaves an empty name,
        // which isn't in the table. Only the command ignores case: "/M2C_CN Foe" looks up "m2c_cn"
        // and keeps "Foe" as typed.
        auto command = COMMANDS.find(lower_case(words.front()).substr(1));
        if (command == COMMANDS.end()) {
            return false;
        }
        // With the command gone, index 0 is the first argument for the handlers.
        words.erase(words.begin());
        (this->*command->second)(Words(std::move(words)));
        // True even if the handler has only explained its usage, so that a mistyped command isn't
        // passed on.
        return true;
    }

    void explain(std::string_view usage) const { _game.notices.sys_line(format("วิธีใช้: %s", usage)); }

    void help(const Words&) { _game.notices.sys_line(format("[GM] คำสั่ง: %s", GMHELP)); }

    void visible(const Words& words) {
        std::string mode = lower_case(words.text(0));
        if (mode != "on" && mode != "off" && mode != "none") {
            return explain("/visible on | off | none");
        }
        _game.part<Visibility>().gm_vis_set(mode);
    }

    // Whatever isn't "off" switches whispers on, a missing word included.
    void whisper(const Words& words) { _gm.gm_send("whisper", {{"on", lower_case(words.text(0)) != "off"}}); }

    // ---- players
    void go_to_player(const Words& words) { with_name("move2char", words, "/m2c_cn ชื่อ"); }
    void fetch_player(const Words& words) { with_name("genchar", words, "/genchar_cn ชื่อ"); }
    // Only the first word is sent as the name; words after it are ignored.
    void with_name(std::string_view operation, const Words& words, std::string_view usage) const {
        if (words.count() == 0) {
            return explain(usage);
        }
        _gm.gm_send(operation, {{"name", words.text(0)}});
    }

    void ask_about(const Words& words) {
        if (words.count() > 0) {
            _gm.ask_about(words.text(0));
            // The answer goes into GameMaster's records and not into the chat, so the line points
            // to the window.
            _game.notices.sys_line(format("[GM] ขอข้อมูล %s (ดูในหน้าต่าง GM)", words.text(0)));
        }
    }

    void silence(const Words& words) {
        // Both words are required, because missing minutes would read as 0, and 0 opens the chat
        // again.
        if (words.count() < 2) {
            return explain("/chatblock_cn ชื่อ นาที");
        }
        _gm.gm_send("chatBlock", {{"name", words.text(0)}, {"min", words.number(1)}});
    }

    void kick(const Words& words) {
        if (words.count() > 0) {
            _gm.gm_send("kick", {{"name", words.text(0)}});
        }
    }

    // ---- places
    void go_to_place(const Words& words) {
        if (words.count() < 4) {
            return explain("/move2pos mid sid x y");
        }
        _gm.gm_send(
            "move2pos",
            {{"mid", words.number(0)}, {"sid", words.number(1)}, {"x", words.number(2)}, {"y", words.number(3)}});
    }
    // Without a word this asks for gate 0.
    void go_to_gate(const Words& words) { _gm.gm_send("move2gate", {{"gate", words.number(0)}}); }
    void mark(const Words& words) { _gm.mark(words.joined()); }

    // ---- monsters and items
    void make_monster(const Words& words) {
        // A typed place counts only as a pair: with three words the lone x is ignored and his own
        // cell is used. The check below ensures that `here` is filled whenever it is read.
        std::optional<GameMaster::Spot> here = _gm.gm_cell();
        bool says_where = words.count() >= 4;
        if (words.count() < 2 || (!says_where && !here)) {
            return explain("/mob_gen mid sid [x y]");
        }
        _gm.gm_send("mobGen", {{"mid", words.number(0)},
                               {"sid", words.number(1)},
                               {"x", says_where ? words.number(2) : here->x},
                               {"y", says_where ? words.number(3) : here->y}});
    }

    void remove_monsters(const Words& words) {
        // With fewer than two words no kind is named, and a single number is ignored. The window
        // sends the same bare message to remove whatever game masters have spawned on the map.
        _gm.gm_send("mobDel",
                    words.count() >= 2 ? Record{{"mid", words.number(0)}, {"sid", words.number(1)}} : Record());
    }

    void make_item(const Words& words) {
        // The index of the first number: 1 behind a name, otherwise 0. "/makeitem Foe 12 3 5"
        // sends 12, 3 and a count of 5 to Foe; "/makeitem 12 3" makes one, without "to". A name of
        // digits alone is taken for a number.
        size_t id = words.count() > 0 && !is_whole(words.text(0)) ? 1 : 0;
        if (words.count() < id + 2) {
            return explain("/makeitem [ชื่อ] mid sid [จำนวน]");
        }
        int64_t count = words.count() > id + 2 ? words.number(id + 2) : 1;
        Record fields{{"mid", words.number(id)}, {"sid", words.number(id + 1)}, {"n", std::max<int64_t>(1, count)}};
        if (id > 0) {
            fields["to"] = words.text(0);
        }
        _gm.gm_send("makeItem", fields);
    }

    // ---- events of the whole server
    template <size_t WHICH>
    void begin_event(const Words& words) {
        // A rate below 1 is raised to 1: "/eventexp_begin 0.5" sends 1.
        _gm.gm_send(EVENTS[WHICH], {{"rate", std::max(1.0, real_number(words.text(0)))}});
    }
    template <size_t WHICH>
    void end_event(const Words&) {
        // Beginning and ending share one operation; the field, "rate" or "end", tells them apart.
        _gm.gm_send(EVENTS[WHICH], {{"end", true}});
    }
    // WHICH is an index into this list, so its order is tied to the <0>, <1> and <2> in COMMANDS.
    static constexpr std::string_view EVENTS[] = {"eventExp", "eventItem", "eventMoney"};

    GameHost& _game;
    GameMaster& _gm;
};

// Keys are in lower case and without the slash, because gm_chat looks them up in that form.
// Several names may lead to one handler.
const std::map<std::string, GmCommands::Command, std::less<>> GmCommands::COMMANDS{
    {"gm", &GmCommands::help},
    {"gmhelp", &GmCommands::help},
    {"visible", &GmCommands::visible},
    {"whisper", &GmCommands::whisper},
    {"m2c_cn", &GmCommands::go_to_player},
    {"move2char_cn", &GmCommands::go_to_player},
    {"genchar_cn", &GmCommands::fetch_player},
    {"charinfo_cn", &GmCommands::ask_about},
    {"chatblock_cn", &GmCommands::silence},
    {"kickuser_cn", &GmCommands::kick},
    {"move2pos", &GmCommands::go_to_place},
    {"m2p", &GmCommands::go_to_place},
    {"move2gate", &GmCommands::go_to_gate},
    {"m2g", &GmCommands::go_to_gate},
    {"vk_mark", &GmCommands::mark},
    {"mob_gen", &GmCommands::make_monster},
    {"mob_del", &GmCommands::remove_monsters},
    {"makeitem", &GmCommands::make_item},
    {"eventexp_begin", &GmCommands::begin_event<0>},
    {"eventexp_end", &GmCommands::end_event<0>},
    {"eventitem_begin", &GmCommands::begin_event<1>},
    {"eventitem_end", &GmCommands::end_event<1>},
    {"eventmoney_begin", &GmCommands::begin_event<2>},
    {"eventmoney_end", &GmCommands::end_event<2>},
};

const GamePart<GmCommands> MADE;

}  // namespace
}  // namespace velkor
