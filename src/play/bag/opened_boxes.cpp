// What comes out of boxes, and why nothing does. Some of it falls onto piles that were there already: to the server
// these are only higher counts, but whoever opened the box wants to know what was in it.
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "items/item_db.h"
#include "windows/item_actions.h"
#include "windows/look_after.h"
#include "windows/used_up.h"

namespace velkor {
namespace {

constexpr double PATIENCE = 3;

class OpenedBoxes {
public:
    explicit OpenedBoxes(GameHost& game) : _game(game) {
        game.bag.changed.connect(_life, [this] { tell_growth(); });
    }

    // From now on.
    void watch() {
        if (now() > _until) {
            remember();
        }
        _until = now() + PATIENCE;
    }

private:
    void remember() {
        _piles = _game.bag.in_order();
        _sorts = _game.bag.sorts();
    }

    void tell_growth() {
        if (now() > _until) {
            return;
        }
        for (const Bag::Lying& pile : _piles) {
            OwnedItem item = _game.bag.item(pile.cell);
            if (item.id == pile.item.id && item.n > pile.item.n && _sorts == _game.bag.sorts()) {
                _game.notices.sys_line(format("ได้รับ %s x%d", item_db().name_of(item.id), item.n - pile.item.n));
            }
        }
        remember();
    }

    GameHost& _game;
    std::vector<Bag::Lying> _piles;
    uint64_t _sorts = 0;
    double _until = -1;
    Life _life;
};

const GamePart<OpenedBoxes> MADE;

bool open_box(GameHost& game, const BagSpot& box, Tell tell) {
    game.part<OpenedBoxes>().watch();
    return use_up(game, box, tell);
}

void open_or_say_why(GameHost& game, const BagSpot& box) {
    Id kind = box.item().id;
    int64_t before = game.bag.count_of(kind);
    if (!open_box(game, box, Tell::NOTHING)) {
        return;
    }
    look_after(
        game, [&game, kind, before] { return game.bag.count_of(kind) != before; }, SEE_THE_BAG,
        game.bag.is_full() ? "กระเป๋าเต็ม เปิดกล่องไม่ได้" : "");
}

const ItemUse BOXES[]{{"box", open_or_say_why}, {"randombox", open_or_say_why}};
const ItemUse LOCKED{"lockbox", [](GameHost& game, const BagSpot& box) { open_box(game, box, Tell::FAILURE); }};

}  // namespace
}  // namespace velkor
