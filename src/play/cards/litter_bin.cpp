// A card that destroys a piece of the bag.
#include "core/bag.h"
#include "core/notices.h"
#include "play/attention/free_moment.h"
#include "play/bag/parting.h"
#include "windows/choose_item.h"
#include "windows/item_actions.h"
#include "windows/used_up.h"

namespace velkor {
namespace {

Task<> open_bin(GameHost& game, BagSpot card) {
    constexpr size_t SHOWN = 40;
    std::optional<BagCell> cell = card.cell();
    if (!cell) {
        co_return;
    }
    std::optional<Value> answer =
        co_await spend_and_hear(game, card, {{"c", "garbageOpen"}, {"x", cell->x}, {"y", cell->y}}, "garbageOpenFb");
    if (!answer) {
        co_return;
    }
    if (integer(*answer, "fb") != 1) {
        game.notices.say_sys("ใช้การ์ดถังขยะไม่สำเร็จ");
        co_return;
    }
    co_await free_screen(game);
    std::vector<BagSpot> pieces = spots_of(game.bag, [](const OwnedItem&) { return true; });
    std::erase_if(pieces, [own = card.cell()](const BagSpot& piece) { return piece.cell() == own; });
    if (pieces.empty()) {
        game.notices.say_sys("ไม่มีไอเทมให้ทิ้ง");
        co_return;
    }
    pieces.resize(std::min(pieces.size(), SHOWN));
    std::optional<BagSpot> piece = co_await choose_item(game, "🗑 ถังขยะ — เลือกไอเทมที่จะทำลาย", std::move(pieces));
    if (piece) {
        co_await destroy_item(game, *piece);
    }
}

const ItemUse CARD{"garbagecard", open_bin};

}  // namespace
}  // namespace velkor
