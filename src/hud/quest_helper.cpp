#include "hud/quest_helper.h"

#include "engine/base/text.h"
#include "engine/ui/label.h"
#include "items/vkh.h"
#include "style/fit_text.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

constexpr std::string_view KEY = "qhelp";
constexpr const char* TAG = "📜 เควส";
constexpr size_t MOST_LINES = 3;

// By the step that the player chose.
struct Writing {
    float font_size;
    float part_of_width;
};
constexpr std::array<Writing, 3> SIZES{{{9, 0.34f}, {10, 0.42f}, {12, 0.5f}}};

}  // namespace

void QuestHelper::build() {
    stand({0, 0, frame().css.x, frame().css.y});
    StyleBox style;
    style.fill = {0.04f, 0.06f, 0.11f, 0.55f};
    style.radius = 6;
    _strip = &add<Panel>(style);
    _strip->set_pointer_mode(PointerMode::IGNORE);
    add_hit(*_strip, "quest");

    _label = &_strip->add<Label>();
    _label->set_color("#f0e6c8"_color);
    _label->set_outline(1.5f, {0, 0, 0, 0.85f});
    _label->set_align(TextAlign::LEFT, Fit::START);
    _label->set_overflow(Overflow::ELLIPSIS);

    _handle = &Vkh::attach(*_strip, KEY, TAG);
    _handle->with_sizes([this](int) { show_text(); });
    built(*_strip);
    show_text();
}

void QuestHelper::set_text(std::string text, std::vector<int64_t> quests) {
    _quests = std::move(quests);
    if (_text != text) {
        _text = std::move(text);
        show_text();
    }
}

Value QuestHelper::quest_at(Vec2 pixel) const {
    Rect strip = _strip->screen_rect();
    size_t shown = std::min(_quests.size(), MOST_LINES);
    auto line = size_t(std::max(0.f, (pixel.y - strip.y) / strip.h) * float(shown));
    return line < shown ? Value(_quests[line]) : Value();
}

void QuestHelper::make_room(bool wanted) {
    if (std::exchange(_aside, wanted) != wanted) {
        show_text();
    }
}

void QuestHelper::show_text() {
    if (!_strip) {
        return;
    }
    const Writing& writing = SIZES[size_t(Vkh::size_of(KEY))];
    float width = std::min(frame().css.x * writing.part_of_width, 360.f);
    std::vector<std::string> lines = split(_text, "\n");
    size_t count = lines.size(), shown = std::min(count, MOST_LINES);
    float height = float(shown) * (writing.font_size + 3.5f);

    lines.resize(shown);
    float room = width - 12;
    for (std::string& line : lines) {
        std::string_view all = line, title = all.substr(0, all.find("  "));  // and then what is to be done
        line = cut_name(title, all.substr(title.size()), writing.font_size, room);
    }
    _label->set_font_size(writing.font_size);
    _label->set_text(join(lines, "\n"));
    _label->set_rect({6, 2, room, height + 2});
    _strip->set_size({width, height + 5});

    _handle->want = !_text.empty() && (!_aside || _handle->moved());
    _handle->set_mini(count > 1 ? std::string(TAG) + " " + std::to_string(count) : TAG);
    _handle->place();
}

}  // namespace velkor
