/*
 * Checks how markup becomes text with looks, and how such text is laid out. parse_markup() takes
 * the tags out and returns the bare text, the parts where the look changes, and the link targets
 * that looks refer to by number. told() writes this back as one string, so that whole results can
 * be compared. The layout tests then follow the looks into runs, line breaks and link areas, and
 * the last one replays stored files through fault_of().
 */
#include "engine/text/rich.h"

#include "engine/base/text.h"
#include "odd_text.h"

#include <gmock/gmock.h>

#include <filesystem>

using namespace engine;

namespace {

// Each part with its look before it: "b" bold, "c" centred, a colour's digits, a link's target.
std::string told(const RichText& rich) {
    std::string out;
    for (size_t i = 0; i < rich.parts.size(); ++i) {
        const TextLook& look = rich.parts[i].look;
        // A part has only a beginning; it ends where the next one begins, and the last one ends
        // with the text.
        size_t end = i + 1 < rich.parts.size() ? rich.parts[i + 1].begin : NOWHERE;
        out += "{";
        out += look.bold ? "b" : "";
        out += look.centred ? "c" : "";
        out += look.has_color ? color_digits(look.color) : "";
        // A negative number means no link. at() throws if a look refers to a target that isn't
        // there.
        out += look.link >= 0 ? "@" + rich.links.at(size_t(look.link)) : "";
        out += "}" + text_part(rich.text, rich.parts[i].begin, end - rich.parts[i].begin);
    }
    return out;
}

}  // namespace

TEST(Markup, becomes_parts_with_looks) {
    struct Case {
        std::string_view markup, expected;
    };
    // An expected "{b20ff00@cl:7}" reads as bold, colour 20ff00, link to cl:7. Neighbours with
    // equal looks are joined into one part. Closing an outer tag closes those inside it as well,
    // so a later closing tag for them has nothing to close and stays as text.
    for (const Case& c : std::initializer_list<Case>{
             {"", ""},
             {"สวัสดี", "{}สวัสดี"},
             {"[color=#FFcc00]ก่[/color]ข", "{ffcc00}ก่{}ข"},
             {"a[b]b[/b][b]c[/b]", "{}a{b}bc"},
             {"[center][b]x[/b][/center]\ny", "{bc}x{}\ny"},
             {"[color=#ff0000]a[url=cl:7][b][color=#20ff00]ดาบ[/color][/b][/url]b[/color]",
              "{ff0000}a{b20ff00@cl:7}ดาบ{ff0000}b"},
             {"5[lb]b]", "{}5[b]"},
             // Broken in all ways: what isn't a tag stays, what isn't closed ends with the text.
             {"[", "{}["},
             {"[]a[/]", "{}[]a[/]"},
             {"[b", "{}[b"},
             {"[b]a", "{b}a"},
             {"a[/b]", "{}a[/b]"},
             {"[color=red]a[/color]", "{}[color=red]a[/color]"},
             {"[color=#12345]a", "{}[color=#12345]a"},
             {"[b][color=#112233]a[/b]c[/color]", "{b112233}a{}c[/color]"},
             {"[[b]a", "{}[{b}a"},
             {"[img]x[/img]", "{}[img]x[/img]"},
             {"\xE0[b]\xB8\x81", "{}\uFFFD{b}\uFFFD\uFFFD"},
         }) {
        EXPECT_EQ(told(parse_markup(c.markup)), c.expected) << c.markup;
    }
}

TEST(Markup, players_texts_never_act_as_markup) {
    for (std::string_view text : {"[b]x[/b]", "[lb]", "]][[lb]]", "[url=a]", "[[/color]"}) {
        RichText rich = parse_markup("[color=#112233]" + escape_markup(text) + "[/color]!");
        EXPECT_EQ(rich.text, std::string(text) + "!");
        // One coloured part and the "!" behind it. If a tag in the text took effect, such as the
        // [/color] in the last one, the text would lose signs or the colour would end elsewhere.
        EXPECT_EQ(rich.parts.size(), 2u);
    }
}

TEST(Markup, hostile_markup_stays_cheap) {
    std::string open, tags;
    for (int i = 0; i < 300000; ++i) {
        open += "[";
        tags += i % 3 ? "[b]" : "[url=x]";
    }
    // No bracket is ever closed, so searching the rest of the text from each one would take
    // quadratic time. All of them stay as text.
    EXPECT_EQ(parse_markup(open).text.size(), open.size());
    // Every third tag opens a link, 100000 in all, but only a few may be kept.
    EXPECT_LE(parse_markup(tags).links.size(), 32u);
}

TEST(RichLayout, runs_share_lines_and_links_have_places) {
    RichText rich = parse_markup("ขาย [url=1][b]ดาบ[/b][color=#ff0000]แห่งแสง[/color][/url] ถูก");
    TextLayout layout(font(), rich, {.size = 10, .bold_size = 12});
    // The plain start, the bold word, the red word and the plain end.
    ASSERT_EQ(layout.runs().size(), 4u);
    EXPECT_EQ(layout.runs()[1].size, 12);
    EXPECT_TRUE(layout.runs()[1].look.bold);
    EXPECT_EQ(layout.runs()[2].size, 10);
    EXPECT_EQ(layout.runs()[2].look.color, Color(1, 0, 0));
    float before = measure(*font(), "ขาย ", 10).x;
    // Each of the three letters gets the reach on both sides, at the bold size of 12.
    float spread = 3 * 2 * BOLD_REACH * 12;  // bold letters stand further apart
    float link = measure(*font(), "ดาบ", 12).x + spread + measure(*font(), "แห่งแสง", 10).x;
    // The link spans two runs, but has one area because they stand side by side on one line.
    ASSERT_EQ(layout.links().size(), 1u);
    EXPECT_NEAR(layout.links()[0].area.x, before, 0.01f);
    EXPECT_NEAR(layout.links()[0].area.w, link, 0.05f);
    EXPECT_NEAR(layout.size().x, before + link + measure(*font(), " ถูก", 10).x, 0.05f);
    // The largest size on the line sets its height.
    EXPECT_FLOAT_EQ(layout.size().y, 12 * LINE_HEIGHT);

    // A link that is wrapped has a place on each line, and a colour in a word doesn't part it.
    TextLayout narrow(font(), rich, {.size = 10, .width = before + 25, .wrap = true});
    EXPECT_GT(narrow.links().size(), 1u);
    RichText word = parse_markup("aaaa b[color=#ff0000]b[/color]b");
    // There is room for "aaaa bb" but not for the last letter. The break goes back to the blank,
    // so the second line begins at 5 and not at 6 or 7, where the colour changes.
    EXPECT_EQ(TextLayout(font(), word, {.size = 10, .width = measure(*font(), "aaaa bb", 10).x, .wrap = true})
                  .lines()[1]
                  .begin,
              5u);

    TextLayout title(font(), parse_markup("[center]ก[/center]\nข"), {.size = 10, .width = 100});
    // The letter is less than 20 wide, so centred in 100 it begins behind 40. The next line is
    // outside the tag and begins at the left.
    EXPECT_GT(title.lines()[0].x, 40);
    EXPECT_EQ(title.lines()[1].x, 0);
}

TEST(RichLayout, survives_what_the_fuzzer_found) {
    for (const auto& file : std::filesystem::directory_iterator(TEST_DATA "/text/odd")) {
        std::ifstream bytes(file.path(), std::ios::binary);
        // The first two bytes of each file choose the options, so a file replays its layout along
        // with its text. An empty answer means no fault.
        EXPECT_EQ(fault_of(std::string(std::istreambuf_iterator<char>(bytes), {})), "") << file.path();
    }
}
