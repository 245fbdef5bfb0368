#include "lobby/ld_screen.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/files/tables.h"
#include "engine/os/device.h"
#include "engine/ui/label.h"
#include "engine/ui/picture_box.h"
#include "items/id.h"
#include "lobby/ld_tips.h"
#include "looks/ui_kit.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace velkor {
namespace {

const Color& GOLD = UiKit::GOLD;
constexpr Color DUSK = "#1c2338"_color;
constexpr Color NIGHT = "#0a0e1a"_color;

constexpr float LINE = 3;  // how high the line of progress is

// One unit of the design, for a screen so high.
float unit(float height) { return std::clamp(height / 768, 0.5f, 1.6f) * 0.78f; }
float band(float height) { return std::round(147 * unit(height)); }

// The map's own picture, or one that suits every map, or the one behind the lobby.
std::string art_for(const Value& map) {
    Id id{uint16_t(integer(map, "mid", Id::NOTHING)), uint16_t(integer(map, "sid"))};
    std::string own(text(tables().record("data/ldmap.json"), id.key()));
    for (const std::string& path :
         {"data/ldimg/" + own + ".webp", format("data/ldimg/loading_%03d.webp", random_integer(1, 2)),
          format("ui/lobby/keyart_%s.webp", VkTheme::t().id)}) {
        if (resources().exists(path)) {
            return path;
        }
    }
    return "";
}

}  // namespace

// The frame of the picture: a band above with the plate for the map's name, one below with the line of progress.
class LdScreen::Frame final : public Control {
public:
    Frame() { set_pointer_mode(PointerMode::IGNORE); }

    void set_progress(double progress) {
        _progress = float(progress);
        redraw();
    }
    // The plate is for a name so wide, and not there without one. The star stands before the advice.
    void set_places(float plate, float star) {
        _plate = plate;
        _star = star;
        redraw();
    }

protected:
    void draw(Canvas& c) override {
        float high = band(size().y), bottom = size().y - high;
        const ColorStop above[] = {{0, NIGHT}, {1, DUSK}};
        const ColorStop below[] = {{0, DUSK}, {1, NIGHT}};
        c.gradient({0, 0, size().x, high}, above);
        c.gradient({0, bottom, size().x, high}, below);
        c.fill({0, high - 1, size().x, 1}, GOLD.with_alpha(0.5f));

        c.fill({0, bottom, size().x, LINE}, {0, 0, 0, 0.55f});
        c.fill({0, bottom, size().x * _progress, LINE}, GOLD);
        if (_plate > 0) {
            draw_plate(c, {size().x / 2, high / 2}, _plate, high * 0.46f);
        }
        draw_star(c, {_star, bottom + high / 2}, 17 * unit(size().y));
    }

private:
    static void draw_star(Canvas& c, Vec2 middle, float r) {
        std::vector<Vec2> corners;
        for (int i = 0; i < 8; ++i) {
            float angle = float(i) * std::numbers::pi_v<float> / 4;
            corners.push_back(middle + Vec2{std::sin(angle), -std::cos(angle)} * (i % 2 ? r * 0.3f : r));
        }
        c.polygon(corners, GOLD);
    }

    // Lines that run out to both sides, with a lozenge at each end.
    static void draw_plate(Canvas& c, Vec2 middle, float width, float height) {
        float left = middle.x - width / 2, right = middle.x + width / 2, end = height * 1.6f;
        Color clear = GOLD.with_alpha(0), line = GOLD.with_alpha(0.8f), back = Color{0, 0, 0, 0.35f};
        for (float y : {middle.y - height / 2, middle.y + height / 2 - 1}) {
            c.gradient({left - end, y, end, 1}, clear, line);
            c.fill({left, y, width, 1}, line);
            c.gradient({right, y, end, 1}, line, clear);
        }
        c.gradient({left - end, middle.y - height / 2, end, height}, back.with_alpha(0), back);
        c.fill({left, middle.y - height / 2, width, height}, back);
        c.gradient({right, middle.y - height / 2, end, height}, back, back.with_alpha(0));
        for (float x : {left - height * 0.3f, right + height * 0.3f}) {
            float r = height * 0.13f;
            const Vec2 lozenge[] = {{x, middle.y - r}, {x + r, middle.y}, {x, middle.y + r}, {x - r, middle.y}};
            c.polygon(lozenge, GOLD);
        }
    }

