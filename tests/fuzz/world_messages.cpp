// Plays while the server sends whatever it likes: in a real world, with windows open and buttons pressed. Nothing may
// crash the game, fill its memory, or leave the player where he can't go on. A row of messages is a text, see
// odd_rows.h, and tests/data/world/messages has some to begin with:
//
//     tools/build release assets
//     tools/configure build/fuzz fuzz
//     ninja -C build/fuzz fuzz_world_messages
//     build/fuzz/fuzz_world_messages -max_len=200000 -timeout=60 -rss_limit_mb=4000 NEW_ROWS tests/data/world/messages
//
// All rows since the player came into the world lie in `rows_since_entry` in the current folder: what broke may have
// begun long before. Given as one file to a new run, they do the same again.
#include "core/current_world.h"
#include "core/own_character.h"
#include "core/settings.h"
#include "engine/base/message_memory.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/button.h"
#include "engine/ui/hand.h"
#include "engine/ui/text_input.h"
#include "lobby/screens.h"
#include "odd_rows.h"
#include "play/help/notice_board.h"
#include "service/replies.h"
#include "whole_game.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/world.h"

#include <cstdio>
#include <cstdlib>

namespace engine {

// What a dispatcher hands out. Only fuzzers want to know, so it is no function of its own.
template <auto TYPES, auto WATCHED>
struct DispatcherKey {
    friend std::vector<std::string> types_of(const Dispatcher& dispatcher) {
        std::vector<std::string> all;
        for (const auto* heard : {&(dispatcher.*TYPES), &(dispatcher.*WATCHED)}) {
            for (const auto& [type, event] : *heard) {
                if (event.heard()) {
                    all.push_back(type);
                }
            }
        }
        return all;
    }
};
template struct DispatcherKey<&Dispatcher::_types, &Dispatcher::_watched>;
std::vector<std::string> types_of(const Dispatcher& dispatcher);

}  // namespace engine

namespace velkor {
namespace {

constexpr const char* NEWCOMER = R"({"t": "me", "gaea": 1, "id": 101, "cls": 1, "name": "ลม", "level": 50, "school": 1,
    "pos": [590, 0, -60], "map": [1, 0], "hp": [310, 400], "mp": [80, 120], "sp": [50, 60], "exp": [900, 1565],
    "puton": {}, "money": 100000})";
constexpr const char* HISTORY = "rows_since_entry";

[[noreturn]] void give_up(std::string_view why) {
    std::fprintf(stderr, "%.*s; on the screen:\n%s\n", int(why.size()), why.data(), Hand::screen_text().c_str());
    std::abort();
}

class Player : WholeGame {
public:
    Player() {
        app.part<NoticeBoard>().asked = true;
        set(app.settings.stg, "bgm", 0);  // nobody ends this game, and music would play on while the process ends
        enter();
    }

    void live(const OddRows::Row& row, std::set<std::string>& endings) {
        constexpr int LONGEST_AWAY = 10;
        int away = 0;
        for (const Value& line : row) {
            away = app.now.in_world ? 0 : away + 1;
            if (away > LONGEST_AWAY && !wait_for_world()) {
                enter();
            }
            if (line.is_object()) {
                hear(write_json(line));
                if (away == 0 && !app.now.in_world) {
                    endings.insert(OddRows::type_of(line));
                }
            } else if (line.is_string()) {
                open(as_text(line));
            } else if (line.is_array()) {
                press(as_integer(at(line, size_t(0))));
            } else {
                pass(std::clamp(as_real(line), 0.0, 60.0));
            }
        }
        pass(0.1);
    }

    // Whatever happened, he can go on.
    void come_back() {
        be_in_world();
        for (int left = 100; app.winl.go_back(); --left) {
            if (left == 0) {
                give_up("a window can't be left");
            }
            if (left % 10 == 0) {
                press(left / 10);  // some want an answer
            }
            pass(0.02);
        }
        constexpr double LONGEST_HOLD = 130;
        if (!walks()) {
            pass(LONGEST_HOLD);
            if (!walks()) {
                enter();
                if (!walks()) {
                    give_up("the player can't walk");
                }
            }
        }
        constexpr size_t MOST = 60000;
        if (size_t count = Tree::main().root().all<Node>().size(); count > MOST) {
            give_up(format("there are %d nodes", count));
        }
        be_in_world();
    }

    void enter() {
        hear(NEWCOMER);
        if (!wait_for_world()) {
            give_up("no way into the world");
        }
    }

    // What somebody listens to.
    std::vector<std::string> types() {
        std::vector<std::string> all = types_of(app.dispatcher);
        auto add = [&all](std::string_view family, const Dispatcher& dispatcher) {
            for (const std::string& type : types_of(dispatcher)) {
                all.push_back(std::string(family) + type);
            }
        };
        add("", app.now.world->events);
        add("x42/", app.replies.x42);
        add("x43/", app.replies.x43);
        add("x44/", app.replies.x44);
        add("x45/", app.replies.x45);
        add("sys/", app.replies.packets);
        return all;
    }

private:
    void hear(std::string_view json) {
        if (std::optional<Value> message = _messages.parse(json)) {
            AskedFields::type = OddRows::type_of(*message);
            net().ev(*message);
            AskedFields::type.clear();
        }
    }

