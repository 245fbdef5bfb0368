// A player in a hurry taps everything twice, on good lines and on slow ones. He must end up with what a patient one has
// who taps once. Both go the same way through the windows: what they tap is drawn by a seed, so that what goes wrong
// goes wrong again. `VK_WALKS=500 VK_FIRST_WALK=7` goes so many ways, beginning with that one.
#include "../app/on_the_green.h"
#include "../tools/gateway/caller.h"
#include "engine/base/text.h"
#include "engine/base/workers.h"
#include "engine/files/tables.h"
#include "engine/os/device.h"
#include "engine/ui/text_input.h"
#include "gateway/characters.h"
#include "hud/hud_actions.h"
#include "items/id.h"
#include "items/item_db.h"
#include "items/item_grid.h"
#include "world/actors.h"
#include "world/world.h"

#include <cstdlib>
#include <map>
#include <random>
#include <regex>
#include <thread>

namespace velkor {
namespace {

using Way = std::vector<std::string>;

struct Hurry {
    double delay;  // of the line
    double again;  // when the second tap follows
};
// On the slowest line one taps again because nothing seems to happen.
constexpr double QUICK = 0.12;
constexpr Hurry HURRIES[] = {{0, 0.06}, {0.02, QUICK}, {0.05, 0.25}, {0.2, 0.4}, {0.5, QUICK}, {0.9, 0.25}, {1.2, 0.6}};

// Of everything that does something there are a few, each time something else lies on top, and there are points to give
// out.
Record rich_character(Record character, uint64_t seed) {
    constexpr size_t COLUMNS = 6, IN_SIGHT = 28;
    List& bag = gateway::list_in(character, "bag");
    std::shuffle(bag.begin(), bag.end(), std::mt19937_64{seed});
    bag.resize(std::min(bag.size(), IN_SIGHT));
    for (size_t i = 0; i < bag.size(); ++i) {
        Record& item = bag[i].as_object();
        item["x"] = int64_t(i % COLUMNS);
        item["y"] = int64_t(i / COLUMNS);
        item["n"] = 5;
    }
    character["statPoint"] = character["skillPoint"] = 20;
    character["money"] = 1'000'000;
    return character;
}

// Before the villager with whom the way begins, or else where nobody is near who would ask something.
void put_at_start(Record& character, const std::string& beginning) {
    character["map"] = {2, 0};
    character["pos"] = {0, 0, -800};
    for (const auto& [map, creatures] : tables().record("data/crowpos.json")) {
        if (const Value& spot = at(at(creatures, beginning), size_t(0)); spot.is_array()) {
            character["map"] = Id::from_key(map).pair();
            character["pos"] = {at(spot, size_t(0)), 0, at(spot, 1)};
        }
    }
}

// In a world that stands still: what lies there isn't tapped.
struct Walker : Played {
    gateway::TestGateway& gateway;
    Record& character;
    const Hurry hurry;
    std::map<std::string, int64_t> villagers;  // their numbers, by kind

    Walker(gateway::TestGateway& at, Record& own, Hurry how) : gateway(at), character(own), hurry(how) {
        enter();
        gateway.player("lom")->line.trouble.delay = hurry.delay;
    }
    // The next one begins with what the server has kept of this one.
    ~Walker() {
        net().close();
        wait_until([this] { return !gateway.player("lom"); });
    }
    void TestBody() override {}

    static void pass(double length) {
        // The frame that begins last is that of the next touch.
        for (double end = now() + length; now() < end; step_clock(1.0 / 60)) {
            poll_net();
            finish_background_work();
            Timers::main().run();
            Tree::main().root().first<App>()->winl.tick();
            Ui::main().lay_out();
            Tree::main().end_frame();
            std::this_thread::sleep_for(std::chrono::microseconds(50));  // frames are quicker than sockets
        }
    }

