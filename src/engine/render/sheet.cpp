/*
 * Records flat drawings with their clips and draws them on the screen in as few calls as the
 * writer makes of them. `begin` starts a new list, `clip` and `add` fill it, and `draw` turns it
 * into a stream of corners, which is written again only when the list is new or something it shows
 * has changed. Two flags carry this: `written` for the stream and `on_card` for its copy in a
 * buffer. Effects that soften their picture are prepared before the screen is taken into use.
 */
#include "engine/render/sheet.h"

#include "engine/base/time.h"
#include "engine/render/card_texture.h"
#include "engine/render/graphics.h"
#include "engine/render/sheet_writer.h"

#include <array>
#include <cmath>
#include <optional>

namespace engine {
namespace {

constexpr const char* SHEET_SOURCE =
#include "engine/render/sheet.glsl"
    ;

constexpr const char* EFFECT_HEAD =
#include "engine/render/picture_effect.glsl"
    ;

// Indices have 16 bits, so that no more quads than these can be drawn at once.
constexpr size_t MOST_QUADS = 65536 / 4;

// 16384 quads use the corners 0 to 65535, just what 16 bits can hold. The corners go round the
// quad, and its two triangles share the diagonal from 0 to 2.
std::vector<uint16_t> quad_indices() {
    std::vector<uint16_t> indices;
    indices.reserve(MOST_QUADS * 6);
    for (size_t quad = 0; quad < MOST_QUADS; ++quad) {
        for (size_t corner : {0, 1, 2, 0, 2, 3}) {
            indices.push_back(uint16_t(quad * 4 + corner));
        }
    }
    return indices;
}

// Only the colour is normalised, so that 255 arrives as 1; the other whole numbers keep their
// size.
const std::vector<gl::Attribute> CORNER_LAYOUT = {
    {0, 2, GL_FLOAT, false, offsetof(SheetCorner, x)},
    {1, 2, GL_UNSIGNED_SHORT, false, offsetof(SheetCorner, place)},
    {2, 4, GL_UNSIGNED_BYTE, true, offsetof(SheetCorner, color)},
    {3, 4, GL_UNSIGNED_BYTE, false, offsetof(SheetCorner, how)},
    {4, 4, GL_UNSIGNED_SHORT, false, offsetof(SheetCorner, form)},
};

// Three buffers in turn, so that the card is done with one when it is written again. Their memory is kept.
class CornerBuffers final : gl::Resident {
public:
    ~CornerBuffers() {
        for (GLuint name : _names) {
            gl::discard(gl::Thing::BUFFER, name);
        }
    }

    GLuint name() const { return _names[_current]; }

    // Moves on to the next buffer first, so `name` gives the one filled last.
    void fill(const SheetCorner* corners, size_t count) {
        _current = (_current + 1) % _names.size();
        if (!_names[_current]) {
            glGenBuffers(1, &_names[_current]);
        }
        glBindBuffer(GL_COPY_WRITE_BUFFER, _names[_current]);
        if (_room[_current] < count) {
            // Room is counted in corners, with half as much again to spare: 1000 corners get room
            // for 1500, and later fills up to that size need no new memory.
            _room[_current] = count + count / 2;
            glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(_room[_current] * sizeof(SheetCorner)), nullptr,
                         GL_DYNAMIC_DRAW);
        }
        glBufferSubData(GL_COPY_WRITE_BUFFER, 0, GLsizeiptr(count * sizeof(SheetCorner)), corners);
    }

private:
    // The names mean nothing any more, so they are forgotten and not discarded. Zero room makes
    // `fill` ask for memory again.
    void lost() override {
        _names = {};
        _room = {};
    }

    std::array<GLuint, 3> _names{};
    std::array<size_t, 3> _room{};
    size_t _current = 0;
};

// An ink comes from a page or from a texture; without a page the texture must be set.
GLuint name_of(const InkSource& source) { return source.page ? source.page->name() : card_name(*source.texture); }

}  // namespace

struct PictureEffect::Data {
    gl::Program program;
    std::optional<gl::Program> soft;
    gl::Target softened;

    Data(const std::string& name, const std::string& text, bool softens) : program(name, text) {
        // The same text is compiled a second time with SOFT defined, for the pass that draws the
        // softened picture.
        if (softens) {
            soft.emplace(name + " soft", text, std::vector<std::string>{"SOFT"});
        }
    }
};

// Whether an effect softens is read from its source, so the function has to be spelled exactly
// `vec4 soften(`. The deleter is given here, where Data is a complete type.
PictureEffect::PictureEffect(std::string_view name, std::string_view source)
    : _data(new Data(std::string(name), EFFECT_HEAD + std::string(source) + "\n#endif\n",
                     source.find("vec4 soften(") != source.npos),
            [](Data* data) { delete data; }) {}