    float _progress = 0;
    float _plate = 0, _star = 0;
};

// Turns as long as something goes on: a ring of lights around a lantern.
class LdScreen::Wheel final : public Control {
public:
    Wheel() { set_pointer_mode(PointerMode::IGNORE); }

    void turn_on(double seconds) {
        _time += float(seconds);
        redraw();
    }

protected:
    void draw(Canvas& c) override {
        constexpr int LIGHTS = 12;
        Vec2 middle = size() / 2;
        float r = size().x / 2;
        c.disc(middle, r, {0, 0, 0, 0.45f});
        c.ring(middle, r - 1, GOLD.with_alpha(0.35f), 1);
        for (int i = 0; i < LIGHTS; ++i) {
            float part = float(i) / LIGHTS;
            float angle = part * 2 * std::numbers::pi_v<float>;
            float age = std::fmod(_time / 2 - part + 8, 1.f);  // since the light passed here
            float glow = std::pow(1 - age, 2.f);
            Vec2 at = middle + Vec2{std::sin(angle), -std::cos(angle)} * (r * 0.78f);
            c.disc(at, r * (0.045f + 0.045f * glow), GOLD.with_alpha(0.25f + 0.75f * glow));
        }
        draw_lantern(c, middle, r * 0.4f);
    }

private:
    void draw_lantern(Canvas& c, Vec2 middle, float r) const {
        float breath = 0.5f + 0.5f * std::sin(_time * 2);
        FlatBox paper{.fill = mix("#f09a4a"_color, "#ffc861"_color, breath), .radius = r * 0.62f};
        paper.shadow = "#ffc861"_color.with_alpha(0.25f + 0.3f * breath);
        paper.shadow_size = r * 0.8f;
        c.box(paper, {middle.x - r * 0.75f, middle.y - r * 0.7f, r * 1.5f, r * 1.4f});
        for (float y : {-0.85f, 0.65f}) {
            c.fill({middle.x - r * 0.4f, middle.y + r * y, r * 0.8f, r * 0.2f}, "#a83f32"_color);
        }
        c.line({middle.x, middle.y + r * 0.85f}, {middle.x, middle.y + r * 1.25f}, "#a83f32"_color, r * 0.12f);
    }

    float _time = 0;
};

LdScreen::LdScreen() {
    set_clips(true);
    set_pointer_mode(PointerMode::STOP);
    add<ColorBox>(NIGHT).set_anchors(Anchors::fill());
    _art = &add<PictureBox>(Picture{}, Vec2{1, 1});
    _art->set_picture_fit(PictureFit::COVER);
    _art->set_pointer_mode(PointerMode::IGNORE);
    _frame = &add<Frame>();
    _name_label = &add<Label>();
    _name_label->set_align(TextAlign::CENTRE);
    _name_label->set_outline(2, {0, 0, 0, 0.85f});
    _tip_label = &add<Label>();
    _tip_label->set_wrap(true, 3);
    _step_label = &add<Label>();
    _step_label->set_align(TextAlign::RIGHT);
    _step_label->set_color({1, 1, 1, 0.78f});
    _step_label->set_wrap(true, 2);
    _wheel = &add<Wheel>();
    resized.connect(life, [this] { place(); });
    hide();
}

void LdScreen::begin(const Value& map) {
    _map_name = text(map, "name");
    _name_label->set_text(_map_name.empty() ? "" : "< " + _map_name + " >");
    _tip_label->set_text(random_tip());
    _shown_progress = 0;
    set_progress(0, "");
    show_art(map);
    place();
}

