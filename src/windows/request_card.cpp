#include "windows/request_card.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_input.h"
#include "engine/ui/ui.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/dialog.h"
#include "windows/free_place.h"
#include "windows/hud_below.h"
#include "windows/list_row.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <utility>
#include <vector>

namespace velkor {
namespace {

// Runs from full to empty.
class TimeBar final : public Control {
public:
    TimeBar(double length, double ends, float height) : _length(length), _ends(ends) {
        set_updating(true);
        set_least_size({0, height});
    }

protected:
    void update(double) override { redraw(); }
    void draw(Canvas& canvas) override {
        auto left = float(std::clamp((_ends - now()) / _length, 0., 1.));
        canvas.box({.fill = "#2a2a2a"_color, .radius = size().y / 2}, {0, 0, size().x, size().y});
        canvas.box({.fill = UiKit::GOLD, .radius = size().y / 2}, {0, 0, size().x * left, size().y});
    }

private:
    double _length, _ends;
};

class SecondsLeft final : public Label {
public:
    explicit SecondsLeft(double ends) : Label(text_for(ends), Sizes::SMALL), _ends(ends) {
        set_color(UiKit::DIM);
        set_updating(true);
    }

protected:
    void update(double) override { set_text(text_for(_ends)); }

private:
    static std::string text_for(double ends) {
        return format("เหลือเวลา %d วินาที", int(std::ceil(std::max(0.0, ends - now()))));
    }
    double _ends;
};

std::vector<Rect> written_into(const HudBelow& hud) {
    std::vector<Rect> all;
    for (const TextInput* field : Ui::main().root().all<TextInput>()) {
        if (field->visible_in_tree()) {
            // With the button beside it.
            Rect row = static_cast<const Control*>(field->parent())->screen_rect(), own = field->screen_rect();
            all.push_back(in_units({row.x, own.y, row.w, own.h}, hud));
        }
    }
    return all;
}

}  // namespace

RequestCard::RequestCard(const Prompts::Request& request)
    : PcBox(BoxKind::BG2, Sizes::ROUND), _request(request), _content(&add<Column>(5)) {
    name = "request";
    set_pointer_mode(PointerMode::STOP);
    fill(request);
    life.start(run_out());
}

void RequestCard::fill(Prompts::Request request) {
    _request = std::move(request);
    _ends = now() + _request.question.seconds;
    build();
}

Task<> RequestCard::run_out() {
    constexpr double PAUSE = 0.5;
    while (now() < _ends) {
        co_await seconds(std::min(_ends - now(), PAUSE));
    }
    answered(TOO_LATE);
}

void RequestCard::find_place(const HudBelow& hud, Rect room, std::optional<float> title_end) {
    constexpr float BELOW_MENU = 46, OVER_HEADER = 2, GAP = 8;
    constexpr AsideCosts COSTS{.down = 3};
    if (std::exchange(_is_flat, title_end.has_value()) != title_end.has_value()) {
        build();
    }
    Vec2 wish{room.w - size().x, BELOW_MENU};
    std::vector<Rect> taken = written_into(hud);
    if (_is_flat) {
        wish = {*title_end - GAP - room.x - size().x, OVER_HEADER};
        for (const Dialog* dialog : Ui::main().root().all<Dialog>()) {
            taken.push_back(in_units(dialog->title_rect(), hud));
        }
    } else {
        std::ranges::copy(hud.fixed_areas(), std::back_inserter(taken));
    }
    set_position(room.position() +
                 free_place({wish.x, wish.y, size().x, size().y}, taken, room.size(), COSTS).value_or(wish));
    set_visible(_request.is_question() || !_is_flat);
}

void RequestCard::build() {
    _content->free_children();
    if (_is_flat) {
        build_flat();
    } else {
        build_high();
    }
    shrink_to_content();
}

void RequestCard::build_high() {
    constexpr float WIDTH = 330, MOST_HEIGHT = 110, BAR = 10;
    constexpr int TITLE_LINES = 3;
    set_margins({12, 6, 12, 7});
    set_least_size({WIDTH, 0});
    auto& title = _content->add(UiKit::label(_request.title, Sizes::TITLE, UiKit::GOLD, true));
    title.set_wrap(true, TITLE_LINES);
    title.set_overflow(Overflow::ELLIPSIS);
    if (!_request.about.empty()) {
        auto& list = _content->add<ScrollArea>();
        list.set_most_height(MOST_HEIGHT);
        add_text(list.add<Column>(), _request.about, Sizes::SMALL);
    }
    if (_request.hurries) {
        auto& row = _content->add<Row>(8);
        auto& bar = row.add<TimeBar>(_request.question.seconds, _ends, BAR);
        bar.set_share(1);
        bar.set_fit(Fit::FILL, Fit::CENTRE);
        row.add<SecondsLeft>(_ends);
    }
    add_answers(_content->add<Row>(8));
}

// Not higher than the title of a window.
void RequestCard::build_flat() {
    constexpr float WIDTH = 400, BAR = 4;
    set_margins({10, 3, 4, 3});
    set_least_size({WIDTH, 0});
    auto& row = _content->add<Row>(8);
    auto& words = row.add<Column>();
    words.set_share(1);
    words.set_fit(Fit::FILL, Fit::CENTRE);
    bool has_more = !_request.about.empty();
    auto& title = words.add(UiKit::label(_request.title, Sizes::NOTE, UiKit::GOLD, true));
    title.set_wrap(!has_more, 2);
    title.set_overflow(Overflow::ELLIPSIS);
    if (has_more) {
        words.add(UiKit::label(_request.about, Sizes::LEAST)).set_overflow(Overflow::ELLIPSIS);
    }
    if (_request.hurries) {
        words.add<TimeBar>(_request.question.seconds, _ends, BAR);
    }
    add_answers(row);
}

// Who has little time needs larger buttons, and others wait until he pressed one of them.
void RequestCard::add_answers(Row& row) {
    constexpr float LARGE_HEIGHT = 48, LARGE_TEXT = 17;
    bool is_large = _request.hurries && !_is_flat;
    auto add = [&](const std::string& label, Answer answer, BoxKind kind) {
        auto& button = row.add(UiKit::btn(
            label, [this, answer] { answered(answer); }, kind, is_large ? LARGE_TEXT : Sizes::TEXT,
            is_large ? LARGE_HEIGHT : Sizes::LOW_BUTTON));
        button.name = answer == YES ? label + " " + _request.title : label;  // whoever asks can be refused
        button.set_share(_is_flat ? 0 : 1);
    };
    if (!_request.is_question()) {
        return add(_request.accept.label, YES, BoxKind::BTN);
    }
    if (!_request.hurries && _request.question.asker.kind != Asker::GAME) {
        add("ยกเลิก", NONE, BoxKind::BTN);
    }
    add(_request.refuse.label, NO, BoxKind::BTN);
    add(_request.accept.label, YES, BoxKind::MAIN);
}

}  // namespace velkor
