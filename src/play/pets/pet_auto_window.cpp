#include "play/pets/pet_auto_window.h"

#include "engine/base/text.h"
#include "engine/render/canvas.h"
#include "items/item_db.h"
#include "play/pets/pet_care.h"
#include "service/thai_clock.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/choose_item.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const WindowEntry<PetAutoWindow> PETAUTO{"PETAUTO"};

constexpr Color WARNING = "#ff8a7a"_color;
const std::vector<std::string> TARGET_TEXTS{"ครั้งละ 1 ชิ้น", "ถึง 60%", "ถึง 80%", "จนอิ่มเต็ม"};

std::string name_of(Id item) { return std::string(item_db().name_of(item)); }
std::string as_percent(double value) { return format("%d%%", value); }

void add_note(Column& to, std::string text) { add_text(to, std::move(text), Sizes::NOTE, UiKit::DIM); }

// With a mark where the next meal is due.
class FullnessBar final : public Control {
public:
    FullnessBar(int full, int due) : _full(float(full)), _due(float(due)) { set_least_size({0, HEIGHT + 2 * BEYOND}); }

protected:
    void draw(Canvas& canvas) override {
        constexpr float ALL = 100, VERY_HUNGRY = 20, MARK = 2;
        float width = size().x;
        canvas.fill({0, BEYOND, width, HEIGHT}, "#1a1a1a"_color);
        if (_full > 0) {
            Color color = _full < VERY_HUNGRY ? "#e0443a"_color : _full < _due ? "#e8b43a"_color : "#7cc84a"_color;
            canvas.fill({0, BEYOND, std::max(HEIGHT, width * _full / ALL), HEIGHT}, color);
        }
        canvas.fill({width * _due / ALL - MARK / 2, 0, MARK, HEIGHT + 2 * BEYOND}, {1, 1, 1});
    }

private:
    static constexpr float HEIGHT = 18, BEYOND = 3;
    float _full, _due;
};

}  // namespace

std::string hours_text(double hours) {
    constexpr int MINUTES = 60, DAY = 24;
    if (hours < 1) {
        return format("%d นาที", std::max<long>(1, std::lround(hours * MINUTES)));
    }
    if (hours < 2 * DAY) {
        int minutes = int(hours * MINUTES);
        return format("%d ชม. %d นาที", minutes / MINUTES, minutes % MINUTES);
    }
    return format("%d วัน", int(hours / DAY));
}

PetAutoWindow::PetAutoWindow(GameHost& game) : _game(game), _feeder(game.part<PetAuto>()) {}

GameWindow::Heading PetAutoWindow::heading() const {
    return {"🍖 ให้อาหารสัตว์เลี้ยงอัตโนมัติ", _feeder.notes.on ? "● ทำงานอยู่ · " + _feeder.status() : "ปิดอยู่"};
}

void PetAutoWindow::save_and_show() {
    _feeder.notes.save();
    _game.winl.soon(*this);
}

void PetAutoWindow::build(Column& body) {
    add_tabs(body, {{"home", "ภาพรวม"}, {"set", "ตั้งค่า"}, {"food", "อาหาร"}, {"log", "ประวัติ"}}, _tab,
             [this](const std::string& tab) {
                 _tab = tab;
                 _game.winl.soon(*this);
             });
    Column& list = add_scroll_body(body);
    if (_tab == "set") {
        add_settings(list);
    } else if (_tab == "food") {
        add_foods(list);
        add_learned(list);
    } else if (_tab == "log") {
        add_log(list);
    } else {
        add_pet(list);
        add_supplies(list);
        add_today(list);
    }
    add_line(body);
    add_footer(body);
}

void PetAutoWindow::add_footer(Column& body) {
    constexpr float GAP = 10;
    bool on = _feeder.notes.on;
    Row& row = body.add<Padding>(GAP, 6.f, GAP, 8.f).add<Row>(GAP);
    Label& label =
        row.add(UiKit::label(on ? _feeder.status() : "เปิดแล้วระบบจะคอยให้อาหารเองตามเกณฑ์ — ทำงานทั้งตอนเล่นเองและตอนเปิดบอท",
                             Sizes::NOTE, UiKit::DIM));
    label.set_overflow(Overflow::ELLIPSIS);
    label.set_share(1);
    label.set_fit(Fit::FILL, Fit::CENTRE);
    row.add(UiKit::btn("ให้ตอนนี้", [this] { _feeder.feed_now(); }, BoxKind::BTN, Sizes::TEXT, Sizes::BUTTON));
    row.add(UiKit::btn(
        on ? "■ ปิดออโต้" : "▶ เปิดออโต้",
        [this, on] {
            _feeder.toggle(!on);
            _game.winl.soon(*this);
        },
        on ? BoxKind::WARN : BoxKind::MAIN, Sizes::TEXT, Sizes::BUTTON));
}

