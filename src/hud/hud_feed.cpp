#include "hud/hud_feed.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/party.h"
#include "core/quests.h"
#include "engine/base/calendar.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/buff_row.h"
#include "hud/damage_numbers.h"
#include "hud/skill_icon.h"
#include "items/item_db.h"
#include "models/plate_marks.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/skills.h"
#include "world/targeting.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

constexpr Vec2 BESIDE_STATUS{8, 2};

// Red is for whom a tap strikes. Other players are called as over their heads.
Color color_of_target(const World& world, const Actor& target) {
    if (target.kind == Actor::NPC) {
        return "#00ff00"_color;
    }
    const PlateMarks* marks = target.find_attached<PlateMarks>();
    bool is_peaceful = marks && marks->color && !world.targeting.may_attack(target);
    return is_peaceful ? *marks->color : "#ff6060"_color;
}

std::string time_of_day() {
    Date date = device_date();
    return format("%02d:%02d", date.hour, date.minute);
}

// The column or row of the map that holds a coordinate.
int cell(float place, const Value& range) {
    constexpr double SIDE = 50;
    return int((std::floor(place) - as_real(at(range, 0))) / SIDE);
}

// The first thing that is still to be done.
std::string next_step(const Quests::Running& quest) {
    const Value& step = at(list(quest_def(quest.id), "s"), size_t(quest.progress.step));
    if (step.is_null()) {
        return "";
    }
    for (const Objective& objective : objectives(step, quest.progress)) {
        if (!objective.done) {
            return objective.text;
        }
    }
    return "✔ ไปส่งเควส";
}

}  // namespace

void HudFeed::build(Phone& phone) {
    _phone = &phone;
    _numbers = &phone.insert(0, make<DamageNumbers>(phone));
    _numbers->keep_above(phone.target);
    _buffs = &phone.insert(1, make<BuffRow>(phone));
    _buffs->hide();
    phone.edge.add(UpperEdge::BUFFS, *_buffs, [&phone](Vec2, Vec2) {
        Rect status = phone.status.area();
        return Vec2{status.right(), status.y} + BESIDE_STATUS;
    });
}

void HudFeed::enter() {
    World& world = *_at.now.world;
    const Value& map = world.tables.map_info;
    std::string picture = "data/maps/" + std::string(text(map, "id")) + "/minimap.webp";
    _phone->minimap.show_map(&world, resources().exists(picture) ? load_texture(picture) : nullptr,
                             record(map, "minimap"));
    _numbers->set_camera(world.camera.cam);
    _phone->toggles.set_run(world.movement.run);
    _phone->toggles.set_flag("pk", world.targeting.pk_on);
    refresh_status();
    refresh_pots();
    refresh_skills();
    refresh_quests();
    refresh_party();
}

void HudFeed::tick(double seconds) {
    constexpr double PAUSE = 0.1;
    _since_refresh += seconds;
    if (_since_refresh < PAUSE) {
        return;
    }
    _since_refresh = 0;
    refresh_target();
    refresh_place();
    refresh_skills();
    refresh_buffs();
}

void HudFeed::refresh_target() {
    World& world = *_at.now.world;
    const Actor* target = world.targeting.target.get();
    std::optional<Vec2> pixel;
    if (target && !target->dead) {
        pixel = world.camera.project(target->position() + Vec3{0, target->height * 1.05f, 0});
    }
    if (!pixel) {
        _phone->target.hide();
        return;
    }
    ShownTarget shown{.name = std::string(target->known_as()),
                      .color = color_of_target(world, *target),
                      .pixel = *pixel,
                      .boxes = _phone->covered_areas()};
    if (target->kind == Actor::MOB) {
        shown.hp = float(target->hp[0]) / float(std::max<int64_t>(1, target->hp[1]));
    }
    _phone->target.show(shown);
}

void HudFeed::refresh_place() {
    const World& world = *_at.now.world;
    const Value& map = world.tables.map_info;
    const Value& land = at(map, "minimap");
    Vec3 place = world.actors.player->position();
    _phone->minimap.set_info(text(map, "name"), cell(place.x, at(land, "x")), cell(-place.z, at(land, "z")),
                             time_of_day());
}

// ---- skills

void HudFeed::next_page() {
    _skill_page = (_skill_page + 1) % PAGES;
    _phone->wheel.set_page(_skill_page);
    refresh_skills();
}

std::string HudFeed::slot_key(int64_t button) const {
    const List& slots = list(_at.own_character.me, "skillQuick");
    return Id::from(at(slots, size_t(_skill_page * SkillWheel::SKILLS + button))).key();
}

void HudFeed::refresh_skills() {
    const World* world = _at.now.world.get();
    if (!world) {
        return;
    }
    const auto& [ready, total] = std::tie(world->skills.cooldown, world->skills.cool_tot);
    for (int button = 0; button < SkillWheel::SKILLS; ++button) {
        std::string key = slot_key(button);
        double rest = 0;
        if (auto found = ready.find(key); found != ready.end()) {
            auto whole = total.find(key);
            rest = (found->second - now()) / std::max(0.1, whole == total.end() ? 1 : whole->second);
        }
        _phone->wheel.set_skill(button, skill_icon(_phone->atlas, key), float(std::clamp(rest, 0., 1.)));
    }
}

// ---- the own character

void HudFeed::show_again(OwnCharacter::What what) {
    switch (what) {
        case OwnCharacter::What::STATUS:
            return refresh_status();
        case OwnCharacter::What::POTIONS:
            return refresh_pots();
        case OwnCharacter::What::SKILLS:
            return refresh_skills();
        case OwnCharacter::What::BUFFS:
            return refresh_buffs();
        default:
            return;
    }
}

void HudFeed::refresh_pots() {
    const List& slots = list(_at.own_character.me, "actionQuick");
    for (int slot = 0; slot < PotionSlots::SLOTS; ++slot) {
        Id item = Id::from(at(at(slots, size_t(slot)), "item"));
        _phone->potions.set(slot, item ? item_db().icon(item) : Picture(), item ? _at.bag.count_of(item) : 0);
    }
}

void HudFeed::refresh_status() {
    if (!_at.own_character.me.empty()) {
        _phone->status.update_me(_at.own_character.me);
    }
}

void HudFeed::refresh_buffs() {
    _at.own_character.forget_old_buffs();
    float room = _phone->top.area().x - _phone->status.area().right() - 2 * BESIDE_STATUS.x;
    _buffs->show(_at.own_character.buffs, room);
}

void HudFeed::refresh_party() {
    const Record& party = _at.party.party;
    _phone->party.set(list(party, "members"), integer(party, "master"), integer(_at.own_character.me, "gaea"));
}

void HudFeed::refresh_quests() {
    std::vector<std::string> lines;
    std::vector<int64_t> quests;
    if (!_guide_status.empty()) {
        lines.push_back("🧭 " + _guide_status);
        quests.push_back(_guided_to.value_or(-1));
    }
    for (int64_t id : _at.quests.q_help) {
        if (const QuestProgress* progress = _at.quests.progress(id)) {
            const char* sign = id == _guided_to ? "▶ " : "◆ ";
            lines.push_back(sign + quest_title(id) + "  " + next_step({id, *progress}));
            quests.push_back(id);
        }
    }
    _phone->quests.set_text(join(lines, "\n"), std::move(quests));
}

void HudFeed::set_guide(std::optional<int64_t> quest, std::string status) {
    _guided_to = quest;
    _guide_status = std::move(status);
    refresh_quests();
}

}  // namespace velkor
