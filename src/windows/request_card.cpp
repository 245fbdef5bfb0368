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

RequestCard::RequestCard(const Prompts::Request& request) : PcBox(BoxKind::BG2, Sizes::ROUND), _request(request) {
    name = "request";
    set_pointer_mode(PointerMode::STOP);
    set_margins({10, 3, 4, 3});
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
    do {
        co_await seconds(std::min(_ends - now(), PAUSE));
        _was_seen |= visible_in_tree();
    } while (now() < _ends);
    answered(_was_seen ? TOO_LATE : NONE);  // nothing is refused in the name of who hasn't seen it
}

void RequestCard::find_place(const HudBelow& hud, Rect room, std::optional<float> title_end) {
    constexpr float BELOW_MENU = 46, OVER_HEADER = 2, GAP = 8;
    constexpr AsideCosts ANYWHERE{.down = 3}, BESIDE{.down = 1e3f, .most = 1e4f};
    if (std::exchange(_is_over_window, title_end.has_value()) != title_end.has_value()) {
        _is_title = false;
        build();
    }
    Vec2 corner{room.w, BELOW_MENU};  // the upper right one
    std::vector<Rect> taken = written_into(hud);
    if (_is_over_window) {
        corner = {*title_end - GAP - room.x, OVER_HEADER};
        for (const Dialog* dialog : Ui::main().root().all<Dialog>()) {
            taken.push_back(in_units(dialog->title_rect(), hud));
        }
    } else {
        std::ranges::copy(hud.fixed_areas(), std::back_inserter(taken));
    }
    bool is_tight = room.h < hud.room().h;  // above a keyboard
    auto place_for = [&](Vec2 size) {
        Rect wish{corner.x - size.x, corner.y, size.x, size.y};
        std::optional<Vec2> place = free_place(wish, taken, room.size(), is_tight ? BESIDE : ANYWHERE);
        return place || is_tight ? place : wish.position();
    };
    std::optional<Vec2> place = place_for(_whole);
    if (std::exchange(_is_title, !place) != !place) {
        build();
    }
    if (_is_title) {
        place = place_for(size());
    }
    set_position(room.position() + place.value_or(Vec2{}));
    set_visible(place && (_request.is_question() || !_is_over_window));
}

void RequestCard::build() {
    constexpr float WIDTH = 400;
    free_children();
    auto& row = add<Row>(8);
    set_least_size({_is_title ? 0 : WIDTH, 0});
    if (_is_title) {
        row.add(UiKit::label(_request.title, Sizes::NOTE, UiKit::GOLD, true));
        return shrink_to_content();
    }
    add_words(row);
    add_answers(row);
    shrink_to_content();
    _whole = size();
}

// Over a window they are no higher than the title of that.
void RequestCard::add_words(Row& row) {
    constexpr float MOST_HEIGHT = 110, BAR = 4;
    auto& words = row.add<Column>();
    words.set_share(1);
    words.set_fit(Fit::FILL, Fit::CENTRE);
    bool has_more = !_request.about.empty();
    auto& title = words.add(UiKit::label(_request.title, Sizes::NOTE, UiKit::GOLD, true));
    title.set_wrap(!has_more, 2);
    title.set_overflow(Overflow::ELLIPSIS);
    if (has_more && _is_over_window) {
        words.add(UiKit::label(_request.about, Sizes::LEAST)).set_overflow(Overflow::ELLIPSIS);
    } else if (has_more) {
        auto& list = words.add<ScrollArea>();
        list.set_most_height(MOST_HEIGHT);
        add_text(list.add<Column>(), _request.about, Sizes::SMALL);
    }
    if (_request.hurries()) {
        auto& time = words.add<Row>(8);
        auto& bar = time.add<TimeBar>(_request.question.seconds, _ends, BAR);
        bar.set_share(1);
        bar.set_fit(Fit::FILL, Fit::CENTRE);
        if (!_is_over_window) {
            time.add<SecondsLeft>(_ends);
        }
    }
}

void RequestCard::add_answers(Row& row) {
    auto add = [&](const std::string& label, Answer answer, BoxKind kind) {
        auto& button =
            row.add(UiKit::btn(label, [this, answer] { answered(answer); }, kind, Sizes::TEXT, Sizes::LOW_BUTTON));
        button.name = answer == YES ? label + " " + _request.title : label;  // whoever asks can be refused
    };
    if (!_request.is_question()) {
        return add(_request.accept.label, YES, BoxKind::BTN);
    }
    if (!_request.hurries()) {
        add("ยกเลิก", NONE, BoxKind::BTN);
    }
    add(_request.refuse.label, NO, BoxKind::BTN);
    add(_request.accept.label, YES, BoxKind::MAIN);
}

}  // namespace velkor
