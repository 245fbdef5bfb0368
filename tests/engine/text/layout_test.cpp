/*
 * Checks how a TextLayout breaks text into lines, aligns and cuts them, and turns places into text
 * positions and back. Each layout is built from a font, a text and its options, then asked for
 * lines, glyphs, size, caret or selection. Positions count code points, not bytes, and a caret
 * stops only between whole signs. Expected widths come from measuring parts of the same text with
 * the same font, so they hold no fixed numbers for letters.
 */
#include "engine/base/text.h"
#include "text_fixture.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

// What the lines show, without the dots of a cut one.
std::vector<std::string> lines_of(const TextLayout& layout, std::string_view text) {
    std::vector<std::string> out;
    for (const TextLine& line : layout.lines()) {
        // text_part() wants a start and a count, whereas a line has a start and an end.
        out.push_back(text_part(text, line.begin, line.end - line.begin));
    }
    return out;
}

float width_of(std::string_view s, float size) { return measure(*font(), s, size).x; }

constexpr std::string_view TALE = "ผู้เล่นสามารถรับภารกิจจากหัวหน้าหมู่บ้านได้ตลอดเวลา";

}  // namespace

TEST(Layout, wraps_at_words_and_measures_what_it_shows) {
    TextLayout text(font(), TALE, {.size = 12, .width = 100, .wrap = true});
    EXPECT_THAT(lines_of(text, TALE), ElementsAre("ผู้เล่นสามารถรับ", "ภารกิจจากหัวหน้า", "หมู่บ้านได้ตลอดเวลา"));
    EXPECT_LE(text.size().x, 100);
    EXPECT_GT(text.size().x, 80);
    EXPECT_FLOAT_EQ(text.size().y, 3 * 12 * LINE_HEIGHT);
    EXPECT_FALSE(text.cut());

    // Whatever a line holds, lines are equally high and baselines equally far apart.
    TextLayout mixed(font(), "ปู่\nabc\n😀\n", {.size = 10, .line_spacing = -3});
    // The break at the end of the text opens a fourth, empty line.
    ASSERT_EQ(mixed.lines().size(), 4u);
    // Four lines of 15.2 have three gaps of -3 between them: 60.8 - 9 = 51.8.
    EXPECT_FLOAT_EQ(mixed.size().y, 4 * 15.2f - 9);
    for (size_t i = 0; i < 4; ++i) {
        // Each step is 15.2 - 3 = 12.2, also from the Thai line to the emoji and on to the empty
        // line.
        EXPECT_NEAR(mixed.lines()[i].baseline, 10.7f + 12.2f * float(i), 0.001f);
    }

    // A text fits into its own width, at any size.
    for (float size = 6; size < 30; size += 0.7f) {
        TextLayout tight(font(), "a bc กด「ตกลง」 เพื่อ",
                         {.size = size, .width = width_of("a bc กด「ตกลง」 เพื่อ", size), .wrap = true});
        EXPECT_EQ(tight.lines().size(), 1u) << size;
    }
}

TEST(Layout, blanks_at_a_wrap_take_no_room_and_long_words_are_parted) {
    float room = width_of("aaaa", 10);
    TextLayout text(font(), "aaaa    bb", {.size = 10, .width = room, .wrap = true});
    // The blanks still belong to the first line, so no position of the text is lost between lines,
    // but they don't count for its width.
    EXPECT_THAT(lines_of(text, "aaaa    bb"), ElementsAre("aaaa    ", "bb"));
    EXPECT_NEAR(text.size().x, room, 0.01f);
    TextLayout parted(font(), "aaaaaaaaa", {.size = 10, .width = room, .wrap = true});
    // Without a place to break, the word is filled up to the width: nine letters make 4, 4 and 1.
    EXPECT_THAT(lines_of(parted, "aaaaaaaaa"), ElementsAre("aaaa", "aaaa", "a"));
    // Thai ones between syllables.
    constexpr std::string_view LONG = "เอ็กซ์ตรีม";
    TextLayout thai(font(), LONG, {.size = 10, .width = width_of("เอ็กซ์ตรี", 10), .wrap = true});
    // All but the last letter would fit, yet the break goes back to the start of the syllable.
    EXPECT_THAT(lines_of(thai, LONG), ElementsAre("เอ็กซ์", "ตรีม"));
    // Even where nothing fits, each line has a sign.
    EXPECT_EQ(TextLayout(font(), "กี่กี่", {.size = 10, .width = 1, .wrap = true}).lines().size(), 2u);
}