    // The clock runs ahead of sockets and other threads, so nothing that they do may be waited for by it.
    template <class Condition>
    static void wait_until(Condition is_so) {
        constexpr double NEVER = 120;
        for (double end = real_now() + NEVER; !is_so(); pass(0.01)) {
            ASSERT_LT(real_now(), end) << screen();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    void enter() {
        bool is_there = false;
        Life life;
        net().ev.connect(life, [&](const Value& m) {
            if (text(m, "t") == "chars") {
                net().send({{"c", "join"}, {"id", character["id"]}, {"pass2", ""}});
            }
            if (text(m, "t") == "crow") {
                villagers[Id::from(at(m, "cid")).key()] = integer(m, "gid");
            }
            is_there |= text(m, "t") == "inven";
        });
        life.start([]() -> Task<> {
            while (!(co_await net().login("lom", "lom")).ok) {
                co_await next_frame();
            }
            net().want_ch = 1;
            net().pick = false;
            net().connect_gw();
        }());
        wait_until([&] { return is_there; });
        net().send({{"c", "landin"}});
        app.screens.show(Screen::GAME);
        pass(0.5);
    }
    void begin(const std::string& with) {
        World& world = enter_green(app);
        world.set_updating(false);
        auto villager = villagers.find(with);
        if (villager == villagers.end()) {
            return app.hud_actions.open(with);
        }
        app.now.npc_near = &world.actors.make_actor(Actor::NPC, villager->second);
        app.now.npc_near->cid = with;
        Id kind = Id::from_key(with);
        net().send({{"c", "npc"}, {"id", villager->second}, {"mid", kind.main}, {"sid", kind.sub}});
    }

    // ---- what can be tapped

    struct Target {
        std::string name;
        Vec2 place;
        std::optional<BoxKind> kind = {};
        bool knows_two_taps = false;  // they use it, buy it or sell it
    };
    static void add(std::vector<Target>& all, Target target, const Control& control) {
        const Control* top = Ui::main().at(target.place);
        bool leaves = target.name == "close" || target.name == "ปิด";
        if (top && (top == &control || top->below(control)) && !leaves) {
            all.push_back(std::move(target));
        }
    }
    static std::vector<Target> buttons() {
        std::vector<Target> all;
        for (const KitButton* button : Ui::main().root().find("windows")->all<KitButton>()) {
            if (button->visible_in_tree() && !button->disabled()) {
                std::string name = button->name.empty() ? button->text() : button->name;
                add(all, {std::move(name), button->screen_rect().centre(), button->kind()}, *button);
            }
        }
        return all;
    }
    static std::vector<Target> things() {
        std::vector<Target> all;
        for (const ItemGrid* grid : Ui::main().root().find("windows")->all<ItemGrid>()) {
            bool knows_two_taps =
                grid->name.starts_with("bag ") || grid->name.starts_with("goods ") || grid->name == "belongings";
            for (int i = 0; i < int(grid->cells().size()); ++i) {
                if (grid->cells()[size_t(i)].id) {
                    add(all, {format("%s #%d", grid->name, i), grid->cell_on_screen(i).centre(), {}, knows_two_taps},
                        *grid);
                }
            }
        }
        return all;
    }

    // ---- tapping it

    static std::optional<Target> find(std::string_view name) {
        for (const std::vector<Target>& all : {buttons(), things()}) {
            if (auto found = std::ranges::find(all, name, &Target::name); found != all.end()) {
                return *found;
            }
        }
        return std::nullopt;
    }
    static void tap(const Target& target) {
        for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
            Ui::main().take_input({Touch{.phase = phase, .position = target.place}, now()});
            pass(0.02);
        }
    }
    void tap_again(const Target& target) const {
        pass(hurry.again);
        std::optional<Target> there = find(target.name);
        if (hurry.again <= QUICK || (there && there->place == target.place)) {
            tap(target);
        }
    }

    // Mostly what one came for, or else a thing: both do more than all other buttons.
    static std::string choose(std::mt19937_64& dice) {
        std::vector<Target> all = buttons(), best = all, cells = things();
        for (BoxKind kind : {BoxKind::MAIN, BoxKind::WARN}) {
            if (std::ranges::count(all, kind, &Target::kind) > 0) {
                std::erase_if(best, [kind](const Target& one) { return one.kind != kind; });
                break;
            }
        }
        if (best.size() == all.size() && !cells.empty()) {
            best = cells;
        }
        const std::vector<Target>& from = dice() % 4 > 0 ? best : dice() % 2 > 0 && !cells.empty() ? cells : all;
        return from.empty() ? "" : from[dice() % from.size()].name;
    }

    static bool drinks(std::string_view button) {
        constexpr std::string_view USE = "ใช้ ";
        return button.starts_with(USE) && item_db().filter_kind(Id::from_key(button.substr(USE.size())), {}) == "drug";
    }

    static void fill_fields() {
        for (TextInput* field : Ui::main().root().find("windows")->all<TextInput>()) {
            for (const char* words : {"ต้นกล้า", "2"}) {  // some take only numbers
                if (field->visible_in_tree() && !field->read_only() && field->text().empty()) {
                    field->grab_focus();
                    Ui::main().take_input({TypedText{words}, now()});
                }
            }
        }
    }

    // A way that is new is chosen step by step.
    void walk(Way& way, std::mt19937_64& dice, bool is_hasty) {
        constexpr size_t STEPS = 7;
        bool is_new = way.size() == 1;
        begin(way.front());
        for (size_t step = 1; step < (is_new ? STEPS : way.size()); ++step) {
            pass(1.5 + hurry.delay);
            fill_fields();
            if (is_new) {
                std::string chosen = choose(dice);
                if (chosen.empty()) {
                    break;
                }
                way.push_back(std::move(chosen));
            }
            std::optional<Target> target = find(way[step]);
            for (int patience = 3; !target && patience > 0; --patience) {  // what has just come sleeps for a moment
                pass(0.4);
                target = find(way[step]);
            }
            if (!target) {
                EXPECT_TRUE(is_new) << way[step] << " isn't there any more:\n" << screen();
                break;
            }
            tap(*target);
            bool uses = target->knows_two_taps && step % 2 == 0;
            if (uses) {
                pass(QUICK);
                tap(*target);
            }
            bool adds = contains_letters(target->name, {"+", "−", "＋"}) || drinks(target->name);  // two taps add two
            if (is_hasty && (uses || !target->knows_two_taps) && !adds) {
                tap_again(*target);
            } else {
                pass(hurry.again);  // what goes on by itself does so for both
            }
        }
        pass(3);
    }
};

using Belongings = std::map<std::string, std::string>;

// Chance decides what comes of some things, so all that is new counts as one.
void count_things(Belongings& all, const Record& before, const Record& after) {
    auto things = [](const Record& character) {
        std::map<std::string, int64_t> counted;
        for (const Value& item : list(character, "bag")) {
            counted[write_json(at(item, "id"))] += std::max<int64_t>(1, integer(item, "n", 1));
        }
        return counted;
    };
    std::map<std::string, int64_t> known = things(before);
    int64_t is_new = 0;
    for (const auto& [thing, number] : things(after)) {
        int64_t old = known.contains(thing) ? std::min(number, known[thing]) : 0;
        all[thing] = std::to_string(old);
        is_new += number - old;
    }
    std::erase_if(all, [](const auto& entry) { return entry.second == "0"; });
    all["new"] = std::to_string(is_new);
}

// With all that lies elsewhere. When something happened doesn't count.
Belongings belongings(const Record& before, const Record& after, const Record& common) {
    Belongings all;
    count_things(all, before, after);
    auto add = [&all](const Value& parts, std::initializer_list<const char*> names) {
        static const std::regex TIME("[0-9]{10,}");
        for (const char* name : names) {
            all[name] = std::regex_replace(write_json(at(parts, name)), TIME, "");
        }
    };
    add(after, {"money", "puton", "skills", "stats", "statPoint", "skillPoint"});
    add(at(after, "kept"), {"itemBank", "lockers", "pets", "points", "recipes", "sold", "studied"});
    add(common, {"letters"});
    return all;
}

struct HastyTest : testing::Test {
    // Each finds the world as it was.
    static Belongings walk(Way& way, uint64_t seed, bool is_hasty) {
        gateway::TestGateway gateway;
        setenv("VK_HOST", gateway.address().c_str(), 1);
        setenv("VK_WEB", gateway.address().c_str(), 1);
        Record& character = gateway.accounts.find("lom")->characters.back();
        const Record before = character = rich_character(character, seed);
        put_at_start(character, way.front());
        std::mt19937_64 dice{seed};
        Walker(gateway, character, HURRIES[seed % std::size(HURRIES)]).walk(way, dice, is_hasty);
        return belongings(before, character, gateway.accounts.common);
    }
};

TEST_F(HastyTest, who_taps_everything_twice_has_what_a_patient_one_has) {
    // By the keys of their tiles, and villagers by their kinds; what does most stands there more than once.
    const std::vector<std::string> beginnings = split(
        "MENU_INVENTORY_BUTTON MENU_INVENTORY_BUTTON MENU_INVENTORY_BUTTON CHARACTER_EQUIPMENT "
        "MENU_CHARACTER_BUTTON MENU_SKILL_BUTTON PET MENU_ITEMSHOP_BUTTON PRODUCT MENU_ITEMBANK_BUTTON PMARKET "
        "PMSEARCH VEHPARTS ACTIVITY ATTEND REBUY TITLE POSTBOX BAG_LOCKER BAG_GROW TAXI LOUD MENU_FRIEND_BUTTON "
        "8,1 8,2 8,3 8,4 8,5 8,6 8,7 8,8 8,9 8,10 8,11 8,12",
        " ");
    uint64_t first = uint64_t(whole_number(environment("VK_FIRST_WALK"), 1));
    uint64_t walks = uint64_t(whole_number(environment("VK_WALKS"), 6));
    for (uint64_t seed = first; seed < first + walks; ++seed) {
        Way way{beginnings[std::mt19937_64{seed}() % beginnings.size()]};
        Belongings patient = walk(way, seed, false), hasty = walk(way, seed, true);
        SCOPED_TRACE(format("walk %d: %s", int(seed), join(way, " / ")));
        for (const auto& [thing, number] : patient) {
            EXPECT_EQ(hasty[thing], number) << thing;
        }
        EXPECT_EQ(hasty.size(), patient.size());
    }
}

}  // namespace
}  // namespace velkor
