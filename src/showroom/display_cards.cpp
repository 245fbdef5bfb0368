/*
 * Fills two cards with sample texts and pictures. The pictures share one texture that is computed
 * point by point on first use, so the page needs no image file. Apart from the links, which write
 * into a note above them, nothing here reacts.
 */
#include "showroom/display_cards.h"

#include "engine/ui/picture_box.h"
#include "engine/ui/rich_label.h"
#include "showroom/style.h"

#include <algorithm>
#include <cmath>

namespace showroom {

using namespace engine;

namespace {

// A picture without a file: a sun over hills, with soft edges.
Color landscape_at(Vec2 point) {
    // Sun and hill are signed distances to their edges, and clamping makes them a cover from 0 to
    // 1, so an edge blends over about one point. At 26.5 from the sun's middle the cover is 0.5,
    // further in it is 1. The hill is mixed in last and so hides the sun.
    Color sky = mix("#3d6fb6"_color, "#ffc78a"_color, point.y / 120);
    float sun = 27 - distance(point, Vec2{198, 60});
    float hill = point.y - 108 + 21 * std::sin(point.x * 0.023f);
    Color color = mix(sky, "#fff1c4"_color, std::clamp(sun, 0.f, 1.f));
    return mix(color, "#3f7d54"_color, std::clamp(hill, 0.f, 1.f));
}

// The static is filled by the first call; later ones hand out the same texture.
Picture landscape() {
    static const TexturePtr TEXTURE = [] {
        Image image(288, 162);
        for (int y = 0; y < image.height; ++y) {
            for (int x = 0; x < image.width; ++x) {
                image.set(x, y, landscape_at({float(x), float(y)}));
            }
        }
        // The small boxes are 54 wide and the image 288, so mipmaps keep it from flickering when
        // it is shrunk that far.
        return make_texture(std::move(image), {.filter = Filter::MIPMAPS});
    }();
    return {TEXTURE, {}};
}

}  // namespace

void build_text_card(Control& into) {
    constexpr const char* TEXT = "ที่หมู่บ้านน้ำใส ผู้ใหญ่บ้านกำลังรอผู้กล้ามาช่วยซ่อมสะพานไม้";
    Column& rows = card(into, "ข้อความ");
    auto& title = rows.add<Label>("ยินดีต้อนรับสู่ทุ่งน้ำใส", 20.f);
    title.set_align(TextAlign::CENTRE);
    title.set_color("#fff3c6"_color);
    title.set_outline(2, "#7a3b12"_color);
    auto& shadowed = rows.add<Label>("เงาใต้ตัวอักษร 1,250", 15.f);
    shadowed.set_align(TextAlign::RIGHT);
    shadowed.set_shadow({0, 1});
    rows.add<Label>(TEXT, 13.f).set_wrap(true);
    rows.add<Label>(TEXT, 13.f).set_overflow(Overflow::ELLIPSIS);
    // Made before the rich label so that it stands above it and the handler below can write into
    // it.
    auto& told = note(rows, "แตะลิงก์ด้านล่าง");
    auto& rich = rows.add<RichLabel>(
        "ของแถมวันนี้: [color=#8ff0b0]ยาเขียว ×5[/color] และ [b]ตั๋วกิจกรรม[/b] "
        "ดูรายละเอียดที่ [url=ประกาศ][color=#6cc3ff]ประกาศ[/color][/url] "
        "หรือ [url=เว็บไซต์][color=#6cc3ff]เว็บไซต์ของเรา[/color][/url]",
        13.f);
    rich.link_pressed.connect([&](const std::string& meta) { told.set_text("เปิด" + meta + "แล้ว"); });
}

void build_picture_card(Control& into) {
    Column& rows = card(into, "รูปภาพ");
    rows.add<PictureBox>(landscape(), Vec2{96, 100}).set_picture_fit(PictureFit::COVER);
    auto& row = rows.add<Row>(10);
    // The image is 16:9 and the boxes are square, which makes the fits differ: CONTAIN leaves it
    // about 54 by 30, STRETCH distorts it and COVER cuts off its sides.
    for (PictureFit fit : {PictureFit::CONTAIN, PictureFit::STRETCH, PictureFit::COVER}) {
        row.add<PictureBox>(landscape(), Vec2{54, 54}).set_picture_fit(fit);
    }
    row.add<PictureBox>(landscape(), Vec2{54, 54}).set_round(true);
    auto& colors = rows.add<Row>(4);
    for (Color color : {GOLD, neutral::ACCENT, "#8ff0b0"_color, "#ff9fe0"_color}) {
        auto& box = colors.add<ColorBox>(color);
        box.set_least_size({0, 20});
        // With a least width of 0 and equal shares, the four colours divide the row evenly.
        box.set_share(1);
    }
}

}  // namespace showroom
