// Draws sheets of text as PNG files, to be looked at: text_sheet FONT_FOLDER OUTPUT_FOLDER
#include "engine/files/folder.h"
#include "engine/render/image.h"
#include "engine/text/layout.h"
#include "engine/text/rasterizer.h"

#include <cstdio>
#include <string>
#include <vector>

using namespace engine;

namespace {

struct Paint {
    Color color{0.95f, 0.93f, 0.88f, 1};
    float outline = 0;
    Color outline_color{0, 0, 0, 1};
};

class Sheet {
public:
    Sheet(int width, int height, Color back) : _width(width), _height(height), _pixels(size_t(width * height), back) {}

    // `at` in pixels.
    void text(const TextLayout& layout, Vec2 at, float scale, const Paint& paint = {}) {
        if (paint.outline > 0) {
            glyphs(layout, at, scale, paint.outline, [&](const TextLook&) { return paint.outline_color; });
        }
        auto letters = [&](const TextLook& look) { return look.has_color ? look.color : paint.color; };
        glyphs(layout, at, scale, 0, letters);
    }

    bool save(const Folder& folder, std::string_view name) const {
        Image image(_width, _height);
        for (int y = 0; y < _height; ++y) {
            for (int x = 0; x < _width; ++x) {
                image.set(x, y, _pixels[size_t(y * _width + x)]);
            }
        }
        return folder.write(name, encode_png(image));
    }

private:
    template <class ColorOf>
    void glyphs(const TextLayout& layout, Vec2 at, float scale, float outline, ColorOf color_of) {
        for (const GlyphRun& run : layout.runs()) {
            float around = outline > 0 ? outline : run.look.bold ? run.size / 30 : 0;
            for (const PlacedGlyph& g : layout.glyphs().subspan(run.first, run.count)) {
                PixelPlace place = pixel_place(g, run.size, at, scale);
                GlyphBitmap picture;
                int wide = g.colored ? 0 : quarters(around * scale);
                if (!(g.colored && outline > 0) && rasterize(*layout.font(), g.face, g.glyph,
                                                             quarters(run.size * scale), wide, picture, place.shift)) {
                    put(picture, place.x + picture.x, place.y + picture.y, color_of(run.look));
                }
            }
        }
    }

    void put(const GlyphBitmap& picture, int left, int top, Color color) {
        const uint8_t* from = picture.pixels.data();
        for (int y = top; y < top + picture.height; ++y) {
            for (int x = left; x < left + picture.width; ++x, from += picture.colored ? 4 : 1) {
                if (x < 0 || y < 0 || x >= _width || y >= _height) {
                    continue;
                }
                Color& under = _pixels[size_t(y * _width + x)];
                float a = float(from[picture.colored ? 3 : 0]) / 255;
                if (picture.colored) {
                    under = {from[0] / 255.f + under.r * (1 - a), from[1] / 255.f + under.g * (1 - a),
                             from[2] / 255.f + under.b * (1 - a), 1};
                } else {
                    under = mix(under, color.with_alpha(1), a * color.a);
                }
            }
        }
    }

