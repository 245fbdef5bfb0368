#include "core/revive.h"

#include "core/answers.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/progress_bar.h"
#include "service/net.h"
#include "style/ui_kit.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace velkor {
namespace {

using enum Answer::Way;
constexpr Answer FROM_THE_START[] = {{1, SILENT}, {CHAT, "ฟื้นคืนชีพที่จุดเกิดไม่ได้ในตอนนี้"}};
constexpr Answer BY_AN_ITEM[] = {
    {1, CHAT, "ฟื้นคืนชีพด้วยไอเทมฟื้นชีพแล้ว"}, {Answer::LEAST, 0, CHAT, "ฟื้นคืนชีพด้วยไอเทมไม่สำเร็จ"},
    {2, CHAT, "ไม่มีไอเทมฟื้นชีพที่สวมใส่อยู่"},  {3, CHAT, "ใช้ไอเทมฟื้นชีพในพื้นที่นี้ไม่ได้"},
    {CHAT, "ไอเทมฟื้นชีพยังติดคูลดาวน์"},
};
constexpr Answer ELSEWHERE[] = {{1, SILENT}, {CHAT, "ฟื้นคืนชีพด้วยวิธีนี้ไม่ได้ — ใช้การฟื้นที่จุดเกิดแทน"}};

Label& add_line(Column& column, std::string text, float size, Color color) {
    auto& line = column.add(UiKit::label(std::move(text), size, color));
    line.set_align(TextAlign::CENTRE);
    line.set_wrap(true);
    return line;
}

}  // namespace

Revive::Revive(Dispatcher& dispatcher, Notices& notices) : _notices(notices) {
    dispatcher.on(_life, "resState", [this](const Value& m) { take_state(m); });
    dispatcher.on(_life, "resFb", [this](const Value& m) { take_answer(m); });
    dispatcher.on(_life, "resurrect", [this](const Value&) { hide(); });
}

void Revive::build(Control& hud) {
    _revive_box = &hud.add<PcBox>(BoxPaint{.kind = BoxKind::BG2, .radius = 12, .border = "#c9a45a"_color});
    _revive_box->name = "revive";
    _revive_box->set_margins(Margins::all(18));
    _revive_box->hide();
    hud.resized.connect(_revive_box->life, [this] { place(); });
}

bool Revive::shown() const { return _revive_box && _revive_box->visible(); }

void Revive::die() {
    constexpr double TO_LOOK_UP = 0.7;
    _is_new = true;
    _busy = false;
    _refusal.clear();
    _revive_box->show();
    draw();
    _waiting.cut();
    _waiting.start(let_choose(TO_LOOK_UP));
}

void Revive::hide() {
    if (!shown()) {
        return;
    }
    _waiting.cut();
    _revive_box->hide();
    _revive_box->free_children();
}

// ---- what the server says

void Revive::take_state(const Value& m) {
    constexpr double LONGEST = 86400;
    _state = integer(m, "state", AT_THE_START + 2 + WITH_AN_ITEM);
    _time = std::clamp(real(m, "time"), 0.0, LONGEST);
    _deadline = now() + _time;
    if (shown()) {
        draw();
    }
}

void Revive::take_answer(const Value& m) {
    constexpr int64_t DONE = 1;
    int64_t way = integer(m, "type"), result = integer(m, "result");
    Answers answers = way == AT_THE_START   ? Answers(FROM_THE_START)
                      : way == WITH_AN_ITEM ? Answers(BY_AN_ITEM)
                                            : Answers(ELSEWHERE);
    say(_notices, answers, result);
    if (result == DONE) {
        return;
    }
    _refusal = in_words(answers, result);
    if (way == WITH_AN_ITEM) {
        say(_notices, ELSEWHERE, result);
    }
    _busy = false;
    if (shown()) {
        draw();
    }
}

// ---- what the player sees

std::vector<Revive::Offer> Revive::offers() const {
    bool at_the_start = (_state & AT_THE_START) || (_state & 0xff) == 0;
    bool with_an_item = _state & WITH_AN_ITEM;
    std::vector<Offer> all;
    if (_state & BY_A_FRIEND) {
        all.push_back({BY_A_FRIEND, "users", "ฟื้นด้วยสกิลของเพื่อน", true});
    }
    all.push_back({AT_THE_START, "flag", "ฟื้นที่จุดเกิด", at_the_start});
    all.push_back({WITH_AN_ITEM, "heart", with_an_item ? "ฟื้นที่เดิม (ใช้ไอเทมฟื้นชีพที่สวมอยู่)" : "ฟื้นที่เดิม — ต้องสวมไอเทมฟื้นชีพ",
                   with_an_item});
    return all;
}

