// The pet that is fed by itself, at a server that lives in here: it answers each meal, and calls the pet out of its
// card. Prints a line for each phase, and judges nothing.
#include "app/app.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/timers.h"
#include "harness/fresh_hand.h"
#include "harness/scenes/map_scene.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/pets/pet_auto.h"
#include "play/pets/pet_care.h"
#include "service/net.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/pets.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr int64_t FULL = 1000, FIRST_GUID = 77, NEXT_GUID = 78;
constexpr double TO_ANSWER = 0.3;
constexpr std::array<std::pair<Id, int64_t>, 3> GAINS{{{{142, 114}, 200}, {{142, 118}, 1000}, {{142, 29}, 300}}};

class PetFeeding {
public:
    explicit PetFeeding(App& app) : _app(app), _feeder(app.part<PetAuto>()) {}
    PetFeeding(const PetFeeding&) = delete;
    PetFeeding& operator=(const PetFeeding&) = delete;
    ~PetFeeding() { net().test_sink = nullptr; }

    Task<> all() {
        begin();
        co_await first_meals();
        co_await getting_hungry();
        co_await pictures();
        co_await meals_in_card();
        co_await no_food();
    }

private:
    void begin() {
        feed_bag();
        _app.part<PetCare>().card = BagSpot(_app.bag, BagCell{.y = 0, .x = 0});
        feed_pet(FIRST_GUID);
        net().test_sink = [this](const Value& command) { answer(command); };
        _app.notices.sys_line.connect(
            _life, [this](const std::string& line) { _said = _said || contains(line, "อาหารสัตว์เลี้ยงหมดแล้ว"); });
        FeedingNotes& notes = _feeder.notes;
        notes.pct = 30;
        notes.target = 2;
        notes.waste = notes.limited = true;
        notes.food = {};
        notes.learned.clear();
        notes.log.clear();
        _feeder.toggle(true);
    }

    // ---- the server

    void feed_bag() { _app.dispatcher.take({{"t", "inven"}, {"list", List(_bag.begin(), _bag.end())}}); }

    void feed_pet(int64_t guid) {
        const World& world = *_app.now.world;
        _app.dispatcher.take({{"t", "petMe"},
                              {"guid", guid},
                              {"petId", {64, 2}},
                              {"type", 0},
                              {"style", 2},
                              {"name", "ช้างน้อยใบบัว"},
                              {"full", _full},
                              {"owner", integer(_app.own_character.me, "id", 1)},
                              {"pos", world.map.v2g(world.actors.player->position() + Vec3{10, 0, 10})}});
    }

    void answer(const Value& command) {
        if (text(command, "c") == "petFood") {
            _meals.push_back(keep(command));
            eat(command);
        } else if (text(command, "c") == "petUse") {
            ++_uses;
            after(_life, TO_ANSWER, [this] { feed_pet(NEXT_GUID); });
        }
    }

    Value* lying_at(const Value& command) {
        auto found = std::ranges::find_if(_bag, [&](const Value& item) {
            return integer(item, "x") == integer(command, "x") && integer(item, "y") == integer(command, "y");
        });
        return found == _bag.end() ? nullptr : &*found;
    }

    // One that is full already isn't even answered.
    void eat(const Value& command) {
        Value* food = lying_at(command);
        if (!food || _full == FULL) {
            return;
        }
        auto gain = std::ranges::find(GAINS, Id::from(at(*food, "id")), &std::pair<Id, int64_t>::first);
        _full = std::min(FULL, _full + (gain == GAINS.end() ? 0 : gain->second));
        int64_t left = integer(*food, "n") - 1;
        set(food->as_object(), "n", left);
        std::erase_if(_bag, [](const Value& item) { return integer(item, "n") == 0; });
        after(_life, TO_ANSWER, [this, full = _full] {
            feed_bag();
            _app.dispatcher.take({{"t", "petFoodFb"}, {"fb", 0}, {"full", full}});
        });
    }

    // ---- phases

