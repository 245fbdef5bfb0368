#include "play/pets/pet_window.h"

#include "core/bag.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/ui/progress_bar.h"
#include "hud/hud_actions.h"
#include "items/item_db.h"
#include "play/pets/pet_auto.h"
#include "play/pets/pet_colors.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/choose_item.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

namespace velkor {
namespace {

const WindowEntry<PetWindow> PET{"PET"};

// Skills by which it brings things, and what it looks for.
constexpr int FETCHING = 26;
std::string_view what_it_fetches(Id skill) {
    if (skill.main != FETCHING) {
        return "";
    }
    switch (skill.sub) {
        case 6:
            return "ทุกอย่าง";
        case 7:
            return "ของหายาก";
        case 8:
            return "ยา";
        case 9:
            return "เงิน";
        case 10:
            return "หินตีบวก / วัตถุดิบ";
        case 11:
            return "กล่อง Q";
        default:
            return "";
    }
}

void add_bar(Column& to, int percent, Color color) {
    constexpr float HEIGHT = 14;
    auto& bar = to.add<ProgressBar>(100);
    bar.set_value(percent);
    bar.set_least_size({0, HEIGHT});
    bar.set_boxes(UiKit::flat("#1a1a1a"_color, "#3a3a3a"_color, 1, Sizes::SHARP),
                  {.fill = color, .radius = Sizes::SHARP});
}

}  // namespace

PetWindow::PetWindow(GameHost& game) : _game(game), _care(game.part<PetCare>()), _cards(game.part<PetCards>()) {}

GameWindow::Heading PetWindow::heading() const {
    const Record* pet = _care.pet();
    if (!pet) {
        return {"สัตว์เลี้ยง"};
    }
    std::string name(text(*pet, "name")), creature = Tables::crow_name(Id::from(at(*pet, "petId")));
    if (name.empty() || name == creature) {
        return {"🐾 " + (creature.empty() ? "สัตว์เลี้ยง" : creature)};
    }
    return {"🐾 " + name, creature};
}

void PetWindow::build(Column& body) {
    const Record* pet = _care.pet();
    // The two have nothing to do with each other, and neither has how far one has scrolled.
    body.name += pet ? " out" : " in";
    Column& list = add_scroll_body(body);
    if (!pet) {
        return add_cards(list);
    }
    // What one does every day on the left, and side by side, so that nearly all is seen at once.
    auto& row = list.add<Row>(8);
    auto add_side = [&row]() -> Column& {
        auto& side = row.add<Column>(8);
        side.set_share(1);
        return side;
    };
    Column &left = add_side(), &right = add_side();
    add_fullness(left);
    add_active_skills(left, *pet);
    add_learned_skills(left, *pet);
    add_clothes(right, *pet);
    add_looks(right, *pet);
    add_buttons(body, {{"เก็บสัตว์เลี้ยงเข้าบัตร", BoxKind::WARN, false, [this] { _care.put_away(); }}});
}

// ---- in its card

void PetWindow::add_cards(Column& list) {
    auto& card = add_card(list, "ยังไม่ได้เรียกสัตว์เลี้ยง", "🐾");
    add_text(card,
             "เรียกออกมาเพื่อตั้งสกิลหรือเก็บของอัตโนมัติ · "
             "สัตว์เลี้ยงที่หิวจนเรียกไม่ได้ ให้อาหารที่บัตรก่อนได้เลย",
             Sizes::NOTE);
    add_feeder(card);
    std::vector<BagSpot> cards = spots_of(_game.bag, Item::PET_CARD);
    if (cards.empty()) {
        return add_nothing(list, "ไม่มีบัตรสัตว์เลี้ยงในกระเป๋า");
    }
    for (const BagSpot& spot : cards) {
        BagCell cell = spot.cell().value_or(BagCell{});
        std::string key = spot.item().id.key() + " " + cell.key();
        ListRow row = add_list_row(list, key,
                                   {.title = std::string(item_db().name_of(spot.item().id)),
                                    .about = format("ช่อง %d,%d", cell.x + 1, cell.y + 1),
                                    .item = cell_of(spot.item()),
                                    .lit = true});
        row.add(deeds.btn("ให้อาหาร", "feed " + key, [this, spot] { return _care.feed_in(spot); }));
        auto call = [this, spot] { _care.use_card(spot); };
        row.add(UiKit::btn("เรียกออกมา", call, BoxKind::MAIN, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
}

// ---- with its owner

void PetWindow::add_fullness(Column& list) {
    constexpr int HUNGRY = 20;
    int percent = _care.full_percent();
    bool hungry = percent < HUNGRY;
    auto& card = add_card(list, format("ความอิ่ม %d%%", percent), "🍖");
    add_bar(card, percent, hungry ? "#e0443a"_color : "#7cc84a"_color);
    auto& row = card.add<Row>(8);
    auto& about = add_text(row, hungry ? "หิวมาก — ถ้าอิ่ม 0% สัตว์เลี้ยงจะกลับเข้าบัตร" : "ให้อาหารด้วยอาหารสัตว์เลี้ยง", Sizes::NOTE,
                           hungry ? "#ff8a7a"_color : UiKit::DIM);
    about.set_share(1);
    about.set_fit(Fit::FILL, Fit::CENTRE);
    row.add(deeds.btn("ให้อาหาร", "feed", [this] { return _care.feed(); }, BoxKind::MAIN));
    add_feeder(card);
}

void PetWindow::add_feeder(Column& card) {
    auto& feeder = _game.part<PetAuto>();
    bool on = feeder.notes.on;
    std::string about = on ? format("ให้อาหารเมื่ออิ่มต่ำกว่า %d%% · %s", feeder.notes.pct, feeder.status())
                           : "ตั้งเกณฑ์ เลือกอาหาร ดูประวัติ — ระบบให้อาหารเองไม่ต้องคอยดู";
    ListRow row = add_list_row(
        card, "feeder", {.title = format("🍖 ให้อาหารอัตโนมัติ: %s", on ? "เปิด" : "ปิด"), .about = about, .chosen = on});
    row.add(UiKit::btn(
        on ? "ปิด" : "เปิด", [&feeder, on] { feeder.toggle(!on); }, on ? BoxKind::WARN : BoxKind::BTN, Sizes::SMALL,
        Sizes::LOW_BUTTON));
    row.add(UiKit::btn(
        "ตั้งค่า", [this] { _game.hud_actions.open("PETAUTO"); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
}

void PetWindow::add_active_skills(Column& list, const Record& pet) {
    auto& card = add_card(list, "สกิลที่ใช้งาน", "✨");
    for (int slot = 0; slot < PetCare::slots_of(pet); ++slot) {
        Id skill = Id::from(at(at(pet, "act"), size_t(slot)));
        std::string_view fetches = what_it_fetches(skill);
        std::string key = "skill slot " + std::to_string(slot);
        ListRow row = add_list_row(card, key,
                                   {.title = format("ช่อง %d: ", slot + 1) + (skill ? _care.skill_name(skill) : "ว่าง"),
                                    .about = fetches.empty() ? "" : "เก็บของอัตโนมัติ: " + std::string(fetches),
                                    .lit = bool(skill)});
        row.add(deeds.btn("เลือกสกิล", key, [this, slot] { return _care.choose_skill(slot); }));
    }
    card.add(deeds.btn("เรียนสกิลใหม่ (บัตรสกิลสัตว์เลี้ยง)", "learn", [this] { return _care.learn(); }));
}

void PetWindow::add_learned_skills(Column& list, const Record& pet) {
    auto& card = add_card(list, "สกิลที่เรียนแล้ว", "📖");
    std::vector<PetCare::Skill> skills = PetCare::skills_of(pet);
    if (skills.empty()) {
        add_text(card, "ยังไม่มี", Sizes::NOTE, UiKit::DIM);
    }
    for (const PetCare::Skill& skill : skills) {
        add_text(card, format("• %s Lv.%d", _care.skill_name(skill.id), skill.level), Sizes::SMALL);
    }
}

void PetWindow::add_clothes(Column& list, const Record& pet) {
    auto& card = add_card(list, "อุปกรณ์สัตว์เลี้ยง", "🎀");
    for (int suit : {PetCare::FIRST_SUIT, PetCare::SECOND_SUIT}) {
        bool first = suit == PetCare::FIRST_SUIT;
        Id worn = Id::from(at(at(pet, "puton"), first ? size_t(0) : 1));
        std::string name(worn ? item_db().name_of(worn) : "ว่าง");
        ListRow row = add_list_row(card, "suit " + std::to_string(suit),
                                   {.title = format("ช่อง %s: %s", first ? "A" : "B", name),
                                    .about = worn ? "" : "แตะไอเทมในกระเป๋า → ใส่ให้สัตว์เลี้ยง",
                                    .item = {worn},
                                    .lit = bool(worn)});
        if (worn) {
            auto take_off = [this, suit] { _care.take_off(suit); };
            row.add(UiKit::btn("ถอด", take_off, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        }
    }
}

void PetWindow::add_looks(Column& list, const Record& pet) {
    auto& card = add_card(list, "ตกแต่งสัตว์เลี้ยง", "🎨");
    auto& row = card.add<Row>(6);
    auto add_one = [&](const char* label, int type) {
        size_t held = spots_of(_game.bag, type).size();
        auto& button = row.add(deeds.btn(
            format("%s (%d)", label, held), label, [this, type] { return _cards.decorate(type); }, BoxKind::BTN));
        button.set_share(1);
        if (held == 0) {
            ButtonLook look = button.look();
            look.normal.text = look.hover.text = look.pressed.text = UiKit::DIM;
            button.set_look(look);
        }
        return held;
    };
    add_one("ลวดลาย", Item::PET_PATTERN);
    size_t colors = add_one("สี", Item::PET_PAINT);
    add_one("สกิลคู่", Item::PET_TWO_SKILLS);
    char pattern = char('A' + std::clamp<int64_t>(integer(pet, "style"), 0, 25));
    add_text(card, format("ลวดลาย %s · สกิลพร้อมกัน %d ช่อง", std::string(1, pattern), PetCare::slots_of(pet)), Sizes::NOTE,
             UiKit::DIM);
    if (colors > 0) {
        add_swatches(card, pet_swatches(), place_of_pet_color(integer(pet, "color", -1)), [this](int place) {
            deeds.start("สี", [this, place] { return _cards.paint(PET_COLORS[size_t(place)]); });
        });
    }
}

}  // namespace velkor