struct Sheet::Data final : gl::Resident {
    // Holds either a drawing or, with `drawing` null, a function to call in its place.
    struct Entry {
        std::shared_ptr<DrawingData> drawing;
        Placement2 to_pixels;
        Color tint;
        int clip = NO_CLIP;
        std::function<void()> other;
    };

    std::vector<Rect> clips;
    std::vector<Entry> entries;

    // ---- the entries as the card wants them
    SheetStream stream;
    SheetTextures textures;
    uint64_t atlas_clearings = 0;
    bool written = false;

    // ---- the stream on the card
    gl::Program program{"sheet", SHEET_SOURCE};
    CornerBuffers corners;
    gl::Vertices layout{CORNER_LAYOUT, sizeof(SheetCorner)};
    gl::Buffer indices;
    bool on_card = false;

    void lost() override { on_card = false; }

    // Goes through the entries in the order they were added, which is also the order of drawing.
    // The new stream isn't on the card yet, so `on_card` falls.
    void write() {
        atlas().next_turn();
        stream.clear();
        textures.clear();
        SheetWriter writer(stream, textures);
        for (const Entry& entry : entries) {
            if (entry.drawing) {
                writer.write(*entry.drawing, entry.to_pixels, entry.tint, clips[size_t(entry.clip)],
                             entry.clip != NO_CLIP);
            } else {
                stream.add_call(entry.other);
            }
        }
        // Closes the call that is still being gathered after the last entry.
        stream.end_call();
        atlas_clearings = atlas().clearings();
        written = true;
        on_card = false;
    }

    // Whether something was drawn that is no longer where it was, or can be drawn now that could not before.
    bool outdated() const {
        auto arrived = [](const TexturePtr& texture) { return card_name(*texture) != 0; };
        auto gone = [](const TexturePtr& texture) { return card_name(*texture) == 0; };
        // A copied texture may keep its card name while its pixels change, so its revision is
        // compared. The cast is unchecked: whatever is in `copied` must be a CardTexture.
        auto changed = [](const SheetTextures::Copy& copy) {
            return static_cast<CardTexture&>(*copy.texture).revision() != copy.revision;
        };
        return atlas_clearings != atlas().clearings() || std::ranges::any_of(textures.missing, arrived) ||
               std::ranges::any_of(textures.shown, gone) || std::ranges::any_of(textures.copied, changed);
    }

    void hand_over() {
        // The stream's size counts quads, hence the four.
        corners.fill(stream.corners(), stream.size() * 4);
        if (indices.empty()) {
            std::vector<uint16_t> numbers = quad_indices();
            indices.fill(numbers.data(), numbers.size() * sizeof(uint16_t));
        }
        on_card = true;
    }

    void draw(const SheetCall& call) {
        if (call.other) {
            call.other();
            // The function may have drawn to another target, so the screen is taken up again
            // before the next call.
            gl::use_screen();
            return;
        }
        bool ready = call.effect.shader ? use_effect(call.effect) : use_sheet();
        // Without a usable program this call is left out and the others still go on.
        if (!ready) {
            return;
        }
        gl::set_blend(gl::Blend::PREMULTIPLIED);
        gl::set_depth(false, false);
        gl::set_culling(false);
        for (size_t i = 0; i < call.source_count; ++i) {
            gl::use_texture(int(i), name_of(call.sources[i]));
        }
        // A call of 40000 quads is drawn in pieces of 16384, 16384 and 7232. The indices start
        // from 0 each time, so the offset into the corners moves on instead.
        for (size_t done = 0; done < call.count; done += MOST_QUADS) {
            size_t count = std::min(call.count - done, MOST_QUADS);
            layout.bind(corners.name(), indices.name(), (call.first + done) * 4 * sizeof(SheetCorner));
            glDrawElements(GL_TRIANGLES, GLsizei(count * 6), GL_UNSIGNED_SHORT, nullptr);
        }
    }

    bool use_sheet() {
        bool fresh = !program.ready();
        if (!program.use()) {
            return false;
        }
        // A sampler's unit is remembered by the program, so it is set once after each compiling.
        // The screen size can change and is set each time.
        if (fresh) {
            constexpr GLint UNITS[] = {0, 1, 2, 3, 4, 5, 6, 7};
            glUniform1iv(program.at("inks"), 8, UNITS);
        }
        program.set("screen", gl::screen_size());
        return true;
    }