void Revive::draw() {
    constexpr float WIDTH = 370;
    _revive_box->free_children();
    auto& column = _revive_box->add<Column>(8);
    column.set_least_size({WIDTH, 0});
    add_line(column, "ตัวละครของคุณเสียชีวิต", 22, "#ffb0a0"_color).set_bold(true);
    add_line(column, _busy ? "กำลังฟื้นคืนชีพ…" : "เลือกวิธีฟื้นคืนชีพ", 14, UiKit::DIM);

    bool is_best = true;
    for (const Offer& offer : offers()) {
        add_button(column, offer, is_best && offer.allowed);
        is_best = is_best && !offer.allowed;
        if (offer.way == AT_THE_START && !offer.allowed) {
            add_line(column, in_words(FROM_THE_START, 0), 12, UiKit::DIM);
        }
    }
    if (!_refusal.empty()) {
        add_line(column, _refusal, 14, "#ff8a7a"_color);
    }
    if ((_state & BY_ITSELF) && _deadline > now()) {
        add_countdown(column);
    }
    place();
}

void Revive::add_button(Column& column, const Offer& offer, bool is_best) {
    constexpr float FOR_A_THUMB = 46, ICON = 20;
    BoxKind kind = !offer.allowed ? BoxKind::FLAT : is_best ? BoxKind::MAIN : BoxKind::BTN;
    auto& button = column.add(UiKit::btn(offer.label, [this, way = offer.way] { choose(way); }, kind, 15, FOR_A_THUMB));
    bool can_be_pressed = offer.allowed && !_busy && !_is_new;
    button.set_disabled(!can_be_pressed);
    Color ink = can_be_pressed ? button.look().normal.text : UiKit::DIM;
    button.add<PictureBox>(UiKit::icon(offer.icon, ink), Vec2{ICON, ICON}).set_fit(Fit::START, Fit::CENTRE);
    if (!offer.allowed) {
        // It says what is missing, so it has to be read.
        ButtonLook look = button.look();
        look.disabled.text = UiKit::DIM;
        look.text.paint.outline = 0;
        button.set_look(look);
    }
}

void Revive::add_countdown(Column& column) {
    auto& label = add_line(column, "", 14, Color{0.75f, 0.8f, 0.9f});
    auto& bar = column.add<ProgressBar>(_time);
    bar.set_least_size({0, 5});
    bar.set_boxes(UiKit::flat({1, 1, 1, 0.12f}, {0, 0, 0, 0}, 0, 3), UiKit::flat("#e8c46a"_color, {0, 0, 0, 0}, 0, 3));
    label.life.start(count_down(&label, &bar));
}

Task<> Revive::count_down(Ref<Label> label, Ref<ProgressBar> bar) {
    constexpr double EVERY = 0.25;
    while (true) {
        double left = std::max(0.0, _deadline - now());
        label->set_text(format("ฟื้นคืนชีพอัตโนมัติใน %d วินาที", int(std::ceil(left))));
        bar->set_value(left);
        co_await seconds(EVERY);
    }
}

// In the middle, in proportion to the screen like the HUD around it.
void Revive::place() {
    constexpr float HEIGHT = 412;
    Vec2 screen = static_cast<Control&>(*_revive_box->parent()).size();
    float k = std::clamp(screen.y / HEIGHT, 1.f, 4.f);
    _revive_box->shrink_to_content();
    _revive_box->set_pivot({0, 0});
    _revive_box->set_scale(k);
    Vec2 corner = (screen - _revive_box->size() * k) * 0.5f;
    _revive_box->set_position({std::floor(corner.x), std::floor(corner.y)});
}

// ---- what the player does

void Revive::choose(Way way) {
    constexpr double PATIENCE = 6;  // an answer may get lost; then the player chooses again
    if (_busy) {
        return;
    }
    _busy = true;
    _refusal.clear();
    net().send({{"c", "resurrect"}, {"type", int(way)}});
    draw();
    _waiting.cut();
    _waiting.start(let_choose(PATIENCE));
}

Task<> Revive::let_choose(double after) {
    co_await seconds(after);
    _is_new = _busy = false;
    draw();
}

}  // namespace velkor
