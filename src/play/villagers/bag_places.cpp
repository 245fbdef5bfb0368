// Two buttons of the bag that spare a walk or a search: to the locker by the nearest way, and to a larger bag.
#include "core/bag.h"
#include "core/current_world.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "hud/hud_actions.h"
#include "play/villagers/talk_table.h"
#include "play/villagers/villager.h"
#include "windows/choose_item.h"
#include "windows/item_actions.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/npc_talk.h"
#include "world/world.h"

#include <cmath>

namespace velkor {
namespace {

constexpr char ITEM_BANK[] = "MENU_ITEMBANK_BUTTON", ITEM_SHOP[] = "MENU_ITEMSHOP_BUTTON";

// ---- cards in the bag

Prompts::Choice use_card(GameHost& game, const BagSpot& card, const std::string& left) {
    return {format("ใช้ %s", item_db().name_of(card.item().id)) + left, [&game, card] { use_item(game, card); }};
}

void add_way(std::vector<Prompts::Choice>& choices, GameHost& game, std::string label, std::string_view key) {
    if (HudActions::can_open(key)) {
        choices.push_back({std::move(label), [&game, key] { game.hud_actions.open(key); }});
    }
}

// ---- who keeps lockers

bool keeps_lockers(const Actor& villager) {
    std::string set = talk_set(Id::from_key(villager.cid));
    const Value& talk = at(record(tables().record("data/npctalk.json"), "sets"), set);
    return contains_letters(set, "locker") && !list(talk, "basic").empty();
}

struct Keeper {
    Ref<Actor> actor;
    float distance = 0;
};

Keeper nearest_keeper(World* world) {
    Keeper nearest;
    if (!world || !world->actors.player) {
        return nearest;
    }
    for (Actor* actor : world->actors.crows.all()) {
        float distance = flat(actor->position(), world->actors.player->position());
        bool nearer = !nearest.actor || distance < nearest.distance;
        if (!actor->dead && nearer && keeps_lockers(*actor)) {
            nearest = {actor, distance};
        }
    }
    return nearest;
}

void walk_to(GameHost& game, const Ref<Actor>& keeper) {
    World* world = game.now.shown();
    if (world && keeper) {
        game.winl.close();
        world->talk.talk_npc(*keeper);
    }
}

// ---- the buttons

void open_locker(GameHost& game) {
    constexpr float NEAR = 60, UNITS_IN_A_METRE = 10;
    if (game.winl.cur() && game.winl.cur()->name() == "locker") {
        return game.winl.close();
    }
    Keeper keeper = nearest_keeper(game.now.shown());
    if (keeper.actor && keeper.distance < NEAR) {
        return walk_to(game, keeper.actor);
    }
    std::string title = "คลังเก็บของเปิดได้ที่ \"พนักงานดูแลล็อกเกอร์\" ในเมือง/โรงเรียน หรือใช้การ์ดเปิดล็อกเกอร์ระยะไกลจาก Item Shop";
    std::vector<Prompts::Choice> choices;
    if (keeper.actor) {
        title = "คลังเก็บของเปิดได้ที่พนักงานดูแลล็อกเกอร์ — มีอยู่ใกล้ๆ นี้";
        std::string name = Villager{keeper.actor, Id::from_key(keeper.actor->cid)}.name("พนักงานล็อกเกอร์");
        choices.push_back({format("เดินไปหา %s (%d ม.)", name, int(std::lround(keeper.distance / UNITS_IN_A_METRE))),
                           [&game, actor = keeper.actor] { walk_to(game, actor); }});
    }
    if (std::vector<BagSpot> cards = spots_of(game.bag, Item::LOCKER_CARD); !cards.empty()) {
        title = "คลังเก็บของ — ใช้การ์ดเปิดล็อกเกอร์ระยะไกลได้เลย (การ์ดจะถูกใช้ 1 ใบ) หรือไปคุยกับพนักงานดูแลล็อกเกอร์";
        int64_t left = 0;
        for (const BagSpot& card : cards) {
            left += std::max<int64_t>(1, card.item().n);
        }
        choices.insert(choices.begin(), use_card(game, cards.front(), format(" (เหลือ %d)", left)));
    }
    add_way(choices, game, "ดูธนาคารไอเทม (Item Bank)", ITEM_BANK);
    game.winl.confirm(std::move(title), std::move(choices));
}

void grow_bag(GameHost& game) {
    constexpr size_t SHOWN = 3;
    std::vector<BagSpot> cards = spots_of(game.bag, Item::BAG_CARD);
    std::vector<Prompts::Choice> choices;
    for (size_t i = 0; i < std::min(cards.size(), SHOWN); ++i) {
        choices.push_back(use_card(game, cards[i], ""));
    }
    add_way(choices, game, "เปิด Item Shop", ITEM_SHOP);
    game.winl.confirm(cards.empty() ? "ขยายช่องกระเป๋าได้ด้วย \"การ์ดเพิ่มแถวกระเป๋า\" (หาซื้อได้ใน Item Shop)"
                                    : "ขยายช่องกระเป๋า — ใช้การ์ดเพิ่มแถวกระเป๋าที่มีอยู่",
                      std::move(choices));
}

const MenuEntry LOCKER{"BAG_LOCKER", open_locker};
const MenuEntry GROW{"BAG_GROW", grow_bag};

}  // namespace
}  // namespace velkor
