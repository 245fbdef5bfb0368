// A player in a hurry taps everything twice, over a line on which every answer takes half a second, or hardly any time.
// He must end up with what a patient one has who taps once. Both go the same way through the windows: what they tap is
// drawn by a seed, so that what goes wrong goes wrong again. `VK_WALKS=500 VK_FIRST_WALK=7` goes so many ways,
// beginning with that one.
#include "../app_core/played.h"
#include "../tools/gateway/caller.h"
#include "engine/base/text.h"
#include "engine/base/workers.h"
#include "engine/os/device.h"
#include "engine/ui/drop_down.h"
#include "gateway/characters.h"
#include "hud/hud_actions.h"
#include "ui_toolkit/item_grid.h"

#include <cstdlib>
#include <map>
#include <random>
#include <thread>

namespace velkor {
namespace {

using Way = std::vector<std::string>;

// Of everything that does something there are a few, and points to give out. Nobody is near who would ask something.
Record rich_character(Record character) {
    for (Value& item : gateway::list_in(character, "bag")) {
        item.as_object()["n"] = 5;
    }
    character["statPoint"] = character["skillPoint"] = 20;
    character["map"] = {2, 0};
    character["pos"] = {0, 0, -800};
    return character;
}

// Without a world: what lies there isn't tapped.
struct Walker : Played {
    gateway::TestGateway& gateway;
    Record& character;

    Walker(gateway::TestGateway& at, Record& own, double delay) : gateway(at), character(own) {
        enter();
        gateway.player("lom")->line.trouble.delay = delay;
    }
    ~Walker() {
        net().close();
        pass(0.5);
    }
    void TestBody() override {}

    static void pass(double length) {
        for (double end = now() + length; now() < end;) {
            step_clock(1.0 / 60);
            poll_net();
            finish_background_work();
            Timers::main().run();
            Tree::main().root().first<App>()->winl.tick();
            Ui::main().lay_out();
            Tree::main().end_frame();
            std::this_thread::sleep_for(std::chrono::microseconds(50));  // frames are quicker than sockets
        }
    }

    void enter() {
        bool is_there = false;
        Life life;
        net().ev.connect(life, [&](const Value& m) {
            if (text(m, "t") == "chars") {
                net().send({{"c", "join"}, {"id", character["id"]}, {"pass2", ""}});
            }
            is_there |= text(m, "t") == "inven";
        });
        life.start([]() -> Task<> {
            co_await net().login("lom", "lom");
            net().want_ch = 1;
            net().connect_gw();
        }());
        for (double end = now() + 300; !is_there; pass(0.01)) {
            ASSERT_LT(now(), end) << "nobody gets in";
        }
        net().send({{"c", "landin"}});
        app.screens.show(Screen::GAME);
        pass(0.5);
    }

    // ---- what can be tapped

    struct Target {
        std::string name;
        Vec2 place;
        std::optional<BoxKind> kind = {};
        bool is_in_bag = false;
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
            for (int i = 0; i < int(grid->cells().size()); ++i) {
                if (grid->cells()[size_t(i)].id) {
                    add(all,
                        {format("%s #%d", grid->name, i),
                         grid->cell_on_screen(i).centre(),
                         {},
                         grid->name.starts_with("bag ")},
                        *grid);
                }
            }
        }
        return all;
    }

    // ---- tapping it