TEST(Layout, aligns_in_its_width) {
    auto x_of = [](TextOptions options) { return TextLayout(font(), "abc\nabcdef", options).lines()[0].x; };
    float short_one = width_of("abc", 10);
    float rest = width_of("abcdef", 10) - short_one;
    EXPECT_EQ(x_of({.size = 10, .width = 200}), 0);
    // Half of what is left over: (200 - short_one) / 2.
    EXPECT_NEAR(x_of({.size = 10, .width = 200, .align = TextAlign::CENTRE}), 100 - short_one / 2, 0.01f);
    EXPECT_NEAR(x_of({.size = 10, .width = 200, .align = TextAlign::RIGHT}), 200 - short_one, 0.01f);
    // Without a width, the longest line is the measure, so the short line moves by the difference.
    EXPECT_NEAR(x_of({.size = 10, .align = TextAlign::RIGHT}), rest, 0.01f);
    // What is too long stands out on both sides.
    EXPECT_NEAR(x_of({.size = 10, .width = 1, .align = TextAlign::CENTRE}), 0.5f - short_one / 2, 0.01f);
}

TEST(Layout, cuts_what_has_no_room) {
    struct Case {
        TextOptions options;
        std::string_view text;
        size_t lines;
        bool cut, dots;
    };
    // Without wrapping, a text wider than 60 is cut only if the overflow asks for it. TALE needs
    // exactly three lines at a width of 100, so a limit of 3 cuts nothing and a limit of 2 does. A
    // line limit cuts even without an overflow, but then shows no dots.
    for (const Case& c : std::initializer_list<Case>{
             {{.size = 12, .width = 60, .overflow = Overflow::ELLIPSIS}, TALE, 1, true, true},
             {{.size = 12, .width = 60, .overflow = Overflow::CLIP}, TALE, 1, true, false},
             {{.size = 12, .width = 60}, TALE, 1, false, false},
             {{.size = 12, .width = 60, .overflow = Overflow::ELLIPSIS}, "สั้น", 1, false, false},
             {{.size = 12, .width = 100, .wrap = true, .overflow = Overflow::ELLIPSIS, .max_lines = 2},
              TALE,
              2,
              true,
              true},
             {{.size = 12, .width = 100, .wrap = true, .overflow = Overflow::ELLIPSIS, .max_lines = 3},
              TALE,
              3,
              false,
              false},
             {{.size = 12, .overflow = Overflow::ELLIPSIS, .max_lines = 2}, "a\nb\nc", 2, true, true},
             {{.size = 12, .max_lines = 2}, "a\nb\nc", 2, true, false},
             {{.size = 12, .max_lines = 2}, "a\nb", 2, false, false},
             {{.size = 12, .width = 2, .overflow = Overflow::ELLIPSIS}, TALE, 1, true, true},
         }) {
        TextLayout text(font(), c.text, c.options);
        EXPECT_EQ(text.lines().size(), c.lines) << c.text;
        EXPECT_EQ(text.cut(), c.cut) << c.text;
        PlacedGlyph dots = TextLayout(font(), "…", {}).glyphs()[0];
        // Glyph numbers count within a face, so the face has to match as well.
        EXPECT_EQ(text.glyphs().back().glyph == dots.glyph && text.glyphs().back().face == dots.face, c.dots) << c.text;
        // In a width of 2 the dots are kept although the text has no room, so that row can't be
        // held to its width.
        if (c.options.overflow != Overflow::SHOW && c.options.width > 10) {
            EXPECT_LE(text.size().x, c.options.width + 0.1f);
            // A cut must leave some of the text, not just an empty line.
            EXPECT_GT(text.size().x, 10);
        }
    }
}

TEST(Layout, caret_goes_around_whole_signs_and_back) {
    std::string_view text = "กี่น้ำ ab\n👨‍👩‍👧é\n\nจบ";
    TextLayout layout(font(), text, {.size = 14});
    std::vector<uint32_t> stops{0};
    // At the end of the text after() returns its argument, which ends the loop.
    while (layout.after(stops.back()) != stops.back()) {
        stops.push_back(layout.after(stops.back()));
    }
    // The first two signs have three code points each, and the family has five: three people and
    // two joiners, from 10 to 15.
    EXPECT_THAT(stops, ElementsAre(0, 3, 6, 7, 8, 9, 10, 15, 16, 17, 18, 19, 20));
    for (size_t i = stops.size() - 1; i > 0; --i) {
        EXPECT_EQ(layout.before(stops[i]), stops[i - 1]);
    }
    for (uint32_t stop : stops) {
        Caret caret = layout.caret(stop);
        // A tenth to either side of a caret is still nearest to that caret. The offsets of 1 keep
        // the place inside its line.
        EXPECT_EQ(layout.index_at({caret.x + 0.1f, caret.top + 1}), stop);
        EXPECT_EQ(layout.index_at({caret.x - 0.1f, caret.top + caret.height - 1}), stop);
    }
    EXPECT_EQ(layout.caret(2).x, 0) << "within a sign: before it";
    // 17 lies between two breaks, on the empty line.
    EXPECT_EQ(layout.caret(17).line, 2);
    // Positions behind the end count as the end, which is 20 here.
    EXPECT_EQ(layout.caret(1000).line, 3);
    EXPECT_FLOAT_EQ(layout.caret(1000).x, width_of("จบ", 14));
    EXPECT_EQ(layout.index_at({-5, -5}), 0u);
    EXPECT_EQ(layout.index_at({500, 500}), 20u);

    TextLayout nothing(font(), "", {.size = 10});
    // An empty text still has one line, so a caret in it has a height.
    EXPECT_EQ(nothing.size(), Vec2(0, 15.2f));
    EXPECT_FLOAT_EQ(nothing.caret(3).height, 15.2f);
    EXPECT_EQ(nothing.index_at({3, 3}), 0u);
    // A layout without font or text has position 0 only.
    EXPECT_EQ(TextLayout().after(3), 0u);
}

