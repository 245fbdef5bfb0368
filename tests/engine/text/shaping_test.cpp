#include "engine/base/text.h"
#include "engine/text/rasterizer.h"
#include "engine/text/shaped_text.h"
#include "text_fixture.h"

#include <gmock/gmock.h>

using namespace engine;

namespace {

// The text with a bar wherever a line may begin.
std::string with_breaks(std::string_view s) {
    std::shared_ptr<const ShapedText> text = font()->shape(s);
    std::u32string codes = code_points(s);
    std::string out;
    for (size_t i = 0; i < text->count(); ++i) {
        const ShapedSign& sign = text->signs[i];
        out += sign.breaks ? "|" : "";
        out += from_code_points(codes.substr(sign.begin, text->signs[i + 1].begin - sign.begin));
    }
    return out;
}

// Where the black of each glyph lies, at 100 pixels.
std::vector<Rect> ink(std::string_view s) {
    std::vector<Rect> out;
    for (const ShapedGlyph& g : font()->shape(s)->glyphs) {
        GlyphBitmap picture;
        EXPECT_TRUE(rasterize(*font(), g.face, g.glyph, 400, 0, picture));
        out.push_back({g.x * 100 + float(picture.x), float(picture.y) - g.raised * 100, float(picture.width),
                       float(picture.height)});
    }
    return out;
}

}  // namespace

TEST(Shaping, thai_marks_stand_above_each_other_and_over_their_letter) {
    // Letter, vowel, tone mark: the mark clears the vowel, both stand over the letter.
    std::vector<Rect> high = ink("กี่");
    ASSERT_EQ(high.size(), 3u);
    EXPECT_LE(high[1].bottom(), high[0].y);
    EXPECT_LE(high[2].bottom(), high[1].y + 1);
    EXPECT_LE(high[2].right(), high[0].right() + 2);
    EXPECT_GE(high[2].x, high[0].x);

    // Without the vowel the mark stands lower, and above a tall letter it gives way to the left.
    std::vector<Rect> low = ink("ก่");
    EXPECT_LE(low[1].bottom(), low[0].y);
    EXPECT_GT(low[1].y, high[2].y + 5);
    std::vector<Rect> tall = ink("ป่");
    EXPECT_GT(tall[1].bottom(), tall[0].y);
    EXPECT_LT(tall[1].right(), tall[0].right() - 5);

    // AM is a ring over the letter and a vowel behind it; a tone mark goes above the ring.
    std::vector<Rect> water = ink("น้ำ");
    ASSERT_EQ(water.size(), 4u);
    std::ranges::sort(water, {}, &Rect::y);
    EXPECT_LE(water[0].bottom(), water[1].y + 1);
    EXPECT_LE(water[1].bottom(), water[2].y);

    // The letters go on as if there were no marks.
    EXPECT_FLOAT_EQ(font()->shape("กี่กู้")->width(), font()->shape("กก")->width());
}

TEST(Shaping, lines_break_between_thai_words) {
    for (std::string expected : {
             "ผู้|เล่น|สามารถ|รับ|ภารกิจ|จาก|หัวหน้า|หมู่บ้าน|ได้|ตลอด|เวลา",
             "ซื้อ|ยา|เพิ่ม|เลือด |10 |ขวด|ได้|ที่|ร้าน|ค้า",
             "เลือก|10ชิ้น|หรือ|HP100หน่วย",
             "ดาบ|(ทอง)|ราคา|1,250บาท |ลด|20%|ของ|ราคา",
             "เล็กๆ|น้อยๆ |ฯลฯ",
             "พลัง:|ไฟ/|น้ำ",
             "Hello, |world! |well-|known  |a/b",
             "รางวัล|💰100💎|😀|😀|👨‍👩‍👧|x",
             "กด|「ตกลง」|เพื่อ|ไป|ต่อ",
         }) {
        EXPECT_EQ(with_breaks(replaced(expected, "|", "")), expected);
    }
    // Long texts too, which are read in pieces.
    std::string tale = "ผู้|เล่น|สามารถ|รับ|ภารกิจ|จาก|หัวหน้า|หมู่บ้าน";
    for (int i = 0; i < 6; ++i) {
        tale += "|" + tale;
    }
    EXPECT_EQ(with_breaks(replaced(tale, "|", "")), tale);
}

