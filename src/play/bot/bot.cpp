#include "play/bot/bot.h"
#include "hud/hud_actions.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/service_answers.h"
#include "engine/base/prof.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/tree/tree.h"
#include "engine/ui/ui.h"
#include "hud/hud_actions.h"
#include "hud/phone.h"
#include "lobby/session.h"
#include "play/attention/presence.h"
#include "play/bot/q_boxes.h"
#include "play/company/duel.h"
#include "play/crafting/batch.h"
#include "play/rides/ride_together.h"
#include "play/trade/trade.h"
#include "service/net.h"
#include "windows/features.h"
#include "windows/menu_entry.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/errands.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<Bot> BOT;

// One press starts it, once the player has seen what it does.
const MenuEntry START{"BOT", [](GameHost& game) {
                          Bot& bot = game.part<Bot>();
                          if (bot.on() || BotSettings::exist()) {
                              bot.toggle_run();
                          } else {
                              game.hud_actions.open("AUTOPLAY");
                              game.notices.toast("ตั้งค่าครั้งแรกแล้วกด ▶ เริ่ม — ครั้งต่อไปแตะ ออโต้ ครั้งเดียวเพื่อเริ่ม/หยุด");
                          }
                      }};

const MenuEntry QLOCK{
    "QLOCK", [](GameHost& game) {
        Bot& bot = game.part<Bot>();
        bot.s.qlock = !bot.s.qlock;
        bot.s.save();
        game.notices.say_sys(bot.s.qlock
                                 ? "🔒 ล็อคกล่อง Q: ไม่เก็บกล่อง Q (บัฟจากกล่อง Q ที่มีอยู่จะไม่ถูกทับ) — ทั้งเก็บเอง บอท และสัตว์เลี้ยง"
                                 : "🔓 ปลดล็อคกล่อง Q: เก็บกล่อง Q ได้ตามปกติ");
    }};

}  // namespace

Bot::Bot(GameHost& game) : _game(game) {
    s.load();
    game.now.created.connect(_life, [this](World& world) { join(world); });
    game.now.entered.connect(_life, [this](double) { arrive(); });
    // It plays for the character with whom it was started.
    game.own_character.replaced.connect(_life, [this] {
        give_up("เปลี่ยนตัวละคร — บอทหยุดทำงาน");
        _hunt.let_go();
        _potions.forget();
    });
    game.session.leaving.connect(_life, [this] { toggle_run(false); });
    game.session.lost.connect(_life, [this] { give_up("หลุดการเชื่อมต่อ — บอทหยุดทำงาน"); });
    game.part<Features>().changed.connect(_life, [this] { follow_features(); });
    // What the HUD opens, such as the bag, has nothing to do with the one whom he met.
    game.phone->act.connect(_life, [this](const std::string&, const Value&) {
        defer(_life, [this] {
            if (_game.winl.is_open()) {
                _met_at.reset();
            }
        });
    });
    game.service_answers.pick_refused.connect(
        _life, [this](int64_t code, bool& kept) { kept |= _on && _hunt.loot.refused(code); });
}

void Bot::join(World& world) {
    world.host.bot_on = [this] { return _on; };
    world.host.qlock = [this] { return s.qlock; };
    world.host.bot_q_ok = [this](const Drop& drop) { return !_on || (s.pick_q && q_box_ok(s.q_off, drop.item)); };
    world.signals.killed.connect(_life, [this](Actor& prey) { _kills += _on && _hunt.killed(prey); });
    world.movement.steered.connect(_life, [this] { _told_at = now(); });
    world.errands.reached.connect(_life, [this] { _met_at = now(); });
    world.signals.shop_tapped.connect(_life, [this](Actor&) { _met_at = now(); });
    world.skills.refused.connect(_life, [this](const std::string& skill) { _hunt.rest_skill(skill); });
}

void Bot::arrive() {
    constexpr double TO_LIE_DOWN = 1.5;
    if (_death) {
        _death = Death{now() + TO_LIE_DOWN};  // nobody heard what was asked of a connection that broke
    }
    if (_on && !_on_its_way_back && map_key() == _anchor_map) {
        tell();
        _game.notices.sys_line("เชื่อมต่อใหม่แล้ว — บอทเล่นต่อจากจุดเริ่มเดิม");
    }
}