TEST(Layout, caret_and_selection_follow_wrapped_lines) {
    std::string_view text = "aaaa bbbb cccc";
    float room = width_of("aaaa b", 10);
    TextLayout layout(font(), text, {.size = 10, .width = room, .wrap = true});
    ASSERT_EQ(layout.lines().size(), 3u);
    EXPECT_EQ(layout.caret(4).line, 0);
    // Position 5 is both behind the blank and before the second word; it counts as the start of
    // the new line.
    EXPECT_EQ(layout.caret(5).line, 1);
    EXPECT_EQ(layout.caret(5).x, 0);
    // Behind the end of a wrapped line, the caret stays on that line.
    EXPECT_EQ(layout.index_at({200, 5}), 4u);

    std::vector<Rect> marked = layout.selection(2, 12);
    // One rectangle per line: "aa" behind position 2, all of the second word, and "cc" up to 12.
    ASSERT_EQ(marked.size(), 3u);
    EXPECT_NEAR(marked[0].x, width_of("aa", 10), 0.01f);
    EXPECT_EQ(marked[1].x, 0);
    EXPECT_NEAR(marked[2].w, width_of("cc", 10), 0.01f);
    EXPECT_FLOAT_EQ(marked[2].y, 2 * 15.2f);
    EXPECT_TRUE(layout.selection(3, 3).empty());
    // Position 3 is the start of "b", so only the first two lines are touched.
    EXPECT_EQ(TextLayout(font(), "a\n\nb", {}).selection(0, 3).size(), 2u) << "an empty line shows its break";
}

TEST(Layout, hostile_texts_stay_within_bounds) {
    std::string marks, lines, letters, broken, joiners;
    for (int i = 0; i < 200000; ++i) {
        marks += "\u0E48";
        lines += "\n";
        letters += "ก";
        // Bytes from 0x80 to 0xFF in rising order never form a valid sequence, so all of them have
        // to be repaired.
        broken += char(0x80 + i % 0x80);
        joiners += i % 2 ? "😀" : "\u200D";
    }
    for (const std::string* text : {&marks, &lines, &letters, &broken, &joiners}) {
        for (bool wrap : {false, true}) {
            TextLayout layout(font(), *text, {.size = 12, .width = 100, .wrap = wrap});
            // A text is cut off at 262144 bytes. The marks have 600000 and are cut; the 200000
            // line breaks are not.
            EXPECT_EQ(layout.cut(), text->size() > 1 << 18);
            // One more line than breaks, since a text without any has a line too.
            EXPECT_LE(layout.lines().size(), size_t(1 << 18) + 1);
            EXPECT_LE(layout.glyphs().size(), size_t(1 << 18));
            // A place far below the text must still give a position inside it.
            EXPECT_LE(layout.index_at({50, 1e9f}), text->size());
        }
        TextLayout label(font(), *text,
                         {.size = 12, .width = 100, .wrap = true, .overflow = Overflow::ELLIPSIS, .max_lines = 3});
        EXPECT_LE(label.lines().size(), 3u);
    }
    // Marks that are piled up don't grow into the sky.
    EXPECT_LE(TextLayout(font(), "ก" + marks.substr(0, 300), {}).glyphs().size(), 3u);
    // Nor does anything out of a speech bubble.
    std::string vowels = "น", tones = "👍";
    for (int i = 0; i < 100; ++i) {
        vowels += i % 2 ? "ำ" : "ำ่";
        tones += "🏽";
    }
    // Starting at byte 3 skips the first joiner, so the chain begins with an emoji and goes on for
    // 100 pairs of 7 bytes. If it were kept as one sign, it couldn't be wrapped.
    for (const std::string& text : {joiners.substr(3, 700), vowels, tones}) {
        EXPECT_LE(TextLayout(font(), text, {.size = 12, .width = 130, .wrap = true}).size().x, 130) << text;
    }
    // Without a font the layout is empty and has not even the height of a line.
    EXPECT_EQ(TextLayout(nullptr, "abc", {}).size(), Vec2());
}
