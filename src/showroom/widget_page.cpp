/*
 * Fills one scrolling page with cards that wrap to the width at hand. build_widget_page() makes
 * the scroll area and the row, and each builder adds its own card to that row. The controls keep
 * their own state, and small handlers link those that belong together, such as a text area and its
 * counter. Handlers outlive the builder that connects them, so they may refer to controls but must
 * copy plain locals.
 */
#include "showroom/widget_page.h"

#include "engine/base/text.h"
#include "engine/ui/check_box.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/number_box.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/scroll.h"
#include "engine/ui/slider.h"
#include "engine/ui/switch.h"
#include "engine/ui/text_area.h"
#include "engine/ui/text_field.h"
#include "engine/ui/ui.h"
#include "showroom/chat_card.h"
#include "showroom/dialog.h"
#include "showroom/display_cards.h"
#include "showroom/settings_card.h"
#include "showroom/sign_in_card.h"
#include "showroom/style.h"

namespace showroom {

using namespace engine;

namespace {

// Only what differs from the usual button.
const SharedLook<ButtonLook>& round_button() {
    // Built once, on the first call. All four states get the same radius and margins, or the
    // button would change its shape when hovered or pressed.
    static const SharedLook<ButtonLook> LOOK = [] {
        ButtonLook look;
        for (ButtonLook::State* state : {&look.normal, &look.hover, &look.pressed, &look.disabled}) {
            state->box.radius = 22;
            state->box.margins = Margins::all(4);
        }
        return look;
    }();
    return LOOK;
}

constexpr uint32_t LONGEST_POST = 90;

// Where windows and dialogs lie: the topmost control that has the design's units.
Control& layer_of(Node& node) {
    // Climbs until the parent is the root of the Ui, and so ends at the root's own child above the
    // node. A node without a parent is returned itself. The cast below is unchecked, so whatever
    // it ends at has to be a Control.
    Node* layer = &node;
    while (layer->parent() && layer->parent() != &Ui::main().root()) {
        layer = layer->parent();
    }
    return static_cast<Control&>(*layer);
}

void open_dialog(Control& layer) {
    // Captures nothing, so it does not depend on anything of this function when the dialog runs
    // it.
    auto build = [](Column& body) {
        note(body, "ส่งไอเทมนี้ให้ช่างตีเหล็กเพื่อเพิ่มระดับ หากไม่สำเร็จ ระดับจะลดลงหนึ่งขั้น");
        auto& amount = body.add<Row>(10);
        amount.add<Label>("จำนวนหินขัด", 13.f).set_share(1);
        amount.add<NumberBox>(ValueRange{1, 20, 1}, 3);
        body.add<CheckBox>("ใช้ยันต์กันแตก", true);
    };
    layer.add<Dialog>("เสริมพลัง ดาบเหล็กกล้า +7", build,
                      std::vector<DialogAction>{{"ยกเลิก", {}}, {"เสริมพลัง", [] { return false; }}});
}

void build_buttons(Control& into) {
    Column& rows = card(into, "ปุ่ม");
    auto& first = rows.add<Row>(8);
    auto& dialog = first.add<Button>("เปิดหน้าต่างถาม");
    dialog.set_look(main_button());
    dialog.set_share(1);
    dialog.set_hint("ปุ่มหลักของหน้าต่าง");
    // The layer is looked up at the press and not now, when the card may not hang under the root
    // yet.
    dialog.pressed.connect([&into] { open_dialog(layer_of(into)); });
    first.add<Button>("ลบ").set_look(warning_button());

    auto& second = rows.add<Row>(8);
    int taps = 0;
    auto& counter = second.add<Button>("แตะฉัน");
    counter.set_share(1);
    // The handler owns a copy of taps, which mutable lets it count up; the local one stays 0 and
    // ends with this function. A reference to it would dangle.
    counter.pressed.connect([&counter, taps]() mutable { counter.set_text(format("แตะแล้ว %d ครั้ง", ++taps)); });
    second.add<Button>("กดไม่ได้").set_disabled(true);

    auto& long_text = rows.add<Button>("ข้อความยาวบนปุ่มจะขึ้นบรรทัดใหม่เอง โดยไม่ทำให้ปุ่มกว้างเกินหน้าจอ", 13.f);
    long_text.set_wrap(true);
    long_text.set_align(TextAlign::LEFT);

    auto& round = rows.add<Row>(8);
    for (auto [sign, hint] :
         {std::pair{"⚙", "ตั้งค่า"}, {"🔔", "แจ้งเตือน"}, {"🎁", "ของขวัญ"}, {"🔍", "ค้นหา"}, {"✕", "ปิด"}}) {
        auto& button = round.add<Button>(sign);
        button.set_look(round_button());
        // Twice the radius of 22 in round_button(), so a button of just this size is a circle.
        button.set_least_size({44, 44});
        button.set_hint(hint);
    }
}

void build_toggles(Control& into) {
    Column& rows = card(into, "สวิตช์ ตัวเลื่อน และแถบ");
    // The first row can be used and the second is disabled; both have the switch and the tick once
    // on and once off.
    for (bool disabled : {false, true}) {
        auto& row = rows.add<Row>(12);
        for (bool on : {true, false}) {
            row.add<Switch>(on).set_disabled(disabled);
        }
        for (bool on : {true, false}) {
            row.add<CheckBox>(on ? "เปิด" : "ปิด", on).set_disabled(disabled);
        }
    }
    rows.add<Slider>(ValueRange{0, 100, 1}, 35);
    rows.add<Slider>(ValueRange{0, 100, 1}, 70).set_disabled(true);
    for (int health : {1250, 800, 30}) {
        auto& row = rows.add<Row>(10);
        auto& bar = row.add<ProgressBar>(1250);
        bar.set_value(health);
        bar.set_share(1);
        // The maximum is written out in this text, so it has to change together with the 1250
        // given to the bar. The three rows come to 100, 64 and 2.4 percent.
        auto& number = note(row, format("%s / 1,250", with_commas(health)));
        // One least width for the numbers keeps the bars beside them equally long, though "30" is
        // shorter than "1,250".
        number.set_least_size({84, 0});
        number.set_align(TextAlign::RIGHT);
    }
}

void build_fields(Control& into) {
    Column& rows = card(into, "ช่องกรอก");
    auto& centred = rows.add<TextField>("ชื่อตัวละคร");
    centred.set_centred(true);
    centred.set_text("ผู้กล้าแห่งทุ่งน้ำใส");
    auto& fixed = rows.add<TextField>();
    fixed.set_text("แก้ไขไม่ได้");
    fixed.set_read_only(true);

    auto& post = rows.add<TextArea>("พิมพ์ข้อความประกาศ…");
    post.name = "post";
    post.set_max_length(LONGEST_POST);
    auto& counter = note(rows, "");
    counter.set_align(TextAlign::RIGHT);
    // Refers to the two controls, not to locals, so the copy kept by the handler below stays
    // valid. The limit is the same constant that the text area got, so the label cannot disagree
    // with it.
    auto count = [&] { counter.set_text(format("%d/%d", post.length(), LONGEST_POST)); };
    post.changed.connect([count](const std::string&) { count(); });
    // The signal tells of changes only; this call writes the first "0/90".
    count();
}

void build_lists(Control& into) {
    Column& rows = card(into, "รายการ");
    std::vector<std::string> maps;
    // Enough entries that the opened list has to cope with far more than fits a screen.
    for (int i = 1; i <= 200; ++i) {
        maps.push_back(format("แผนที่ที่ %d", i));
    }
    auto& map = rows.add<DropDown>(std::move(maps));
    map.set_placeholder("เลือกแผนที่");

    // Lists that go across within one that goes down.
    auto& list = rows.add<ScrollArea>();
    // Sets a least height of 150 and no least width; the shelves inside may be taller and are then
    // scrolled.
    list.set_least_size({0, 150});
    list.set_share(1);
    auto& shelves = list.add<Column>(8);
    for (const char* shelf : {"อาวุธ", "ชุดเกราะ", "ยาและอาหาร"}) {
        note(shelves, shelf);
        // Each shelf has a scroll area of its own, so moving one sideways leaves the other two
        // where they are.
        auto& goods = shelves.add<ScrollArea>(ScrollArea::ACROSS).add<Row>(6);
        for (const char* sign : {"⚔", "🛡", "🏹", "👑", "💎", "🧪", "🍖", "🎁"}) {
            goods.add<Button>(sign, 20.f);
        }
    }
}

}  // namespace

// The cards flow in the order of these calls.
void build_widget_page(Control& into) {
    auto& scroll = into.add<ScrollArea>();
    scroll.set_anchors(Anchors::fill());
    auto& cards = scroll.add<WrappingRow>(10);
    build_buttons(cards);
    build_sign_in_card(cards);
    build_settings_card(cards);
    build_toggles(cards);
    build_chat_card(cards);
    build_fields(cards);
    build_lists(cards);
    build_text_card(cards);
    build_picture_card(cards);
}

}  // namespace showroom
