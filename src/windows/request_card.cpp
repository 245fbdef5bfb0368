#include "windows/request_card.h"

#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/ui/picture_box.h"
#include "engine/ui/scroll.h"
#include "engine/ui/text_input.h"
#include "engine/ui/ui.h"
#include "hud/free_place.h"
#include "hud/phone.h"
#include "ui_toolkit/shield.h"
#include "ui_toolkit/sizes.h"
#include "ui_toolkit/ui_kit.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <vector>

namespace velkor {
namespace {

// Runs from full to empty.
class TimeBar final : public Control {
public:
    TimeBar(double length, double ends) : _length(length), _ends(ends) {
        set_updating(true);
        set_least_size({0, HEIGHT});
    }

protected:
    void update(double) override { redraw(); }
    void draw(Canvas& canvas) override {
        auto left = float(std::clamp((_ends - now()) / _length, 0., 1.));
        canvas.box({.fill = "#2a2a2a"_color, .radius = HEIGHT / 2}, {0, 0, size().x, HEIGHT});
        canvas.box({.fill = UiKit::GOLD, .radius = HEIGHT / 2}, {0, 0, size().x * left, HEIGHT});
    }

private:
    static constexpr float HEIGHT = 10;
    double _length, _ends;
};

}  // namespace

RequestCard::RequestCard(uint64_t number_of_it)
    : PcBox(BoxKind::BG2, Sizes::ROUND), number(number_of_it), _wakes(now() + ASLEEP) {
    name = "request";
    set_margins({12, 6, 12, 7});
    set_pointer_mode(PointerMode::STOP);
    set_updating(true);
    _content = &add<Column>(5);
    _shield = &add<ColorBox>(Color{0, 0, 0, 0});
}

bool RequestCard::is_awake() const { return now() >= _wakes; }

void RequestCard::update(double) {
    if (!visible_in_tree()) {
        _wakes = now() + ASLEEP;  // while a map loads, and then it comes anew
    }
    _shield->set_visible(!is_awake());
}

void RequestCard::find_place(const Phone& phone, Rect room, bool over_window) {
    constexpr float BELOW_MENU = 46, OVER_HEADER = 2;
    constexpr AsideCosts COSTS{.down = 3};
    std::vector<Rect> taken = phone.fixed_areas();
    for (const TextInput* field : Ui::main().root().all<TextInput>()) {
        if (field->visible_in_tree()) {
            // With the button beside it.
            Rect row = static_cast<const Control*>(field->parent())->screen_rect().moved(-phone.position());
            Rect own = field->screen_rect().moved(-phone.position());
            taken.push_back({row.x / phone.k, own.y / phone.k, row.w / phone.k, own.h / phone.k});
        }
    }
    bool is_new = !std::exchange(_has_place, true);
    Rect place = rect().moved(-room.position());
    if (!is_new && std::ranges::none_of(taken, [&place](const Rect& other) { return other.overlaps(place); })) {
        return;
    }
    if (is_new) {
        std::ranges::copy(phone.edge.hurried(), std::back_inserter(taken));
    }
    Rect wish{(room.w - size().x) / 2, over_window ? OVER_HEADER : BELOW_MENU, size().x, size().y};
    set_position(room.position() + free_place(wish, taken, room.size(), COSTS).value_or(wish.position()));
}

void RequestCard::fill(const Prompts::Request& request, double ends) {
    constexpr float WIDTH = 330, MOST_HEIGHT = 110;
    constexpr int TITLE_LINES = 3;
    bool hurries = request.question.asker.kind == Asker::GAME;
    _content->free_children();
    set_least_size({WIDTH, 0});
    auto& title = _content->add(UiKit::label(request.title, Sizes::TITLE, UiKit::GOLD, true));
    title.set_wrap(true, TITLE_LINES);
    title.set_overflow(Overflow::ELLIPSIS);
    if (hurries) {
        _content->add<TimeBar>(request.question.seconds, ends);
    }
    if (request.build) {
        auto& list = _content->add<ScrollArea>();
        list.set_most_height(MOST_HEIGHT);
        request.build(list.add<Column>(6));
    }
    add_answers(_content->add<Row>(8), request);
    shrink_to_content();
}

// Who has little time needs larger buttons, and others wait until he pressed one of them.
void RequestCard::add_answers(Row& row, const Prompts::Request& request) {
    constexpr float HEIGHT = 40, LARGE_HEIGHT = 48, LARGE_TEXT = 17;
    bool hurries = request.question.asker.kind == Asker::GAME;
    auto add = [&](const std::string& label, Answer answer, BoxKind kind) {
        auto& button = row.add(UiKit::btn(
            label, [this, answer] { answered(answer); }, kind, hurries ? LARGE_TEXT : Sizes::TEXT,
            hurries ? LARGE_HEIGHT : HEIGHT));
        button.name = format("%s %d", label, int(number));  // no press is handed over to another question
        button.set_share(1);
    };
    if (!hurries) {
        add("ยกเลิก", NONE, BoxKind::BTN);
    }
    add(request.refuse.label, NO, BoxKind::BTN);
    add(request.accept.label, YES, BoxKind::MAIN);
}

}  // namespace velkor
