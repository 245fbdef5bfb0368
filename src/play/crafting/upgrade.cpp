// Stones that make a piece of equipment better, or break it.
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "models/effects/fx_space.h"
#include "play/bag/parting.h"
#include "windows/choose_item.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/kept_cell.h"
#include "windows/paying.h"
#include "world/actors.h"
#include "world/world.h"

namespace velkor {
namespace {

// Tells how it went. The server doesn't say with which piece, so one goes out at a time.
class Upgrades {
public:
    explicit Upgrades(GameHost& game) : _game(game) { game.dispatcher.on(_life, "grindFb", this, &Upgrades::take); }

    Id piece;  // the last one

private:
    void take(const Value& m) {
        constexpr double SECONDS = 3;
        bool worked = integer(m, "fb") == 1, broke = truth(m, "term"), fell = truth(m, "reset");
        if (World* world = _game.now.shown()) {
            world->wfx.fx.sound(worked ? "06000199" : broke ? "06000211" : fell ? "02000207" : "06000195");
            if (worked && world->actors.player) {
                world->wfx.play("grinding_success.egp", {.pos = g2w(world->actors.player->position())}, SECONDS);
            }
        }
        std::string name(piece ? item_db().name_of(piece) : "ไอเทม");
        int64_t before = integer(m, "prev"), grade = integer(m, "cur");
        std::string change = before != grade ? format(" (+%d → +%d)", before, grade) : "";
        _game.notices.say_sys(worked  ? format("ตีบวกสำเร็จ! %s +%d", name, grade)
                              : broke ? format("ตีบวกล้มเหลว %s แตกหาย", name)
                              : fell  ? format("ตีบวกล้มเหลว %s รีเซ็ตเป็น +0", name)
                                      : format("ตีบวกไม่สำเร็จ %s%s", name, change));
    }

    GameHost& _game;
    Life _life;
};

const GamePart<Upgrades> MADE;

Task<> upgrade(GameHost& game, BagSpot stone) {
    constexpr size_t SHOWN = 30;
    if (!may_move(game, stone)) {
        co_return;
    }
    std::vector<BagSpot> pieces = spots_of(game.bag, Item::GEAR);
    if (pieces.empty()) {
        game.notices.toast("ไม่มีอุปกรณ์ในกระเป๋าสำหรับตีบวก");
        co_return;
    }
    pieces.resize(std::min(pieces.size(), SHOWN));
    std::string title = format("ตีบวกด้วย %s — เลือกอุปกรณ์ (ที่สวมอยู่ต้องถอดก่อน)", item_db().name_of(stone.item().id));
    std::optional<BagSpot> piece = co_await choose_item(game, std::move(title), std::move(pieces));
    if (!piece || !may_move(game, *piece)) {
        co_return;
    }
    std::string about = format("ใช้ %s 1 ชิ้น ถ้าพลาดอาจกลับเป็น +0 หรือแตกหาย", item_db().name_of(stone.item().id));
    bool agreed = co_await sure_to_part(game, piece->item(), format("ตีบวก %s ?", item_title(piece->item())), "ยืนยันตีบวก",
                                        std::move(about));
    std::optional<BagCell> cell = piece->cell(), with = stone.cell();
    if (agreed && cell && with &&
        order(game, {{"c", "grind"}, {"x", cell->x}, {"y", cell->y}, {"sx", with->x}, {"sy", with->y}}, "grindFb")) {
        game.part<Upgrades>().piece = piece->item().id;
    }
}

const ItemAction UPGRADE{
    ItemAction::UPGRADE, "ตีบวกไอเทม…",
    [](GameHost&, const OwnedItem& item) { return item_db().get_def(item.id).type == Item::STONE; }, upgrade};

}  // namespace
}  // namespace velkor