// ---- overview

void PetAutoWindow::add_pet(Column& list) {
    auto& care = _game.part<PetCare>();
    const FeedingNotes& notes = _feeder.notes;
    Column& card = add_card(list, "สถานะสัตว์เลี้ยง", "🐾");
    const Record* pet = care.pet();
    if (!pet) {
        std::string_view more = notes.card_feed ? " · ถ้าเรียกแล้วหิวจนเรียกไม่ออก ระบบจะให้อาหารที่บัตรแล้วเรียกออกมาให้เอง" : "";
        return add_note(card, format("ยังไม่ได้เรียกสัตว์เลี้ยง — เรียกออกมาแล้วระบบจะเริ่มดูความอิ่มให้%s", more));
    }
    int full = care.full_percent();
    add_fact(card, std::string(text(*pet, "name", "สัตว์เลี้ยง")), format("อิ่ม %d%%", full));
    card.add<FullnessBar>(full, notes.pct);
    add_note(card, format("เส้นขาว = เกณฑ์ให้อาหาร %d%%", notes.pct));
    double rate = _feeder.rate_h();
    if (rate <= 0) {
        return add_note(card, "กำลังวัดอัตราความอิ่มที่ลดลง (เซิร์ฟเวอร์ส่งค่าใหม่ทุกชั่วโมงในเกม)");
    }
    add_fact(card, "ความอิ่มลดประมาณ", format("%.1f%% ต่อชั่วโมง", rate));
    add_fact(card, "ถึงเกณฑ์ในอีกประมาณ", full > notes.pct ? hours_text((full - notes.pct) / rate) : "ตอนนี้");
}

void PetAutoWindow::add_supplies(Column& list) {
    Column& card = add_card(list, "อาหารในกระเป๋า", "🥫");
    std::vector<BagSpot> foods = _feeder.foods();
    if (foods.empty()) {
        add_text(card, "ไม่มีอาหารสัตว์เลี้ยง — ซื้อได้ที่ NPC ขายของสัตว์เลี้ยง / ร้านไอเทม", Sizes::SMALL, WARNING);
        return;
    }
    int64_t total = 0;
    bool unknown = false;
    for (const BagSpot& food : foods) {
        int amount = _feeder.amount(food.item().id);
        total += std::max(0, amount) * std::max<int64_t>(1, food.item().n);
        unknown = unknown || amount <= 0;
    }
    add_text(
        card,
        format("รวม %d ชิ้น · เติมความอิ่มได้รวม ~%d%%%s", _feeder.food_count(), total, unknown ? " (+ อาหารที่ยังไม่รู้ค่า)" : ""),
        Sizes::SMALL);
    if (double rate = _feeder.rate_h(); rate > 0 && total > 0) {
        add_text(card, format("พอสำหรับประมาณ %s", hours_text(double(total) / rate)), Sizes::SMALL);
    }
}

void PetAutoWindow::add_today(Column& list) {
    const FeedingNotes::Day& today = _feeder.notes.day();
    Column& card = add_card(list, "วันนี้", "📅");
    add_text(card, format("ให้อาหารไปแล้ว %d ครั้ง", today.meals), Sizes::SMALL);
    for (const auto& [key, count] : today.used) {
        add_text(card, format("• %s × %d", name_of(Id::from_key(key)), as_integer(count)), Sizes::SMALL);
    }
    add_note(add_card(list, "ระบบทำงานอย่างไร", "ℹ"),
             "• เซิร์ฟเวอร์ลดความอิ่มทุก 1 ชั่วโมงในเกม (ยิ่งเปิดสกิลสัตว์เลี้ยงหลายช่อง ยิ่งลดเร็ว)\n"
             "• ความอิ่ม 0% สัตว์เลี้ยงจะกลับเข้าบัตร และต่ำกว่า 1% จะเรียกออกมาไม่ได้จนกว่าจะให้อาหารที่บัตร\n"
             "• อาหารที่เกิน 100% จะเสียเปล่า ระบบจึงเลือกชิ้นที่พอดีให้ก่อน\n"
             "• ค่าความอิ่มของอาหารแต่ละชนิดอ่านจากรายละเอียดไอเทม และเรียนรู้จากผลจริงทุกครั้งที่ให้");
}