    void frame() {
        _messages.clear();
        program.step();
    }
    void pass(double seconds) {
        constexpr double LONG = 0.5;
        constexpr int FEW_FRAMES = 5;
        program.set_frame_cap(seconds > LONG ? FEW_FRAMES : 0);
        for (double end = now() + seconds; now() < end;) {
            frame();
        }
    }
    // False when he is on one of the pages before the game.
    bool wait_for_world() {
        constexpr double PATIENCE = 60;
        double end = real_now() + PATIENCE;
        do {
            frame();
            if (real_now() > end) {
                give_up("the world never comes");
            }
        } while (app.screens.shown() == Screen::LOADING);
        return app.now.in_world && app.screens.shown() == Screen::GAME;
    }

    void be_in_world() {
        if (!wait_for_world()) {
            enter();
        }
    }

    // In one of four directions.
    bool walks() {
        be_in_world();
        hear(R"({"t": "pmCloseFb", "fb": 1})");  // he may have opened a shop
        Vec3 before = app.now.world->actors.player->position();
        for (Vec2 way : {Vec2{0, -1}, {1, 0}, {0, 1}, {-1, 0}}) {
            app.now.world->host.steering_keys = [way] { return way; };
            pass(0.2);
            if (!app.now.shown()) {
                return false;
            }
            app.now.world->host.steering_keys = [] { return Vec2{}; };
            float moved = length(app.now.world->actors.player->position() - before);
            if (moved > 1 && std::isfinite(moved)) {
                return true;
            }
        }
        return false;
    }

    void open(std::string_view entry) {
        if (const MenuEntry* found = MenuEntry::find(entry); found && app.now.in_world) {
            found->act(app);
            frame();
        }
    }

    // One of those that a finger reaches, with something written into each field.
    void press(int64_t which) {
        Control& screen = Ui::main().root();
        Ui::main().lay_out();
        std::vector<Button*> buttons = screen.all<Button>();
        std::erase_if(buttons, [](Button* button) {
            Control* met = Ui::main().at(button->screen_rect().centre());
            return !button->visible_in_tree() || !met || !(met == button || met->below(*button));
        });
        if (buttons.empty()) {
            return;
        }
        for (TextInput* field : screen.all<TextInput>()) {
            if (field->text().empty()) {
                field->set_text("7");
            }
        }
        // The uppermost are the last ones.
        buttons[buttons.size() - 1 - size_t(which) % buttons.size()]->press();
        frame();
    }

    MessageMemory _messages;
};

OddRows& odd() {
    static OddRows& it = *new OddRows;
    return it;
}

OddRows::Row row_of(std::string_view text) {
    OddRows::Row row;
    for (const std::string& line : split(text, "\n")) {
        if (std::optional<Value> value = parse_json(line)) {
            row.push_back(std::move(*value));
        }
    }
    return row;
}

void note(std::string_view row, bool first) {
    if (std::FILE* file = std::fopen(HISTORY, first ? "w" : "a")) {
        std::fwrite(row.data(), 1, row.size(), file);
        std::fclose(file);
    }
}

void play(std::string_view text) {
    constexpr int ROWS_IN_A_WORLD = 200;
    static Player& player = *new Player;
    static int count = 0;
    bool is_new = count++ % ROWS_IN_A_WORLD == 0;
    if (is_new) {
        player.enter();
    }
    note(text, is_new);
    OddRows::Row row = row_of(text);
    for (const Value& line : row) {
        if (line.is_object()) {
            odd().learn(line);
        }
    }
    player.live(row, odd().endings);
    player.come_back();
    odd().types = player.types();
}

}  // namespace
}  // namespace velkor

// The driver has its things until the process ends.
extern "C" const char* __lsan_default_suppressions() { return "leak:swrast_dri.so"; }
extern "C" const char* __lsan_default_options() { return "print_suppressions=0"; }

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    setenv("GALLIUM_NOOP", "true", 0);  // nobody looks
    // With a thread of its own, a driver that does nothing writes beyond its memory.
    setenv("GALLIUM_THREAD", "0", 0);
    setenv("VK_HOST", "localhost:1", 1);  // nobody is there
    setenv("VK_WEB", "localhost:1", 1);
    for (const velkor::MenuEntry* entry : velkor::MenuEntry::all()) {
        if (entry->key != "QUIT" && entry->key != "CHANNEL") {
            velkor::odd().entries.emplace_back(entry->key);
        }
    }
    return std::freopen("/dev/null", "w", stdout) ? 0 : 1;  // the log
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    velkor::play({reinterpret_cast<const char*>(data), size});
    return 0;
}

extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t most, unsigned seed) {
    using namespace velkor;
    OddRows::Row row = row_of({reinterpret_cast<const char*>(data), size});
    odd().change(row, seed);
    std::string text;
    for (const Value& line : row) {
        std::string json = write_json(line) + "\n";
        if (text.size() + json.size() <= most) {
            text += json;
        }
    }
    std::ranges::copy(text, data);
    return text.size();
}
