#include "world/skills.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "items/id.h"
#include "models/pc_model.h"
#include "service/net.h"
#include "world/effects/elements.h"
#include "world/float_text.h"
#include "world/progress.h"

namespace velkor {
namespace {

// Why the server refuses, by its code.
constexpr std::string_view SK_FB[] = {
    "",
    "ยังไม่ได้เรียนสกิลนี้",
    "สกิลยังไม่พร้อม (คูลดาวน์)",
    "ไม่มีไอเทม/อาวุธที่สกิลต้องใช้",
    "ลูกธนูไม่พอ",
    "ยันต์ไม่พอ",
    "HP ไม่พอ",
    "MP ไม่พอ",
    "SP ไม่พอ",
    "EXP ไม่พอ",
    "CP ไม่พอ",
    "จำนวนจุติไม่ถึง",
    "กระสุนไม่พอ",
    "แบตเตอรี่ไม่พอ",
    "ต้องเป็นคนขับยานพาหนะ",
    "ใช้สกิลชุบชีวิตในแมพนี้ไม่ได้",
    "ใช้สกิลไม่สำเร็จ",
};
constexpr int64_t DONE = 0, NOT_LEARNED = 1, COOLING_DOWN = 2, NO_MP = 7, NO_SP = 8;

std::string refusal_text(int64_t code) {
    bool known = code > DONE && code < int64_t(std::size(SK_FB));
    return known ? std::string(SK_FB[code]) : format("ใช้สกิลไม่ได้ (%d)", code);
}

// What the record doesn't tell is enough for everything.
bool can_pay(const Record& me, std::string_view what, int64_t cost) {
    return as_integer(at(at(me, what), size_t(0)), cost) >= cost;
}

// No List: one in braces would be taken for the whole answer.
Value entry(const Actor& actor) { return List{int64_t(actor.kind), actor.id}; }

}  // namespace

Skills::Skills(WorldBase& base, Movement& movement, Targeting& targeting, const Actors& actors, const WorldMap& map)
    : _base(base), _movement(movement), _targeting(targeting), _actors(actors), _map(map) {
    base.on("skillfb", this, &Skills::answered);
    base.on("skillDelay", this, &Skills::change_waits);
    base.events.on(base.life, "skills", [this](const Value&) { prepare(); });
    movement.steered.connect(base.life, [this] { _was_sent_away = !_sk_q.empty() && !_was_running; });
}

void Skills::prepare() const {
    int class_index = PcModel::class_index(uint32_t(integer(_base.me, "cls", 1)));
    for (const auto& [key, level] : _base.host.learned()) {
        const Value& skill = at(_base.tables.skill_tab, key);
        _base.wfx.prepare_skill(elmt_x(key, at(skill, "x"), Worn::from(at(_base.me, "puton"))));
        const Value& motion = at(skill, "an");
        auto number = [&](size_t place) { return int(as_integer(at(motion, place))); };
        for (std::string_view clip : PcModel::clips(class_index, number(0), number(1))) {
            pc_model().clip(clip);
            _base.wfx.prepare_clip(clip);
        }
    }
}

void Skills::say_rarely(std::string_view line, double pause) {
    if (now() - _said_at > pause) {
        _said_at = now();
        say(line);
    }
}

bool Skills::still_pending() const {
    constexpr double PATIENCE = 2.5;
    return !_sk_pend.empty() && now() - _sk_pend_t < PATIENCE;
}

// A stun has its own time, so that neither an answer to a skill ends it nor it outlasts its cure.
double Skills::locked_until() const { return std::max(sk_lock_until, _base.host.conditions().stunned_until()); }

bool Skills::is_locked() const { return now() < locked_until(); }

bool Skills::holds_strikes() const { return is_locked() || still_pending(); }

// ---- before it is cast

void Skills::use_skill(const std::string& key, bool quietly) {
    if (!_actors.player || _actors.dead()) {
        return;
    }
    _quiet = quietly;
    const Value& level = at(_base.host.learned(), key);
    if (level.is_null() || !_base.tables.skill_tab.contains(key)) {
        return say(SK_FB[NOT_LEARNED]);
    }
    SkillInfo skill(_base.tables.skill_tab, key, as_integer(level));
    if (skill.passive) {
        return say(format("%s — สกิลติดตัว (Passive)", skill.name));
    }
    if (double left = cooldown[key] - now(); left > 0) {
        return say(format("%s: ยังไม่พร้อมใช้ (%.1f วินาที)", skill.name, left));
    }
    if (is_locked()) {
        return queue(key);
    }
    if (_sk_pend == key && still_pending()) {
        return;
    }
    if (!can_pay(_base.me, "sp", skill.sp)) {
        return say(SK_FB[NO_SP]);
    }
    if (!can_pay(_base.me, "mp", skill.mp)) {
        return say(SK_FB[NO_MP]);
    }
    if (std::string_view missing = _rates.ammo_msg(key, skill.level); !missing.empty()) {
        if (!_base.host.bot_on()) {
            say(missing);
        }
        return;
    }
    aim(key, std::move(skill));
}

// Only the last one that was pressed follows.
void Skills::queue(const std::string& key) {
    bool waits = !_sk_q.empty();
    _sk_q = key;
    _was_sent_away = false;
    _was_running = _movement.steers();
    if (!waits) {
        _base.life.start(run_queue());
    }
}

// What holds it may end early: a refused skill does, and a stun that is cured.
Task<> Skills::run_queue() {
    constexpr double AFTER = 0.015;
    do {
        co_await seconds(AFTER);
    } while (is_locked());
    if (!_sk_q.empty()) {
        use_skill(std::exchange(_sk_q, {}), _quiet);
    }
    _was_sent_away = false;
}

// ---- whom it reaches

void Skills::aim(const std::string& key, SkillInfo skill) {
    Attempt attempt{.key = key, .skill = std::move(skill), .tid = player().id};
    if (attempt.skill.hostile() && attempt.skill.aim != SkillInfo::SELF) {
        Actor* target = find_target(attempt.skill);
        if (!target) {
            return say("ต้องเลือกเป้าหมายก่อนใช้สกิล");
        }
        attempt.target = target;
        attempt.tcrow = target->kind;
        attempt.tid = target->id;
        attempt.tars = at_target(key, attempt.skill, *target);
    } else {
        attempt.tars = around_player(key, attempt.skill);
    }
    if (attempt.tars.empty()) {
        return say("ไม่มีเป้าหมายในระยะ");
    }
    begin(std::move(attempt));
}

Actor* Skills::find_target(const SkillInfo& skill) {
    constexpr float FARTHER = 60;
    Actor* chosen = _targeting.target.get();
    if (chosen && !chosen->dead && _targeting.may_attack(*chosen)) {
        return chosen;
    }
    Actor* nearest = _targeting.nearest_mob(skill.range + FARTHER);
    if (nearest) {
        _targeting.set_target(nearest);
    }
    return nearest;
}

List Skills::around_player(const std::string& key, const SkillInfo& skill) const {
    if (skill.aim == SkillInfo::SELF && skill.realm == SkillInfo::PARTY && skill.side == 0) {
        return _reached.party_zone(skill.reach, skill.most_targets, key);
    }
    if (skill.hostile() && skill.realm != SkillInfo::SINGLE) {
        return _reached.foes_near(player().position(), skill.reach, skill.most_targets);
    }
    return {entry(player())};
}

List Skills::at_target(const std::string& key, const SkillInfo& skill, const Actor& target) const {
    if (skill.realm == SkillInfo::SINGLE) {
        return {entry(target)};
    }
    if (skill.aim == SkillInfo::ONE && skill.realm == SkillInfo::FAN) {
        return _reached.fan_tars(key, skill.level, target, skill.reach, skill.most_targets);
    }
    if (skill.aim == SkillInfo::LINE || skill.realm == SkillInfo::FAN) {
        return _reached.line_tars(target, skill.reach, skill.most_targets);
    }
    return _reached.foes_near(target.position(), skill.reach, skill.most_targets, &target);
}

// ---- walking near

void Skills::begin(Attempt attempt) {
    constexpr double APPROACH = 8, REMEMBERS = 15;
    // The server reckons with the same height for all.
    constexpr float OWN_BODY = 4, CLOSEST = 8, USUAL_HEIGHT = 18, FROM_AFAR = 25;
    if (_sk_walk == attempt.key && now() - _sk_walk_t < APPROACH) {
        return;
    }
    ++_attempt;
    _sk_walk.clear();
    if (const Actor* target = attempt.target.get()) {
        float reach = attempt.skill.range + OWN_BODY + USUAL_HEIGHT * 0.2f;
        bool too_far = _too_far == attempt.target && now() - _too_far_t < REMEMBERS;
        float close = std::max(CLOSEST, reach * (too_far ? 0.45f : 0.72f));
        float away = flat(player().position(), target->position());
        bool goes_elsewhere = _movement.steers() || _was_sent_away;
        if (goes_elsewhere && away > std::max(close, reach)) {
            return;
        }
        // From afar he would run on into its claws.
        _targeting.stands_since = std::min(away, close) < FROM_AFAR ? 0 : now();
        if (!goes_elsewhere && away > close) {
            _sk_walk = attempt.key;
            _sk_walk_t = now();
            _base.life.start(approach(std::move(attempt), close, reach));
            return;
        }
    }
    _base.life.start(cast(std::move(attempt)));
}

Task<> Skills::approach(Attempt attempt, float close, float reach) {
    constexpr double PATIENCE = 3;
    constexpr float MOVED = 8, STROLLED = 1, CLOSER = 0.85f;
    const int number = _attempt;
    Vec3 walks_to = attempt.target->position();
    int way = _movement.walk_near(walks_to, close * CLOSER);
    Progress progress(PATIENCE);
    float far = 0;
    while (true) {
        co_await seconds(0.12);
        if (number != _attempt) {
            co_return;
        }
        Movement::Fate fate = _movement.fate_of(way);
        if (fate == Movement::LOST || is_out_of_question(attempt)) {
            _sk_walk.clear();
            co_return;
        }
        Vec3 there = attempt.target->position();
        bool moved = flat(there, walks_to) > (fate == Movement::ARRIVED ? STROLLED : MOVED);
        far = flat(player().position(), there);
        if (far <= close || !progress.goes_on(far) || (fate == Movement::ARRIVED && !moved)) {
            break;
        }
        if (moved || fate == Movement::STOPPED) {
            walks_to = there;
            way = _movement.walk_near(there, close * CLOSER);
        }
    }
    if (far > std::max(close, reach)) {
        _sk_walk.clear();
        say(attempt.skill.name + ": เข้าใกล้เป้าหมายไม่ได้");
        co_return;
    }
    _base.life.start(cast(std::move(attempt)));
}

bool Skills::is_out_of_question(const Attempt& attempt) const {
    constexpr double LONGEST = 8;
    bool strikes_another = _targeting.auto_attack && _targeting.target != attempt.target;
    return !attempt.target || attempt.target->dead || strikes_another || _actors.dead() || _movement.held() ||
           now() - _sk_walk_t > LONGEST;
}

// ---- the cast

Task<> Skills::cast(Attempt attempt) {
    constexpr double SHORTEST = 0.6, TO_STAND = 0.32, BREATH = 0.22, ANSWER = 1.8;
    _sk_walk.clear();
    Vec3 centre = player().position();
    face_target(attempt, centre);
    const bool walked = _movement.stop_here();
    if (attempt.target) {
        // It is as near as it wants to be, and nobody else sends it on. On oneself a skill is cast by the way.
        _movement.walk_near(centre, flat(player().position(), centre));
    }
    _movement.casts_until = sk_lock_until = now() + SHORTEST + (walked ? TO_STAND : 0);
    _sk_pend = attempt.key;
    _sk_pend_t = now();
    if (walked) {
        co_await seconds(TO_STAND);
        if (_sk_pend != attempt.key || _actors.dead()) {
            co_return;
        }
        face_target(attempt, centre);
    }

    _cast_key = attempt.key;
    _cast_t = now();
    Strikes strikes = play_cast(attempt.skill.motion);
    sk_lock_until = std::max(sk_lock_until, now() + strikes.last + BREATH);
    // After a foe that flees it runs at once.
    _movement.casts_until = attempt.target ? 0 : sk_lock_until;
    _cast_strikes = std::move(strikes.moments);
    _last_cast = {attempt.key, attempt.tars, {}};
    if (attempt.skill.aim == SkillInfo::PLACE) {
        _last_cast.zone = g2w(centre);
    }
    send(attempt, centre);
    const double sent_at = now();
    _sk_pend_t = sent_at;
    ++_stat.sent;

    co_await seconds(ANSWER);
    if (_sk_pend == attempt.key && _sk_pend_t == sent_at) {
        give_up(attempt);
    }
}

// It may have moved, died or gone meanwhile. So may the player who means himself, while the stick is held.
void Skills::face_target(const Attempt& attempt, Vec3& centre) const {
    if (attempt.tcrow == Actor::PC && attempt.tid == player().id) {
        centre = player().position();
    }
    if (attempt.target && !attempt.target->dead) {
        centre = attempt.target->position();
        player().face(centre);
    }
}

ClipPtr Skills::skill_anim(Actor& actor, const Value& motion) const {
    auto cls = uint32_t(integer(actor.own ? _base.me : actor.info, "cls", 1));
    std::string clip = pc_model().skill_clip(actor.ap.get(), cls, motion);
    if (clip.empty()) {
        return nullptr;
    }
    actor.play_once(clip);
    ClipPtr played = actor.ap->clip(clip);
    if (actor.own || _base.shows_fx(actor)) {
        _base.wfx.anim_fx(actor, *played);
    }
    return played;
}

Skills::Strikes Skills::play_cast(const Value& motion) {
    constexpr double WITHOUT_CLIP = 0.9, SHORTEST = 0.1, USUAL_STRIKE = 0.8;
    ClipPtr clip = skill_anim(player(), motion);
    if (!clip) {
        player().play_once("att01");
        return {{}, WITHOUT_CLIP * USUAL_STRIKE};
    }
    std::vector<double> moments = strike_moments(*clip);
    double last = moments.empty() ? std::max(SHORTEST, clip->length) * USUAL_STRIKE : moments.back();
    return {std::move(moments), last};
}

std::vector<FxActor> Skills::reached(const List& tars, Actor* otherwise) const {
    std::vector<FxActor> found;
    for (const Value& pair : tars) {
        if (Actor* actor = _actors.actor_of(pair)) {
            found.emplace_back(actor);
        }
    }
    if (found.empty()) {
        found.emplace_back(otherwise);
    }
    return found;
}

void Skills::show_effects(const std::string& key, const Value& answer, std::vector<double> strikes) const {
    const Value& skill = at(_base.tables.skill_tab, key);
    if (!_base.options.fx_self || !_actors.player) {
        return;
    }
    bool known = _last_cast.key == key;
    Actor* named = _actors.actor_of(integer(answer, "tcrow", -1), integer(answer, "tid", -1));
    Value x = elmt_x(key, at(skill, "x"), Worn::from(at(_base.me, "puton")));
    _base.wfx.skill({.script = SkillScript(x),
                     .caster = FxActor(&player()),
                     .targets = reached(known ? _last_cast.tars : List(), named ? named : &player()),
                     .aim = integer(skill, "tar", 1),
                     .strikes = std::move(strikes),
                     .zone = known ? _last_cast.zone : std::nullopt});
}

void Skills::stop_cast(const std::string& key) {
    if (_cast_key.empty() || _cast_key != key) {
        return;
    }
    _cast_key.clear();
    if (!_actors.dead() && player().cur_anim.starts_with('#')) {
        player().attack_until = 0;
        player().play_state();
    }
}

void Skills::send(const Attempt& attempt, Vec3 centre) const {
    Id id = Id::from_key(attempt.key);
    Vec3 chosen = attempt.target ? attempt.target->position() : centre;
    net().send({{"c", "skill"},
                {"mid", id.main},
                {"sid", id.sub},
                {"tcrow", attempt.tcrow},
                {"tid", attempt.tid},
                {"sel", _map.v2g(chosen)},
                {"pos", _map.v2g(centre)},
                {"tars", attempt.tars}});
}

// ---- the answer

void Skills::give_up(const Attempt& attempt) {
    constexpr double PAUSE = 5;
    _sk_pend.clear();
    ++_stat.noans;
    sk_lock_until = 0;
    stop_cast(attempt.key);
    auto lives = [this](const Value& pair) {
        const Actor* meant = _actors.actor_of(pair);
        return meant && !meant->dead;
    };
    if (_actors.dead() || !lives(List{attempt.tcrow, attempt.tid}) || std::ranges::none_of(attempt.tars, lives)) {
        return;  // a friend was quicker, or the foe
    }
    if (const Actor* target = attempt.target.get()) {
        _too_far = attempt.target;
        _too_far_t = now();
        float_text(_base, *target, MISSED);
    }
    say_rarely(attempt.skill.name + ": ไม่โดน — เซิร์ฟเวอร์ไม่รับคำสั่ง (เป้าหมายไกลเกิน / มีสิ่งกีดขวาง / เขตปลอดภัย)", PAUSE);
}

void Skills::answered(const Value& m) {
    std::string key = Id::from(at(m, "skill")).key();
    int64_t code = integer(m, "fb", NOT_LEARNED);
    if (code == DONE) {
        succeeded(key, m);
        return;
    }
    // Some refusals name no skill.
    bool named = key != "0,0" && _base.tables.skill_tab.contains(key);
    failed(named || _sk_pend.empty() ? key : _sk_pend, code);
}

// Of all skills that are cooling down, except for one.
void Skills::change_waits(const Value& m) {
    std::string spared = Id::from(at(m, "skill")).key();
    double factor = std::max(0.0, 1 + real(m, "inc"));
    for (auto& [key, ready] : cooldown) {
        if (double left = ready - now(); left > 0 && key != spared) {
            ready = now() + left * factor;
            cool_tot[key] = std::max(cool_tot[key], ready - now());
        }
    }
}

void Skills::failed(std::string key, int64_t code) {
    constexpr double PAUSE = 4, WAIT = 0.6, LOCK = 0.3;
    ++_stat.fail;
    const Value& skill = at(_base.tables.skill_tab, key);
    std::string line = (skill.is_null() ? "" : std::string(text(skill, "n")) + ": ") + refusal_text(code);
    if (code == COOLING_DOWN) {
        cooldown[key] = std::max(cooldown[key], now() + WAIT);
        say_rarely(line, PAUSE);
    } else {
        say(line);
    }
    sk_lock_until = std::min(sk_lock_until, now() + (code == COOLING_DOWN ? LOCK : 0));
    stop_cast(key);
    _sk_pend.clear();
    if (code != COOLING_DOWN) {
        refused(key);
    }
}

void Skills::succeeded(const std::string& key, const Value& m) {
    constexpr double LEAST = 0.3, SAFETY = 0.06, FRESH = 2.5;
    if (_sk_pend == key) {
        _sk_pend.clear();
    }
    ++_stat.ok;
    if (!_base.tables.skill_tab.contains(key)) {
        return;
    }
    int64_t level = integer(m, "lv");
    SkillInfo skill(_base.tables.skill_tab, key, level);
    if (!list(at(_base.tables.skill_tab, key), "lv").empty()) {
        double own_level = double(std::max<int64_t>(1, integer(_base.me, "level", 1)));
        double wait = skill.pause * (1 - _rates.delay_dec(skill.group)) +
                      double(skill.group) * double(std::max<int64_t>(0, level)) / own_level;
        wait *= _rates.state_delay();
        cool_tot[key] = std::max(LEAST, wait);
        cooldown[key] = now() + wait + SAFETY;
    }
    std::vector<double> strikes;
    if (double passed = now() - _cast_t; _cast_key == key && passed < FRESH) {
        _cast_key.clear();
        strikes = std::exchange(_cast_strikes, {});
        for (double& moment : strikes) {
            moment = std::max(0.0, moment - passed);
        }
    } else if (_actors.player && !_actors.dead()) {
        strikes = play_cast(skill.motion).moments;
    }
    show_effects(key, m, std::move(strikes));
}

}  // namespace velkor