    Task<> first_meals() {
        co_await frames(120);
        co_await seconds(9);
        List foods;
        for (const Value& meal : _meals) {
            const Value* food = lying_at(meal);
            foods.emplace_back(food ? std::string(item_db().name_of(Id::from(at(*food, "id"))))
                                    : format("%d,%d", integer(meal, "x"), integer(meal, "y")));
        }
        log_info(format("PETAUTO A feeds=%d foods=%s full=%d world_full=%d learned=%s status=%s", _meals.size(),
                        value_text(foods), _full, _app.now.world->pets.pet_full, value_text(_feeder.notes.learned),
                        _feeder.status()));
    }

    void get_hungry(int64_t full) {
        _full = full;
        _app.dispatcher.take({{"t", "petFull"}, {"full", full}});
    }

    Task<> getting_hungry() {
        for (int64_t full : {900, 700, 500, 280}) {
            get_hungry(full);
            co_await seconds(0.2);
        }
        co_await seconds(6);
        log_info(format("PETAUTO B feeds=%d full=%d rate_h=%.1f status=%s", _meals.size(), _full, _feeder.rate_h(),
                        _feeder.status()));
    }

    Task<> pictures() {
        constexpr std::pair<const char*, const char*> PAGES[] = {
            {"pa_set", "ตั้งค่า"}, {"pa_food", "อาหาร"}, {"pa_log", "ประวัติ"}};
        _app.hud_actions.open("PETAUTO");
        co_await seconds(0.5);
        co_await snap(_app.program, "pa_home", 1);
        for (auto [picture, page] : PAGES) {
            FreshHand hand(_app);
            co_await hand.press(page);
            co_await seconds(0.4);
            co_await snap(_app.program, picture, 1);
        }
        _app.winl.close();
    }

    // The pet was too hungry to come out.
    Task<> meals_in_card() {
        const World& world = *_app.now.world;
        // What was eaten first depends on the tables, and this series shall not end for want of food.
        if (Value feast{{"x", 2}, {"y", 0}, {"id", {142, 118}}, {"n", 1}}; !lying_at(feast)) {
            _bag.push_back(std::move(feast));
            feed_bag();
        }
        _app.dispatcher.take({{"t", "petGone"}, {"guid", integer(world.pets.my_pet, "guid", NEXT_GUID)}});
        _full = 5;
        size_t before = _meals.size();
        _app.dispatcher.take({{"t", "petFail"}, {"fb", 4}});
        co_await seconds(10);
        List types;
        for (size_t i = before; i < _meals.size(); ++i) {
            types.push_back(at(_meals[i], "type"));
        }
        log_info(format("PETAUTO C card feeds=%d card_types=%s full=%d uses=%d out=%s", _meals.size() - before,
                        value_text(types), _full, _uses, !world.pets.my_pet.empty()));
        _app.hud_actions.open("PET");
        co_await seconds(0.4);
        co_await snap(_app.program, "pa_petwin", 1);
        _app.winl.close();
        co_await seconds(0.3);
        co_await snap(_app.program, "pa_hud", 1);
    }

    Task<> no_food() {
        std::erase_if(
            _bag, [](const Value& item) { return item_db().get_def(Id::from(at(item, "id"))).type == Item::PET_FOOD; });
        feed_bag();
        get_hungry(100);
        co_await seconds(3);
        log_info(format("PETAUTO D status=%s said=%s", _feeder.status(), _said));
    }

    App& _app;
    PetAuto& _feeder;
    std::vector<Value> _bag{{{"x", 0}, {"y", 0}, {"id", {142, 3}}, {"n", 1}},
                            {{"x", 1}, {"y", 0}, {"id", {142, 114}}, {"n", 3}},
                            {{"x", 2}, {"y", 0}, {"id", {142, 118}}, {"n", 1}},
                            {{"x", 3}, {"y", 0}, {"id", {142, 29}}, {"n", 2}}};
    int64_t _full = 150;
    List _meals;
    int _uses = 0;
    bool _said = false;
    Life _life;
};

}  // namespace

Task<> pet_feeding_probe(App& app) {
    PetFeeding feeding(app);
    co_await feeding.all();
}

}  // namespace velkor