void LdScreen::show_art(const Value& map) {
    std::string path = art_for(map);
    _art->set_picture({path.empty() ? nullptr : load_texture(path)});
    _art->set_opacity(0);
    _art_seconds = 0;
}

void LdScreen::set_progress(double fraction, std::string step) {
    _progress = std::clamp(fraction, 0.0, 1.0);
    _step = std::move(step);
    show_step();
}

void LdScreen::show_step() {
    std::string_view rest = _step;
    if (!_map_name.empty() && rest.starts_with(_map_name)) {
        rest.remove_prefix(_map_name.size());
        while (rest.starts_with(' ') || rest.starts_with("—")) {
            rest.remove_prefix(rest.starts_with(' ') ? 1 : std::string_view("—").size());
        }
    }
    std::string shown = trimmed(rest);
    if (_progress > 0 && _progress < 1) {
        shown += format("  %d%%", int(_progress * 100));
    }
    _step_label->set_text(trimmed(shown));
}

// ---- frames

void LdScreen::visibility_changed() {
    Control::visibility_changed();
    set_updating(visible());
    if (!visible()) {
        _art->set_picture({});
    }
}

void LdScreen::update(double seconds) {
    _wheel->turn_on(seconds);
    if (TexturePtr picture = _art->picture().texture; picture && picture->ready()) {
        _art_seconds += seconds;
        _art->set_opacity(std::min(1.f, float(_art_seconds * 3)));
        zoom_art(picture);
    }
    move_line();
}

// Comes a little closer for a while.
void LdScreen::zoom_art(const TexturePtr& picture) {
    auto zoom = float(1 + std::min(_art_seconds, 12.0) / 12 * 0.05);
    Vec2 seen = picture->size() / zoom, corner = (picture->size() - seen) / 2;
    _art->set_picture({picture, {corner.x, corner.y, seen.x, seen.y}});
}

// Grows smoothly, and jumps back when the next task begins.
void LdScreen::move_line() {
    _shown_progress = std::min(_shown_progress, _progress);
    _shown_progress += (_progress - _shown_progress) * std::min(1.0, frame_seconds() * 8);
    _frame->set_progress(_shown_progress);
}

// ---- places

void LdScreen::place() {
    float w = size().x, h = size().y;
    if (w < 10 || h < 10) {
        return;
    }
    float k = unit(h), high = band(h), bottom = h - high;
    _art->set_rect({0, high, w, h - 2 * high});
    _frame->set_rect({0, 0, w, h});
    _name_label->set_font_size(std::clamp(28 * k, 16.f, 30.f));
    _name_label->set_rect({0, 0, w, high});

    // Nothing to read lies under a notch.
    Rect safe = Device::main().safe_area();
    float left = std::max(safe.x, 28 * k) + 12 * k;
    float right = (safe.w > 0 ? std::min(safe.right(), w - 28 * k) : w - 28 * k) - 12 * k;
    _frame->set_places(_map_name.empty() ? 0 : _name_label->least_width() + 24 * k, left + 17 * k);

    float wheel = 104 * k;
    _wheel->set_rect({right - wheel, bottom + (high - wheel) / 2, wheel, wheel});
    float step = std::clamp(0.22f * w, 160.f, 340.f), step_left = right - wheel - 16 * k - step;
    _step_label->set_font_size(std::clamp(18 * k, 12.f, 18.f));
    _step_label->set_rect({step_left, bottom, step, high});
    float tip_left = left + 50 * k;
    _tip_label->set_font_size(std::clamp(22 * k, 13.f, 20.f));
    _tip_label->set_rect({tip_left, bottom, step_left - 16 * k - tip_left, high});
}

// ---- for tests

std::string_view LdScreen::art() const {
    const TexturePtr& picture = _art->picture().texture;
    return picture ? std::string_view(picture->path()) : "";
}
std::string_view LdScreen::map_title() const { return _name_label->text(); }
std::string_view LdScreen::step() const { return _step_label->text(); }
std::string_view LdScreen::tip() const { return _tip_label->text(); }

}  // namespace velkor
