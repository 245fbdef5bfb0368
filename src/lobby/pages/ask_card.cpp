#include "lobby/pages/ask_card.h"

#include "engine/base/text.h"
#include "engine/tree/tree.h"
#include "engine/tree/tween.h"
#include "engine/ui/containers.h"
#include "engine/ui/label.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/text_field.h"
#include "lobby/pages/lobby_paint.h"
#include "style/fit_text.h"
#include "style/ui_kit.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float WIDTH = 320;

Task<> pop_up(Ref<Control> card) {
    co_await tween(0.2, ease::back_out, [=](float t) {
        if (card) {
            card->set_scale(mix(0.92f, 1, t));
        }
    });
}

Label& add_text(Column& column, const std::string& text, float size, Color color) {
    auto& label = column.add(UiKit::label(text, size, color));
    label.set_align(TextAlign::CENTRE);
    label.set_wrap(true);
    return label;
}

}  // namespace

AskCard::AskCard(const LobbyQuestion& question, std::function<void(const std::string&)> answered)
    : _answered(std::move(answered)) {
    set_anchors(Anchors::fill());
    add<ColorBox>(Color{0.01f, 0.02f, 0.05f, 0.72f}).set_anchors(Anchors::fill());
    auto& card = add<LobbyCard>();
    card.set_anchors(Anchors::fill());
    card.set_fit(Fit::CENTRE, Fit::CENTRE);
    card.set_least_size({WIDTH, 0});
    life.start(pop_up(&card));
    auto& column = card.add<Column>(10);
    add_text(column, question.title, 16, question.danger ? "#ff9a8a"_color : UiKit::GOLD).set_bold(true);
    if (!question.hint.empty()) {
        add_text(column, question.hint, 12, UiKit::INK);
    }
    if (question.fields > 0) {
        _first = &add_field(column, "รหัสผ่านชั้นที่ 2");
        defer(life, [this] { _first->grab_focus(); });
    }
    if (question.fields > 1) {
        _second = &add_field(column, "ยืนยันอีกครั้ง");
    }
    _problem = &column.add<FitText>("", 11.f);
    _problem->set_color("#ff9090"_color);
    _problem->set_align(TextAlign::CENTRE);
    _problem->set_least_size({0, 16});
    _problem->hide();

    auto& buttons = column.add<Row>(10);
    auto add_button = [&buttons](const std::string& text, const char* shape) -> Button& {
        auto& button = buttons.add<LobbyButton>(text, shape, 13.f);
        button.set_least_size({0, 42});
        button.set_share(1);
        return button;
    };
    add_button("ยกเลิก", "plain").pressed.connect([this] { free(); });
    if (!question.ok_text.empty()) {
        add_button(question.ok_text, question.danger ? "danger" : "main").pressed.connect([this] { confirm(); });
    }
}

TextField& AskCard::add_field(Column& column, const char* placeholder) {
    auto& field = column.add<TextField>(placeholder);
    field.set_look(lobby_field());
    field.set_font_size(15);
    field.set_least_size({0, 42});
    field.set_masked(true);
    field.set_centred(true);
    field.set_keyboard(Keyboard::NUMBER);
    field.set_max_length(20);
    field.submitted.connect([this, &field] {
        // From the first one to the second, and only then on.
        bool to_second = &field == _first && _second && _second->text().empty() && good_digits(field.text());
        to_second ? _second->grab_focus() : confirm();
    });
    return field;
}

bool AskCard::good_digits(const std::string& text) {
    return text.size() >= 4 && text.size() <= 20 && std::ranges::all_of(text, [](char c) { return is_digit(c); });
}

void AskCard::confirm() {
    std::string digits = _first ? _first->text() : "";
    const char* problem = _first && !good_digits(digits)         ? "รหัสผ่านชั้นที่ 2 ต้องเป็นตัวเลข 4-20 หลัก"
                          : _second && _second->text() != digits ? "รหัสทั้งสองช่องไม่ตรงกัน"
                                                                 : nullptr;
    if (problem) {
        _problem->set_text(problem);
        _problem->show();
        return;
    }
    auto answered = std::move(_answered);
    free();
    if (answered) {
        answered(digits);
    }
}

}  // namespace velkor
