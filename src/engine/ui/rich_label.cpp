#include "engine/ui/rich_label.h"

#include <algorithm>
#include <utility>

namespace engine {
namespace {

// Lines are lower than a thumb is wide.
constexpr float REACH = 8;

Color color_of_link(const TextLayout& text, int link, Color otherwise) {
    for (const GlyphRun& run : text.runs()) {
        if (run.look.link == link && run.look.has_color) {
            return run.look.color;
        }
    }
    return otherwise;
}

}  // namespace

RichLabel::RichLabel(std::string_view markup, float font_size, float bold_size)
    : _text(parse_markup(markup)), _bold_size(bold_size) {
    _style.size = font_size;
}

// ---- what it says and how

void RichLabel::text_changed() {
    _laid_out_for = -1;
    relayout();
    redraw();
}

void RichLabel::set_markup(std::string_view markup) {
    _text = parse_markup(markup);
    _held = -1;
    text_changed();
}

void RichLabel::set_font_size(float size, float bold_size) {
    _style.size = size;
    _bold_size = bold_size;
    text_changed();
}

void RichLabel::set_color(Color color) {
    _style.paint.color = color;
    redraw();
}

void RichLabel::set_style(const TextStyle& style) {
    _style = style;
    text_changed();
}

void RichLabel::set_wrap(bool wrap) {
    _wrap = wrap;
    text_changed();
}

void RichLabel::set_line_spacing(float spacing) {
    _line_spacing = spacing;
    text_changed();
}

// ---- layout

const TextLayout& RichLabel::layout_for(float width) const {
    if (_laid_out_for != width) {
        _laid_out_for = width;
        _layout = TextLayout(font_of(_style), _text,
                             {.size = size_of(_style),
                              .width = width,
                              .wrap = _wrap,
                              .line_spacing = _line_spacing,
                              .bold_size = _bold_size,
                              .bold = _style.paint.bold});
    }
    return _layout;
}

float RichLabel::content_width() { return _wrap ? 0 : layout_for(0).size().x; }

float RichLabel::content_height(float width) { return layout_for(width).size().y; }

// ---- look

void RichLabel::draw(Canvas& canvas) {
    const TextLayout& text = layout();
    for (const LinkArea& link : text.links()) {
        Color color = color_of_link(text, link.link, _style.paint.color);
        const Rect& area = link.area;
        if (link.link == _held) {
            canvas.fill(area, color.faded(0.25f));
        }
        canvas.fill({area.x, link.baseline + 2, area.w, 1}, color);
    }
    canvas.text(text, {0, 0}, _style.paint);
}

// ---- links

// The one at a point, or the nearest within reach.
int RichLabel::link_near(Vec2 point) const {
    int nearest = -1;
    float least = REACH;
    if (_text.links.empty()) {
        return nearest;
    }
    for (const LinkArea& link : layout().links()) {
        const Rect& area = link.area;
        Vec2 inside{std::clamp(point.x, area.x, area.right()), std::clamp(point.y, area.y, area.bottom())};
        float away = distance(point, inside);
        if (away < least) {
            least = away;
            nearest = link.link;
        }
    }
    return nearest;
}

void RichLabel::set_held(int link) {
    if (_held != link) {
        _held = link;
        redraw();
    }
}

void RichLabel::pointer(PointerEvent& event) {
    switch (event.kind) {
        case PointerKind::PRESS:
            set_held(event.left_press() ? link_near(event.position) : -1);
            break;
        case PointerKind::RELEASE: {
            int link = std::exchange(_held, -1);
            redraw();
            if (link >= 0 && link == link_near(event.position)) {
                link_pressed(std::string(_text.links[size_t(link)]));
            }
            break;
        }
        case PointerKind::CANCEL:
            set_held(-1);
            break;
        default:
            break;
    }
}

}  // namespace engine
