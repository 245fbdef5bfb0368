#include "windows/request_card.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_input.h"
#include "engine/ui/ui.h"
#include "items/shield.h"
#include "looks/sizes.h"
#include "looks/ui_kit.h"
#include "windows/dialog.h"
#include "windows/free_place.h"
#include "windows/hud_below.h"
#include "windows/hurry.h"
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

Rect around(Vec2 finger, const HudBelow& hud) {
    constexpr float REACH = 30;
    return in_units({finger.x, finger.y, 0, 0}, hud).grown(REACH);
}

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

// What it is about, or all of it where the keyboard leaves so little that one reads it while one writes.
std::optional<Rect> read_in_dialog(const HudBelow& hud, bool writes) {
    auto dialogs = Ui::main().root().all<Dialog>();
    if (dialogs.empty()) {
        return std::nullopt;
    }
    const Dialog& top = *dialogs.back();
    return in_units(writes ? top.panel_rect() : top.title_rect(), hud);
}

// On a small screen a high card finds no room, and better covers what one reads than a button. False when it does.
bool stand_at(Control& card, Vec2 wish, const std::vector<Rect>& taken, const std::vector<Rect>& never, Rect room) {
    constexpr AsideCosts COSTS{.down = 3};
    Rect wanted{wish.x, wish.y, card.size().x, card.size().y};
    std::optional<Vec2> place = free_place(wanted, taken, room.size(), COSTS);
    bool is_free = place.has_value();
    if (!is_free) {
        place = free_place(wanted, never, room.size(), COSTS);
    }
    card.set_position(room.position() + place.value_or(wish));
    return is_free;
}

}  // namespace

RequestCard::RequestCard(uint64_t number_of_it, const Prompts::Request& request, double ends)
    : PcBox(BoxKind::BG2, Sizes::ROUND), number(number_of_it), _request(request), _ends(ends) {
    name = "request";
    set_pointer_mode(PointerMode::STOP);
    set_updating(true);
    _content = &add<Column>(5);
    come();
}

void RequestCard::come() {
    _came = now();
    _has_place = false;
    build();
}

bool RequestCard::is_awake() const { return now() >= _came + ASLEEP; }

double RequestCard::stays_until() const {
    constexpr double TO_ANSWER = 5;
    return visible_in_tree() ? _came + TO_ANSWER : 0;
}

void RequestCard::update(double) {
    if (!visible_in_tree()) {
        come();  // once the map has loaded
    }
}

void RequestCard::find_place(const HudBelow& hud, Rect room, std::optional<float> title_end,
                             std::optional<Vec2> finger) {
    constexpr float BELOW_MENU = 46, OVER_HEADER = 2, GAP = 8;
    if (std::exchange(_is_flat, title_end.has_value()) != title_end.has_value()) {
        come();
    }
    bool is_new = !std::exchange(_has_place, true);
    _finger = is_new ? finger : _finger;
    std::vector<Rect> never = written_into(hud);
    if (_finger) {
        never.push_back(around(*_finger, hud));
    }
    if (title_end) {
        bool writes = room.h < hud.room().h;
        std::vector<Rect> taken = never;
        if (std::optional<Rect> read = read_in_dialog(hud, writes)) {
            taken.push_back(*read);
        }
        bool is_free = stand_at(*this, {*title_end - GAP - room.x - size().x, OVER_HEADER}, taken, never, room);
        return set_visible(_request.is_question() && (is_free || !writes || hurries()));
    }
    show();
    std::ranges::copy(hud.pressed_in_fight(), std::back_inserter(never));
    std::vector<Rect> taken = hud.fixed_areas();
    std::ranges::copy(never, std::back_inserter(taken));
    Rect place = rect().moved(-room.position());
    if (!is_new && std::ranges::none_of(taken, [&place](const Rect& other) { return other.overlaps(place); })) {
        return;
    }
    if (is_new) {
        std::ranges::copy(hud.hurried(), std::back_inserter(taken));
    }
    stand_at(*this, {(room.w - size().x) / 2, BELOW_MENU}, taken, never, room);
}

void RequestCard::fill(const Prompts::Request& request, double ends) {
    if (request.title != _request.title) {
        _changed = now();
    }
    _request = request;
    _ends = ends;
    build();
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

bool RequestCard::hurries() const { return velkor::hurries(_request); }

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
    if (hurries()) {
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
    if (hurries()) {
        words.add<TimeBar>(_request.question.seconds, _ends, BAR);
    }
    add_answers(row);
}

// Who has little time needs larger buttons, and others wait until he pressed one of them.
void RequestCard::add_answers(Row& row) {
    constexpr float LARGE_HEIGHT = 48, LARGE_TEXT = 17;
    bool is_large = hurries() && !_is_flat;
    auto add = [&](const std::string& label, Answer answer, BoxKind kind) {
        auto& place = row.add<Padding>(0.f);
        place.set_share(_is_flat ? 0 : 1);
        auto& button = place.add(UiKit::btn(
            label, [this, answer] { answered(answer); }, kind, is_large ? LARGE_TEXT : Sizes::TEXT,
            is_large ? LARGE_HEIGHT : Sizes::LOW_BUTTON));
        // No press is handed over to another question, unless it refuses.
        button.name = format("%s %d %s", label, int(number), answer == YES ? _request.title : "");
        double since = answer == YES ? std::max(_came, _changed) : _came;
        if (double asleep = since + ASLEEP - now(); asleep > 0) {
            put_to_sleep(place, asleep);
        }
    };
    if (!_request.is_question()) {
        return add(_request.accept.label, YES, BoxKind::BTN);
    }
    if (_request.question.asker.kind != Asker::GAME) {
        add("ยกเลิก", NONE, BoxKind::BTN);
    }
    add(_request.refuse.label, NO, BoxKind::BTN);
    add(_request.accept.label, YES, BoxKind::MAIN);
}

}  // namespace velkor