    int _width, _height;
    std::vector<Color> _pixels;
};

constexpr std::string_view TALE =
    "ปู่ผู้เฒ่ากำลังนั่งอยู่ใต้ต้นไม้ใหญ่ ท่านเล่าว่าที่นี่เคยมีมังกรน้ำแข็งตัวหนึ่ง ซื้อยาเพิ่มเลือด 10 ขวดได้ที่ร้านค้าของหมู่บ้าน ★ Lv.25 "
    "เก็บเหรียญ 💰 1,250 แล้วไปหา Smith ที่ตลาด";

bool draw_sizes(const FontPtr& font, const Folder& folder) {
    Sheet sheet(1600, 1240, "#1f2430"_color);
    float y = 10;
    for (float scale : {1.f, 1.7f, 2.5f}) {
        for (float size : {11.f, 13.f, 13.5f, 16.f, 22.f}) {
            TextLayout text(font, TALE, {.size = size, .width = 1580 / scale, .wrap = true, .max_lines = 2});
            sheet.text(text, {10, y}, scale);
            y += text.size().y * scale + 4;
        }
    }
    return sheet.save(folder, "text_sizes.png");
}

bool draw_looks(const FontPtr& font, const Folder& folder) {
    Sheet sheet(1600, 1300, "#46608a"_color);
    const float scale = 2;
    TextOptions plain{.size = 16, .width = 240, .wrap = true};
    float y = 10;
    for (float outline : {1.f, 2.f, 4.f, 8.f, 14.f}) {
        sheet.text(TextLayout(font, "กำปั้นเหล็ก ผู้กล้า @8&Bog 💎", {.size = 22}), {20, y + 10}, scale,
                   {.outline = outline});
        y += 90;
    }
    RichText rich = parse_markup(
        "[center][b]ข่าวของวันนี้[/b][/center]\n[color=#ffcc00]พ่อค้า[/color]: ขาย "
        "[url=1][b][color=#80ff80]ดาบแห่งแสง +7[/color][/b][/url] ราคา 5[lb]ล้าน] ใครสนใจทักได้เลย");
    sheet.text(TextLayout(font, rich, {.size = 13, .width = 240, .wrap = true, .bold_size = 16}), {20, y}, scale);

    y = 10;
    for (TextAlign align : {TextAlign::LEFT, TextAlign::CENTRE, TextAlign::RIGHT}) {
        TextOptions options = plain;
        options.align = align;
        options.max_lines = 2;
        options.overflow = Overflow::ELLIPSIS;
        TextLayout text(font, TALE, options);
        sheet.text(text, {700, y}, scale);
        y += text.size().y * scale + 10;
    }
    // clang-format off
    std::string_view signs =
        "ℹ → ↗ ↩ ↶ ↺ ⇄ ⇅ ⏱ ⏳ ■ ▶ ▸ ◀ ◆ ◇ ○ ● ★ ☆ ☐ ☑ ☰ ♪ ⚑ ⚔ ⚙ ⚠ ⚡ ⛔ ✂ ✉ ✍ ✎ ✏ ✓ ✔ ✕ ✖ ✗ ✥ ✦ ✨ ❓ ❔ ➕ ➜ ➤ ⟳ ⬆ ⬇ "
        "⭐ · × – — • … ‹ › "
        "− ≈ ⋯ 「 」 ＋ ［ 🌙 🍖 🎀 🎁 🎆 🎉 🎖 🎨 🎯 🎱 🎲 🎽 🏅 🏆 🏍 🏦 🏫 🏯 🏰 🏳 🏷 🐾 👁 👑 👕 👗 👥 👾 💀 💎 "
        "💧 💬 💰 💿 📅 📍 📖 📘 📜 📢 📦 📬 📱 🔊 🔋 🔍 🔎 🔒 🔓 🔔 "
        "🔗 🔧 🔨 🕊 🕘 🖥 🗄 🗑 🗝 🗨 🚀 🚌 🚏 🚕 🚩 🚪 🛒 🛠 🛡 🤝 🥫 🧪 🧭 🧲 🧴 🧼 🧽 🪣 ❤️ ☀️ 1️⃣ 🇹🇭 👍🏽 🤷‍♂️ "
        "❤️‍🔥 "
        "(๑•́ ₃ •̀๑) ノ ツ";
    // clang-format on
    sheet.text(TextLayout(font, signs, {.size = 16, .width = 440, .wrap = true}), {700, y}, scale);
    return sheet.save(folder, "text_looks.png");
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 3) {
        std::puts("text_sheet FONT_FOLDER OUTPUT_FOLDER");
        return 2;
    }
    auto read = [fonts = Folder(arguments[1])](const char* name) { return fonts.read(name).value_or(""); };
    set_thai_words(read("thai_words.txt"));
    FontPtr font = Font::load({read("latin.woff2"), read("thai.woff2"), read("symbols.woff2"), read("emoji.ttf")});
    if (!font) {
        std::fprintf(stderr, "there are no fonts in %s\n", arguments[1]);
        return 1;
    }
    Folder folder(arguments[2]);
    return draw_sizes(font, folder) && draw_looks(font, folder) ? 0 : 1;
}