// ---- settings

void PetAutoWindow::add_settings(Column& list) {
    FeedingNotes& notes = _feeder.notes;
    auto switches = [this, &notes](bool FeedingNotes::* which) {
        return [this, &notes, which](bool on) {
            notes.*which = on;
            _feeder.notes.save();
        };
    };
    auto numbers = [&notes](int FeedingNotes::* which) {
        return [&notes, which](double value) {
            notes.*which = int(value);
            notes.save();
        };
    };
    Column& when = add_card(list, "เมื่อไหร่จะให้อาหาร", "⏱");
    add_slider(when, "ให้อาหารเมื่ออิ่มต่ำกว่า", {10, 90, 5}, notes.pct, as_percent, numbers(&FeedingNotes::pct));
    add_choice(when, "ให้ต่อเนื่อง", TARGET_TEXTS, notes.target, numbers(&FeedingNotes::target));
    add_note(when, format("\"%s\" = ให้ทีละชิ้นต่อเนื่องจนความอิ่มถึง 80%% (สูงสุด %d ชิ้นต่อรอบ)", TARGET_TEXTS[2],
                          PetAuto::MOST_IN_A_ROW));

    Column& which = add_card(list, "เลือกอาหาร", "🥫");
    add_switch(which, "กันอาหารเสียเปล่า", notes.waste, switches(&FeedingNotes::waste),
               "ไม่ให้ชิ้นที่ทำให้ความอิ่มเกิน 100% (ยกเว้นตอนหิวต่ำกว่าเกณฑ์)");
    add_switch(which, "ใช้อาหารแบบมีวันหมดอายุก่อน", notes.limited, switches(&FeedingNotes::limited),
               "เช่น อาหารกระป๋อง (1 วัน) / (30 วัน)");

    Column& card = add_card(list, "สัตว์เลี้ยงหิวจนเรียกไม่ออก", "🐾");
    add_switch(card, "ให้อาหารที่บัตรอัตโนมัติ", notes.card_feed, switches(&FeedingNotes::card_feed),
               "เมื่อเรียกแล้วเซิร์ฟเวอร์ตอบว่าหิว (ความอิ่มไม่พอ)");
    add_switch(card, "เรียกออกมาอีกครั้งหลังให้อาหาร", notes.recall, switches(&FeedingNotes::recall));
    add_card_choice(card);

    Column& tell = add_card(list, "แจ้งเตือน", "🔔");
    add_switch(tell, "แจ้งในแชททุกครั้งที่ให้อาหาร", notes.notify, switches(&FeedingNotes::notify));
    auto portions = [](double value) { return value < 1 ? std::string("ปิด") : format("%d ชิ้น", value); };
    add_slider(tell, "เตือนเมื่ออาหารเหลือ", {0, 20, 1}, notes.warn, portions, [this](double value) {
        _feeder.notes.warn = int(value);
        _feeder.warn_again();
        _feeder.notes.save();
    });
}

void PetAutoWindow::add_card_choice(Column& card) {
    std::vector<BagSpot> cards = spots_of(_game.bag, Item::PET_CARD);
    if (cards.size() < 2) {
        return;
    }
    FeedingNotes& notes = _feeder.notes;
    std::vector<std::string> options{"อัตโนมัติ (ตัวที่เรียกล่าสุด)"};
    int chosen = 0;
    for (const BagSpot& spot : cards) {
        BagCell cell = spot.cell().value_or(BagCell{});
        options.push_back(format("%s (%d,%d)", name_of(spot.item().id), cell.x + 1, cell.y + 1));
        if (notes.card && notes.card->cell == cell) {
            chosen = int(options.size()) - 1;
        }
    }
    add_choice(card, "บัตรสัตว์เลี้ยงที่ใช้ (มีหลายใบ)", options, chosen, [&notes, cards](int index) {
        notes.card.reset();
        std::optional<BagCell> cell = index > 0 ? cards[size_t(index) - 1].cell(BagSpot::Same::KIND) : std::nullopt;
        if (cell) {
            notes.card = FeedingNotes::Card{*cell, cards[size_t(index) - 1].item().id};
        }
        notes.save();
    });
}

// ---- foods and meals

void PetAutoWindow::use_only(Id food) {
    _feeder.notes.food = food;
    save_and_show();
}