void Bot::follow_features() {
    bool was_allowed = std::exchange(_allowed, _game.part<Features>().feature_on("autoplay"));
    if (!_allowed) {
        toggle_run(false);
        if (was_allowed) {
            _game.notices.sys_line("ผู้ดูแลปิดระบบเล่นอัตโนมัติ");
        }
    }
    _game.phone->top.allow_bot(_allowed);
}

std::string Bot::map_key() const { return _game.own_character.map().key(); }

std::string Bot::run_time() const {
    auto seconds = int64_t(_started > 0 ? now() - _started : 0);
    return format("%d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
}

std::string Bot::run_text() const { return run_time() + format(" · ล้ม %d ครั้ง · ล่าได้ %d", _deaths, _kills); }

// ---- on and off

void Bot::toggle_run(bool on) {
    if (on != _on) {
        on ? start() : stop();
    }
}

void Bot::start() {
    World* world = _game.now.shown();
    if (!world || !world->actors.player) {
        _game.notices.say_sys("บอทใช้ได้เฉพาะตอนอยู่ในเกม");
        return;
    }
    if (!_allowed) {
        _game.notices.say_sys("ผู้ดูแลปิดระบบเล่นอัตโนมัติอยู่");
        return;
    }
    if (!world->movement.may_leave()) {
        return;
    }
    _on = true;
    _hunt.begin(world->actors.player->position());
    _anchor_map = map_key();
    _started = now();
    _kills = _deaths = 0;
    _death_times.clear();
    _death.reset();
    _on_its_way_back = false;
    _told_at.reset();
    _met_at.reset();
    s.save();
    _game.notices.say_sys(format("เริ่มบอท — ล่ามอนในรัศมี %d รอบจุดนี้", s.radius) +
                          (s.hours > 0 ? format(", หยุดเองใน %d ชม.", s.hours) : ""));
    _thinking.cut();
    _thinking.start(think());
    tell();
}

void Bot::stop() {
    _on = false;
    if (std::exchange(_on_its_way_back, false) && guide.leads && guide.leads()) {
        guide.stop();
    }
    if (World* world = _game.now.shown()) {
        world->movement.settle();
    }
    _game.notices.say_sys(format("หยุดบอท (%s)", run_text()));
    tell();
}

// The reason stays on the screen; that it stopped is seen on its button, and both stand in the chat.
void Bot::give_up(const std::string& why) {
    if (!_on) {
        return;
    }
    _game.notices.sys_line(why);
    toggle_run(false);
    _game.notices.toast(why);
}

void Bot::tell() {
    _game.phone->top.set_bot(_on);
    switched();
}

// ---- its thoughts

Task<> Bot::think() {
    constexpr double PAUSE = 0.25;
    while (_on) {
        co_await seconds(PAUSE);
        if (_on) {
            tick();
        }
    }
}

void Bot::tick() {
    Prof::Span span("bot");
    World* world = _game.now.shown();
    if (!world || !world->actors.player) {
        return;
    }
    if (world->actors.dead()) {
        wait_for_life();
        return;
    }
    if (_death) {
        now() >= _death->at ? live_again(*world) : void();
        return;
    }
    if (_on_its_way_back && !is_back(*world)) {
        return;
    }
    if (!_anchor_map.empty() && map_key() != _anchor_map) {
        give_up("เปลี่ยนแผนที่ — บอทหยุดทำงาน");
        return;
    }
    if (world->movement.still) {
        give_up("เปิดร้านค้า — บอทหยุดทำงาน");
        return;
    }
    _potions.drink();
    constexpr double HOUR = 3600;
    if (s.hours > 0 && now() - _started > s.hours * HOUR) {
        give_up("ครบเวลาที่ตั้งไว้ — บอทหยุดทำงาน");
        return;
    }
    serves_player(*world) ? _hunt.rest() : _hunt.go_on(*world);
}

// Nobody is taken away from a duel, a trade or from what he makes, nor from a conversation, unless he has put the phone
// down. The window comes with the server's answer.
bool Bot::serves_player(const World& world) {
    constexpr double FOR_THE_ANSWER = 4, PUT_DOWN = 90, LIFTS_THE_THUMB = 1;
    bool walks = !world.movement.path().empty() || world.errands.is_under_way();
    if (_told_at && now() - *_told_at > LIFTS_THE_THUMB && !walks) {
        _told_at.reset();
    }
    if (_met_at && _game.winl.is_open()) {
        _met_at = std::max(*_met_at, _game.part<Presence>().seen_at());
    }
    if (_met_at && now() - *_met_at > (_game.winl.is_open() ? PUT_DOWN : FOR_THE_ANSWER)) {
        _met_at.reset();
    }
    bool rides_along = _game.part<RideTogether>().ride_driver != 0;
    return _told_at || _met_at || rides_along || _game.part<Duel>().runs() || _game.part<Trade>().is_open() ||
           _game.part<Batch>().run();
}

// ---- death, and back

void Bot::wait_for_life() {
    constexpr double BEFORE_ASKING = 5, LONGEST = 180;
    enum Way { AT_THE_START = 1, WITH_AN_ITEM = 4 };
    if (!_death) {
        die();
        return;
    }
    double lies = now() - _death->at;
    if (!_death->asked && lies > BEFORE_ASKING) {
        _death->asked = true;
        bool in_place = s.death == BotSettings::WITH_AN_ITEM;
        _game.notices.say_sys(in_place ? "ฟื้นด้วยไอเท็มที่เดิม" : "ฟื้นที่จุดเกิด แล้วเดินกลับไปล่าต่อ");
        net().send({{"c", "resurrect"}, {"type", in_place ? int(WITH_AN_ITEM) : int(AT_THE_START)}});
    } else if (_death->asked && lies > LONGEST) {
        _death.reset();
        give_up("ฟื้นไม่ได้ภายใน 3 นาที — บอทหยุดทำงาน");
    }
}

void Bot::die() {
    ++_deaths;
    if (s.death == BotSettings::STOP) {
        give_up("ตัวละครล้ม — บอทหยุดทำงาน");
    } else if (!dies_too_often()) {
        _death = Death{now()};
        _game.notices.say_sys("ตัวละครล้ม — บอทจะขอฟื้นใน 5 วินาที");
    }
}

bool Bot::dies_too_often() {
    constexpr double RECENT = 600;
    std::erase_if(_death_times, [](double at) { return now() - at >= RECENT; });
    _death_times.push_back(now());
    int most = BotSettings::DEATH_CAPS[size_t(s.death_cap)];
    if (most == 0 || int(_death_times.size()) < most) {
        return false;
    }
    _death_times.clear();
    give_up(format("ตัวละครล้ม %d ครั้งใน 10 นาที — บอทหยุดทำงาน (จุดนี้อันตรายเกินไป)", most));
    return true;
}

void Bot::live_again(World& world) {
    _death.reset();
    _on_its_way_back = false;
    _hunt.let_go();
    if (map_key() == _anchor_map) {
        _game.notices.say_sys("ฟื้นแล้ว — เดินกลับไปล่าต่อ");
        world.movement.walk_to(anchor());
    } else if (guide.start) {
        _game.notices.say_sys("ฟื้นที่จุดเกิดแล้ว — กำลังเดินกลับไปจุดล่ามอนเดิม");
        _on_its_way_back = true;
        guide.start(_anchor_map, anchor());
    } else {
        give_up("ฟื้นที่จุดเกิดแล้ว — กลับแผนที่เดิมไม่ได้อัตโนมัติ บอทหยุดทำงาน");
    }
}

// False while it is still walking, or when it never gets there.
bool Bot::is_back(const World& world) {
    constexpr float NEAR = 90;
    if (guide.leads && guide.leads()) {
        _hunt.status = "กำลังกลับจุดล่ามอนเดิม";
        return false;
    }
    _on_its_way_back = false;
    bool there = map_key() == _anchor_map && flat(world.actors.player->position(), anchor()) <= NEAR;
    if (there) {
        _game.notices.say_sys("กลับถึงจุดล่ามอนแล้ว — ล่าต่อ");
    } else {
        give_up("กลับไปจุดล่ามอนเดิมไม่ได้ — บอทหยุดทำงาน");
    }
    return there;
}

}  // namespace velkor