TEST(Shaping, words_of_players_are_kept_whole) {
    for (std::string expected : {
             "แชท|หา|บอท|เอ็กซ์ตรีม|เพื่อ|ตีบวก|และ|ออปชั่น|ดาเมจ",  // a list of their own
             "ของ|จาก|กบร่มบัว|ให้|เจ๊ลูกชิ้น",                     // names of the game
             "ไอ่ต้าว|แลค|มาก|เลย",                            // unknown ones go as far as their syllables
             "เเละ|เเม่นํ้า|ทํางาน",                             // keys that look like others
             "นุ่ม|มากกก|จ้าาาา |เมื่อ|ออก",                      // ... and such as were held down
             "ตอบ|ว่า |\"จ้ะ\" |หรือ|\"จ๋า\"|ก็|ได้",
             "25 |ธ.ค.|นี้ |น.ส.|ฟ้า |ฯพณฯ",
         }) {
        EXPECT_EQ(with_breaks(replaced(expected, "|", "")), expected);
    }
}

TEST(Shaping, without_a_word_list_lines_break_between_syllables) {
    set_thai_words("");
    EXPECT_EQ(with_breaks("เก็บน้ำไว้ใช้กับเพื่อนนะ"), "เก็บ|น้ำ|ไว้|ใช้|กับ|เพื่อน|นะ");
    set_thai_words(font_file("thai_words.txt"));
}

TEST(Shaping, mixed_signs_are_cut_and_colored_as_a_reader_sees_them) {
    struct Case {
        std::string_view text;
        size_t signs;
        size_t colored, plain;  // glyphs
    };
    for (const Case& c : std::initializer_list<Case>{
             {"aก😀", 3, 1, 2},
             {"1️⃣2", 2, 1, 1},              // keycap
             {"❤❤️", 2, 1, 1},              // the selector turns the sign into a coloured one
             {"❤️‍🔥", 1, 1, 0},   // joined
             {"🤷‍♂️!", 2, 1, 1},  //
             {"👍🏽👍", 2, 2, 0},          // a skin tone that the font lacks
             {"🇹🇭🇯🇵", 2, 2, 0},            // flags
             {"👩‍🚀", 1, 2, 0},     // the font lacks the whole, but has the parts
             {"🧑‍🚀", 1, 1, 0},     // ... and here only the second one
             {"★ ☆", 3, 0, 2},             //
             {"e\u0301", 1, 0, 1},         // composed by the font
             {"a\u0E48", 1, 0, 2},         // a mark of another font than its letter's
             {"\u0E48\u0E35", 1, 0, 2},    // marks without a letter, and no dotted circle
             {"a\u202Eb\u0007c", 3, 0, 3},
         }) {
        std::shared_ptr<const ShapedText> text = font()->shape(c.text);
        size_t colored = size_t(std::ranges::count(text->glyphs, true, &ShapedGlyph::colored));
        EXPECT_EQ(text->count(), c.signs) << c.text;
        EXPECT_EQ(colored, c.colored) << c.text;
        EXPECT_EQ(text->glyphs.size() - colored, c.plain) << c.text;
        EXPECT_EQ(text->code_points(), text_length(c.text));
    }
}

TEST(Shaping, texts_that_come_again_are_kept_and_old_ones_go) {
    std::shared_ptr<const ShapedText> first = font()->shape("คราวก่อน");
    EXPECT_EQ(font()->shape("คราวก่อน"), first);
    std::weak_ptr<const ShapedText> watched = std::exchange(first, nullptr);
    for (int i = 0; i < 100000 && !watched.expired(); ++i) {
        font()->shape("ข้อความที่ " + std::to_string(i));
    }
    EXPECT_TRUE(watched.expired());
}