void PetAutoWindow::add_foods(Column& list) {
    Column& card = add_card(list, "อาหารที่จะใช้", "🥫");
    bool any = !_feeder.notes.food;
    ListRow row = add_list_row(card, "any food",
                               {.title = "อัตโนมัติ (แนะนำ)",
                                .about = "เลือกชิ้นที่คุ้มสุด: ของมีวันหมดอายุก่อน → ชิ้นที่ไม่ทำให้เกิน 100% และเติมได้มากที่สุด",
                                .chosen = any});
    row.add(UiKit::btn(
        any ? "✓ ใช้อยู่" : "ใช้อันนี้", [this] { use_only({}); }, any ? BoxKind::ON : BoxKind::BTN, Sizes::SMALL,
        Sizes::LOW_BUTTON));
    std::vector<std::pair<Id, int64_t>> kinds;
    for (const BagSpot& food : _feeder.foods()) {
        Id id = food.item().id;
        auto kind = std::ranges::find(kinds, id, &std::pair<Id, int64_t>::first);
        if (kind == kinds.end()) {
            kind = kinds.insert(kind, {id, 0});
        }
        kind->second += std::max<int64_t>(1, food.item().n);
    }
    if (kinds.empty()) {
        add_text(card, "ไม่มีอาหารสัตว์เลี้ยงในกระเป๋า", Sizes::SMALL, WARNING);
    }
    for (auto [food, count] : kinds) {
        add_food_choice(card, food, count);
    }
}

void PetAutoWindow::add_food_choice(Column& card, Id food, int64_t count) {
    int amount = _feeder.amount(food);
    bool learned = integer(_feeder.notes.learned, food.key()) > 0, chosen = _feeder.notes.food == food;
    std::string about = amount > 0 ? format("อิ่ม +%d%% ต่อชิ้น · ", amount) : "";
    about += learned ? "เรียนรู้จากผลจริง" : amount > 0 ? "จากรายละเอียดไอเทม" : "ยังไม่รู้ค่า — จะรู้หลังให้ครั้งแรก";
    about += PetAuto::limited(food) ? " · มีวันหมดอายุ" : "";
    ListRow row = add_list_row(
        card, "food " + food.key(),
        {.title = format("%s × %d", name_of(food), count), .about = about, .item = {food}, .chosen = chosen});
    row.add(UiKit::btn(
        chosen ? "✓ ใช้อยู่" : "ใช้เฉพาะอันนี้", [this, food] { use_only(food); }, chosen ? BoxKind::ON : BoxKind::BTN,
        Sizes::SMALL, Sizes::LOW_BUTTON));
}

void PetAutoWindow::add_learned(Column& list) {
    Column& card = add_card(list, "ค่าความอิ่มที่เรียนรู้แล้ว", "📘");
    const Record& learned = _feeder.notes.learned;
    if (learned.empty()) {
        return add_note(card, "ยังไม่มี — ระบบจะบันทึกเองหลังให้อาหารแต่ละชนิด");
    }
    for (const auto& [key, percent] : learned) {
        add_text(card, format("• %s : +%d%%", name_of(Id::from_key(key)), as_integer(percent)), Sizes::SMALL);
    }
    card.add(UiKit::btn("ล้างค่าที่เรียนรู้", [this] {
        _feeder.notes.learned.clear();
        save_and_show();
    }));
}

void PetAutoWindow::add_log(Column& list) {
    Column& card = add_card(list, "ประวัติการให้อาหาร (ล่าสุด 40 ครั้ง)", "📜");
    if (_feeder.notes.log.empty()) {
        return add_note(card, "ยังไม่มี");
    }
    int place = 0;
    for (const FeedingNotes::Meal& meal : _feeder.notes.log) {
        Date date = thai_date(meal.time);
        std::string_view how = meal.how == "auto"     ? "อัตโนมัติ"
                               : meal.how == "card"   ? "ที่บัตร"
                               : meal.how == "manual" ? "กดเอง"
                                                      : "";
        std::string before = meal.before < 0 ? "?" : as_percent(meal.before);
        add_list_row(card, format("meal %d", place++),
                     {.title = meal.food,
                      .about = format("%02d/%02d %02d:%02d · %s · อิ่ม %s → %d%%", date.day, date.month, date.hour,
                                      date.minute, how, before, meal.after),
                      .lit = true});
    }
    card.add(UiKit::btn("ล้างประวัติ", [this] {
        _feeder.notes.log.clear();
        save_and_show();
    }));
}

}  // namespace velkor
