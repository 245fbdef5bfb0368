#include "play/rides/boost.h"

#include "core/answers.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "hud/hud_overlay.h"
#include "hud/phone.h"
#include "items/worn.h"
#include "play/rides/boost_button.h"
#include "play/rides/ride_together.h"
#include "service/net.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/movement.h"
#include "world/vehicle.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

using enum Answer::Way;

const GamePart<Boost> MADE;
const MenuEntry ENTRY{"BOOST", [](GameHost& game) { game.part<Boost>().boost_use(); }};

constexpr double LENGTH = 6, REST = 20;
constexpr int64_t NO_BOOSTER = 5;
constexpr const char *NOT_FOR_BOARDS = "บอร์ดใช้บูสต์ไม่ได้ (ใช้ได้เฉพาะมอเตอร์ไซค์/รถ)",
                     *NOT_INSTALLED = "พาหนะนี้ยังไม่ได้ติดตั้งบูสเตอร์ (ใช้การ์ดบูสเตอร์ก่อน)", *RUNS = "กำลังบูสต์อยู่";
constexpr Answer ANSWERS[] = {
    {0, TOAST, "ใช้บูสต์ไม่สำเร็จ"},        {1, LINE, "บูสต์! ความเร็ว x1.5 นาน 6 วินาที"},
    {2, TOAST, "ต้องสวมพาหนะก่อน"},      {3, TOAST, NOT_FOR_BOARDS},
    {4, TOAST, "ต้องเป็นคนขับจึงจะบูสต์ได้"}, {NO_BOOSTER, TOAST, NOT_INSTALLED},
    {6, TOAST, "บูสต์ยังคูลดาวน์อยู่"},       {7, TOAST, RUNS},
    {8, TOAST, "แบตเตอรี่พาหนะไม่พอ"},    {TOAST, "บูสต์ไม่สำเร็จ (%d)"},
};
constexpr Answer INSTALLED[] = {
    {1, LINE, "ติดตั้งบูสเตอร์ให้พาหนะแล้ว (กดปุ่มบูสต์ขณะขับ)"},
    {TOAST, "ติดตั้งบูสเตอร์ไม่สำเร็จ — ต้องสวมพาหนะก่อน"},
};

int64_t whole_seconds(double until) { return int64_t(std::ceil(until - now())); }

}  // namespace

Boost::Boost(GameHost& game) : _game(game) {
    game.dispatcher.on(_life, "boostFb", this, &Boost::take_answer);
    game.dispatcher.on(_life, "boostEnd", this, &Boost::take_end);
    game.dispatcher.on(_life, "boostLearn", this, &Boost::take_booster);
    game.dispatcher.on(_life, "boostBrd", [](const Value&) {});
    game.dispatcher.watch(_life, "vehicleInfo", [this](const Value& m) {
        if (truth(m, "self") && at(m, "boost").is_number()) {
            boost_id = integer(m, "boost");
        }
    });
    game.own_character.replaced.connect(_life, [this] {
        boost_id = 0;
        _rest_until = 0;
    });
    game.now.left.connect(_life, [this] { _until = 0; });
    _life.start(keep_button());
}

int64_t Boost::veh_type() const {
    Id vehicle = _game.own_character.worn()[Slot::VEHICLE];
    return as_integer(at(list(record(Vehicle::data(), "items"), vehicle.key()), size_t(0)), -1);
}

void Boost::boost_use() {
    const World* world = _game.now.shown();
    std::string why_not = !world || !world->actors.riding() ? "ต้องขับรถก่อน"
                          : veh_type() == Vehicle::BOARD    ? NOT_FOR_BOARDS
                          : boost_id == 0                   ? NOT_INSTALLED
                          : now() < _until                  ? RUNS
                          : now() < _rest_until             ? format("บูสต์คูลดาวน์อีก %d วินาที", whole_seconds(_rest_until))
                                                            : "";
    if (why_not.empty()) {
        net().send({{"c", "x42"}, {"op", "boost"}});
    } else {
        _game.notices.toast(why_not);
    }
}

// ---- what the server says

void Boost::take_answer(const Value& m) {
    constexpr int64_t DONE = 1;
    int64_t answer = integer(m, "fb");
    if (answer == DONE) {
        hasten_until(now() + LENGTH);
    } else if (answer == NO_BOOSTER) {
        boost_id = 0;
    }
    say(_game.notices, ANSWERS, answer);
}

void Boost::take_end(const Value& m) {
    constexpr int64_t HAS_RESTED = 1;
    if (integer(m, "fb") == HAS_RESTED) {
        _rest_until = 0;
        return;
    }
    hasten_until(0);
    _rest_until = now() + REST;
}

void Boost::take_booster(const Value& m) {
    constexpr int64_t DONE = 1;
    int64_t answer = integer(m, "fb");
    if (answer == DONE) {
        boost_id = integer(m, "id", boost_id);
    }
    say(_game.notices, INSTALLED, answer);
}

void Boost::hasten_until(double time) {
    constexpr double AFTER_IT = 0.1;
    _until = time;
    World* world = _game.now.world.get();
    if (!world) {
        return;
    }
    world->bonus.boost_until = time;
    world->movement.update_speed();
    if (time > now()) {
        after(world->life, time - now() + AFTER_IT, [world] { world->movement.update_speed(); });
    }
}

// ---- the button

Task<> Boost::keep_button() {
    constexpr double PAUSE = 0.1;
    while (true) {
        co_await seconds(PAUSE);
        show_button();
    }
}

void Boost::show_button() {
    bool drives = _game.part<RideTogether>().drives();
    auto* overlay = _game.phone ? _game.phone->first<HudOverlay>() : nullptr;
    if (!drives || !overlay || veh_type() <= Vehicle::BOARD) {
        if (_button) {
            _button->hide();
        }
        return;
    }
    if (!_button) {
        _button = &overlay->add<BoostButton>();
        _button->tapped.connect(_life, [this] { boost_use(); });
    }
    _button->show();
    show_state();
    place_button(*overlay);
}

void Boost::show_state() {
    double time = now();
    if (time < _until) {
        _button->set_state(BoostButton::ON, float((_until - time) / LENGTH), std::to_string(whole_seconds(_until)));
    } else if (time < _rest_until) {
        _button->set_state(BoostButton::REST, float(1 - (_rest_until - time) / REST),
                           std::to_string(whole_seconds(_rest_until)));
    } else {
        _button->set_state(boost_id == 0 ? BoostButton::OFF : BoostButton::READY, 1, "");
    }
}

// Over the button that picks things up, wherever the player has put it.
void Boost::place_button(const HudOverlay& overlay) {
    constexpr float SIDE = 58, GAP = 18;
    constexpr Vec2 FROM_CORNER{22, 112};
    Vec2 place = overlay.size() - Vec2{SIDE, SIDE} - FROM_CORNER;
    for (const HudHit& hit : _game.phone->toggles.hits()) {
        if (hit.action == "pick" && hit.control && hit.control->visible_in_tree()) {
            Rect pick = hit.control->screen_rect();
            Vec2 top = (Vec2{pick.x + pick.w / 2, pick.y} - overlay.screen_rect().position()) / overlay.screen_scale();
            place = top - Vec2{SIDE / 2, SIDE + GAP};
        }
    }
    _button->set_rect({place.x, place.y, SIDE, SIDE});
}

}  // namespace velkor