    static void tap(const Target& target, int times) {
        constexpr double QUICK = 0.12;
        for (int i = 0; i < times; ++i) {
            for (Touch::Phase phase : {Touch::PRESS, Touch::RELEASE}) {
                Ui::main().take_input({Touch{.phase = phase, .position = target.place}, now()});
                pass(0.02);
            }
            pass(QUICK);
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

    // A way that is new is chosen step by step.
    void walk(Way& way, std::mt19937_64& dice, bool is_hasty) {
        constexpr size_t STEPS = 7;
        bool is_new = way.size() == 1;
        app.hud_actions.open(way.front());
        for (size_t step = 1; step < (is_new ? STEPS : way.size()); ++step) {
            pass(2);
            if (is_new) {
                std::string chosen = choose(dice);
                if (chosen.empty()) {
                    break;
                }
                way.push_back(std::move(chosen));
            }
            std::vector<Target> all = buttons(), cells = things();
            all.insert(all.end(), cells.begin(), cells.end());
            auto target = std::ranges::find(all, way[step], &Target::name);
            if (target == all.end()) {
                EXPECT_TRUE(is_new) << way[step] << " isn't there any more:\n" << screen();
                break;
            }
            // Two taps on a thing of the bag use it, and two on "+" add two.
            bool uses = target->is_in_bag && step % 2 == 0;
            bool may_be_repeated = (target->is_in_bag && !uses) || contains_letters(target->name, {"+", "−"});
            tap(*target, (uses ? 2 : 1) + (is_hasty && !may_be_repeated ? 1 : 0));
        }
        pass(3);
    }
};

// Chance decides what comes of some things, so all that is new counts as one.
std::map<std::string, int64_t> belongings(const Record& before, const Record& after) {
    auto things = [](const Record& character) {
        std::map<std::string, int64_t> all;
        for (const Value& item : list(character, "bag")) {
            all[write_json(at(item, "id"))] += std::max<int64_t>(1, integer(item, "n", 1));
        }
        for (const auto& [slot, worn] : record(character, "puton")) {
            all["worn " + write_json(worn)] = 1;
        }
        return all;
    };
    std::map<std::string, int64_t> known = things(before), all;
    for (const auto& [thing, number] : things(after)) {
        int64_t old = known.contains(thing) ? std::min(number, known[thing]) : 0;
        all[thing] = old;
        all["new"] += number - old;
    }
    std::erase_if(all, [](const auto& entry) { return entry.second == 0; });
    for (const char* number : {"money", "statPoint", "skillPoint"}) {
        all[number] = integer(after, number);
    }
    return all;
}

struct HastyTest : testing::Test {
    gateway::TestGateway gateway;
    Record& character = gateway.accounts.find("lom")->characters.back();
    const Record before = rich_character(character);

    HastyTest() {
        setenv("VK_HOST", gateway.address().c_str(), 1);
        setenv("VK_WEB", gateway.address().c_str(), 1);
    }
    std::map<std::string, int64_t> walk(Way& way, std::mt19937_64& dice, double delay, bool is_hasty) {
        character = before;
        Walker(gateway, character, delay).walk(way, dice, is_hasty);
        return belongings(before, character);
    }
};

TEST_F(HastyTest, who_taps_everything_twice_has_what_a_patient_one_has) {
    constexpr const char* WINDOWS[] = {"MENU_INVENTORY_BUTTON",
                                       "MENU_INVENTORY_BUTTON",
                                       "MENU_INVENTORY_BUTTON",
                                       "CHARACTER_EQUIPMENT",
                                       "MENU_CHARACTER_BUTTON",
                                       "MENU_SKILL_BUTTON",
                                       "PET",
                                       "MENU_ITEMSHOP_BUTTON",
                                       "PRODUCT"};
    int64_t first = whole_number(environment("VK_FIRST_WALK"), 1), walks = whole_number(environment("VK_WALKS"), 6);
    for (int64_t seed = first; seed < first + walks; ++seed) {
        std::mt19937_64 dice{uint64_t(seed)};
        Way way{WINDOWS[dice() % std::size(WINDOWS)]};
        double delay = seed % 2 == 0 ? 0.5 : 0.02;
        std::map<std::string, int64_t> patient = walk(way, dice, delay, false), hasty = walk(way, dice, delay, true);
        SCOPED_TRACE(format("walk %d: %s", seed, join(way, " / ")));
        for (const auto& [thing, number] : patient) {
            EXPECT_EQ(hasty[thing], number) << thing;
        }
        EXPECT_EQ(hasty.size(), patient.size());
    }
}

}  // namespace
}  // namespace velkor
