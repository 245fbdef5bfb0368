// A card that brings the player to a friend.
#include "core/ask.h"
#include "core/notices.h"
#include "core/players.h"
#include "core/tables.h"
#include "play/attention/free_moment.h"
#include "windows/item_actions.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

Task<> warp(GameHost& game, BagSpot card) {
    constexpr size_t SHOWN = 40;
    constexpr double PATIENCE = 3;
    constexpr int64_t BLOCKED = -1;
    // Nobody tells by himself where friends have gone since.
    co_await ask({{"c", "friendList"}}, "friends", "", PATIENCE);
    co_await free_screen(game);
    std::vector<std::string> names;
    std::vector<WinLayer::PickRow> rows;
    for (const auto& [name, one] : game.players.friends) {
        if (truth(one, "online") && integer(one, "flag") != BLOCKED && rows.size() < SHOWN) {
            names.emplace_back(name);
            Id map = Id::from(at(one, "map"));
            rows.push_back({names.back() + (map ? " · " + game.tables.map_name(map) : "")});
        }
    }
    if (rows.empty()) {
        game.notices.toast("ไม่มีเพื่อนที่ออนไลน์อยู่");
        co_return;
    }
    std::optional<size_t> chosen = co_await game.winl.pick("วาร์ปไปหาเพื่อน — เลือกเพื่อน", std::move(rows));
    std::optional<BagCell> cell = card.cell();
    if (!chosen || !cell) {
        co_return;
    }
    Id id = card.item().id;
    Record command{{"c", "x42"},   {"op", "friendWarp"}, {"name", names[*chosen]}, {"x", cell->x},
                   {"y", cell->y}, {"mid", id.main},     {"sid", id.sub}};
    if (spend(game, card, std::move(command), "friendWarpFb")) {
        game.notices.toast("กำลังวาร์ปไปหา " + names[*chosen] + " …");
    }
}

const ItemUse CARD{"friendwarp",
                   [](GameHost& game, BagSpot card) { start_anew(game, "friendwarp", warp(game, std::move(card))); }};

}  // namespace
}  // namespace velkor