    // Before the screen is begun: see gl::use_screen.
    static void soften(const SheetCall& call) {
        PictureEffect::Data* effect = call.effect.shader ? call.effect.shader->_data.get() : nullptr;
        if (!effect || !effect->soft) {
            return;
        }
        constexpr float SMALLER = 8;
        Vec2 size = call.effect.area_size / SMALLER;
        // An eighth of the area, rounded up so that no side of a positive size becomes 0: 100 by
        // 30 gives 13 by 4.
        effect->softened.prepare(int(std::ceil(size.x)), int(std::ceil(size.y)), {});
        if (use_effect(*effect->soft, call.effect)) {
            effect->softened.bind();
            effect->softened.forget_contents();
            gl::set_blend(gl::Blend::NONE);
            gl::set_depth(false, false);
            gl::set_culling(false);
            gl::use_texture(0, name_of(call.sources[0]));
            gl::use_vertices(0);
            glDrawArrays(GL_TRIANGLES, 0, 3);
        }
    }

    static bool use_effect(const EffectCall& effect) {
        PictureEffect::Data& data = *effect.shader->_data;
        if (!use_effect(data.program, effect)) {
            return false;
        }
        data.program.set("effect_screen", gl::screen_size());
        if (data.soft) {
            // `draw` binds the sources from unit 0 upwards after this, so a softening effect has
            // room for a single source.
            constexpr int UNIT = 1;
            gl::use_texture(UNIT, data.softened.texture());
            data.program.set("effect_softened", UNIT);
        }
        return true;
    }

    // What both programs of an effect need. Values are set by name, and only after `use`, since
    // they go to the program in use.
    static bool use_effect(gl::Program& shader, const EffectCall& effect) {
        if (!shader.use()) {
            return false;
        }
        const Rect& r = effect.region;
        shader.set("effect_region", Vec4{r.x, r.y, r.w, r.h});
        shader.set("picture_size", effect.picture_size);
        shader.set("area_size", effect.area_size);
        shader.set("time", shader_time());
        for (const EffectValue& value : effect.values) {
            shader.set(value.name, value.value);
        }
        return true;
    }
};

// Beginning at once gives even an unused sheet its clip 0.
Sheet::Sheet() : _data(std::make_unique<Data>()) { begin({}); }
Sheet::~Sheet() = default;

void Sheet::begin(Vec2 size_in_pixels) {
    // Clip 0 is the whole sheet. Numbers that `clip` gave before this are no longer good.
    _data->clips.assign(1, {0, 0, size_in_pixels.x, size_in_pixels.y});
    _data->entries.clear();
    _data->written = false;
}

int Sheet::clip(Rect rect, int inside) {
    // The edges are rounded, not the width, so that neighbours which share an edge still meet: x
    // 10.4 with width 5.3 runs from 10 to 16.
    Vec2 low{std::round(rect.x), std::round(rect.y)}, high{std::round(rect.right()), std::round(rect.bottom())};
    Rect whole{low.x, low.y, high.x - low.x, high.y - low.y};
    // Cut by the clip around it, so `inside` must be a number from the same round.
    _data->clips.push_back(whole.cut(_data->clips[size_t(inside)]));
    return int(_data->clips.size() - 1);
}

void Sheet::add(const Drawing& drawing, const Placement2& to_pixels, Color tint, int clip) {
    const Rect& room = _data->clips[size_t(clip)];
    // What can't be seen makes no entry: an empty drawing, a tint without opacity, or a clip with
    // no area.
    if (!drawing.empty() && tint.a > 0 && room.w > 0 && room.h > 0) {
        _data->entries.push_back({drawing._data, to_pixels, tint, clip, {}});
    }
}

void Sheet::add(std::function<void()> draw) { _data->entries.push_back({.other = std::move(draw)}); }

void Sheet::draw() {
    Data& d = *_data;
    // Comes before the question whether anything is drawn at all, so `draw_calls` is up to date in
    // either case.
    if (!d.written || d.outdated()) {
        d.write();
    }
    if (!drawing()) {
        return;
    }
    // Softening draws into targets of its own, so it is finished for all calls before the screen
    // is begun.
    std::ranges::for_each(d.stream.calls(), Data::soften);
    gl::use_screen();
    if (!d.on_card) {
        d.hand_over();
    }
    for (const SheetCall& call : d.stream.calls()) {
        d.draw(call);
    }
    gl::check("drawing the sheet");
}

// Counts the calls of the stream as last written; a function counts as one, and a call split for
// its size does too.
int Sheet::draw_calls() const { return int(_data->stream.calls().size()); }

}  // namespace engine
