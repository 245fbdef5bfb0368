#include "play/bag/parting.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_picture.h"
#include "play/pets/pet_care.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/kept_cell.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/drops.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr float PICTURE = 60;

bool always(GameHost&, const OwnedItem&) { return true; }

bool must_not_lie_about(Id item) {
    const List& all = tables().list("data/nothrow.json");
    return item && std::ranges::any_of(all, [key = item.key()](const Value& one) { return as_text(one) == key; });
}

std::string count_of(const OwnedItem& item) { return item.n > 1 ? format(" x%d", item.n) : ""; }

Task<> drop_item(GameHost& game, BagSpot spot) {
    const OwnedItem& item = spot.item();
    std::string name(item_db().get_def(item.id) ? item_db().name_of(item.id) : "ไอเทม");
    if (!spot || !game.now.shown() || !may_part(game, spot)) {
        co_return;
    }
    if (must_not_lie_about(item.id) || must_not_lie_about(item.dis)) {
        game.notices.say_sys(name + ": ไอเทมนี้ทิ้งลงพื้นไม่ได้");
        co_return;
    }
    std::string grade = item.grade() > 0 ? format(" +%d", item.grade()) : "";
    std::string question = "แน่ใจหรือว่าต้องการทิ้งไอเท็มนี้ — " + name + count_of(item) + grade;
    // A surprise is opened by being thrown, however rare.
    bool asks = is_dear(item) && item_db().get_def(item.id).type != Item::SURPRISE;
    if (asks && !co_await sure_to_part(game, item, question, "ยืนยันทิ้ง")) {
        co_return;
    }
    World* world = game.now.shown();
    if (world && world->actors.player) {
        List here = world->map.v2g(world->actors.player->position());
        if (let_go(game, spot, {{"c", "invDrop"}, {"pos", std::move(here)}, {"id", item.id.pair()}})) {
            world->drops.put_down(item.id);
        }
    }
}

const ItemAction DROP{ItemAction::DROP, "วางลงพื้น", always, drop_item};
const ItemAction DESTROY{ItemAction::DESTROY, "ทิ้งไอเทม (ทำลาย)", always, destroy_item, BoxKind::WARN};

}  // namespace

bool is_dear(const OwnedItem& item) {
    constexpr int RARE = 2;
    return item_db().get_def(item.id).grade >= RARE || item.grade() > 0;
}

bool let_go(GameHost& game, const BagSpot& piece, Record command, const std::string& answer, Tell tell) {
    std::optional<BagCell> cell = piece.cell();
    if (!cell) {
        return false;
    }
    if (game.bag.item(*cell).n > piece.item().n) {
        game.notices.toast("จำนวนในช่องนี้เพิ่มขึ้นแล้ว ดูก่อนลองอีกครั้ง");
        return false;
    }
    set(command, "x", cell->x);
    set(command, "y", cell->y);
    return spend(game, piece, std::move(command), answer, tell);
}

bool may_part(GameHost& game, const BagSpot& piece) {
    if (!may_move(game, piece)) {
        return false;
    }
    bool belongs_to_pet = game.part<PetCare>().came_from(piece);
    if (belongs_to_pet) {
        game.notices.toast("สัตว์เลี้ยงยังอยู่ข้างนอก เก็บกลับเข้าบัตรก่อน");
    }
    return !belongs_to_pet;
}

Task<bool> sure_to_part(GameHost& game, OwnedItem item, std::string title, std::string yes, std::string about) {
    return game.winl.sure(std::move(title), std::move(yes), [item, about](Column& body) {
        body.add<ItemPicture>(cell_of(item), PICTURE);
        if (!about.empty()) {
            add_text(body, about, Sizes::SMALL, UiKit::DIM);
        }
    });
}

Task<> destroy_item(GameHost& game, BagSpot spot) {
    if (!spot || !may_part(game, spot)) {
        co_return;
    }
    spot = BagSpot(game.bag, *spot.cell());  // with as many as lie there now
    const OwnedItem& item = spot.item();
    std::string question = format("ทำลาย %s%s ? (กู้คืนไม่ได้)", item_db().name_of(item.id), count_of(item));
    if (!co_await sure_to_part(game, item, question, "ยืนยันทิ้ง")) {
        co_return;
    }
    let_go(game, spot, {{"c", "garbage"}}, "garbageFb");
}

}  // namespace velkor
