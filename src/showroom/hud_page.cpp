/*
 * Runs the phone HUD over a World that gets its events from here. The constructor builds the
 * controls and starts enter, which waits for the village, feeds it monsters and people, fills the
 * HUD and sets _entered last; until then update does no more than fit the screen. Afterwards
 * update refreshes skills, speech and target in each frame. The HUD's buttons come back through
 * answer, and pointer shares drags out between the walk stick and the camera.
 */
#include "showroom/hud_page.h"

#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "engine/ui/ui.h"
#include "items/item_db.h"
#include "world/actors.h"
#include "world/camera_rig.h"
#include "world/movement.h"
#include "world/targeting.h"

#include <algorithm>

namespace showroom {
namespace {

constexpr double REST = 8;  // seconds

// Taken by position: the first map in the table has to be the village, since fill names the
// village's minimap file.
const Value& village() { return at(list(tables().record("data/maps.json"), "maps"), 0); }

// Id, name and level stand in the first entry of party() too, so change both. The clothes are
// those of Clothes::TRAVEL.
Record hero() {
    return {{"gaea", 1},
            {"name", "น้ำผึ้งเดือนห้า"},
            {"cls", 2},
            {"level", 128},
            {"face", 1},
            {"hair", 1},
            {"hp", {1284560, 1698200}},
            {"mp", {8420, 12600}},
            {"sp", {340, 1000}},
            {"exp", {4567, 10000}},
            {"pos", at(village(), "spawn")},
            {"puton", {{"1", {51, 4}}, {"2", {54, 4}}, {"3", {33, 4}}, {"4", {57, 4}}}}};
}

struct Said {
    const char* text;
    const char* kind;
};
constexpr Said CHAT[]{
    {"ยินดีต้อนรับสู่หมู่บ้านลานโคม", "sys"},
    {"สมหญิงริมน้ำ: มีใครไปป่าสนไหมคะ ขาดคนรักษาหนึ่งคน", "chat"},
    {"[ปาร์ตี้] ต้นกล้า: รอที่สะพานนะ เดี๋ยวแวะซื้อยาก่อน", "party"},
    {"[คลับ] พี่ใหญ่ใจดี: คืนนี้สองทุ่มนัดตีบอสใหญ่ที่ทุ่งตะวันรอน อย่าลืมเตรียมยาฟื้นพลังกับลูกธนูมาให้พอ", "club"},
    {"[กระซิบ] คุณยายบัว: ขอบใจนะหลาน [b]", "whisper"},
    {"ได้รับ ยาฟื้นพลังขวดใหญ่ 12 ชิ้น", "sys"},
    {"กล้วยไม้ป่า: ขายดาบไม้ไผ่ +7 ราคาเพื่อน สนใจกระซิบมาได้เลยจ้า", "chat"},
};

struct Person {
    const char* name;
    Vec2 away;
    int school;
    std::optional<Color> color;  // of whoever attacked others
    const char* says;
    const char* shop = nullptr;
};
// The order matters: meet_people numbers them from 2, as 1 is the hero, and party() refers to the
// first two as 2 and 3.
constexpr Person PEOPLE[]{
    {"ต้นกล้าหน้าฝน", {-30, 6}, 0, {}, "รอที่สะพานนะ เดี๋ยวแวะซื้อยาก่อน"},
    {"<ผู้พิทักษ์โคม> สมหญิงริมน้ำ", {24, 22}, 1, {}, ""},
    {"ดาบดำใต้เงาจันทร์", {62, -34}, 2, "#ff5a4a"_color, ""},
    {"กล้วยไม้ป่า",
     {-48, -34},
     1,
     {},
     "ขายดาบไม้ไผ่ +7 ราคาเพื่อน สนใจกระซิบมาได้เลยจ้า แถมลูกธนูให้อีกสองมัดด้วยนะ",
     "ดาบถูกจริงไม่จกตา"},
};

const List& party() {
    static const List MEMBERS{{{"gaea", 1}, {"name", "น้ำผึ้งเดือนห้า"}, {"lv", 128}},
                              {{"gaea", 2}, {"name", "ต้นกล้าหน้าฝน"}, {"lv", 131}, {"hp", {700, 1000}}},
                              {{"gaea", 3}, {"name", "สมหญิงริมน้ำ"}, {"lv", 97}, {"hp", {150, 900}}}};
    return MEMBERS;
}

}  // namespace

HudPage::HudPage() : _me(hero()), _crowded(&add<World>(_me)) {
    first<Row>()->hide();  // the HUD has its own buttons there
    _screen = &add<Control>();
    _screen->set_pointer_mode(PointerMode::IGNORE);
    _screen->set_pivot({0, 0});
    _phone = &_screen->add<Phone>();
    _phone->act.connect(life, [this](auto& action, auto& argument) { answer(action, argument); });
    _phone->setup();
    _screen->insert(0, make<NamePlates>(*_phone, _now, _head_chat));

    add_view("HUD", [this] { _phone->editor.close(); });
    add_view("แชท", [this] { _phone->sheet.open(); });
    add_view("จัดปุ่ม", [this] {
        _phone->sheet.close();
        _phone->editor.open();
    });
    set_updating(true);
    life.start(enter());
}

bool HudPage::complete() const {
    // A sheet or map without a texture counts as done, so that it doesn't keep the page waiting.
    const TexturePtr& icons = _phone->atlas.sheet("ui/skillicon/skills.webp").texture;
    return _entered && (!icons || icons->ready()) && (!_map || _map->ready());
}

Task<> HudPage::enter() {
    _crowded->setup(village(), false, default_font());
    co_await _crowded->signals.loaded;
    int64_t gid = 0;
    Vec3 here = _crowded->actors.player->global_position();
    for (Vec2 away : {Vec2{30, -20}, Vec2{-45, 30}, Vec2{70, 60}, Vec2{-160, -120}, Vec2{90, -170}}) {
        // Events carry z with the opposite sign, hence -here.z. Braced entries are evaluated from
        // left to right, so cid and hp use the raised gid: the first monster gets gid 1, cid {0,
        // 2} and hp 12.
        _crowded->on_event({{"t", "crow"},
                            {"gid", ++gid},
                            {"cid", {0, 1 + gid % 6}},
                            {"hp", 12 * gid},
                            {"pos", {here.x + away.x, here.y, -here.z + away.y}}});
    }
    meet_people();
    fill();
    // The plates and the speech are given _now, so they get the world when it is filled. _entered
    // comes last because it lets update and complete() go on.
    _now.world = _crowded;
    _now.in_world = true;
    _entered = true;
}

void HudPage::meet_people() {
    _crowded->host.party = []() -> const Record& {
        static const Record PARTY{{"members", party()}};
        return PARTY;
    };
    Vec3 here = _crowded->actors.player->global_position();
    int64_t id = 1;
    for (const Person& person : PEOPLE) {
        _crowded->on_event({{"t", "pc"},
                            {"gaea", ++id},
                            {"id", id},
                            {"name", person.name},
                            {"cls", id % 5},
                            {"school", person.school},
                            {"hp", {100, 100}},
                            {"pos", {here.x + person.away.x, here.y, -here.z + person.away.y}}});
        if (person.shop) {
            _crowded->on_event({{"t", "pmOpenBrd"}, {"gaea", id}, {"title", person.shop}});
        }
        if (person.color) {
            // This needs the actor that the pc event above makes, so it can't move ahead of it.
            _crowded->actors.pcs.find(id)->label->set_color(*person.color);
        }
    }
}

// Everybody again, as soon as it was read.
void HudPage::talk() {
    if (!_head_chat.lines().empty()) {
        return;
    }
    for (const Person& person : PEOPLE) {
        _head_chat.say(person.name, person.says, false);
    }
}

void HudPage::fill() {
    Phone& phone = *_phone;
    phone.status.update_me(_me);
    _map = load_texture("data/maps/village/minimap.webp");
    phone.minimap.show_map(_crowded, _map, record(village(), "minimap"));
    phone.minimap.set_info("หมู่บ้านลานโคม", 24, 17, "18:05");
    phone.minimap.set_marks({{.place = _crowded->actors.player->global_position(), .radius = 120}});
    for (const Said& said : CHAT) {
        phone.add_chat(said.text, said.kind);
    }
    int slot = 0;
    for (const Item& item : item_db().all()) {
        if (slot < PotionSlots::SLOTS && item_db().aq_ok(item.id)) {
            // Takes the first usable items of the table. The counts have three entries, so SLOTS
            // must not go above 3.
            phone.potions.set(slot, item_db().icon(item.id), std::array{128, 7, 0}[size_t(slot)]);
            ++slot;
        }
    }
    phone.toggles.set_run(true);
    phone.toggles.set_flag("peace", true);
    phone.quests.set_text(
        "▶ จดหมายถึงคุณยายบัว  คุยกับคุณยายบัวที่ท่าน้ำ\n"
        "◆ เห็ดเดินได้  ปราบเห็ดแดงในป่าสน 7/20\n"
        "◆ โคมดวงสุดท้าย  ✔ ไปส่งเควส");
    phone.party.set(party(), 2, 1);
    _ready_at = {};
    // Two skills start in the middle of their rest, with 5.6 and 2.4 seconds to go.
    _ready_at[1] = now() + REST * 0.7;
    _ready_at[4] = now() + REST * 0.3;
    fill_skills();
}

void HudPage::fill_skills() {
    const HudAtlas::Sheet& sheet = _phone->atlas.sheet("ui/skillicon/skills.webp");
    // Cells are 35 apart and 34 wide on a sheet 512 wide. On one of 1024 the scale is 2, and skill
    // 6 lies in column 1, row 2, so at (70, 140) with a side of 68.
    float scale = sheet.size.x / 512;
    for (int i = 0; i < SkillWheel::SKILLS - 1; ++i) {
        int column = i % 5, row = 1 + i / 5;
        Picture icon{sheet.texture, Rect{float(column) * 35 * scale, float(row) * 35 * scale, 34 * scale, 34 * scale}};
        // The share of REST still to go: 0.7 with 5.6 seconds left. It falls below zero once the
        // rest is over.
        _phone->wheel.set_skill(i, icon, float((_ready_at[size_t(i)] - now()) / REST));
    }
}

void HudPage::fit() {
    float scale = screen_scale();
    // Undoes the scaling of the controls above, so that one unit of _screen is one pixel. Done in
    // each frame, it follows a resized window.
    _screen->set_scale(1 / scale);
    _screen->set_size(Ui::main().root().size());
}

void HudPage::update(double) {
    fit();
    if (!_entered) {
        return;
    }
    fill_skills();
    talk();
    // There is a monster to take because enter sets _entered after placing five.
    Actor& near = *_crowded->actors.crows.all().front();
    _crowded->targeting.target = &near;
    Vec3 head = near.global_position() + Vec3{0, near.height * 1.05f, 0};
    if (std::optional<Vec2> pixel = _crowded->camera.project(head)) {
        _phone->target.show({.name = "เห็ดแดงจอมซน", .hp = 0.62f, .pixel = *pixel});
    }
}

void HudPage::answer(const std::string& action, const Value& argument) {
    if (action == "skill") {
        _ready_at[size_t(as_integer(argument))] = now() + REST;
    } else if (action == "chat") {
        _phone->sheet.open();
    } else if (action == "chat_close") {
        _phone->sheet.close();
    } else if (action == "chat_tab") {
        _phone->sheet.show_tab(as_text(argument));
    } else if (action == "chat_send") {
        _phone->sheet.send();
    } else if (action == "chat_send_text") {
        _phone->add_chat(std::string(as_text(argument)), "chat");
        _phone->sheet.sent(as_text(argument));
    } else if (action == "menu_sheet") {
        _phone->editor.open();
    }
}

void HudPage::pointer(PointerEvent& event) {
    WalkStick& stick = _phone->stick;
    Vec2 away = event.screen_position - stick.centre_on_screen();
    float radius = stick.radius_on_screen();
    if (event.kind == PointerKind::PRESS) {
        if (std::optional<HudHit> button = _phone->hit_at(event.screen_position)) {
            return _phone->press(*button);
        }
        // A press may miss the ring by a quarter: with a radius of 40, 49 from the centre still
        // takes hold.
        _walking = length(away) < radius * 1.25f;
    }
    bool over = event.kind == PointerKind::RELEASE || event.kind == PointerKind::CANCEL;
    if (_walking) {
        // Full speed from the rim on: with a radius of 40, 20 to the right gives 0.5 and 80 gives
        // 1. Letting go gives zero, which stops the player.
        Vec2 v = over ? Vec2{} : away / std::max(radius, length(away));
        stick.set_stick(v);
        _crowded->movement.joy = v;
    } else if (event.kind == PointerKind::MOTION) {
        _crowded->camera.rotate_cam(event.movement.x, event.movement.y);
    }
    // Cleared after the block above, which must still see _walking on release to set the stick
    // back.
    _walking = _walking && !over;
}

}  // namespace showroom
