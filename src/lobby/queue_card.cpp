#include "lobby/queue_card.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/label.h"
#include "engine/ui/progress_bar.h"
#include "engine/ui/ui.h"
#include "style/ui_kit.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

std::string_view reason(std::string_view why) {
    if (why == "full") {
        return "ที่นั่งผู้เล่นบนแอป/เว็บเต็มชั่วคราว";
    }
    if (why == "server") {
        return "เซิร์ฟเวอร์เกมมีผู้เล่นเต็มชั่วคราว";
    }
    if (why == "rate") {
        return "มีผู้เล่นกำลังเข้าเกมพร้อมกันจำนวนมาก";
    }
    return "กำลังรอคิวเข้าเกม";
}

std::string estimate(int64_t place, double eta) {
    constexpr double LONGEST = 1e6;
    eta = std::min(eta, LONGEST);
    if (eta < 0) {
        return "รอผู้เล่นออกจากเกม…";
    }
    if (place <= 1 && eta < 15) {
        return "อีกสักครู่…";
    }
    if (eta < 50) {
        return "ไม่ถึง 1 นาที";
    }
    if (eta < 3600) {
        return format("ประมาณ %d นาที", std::max(1, int(std::round(eta / 60))));
    }
    return format("มากกว่า %d ชั่วโมง", int(eta / 3600));
}

// How far one has come from the first place to the front, in percent. It never stands at nothing.
double way_behind(int64_t first, int64_t place) {
    return first <= 1 ? 100 : 100 * (0.06 + 0.94 * double(first - place) / double(first - 1));
}

Label& centred_line(Column& column, float size, Color color, bool bold) {
    auto& label = column.add(UiKit::label("", size, VkTheme::map(color), bold));
    label.set_align(TextAlign::CENTRE);
    return label;
}

}  // namespace

QueueCard::QueueCard() : LobbyCard(14), _since(now()) {
    name = "queue";
    auto& column = add<Column>(8);
    _why = &centred_line(column, 15, "#f3e6c4"_color, true);
    _position = &centred_line(column, 13, "#dddddd"_color, false);
    _eta = &centred_line(column, 13, "#ffd27a"_color, true);
    _bar = &column.add<ProgressBar>(100);
    _bar->set_least_size({220, 6});
    _bar->set_fit(Fit::CENTRE, Fit::CENTRE);
    _bar->set_boxes(UiKit::flat({1, 1, 1, 0.12f}, {0, 0, 0, 0}, 0, 3),
                    UiKit::flat("#e8c46a"_color, {0, 0, 0, 0}, 0, 3));
    auto& leave = column.add<LobbyButton>("ออกจากคิว", "danger", 13.f);
    leave.set_least_size({0, 38});
    leave.pressed.connect([this] { left(); });
    Ui::main().resized.connect(life, [this](Vec2) { place(); });
    set_updating(true);
}

void QueueCard::show_queue(const Value& m) {
    auto number = [&m](std::string_view key) { return at(m, key).is_number() ? value_text(at(m, key)) : "?"; };
    _place = number("pos") + " / " + number("len");
    show_wait();
    int64_t at_place = std::max<int64_t>(1, integer(m, "pos", 1));
    _first = std::max(_first, at_place);
    _why->set_text(std::string(reason(text(m, "why"))));
    bool known = at(m, "eta").is_number();
    _eta->set_visible(known);
    _eta->set_text(known ? "เวลารอโดยประมาณ: " + estimate(at_place, real(m, "eta")) : "");
    _bar->set_value(way_behind(_first, at_place));
    place();
}

void QueueCard::show_wait() {
    _waited = int64_t(now() - _since);
    _position->set_text(format("ลำดับ %s   รอแล้ว %d:%02d", _place, _waited / 60, _waited % 60));
}

// The clock goes on however seldom the server says something, so that nobody takes the game for dead.
void QueueCard::update(double) {
    if (int64_t(now() - _since) != _waited) {
        show_wait();
        place();
    }
}

// Over the picture of the sign-in page, beside the form.
void QueueCard::place() {
    constexpr float HEIGHT = 412, MIDDLE = 0.29f;
    Vec2 screen = Ui::main().root().size();
    float k = std::clamp(screen.y / HEIGHT, 1.f, 4.f);
    shrink_to_content();
    set_pivot({0, 0});
    set_scale(k);
    set_position({std::floor(screen.x * MIDDLE - size().x * k / 2), std::floor(screen.y * 0.5f)});
}

QueueCard::Shown QueueCard::texts() const { return {_why->text(), _eta->text(), _position->text(), _bar->value()}; }

}  // namespace velkor
