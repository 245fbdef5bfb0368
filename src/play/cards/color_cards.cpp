// Cards that colour what one wears, or the vehicle.
#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/ui/picture_box.h"
#include "play/cards/card_orders.h"
#include "style/sizes.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <array>
#include <memory>

namespace velkor {
namespace {

constexpr std::array<uint32_t, 12> PALETTE{0xb4645a, 0xb48c5a, 0xb4b45a, 0x78b45a, 0x5ab48c, 0x5ab4b4,
                                           0x5a8cb4, 0x6e6eb4, 0x965ab4, 0xb45a96, 0xa0a0a0, 0x646464};

std::vector<Color> palette() {
    std::vector<Color> colors;
    colors.reserve(PALETTE.size());
    for (uint32_t color : PALETTE) {
        colors.push_back(Color::argb(0xff000000 | color));
    }
    return colors;
}

// As the server writes it.
int64_t code_of(int place) {
    constexpr int64_t OPAQUE = 0xff000000;
    return OPAQUE | PALETTE[size_t(place)];
}

struct Part {
    Slot slot;
    Id worn;
    std::string_view name;
};

std::vector<Part> worn_parts(GameHost& game, bool vehicle) {
    constexpr std::pair<Slot, std::string_view> CLOTHES[] = {{Slot::TOP, "เสื้อ"},
                                                             {Slot::TROUSERS, "กางเกง"},
                                                             {Slot::GLOVES, "ถุงมือ"},
                                                             {Slot::SHOES, "รองเท้า"},
                                                             {Slot::HAT, "หมวก"}};
    Worn worn = game.own_character.worn();
    if (vehicle) {
        Id one = worn[Slot::VEHICLE];
        return one ? std::vector<Part>{{Slot::VEHICLE, one, ""}} : std::vector<Part>();
    }
    std::vector<Part> parts;
    for (auto [slot, name] : CLOTHES) {
        if (worn[slot]) {
            parts.push_back({slot, worn[slot], name});
        }
    }
    return parts;
}

struct Dyeing {
    std::vector<Part> parts;
    size_t part = 0;
    int main = 6, sub = 10;
    Ref<Dialog> dialog;
};

void add_parts(Column& body, const std::shared_ptr<Dyeing>& dyeing) {
    auto& row = body.add<Row>(6);
    for (size_t i = 0; i < dyeing->parts.size(); ++i) {
        const Part& part = dyeing->parts[i];
        row.add(item_btn({part.worn}, std::string(part.name), "", i == dyeing->part, [dyeing, i] {
            dyeing->part = i;
            dyeing->dialog->soon();
        }));
    }
}

// With a bar that shows it larger than the thumb which covers the choice.
void add_colors(Row& row, const char* name, std::string title, const std::shared_ptr<Dyeing>& dyeing,
                int Dyeing::* color) {
    constexpr float BAR = 14;
    auto& column = row.add<Column>(4);
    column.name = name;
    column.set_share(1);
    column.add(UiKit::label(std::move(title), Sizes::SMALL, UiKit::GOLD, true));
    add_swatches(column, palette(), (*dyeing).*color, [dyeing, color](int place) {
        (*dyeing).*color = place;
        dyeing->dialog->soon();
    });
    column.add<ColorBox>(palette()[size_t((*dyeing).*color)]).set_least_size({0, BAR});
}

// What was shown in the dialog, or nothing.
void dye(GameHost& game, const BagSpot& card, const Dyeing& choice, bool vehicle) {
    const Part& part = choice.parts[choice.part];
    if (game.own_character.worn()[part.slot] != part.worn) {
        return game.notices.toast("ไม่ได้สวมชิ้นนี้แล้ว เปิดบัตรใหม่เพื่อเลือกอีกครั้ง");
    }
    int64_t main = code_of(choice.main), sub = code_of(choice.sub);
    auto& orders = game.part<CardOrders>();
    if (vehicle) {
        orders.use("vehColor", card, {{"main1", main}, {"sub1", sub}});
    } else {
        orders.use("costumeColor", card, {{"slot", int(part.slot)}, {"main", main}, {"sub", sub}});
    }
}

template <bool VEHICLE>
void choose_colors(GameHost& game, const BagSpot& card) {
    auto dyeing = std::make_shared<Dyeing>(worn_parts(game, VEHICLE));
    if (dyeing->parts.empty()) {
        return game.notices.toast(VEHICLE ? "ต้องสวมพาหนะก่อน" : "ต้องสวมชุดที่ย้อมสีได้ก่อน");
    }
    auto build = [card, dyeing](Column& body) {
        add_item_head(body, card.item());
        if (!VEHICLE) {
            add_parts(body, dyeing);
        }
        auto& row = body.add<Row>(14);
        add_colors(row, "main", "สีหลัก", dyeing, &Dyeing::main);
        add_colors(row, "sub", "สีรอง", dyeing, &Dyeing::sub);
        add_text(body, "เซิร์ฟเวอร์จำกัดความสว่างของสี — ถ้าสีสดหรือมืดเกินจะถูกปฏิเสธ", Sizes::LEAST, UiKit::DIM);
    };
    dyeing->dialog =
        &game.winl.dialog({.name = "dye",
                           .title = VEHICLE ? "🎨 เปลี่ยนสีพาหนะ" : "🎨 ย้อมสีชุด",
                           .build = build,
                           .buttons = {{"ย้อมสี", [&game, card, dyeing] { dye(game, card, *dyeing, VEHICLE); }}}});
}

const ItemUse COLORS[]{{"x44:ccolor", choose_colors<false>}, {"x44:vcolor", choose_colors<true>}};

}  // namespace
}  // namespace velkor
