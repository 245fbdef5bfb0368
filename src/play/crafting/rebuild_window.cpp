#include "play/crafting/rebuild_window.h"

#include "core/bag.h"
#include "engine/base/text.h"
#include "items/item_picture.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/choose_item.h"
#include "windows/form.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<RebuildWindow> MADE;

constexpr std::string_view BAG = "inv";
constexpr const char* NO_OPTIONS = "ไม่มีค่าออปชั่นสุ่ม";
constexpr const char* ROLL = "roll";

}  // namespace

RebuildWindow::RebuildWindow(GameHost& game) : _game(game), _rebuild(game.part<Rebuild>()) {
    _rebuild.shown.connect(_life, [this] { _game.winl.open_when_free(*this); });
    _rebuild.changed.connect(_life, [this] { _game.winl.soon(*this); });
    _rebuild.ended.connect(_life, [this] { _game.winl.leave(*this); });
    deeds.changed.connect(_life, [this] { _game.winl.soon(*this); });
}

GameWindow::Heading RebuildWindow::heading() const {
    return {"ปรับเรทไอเทม", format("บัตรปรับเรท x%d", _rebuild.cards()), _game.bag.money()};
}

float RebuildWindow::most_width() const { return Sizes::LIST_WIDTH; }

void RebuildWindow::left_for(GameWindow& other) {
    if (other.name() == BAG) {
        _life.start(end_with_the_bag());
    } else {
        _rebuild.close();
    }
}

// Who leaves the bag doesn't come back here.
Task<> RebuildWindow::end_with_the_bag() {
    while (_game.winl.cur() && _game.winl.cur()->name() == BAG) {
        co_await next_frame();
    }
    if (_game.winl.cur() != this) {
        _rebuild.close();
    }
}

// ---- how it looks

void RebuildWindow::build(Column& body) {
    OwnedItem piece = _rebuild.piece();
    body.name += piece.id ? " options" : " pieces";
    Column& list = add_scroll_body(body);
    if (!piece.id) {
        return add_pieces(list);
    }
    std::string about = format("ค่าปรับ %s · เงินที่มี %s", with_commas(_rebuild.cost()), with_commas(_game.bag.money()));
    add_list_row(list, "piece", {.title = item_title(piece), .about = std::move(about), .item = cell_of(piece)})
        .add(UiKit::btn("เอาออก", [this] { _rebuild.take_out(); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
    add_options(list);
    add_stamp(list);
    add_foot(body);
}

void RebuildWindow::add_pieces(Column& list) {
    auto& card = add_card(list, "เลือกอุปกรณ์ที่จะปรับเรท", "🎲");
    std::vector<BagSpot> pieces = spots_of(_game.bag, Rebuild::can_change);
    if (pieces.empty()) {
        add_nothing(card, "ไม่มีอุปกรณ์ที่ปรับเรทได้ในกระเป๋า");
    }
    for (const BagSpot& spot : pieces) {
        const OwnedItem& item = spot.item();
        std::string key = "piece " + item.id.key() + " " + spot.cell().value_or(BagCell{}).key();
        add_list_row(card, key,
                     {.title = item_title(item), .about = format("%d ค่าออปชั่น", item.ro.size()), .item = cell_of(item)})
            .add(deeds.btn(
                "เลือก", key + " เลือก", [this, spot] { return _rebuild.put(spot); }, BoxKind::MAIN, Sizes::SMALL,
                Sizes::LOW_BUTTON));
    }
    add_text(list, "ทุกครั้งที่ปรับจะใช้บัตรปรับเรท 1 ใบและเงินตามที่เซิร์ฟเวอร์กำหนด", Sizes::NOTE, UiKit::DIM);
}

void RebuildWindow::add_stamp(Column& list) {
    auto& card = add_card(list, "ช่องบัตรล็อคเรท", "🔒");
    OwnedItem stamp = _rebuild.stamp();
    if (stamp.id) {
        std::string about =
            format("แตะ 🔓 ที่ค่าปัจจุบันเพื่อล็อค · ล็อคแล้ว %d/%d", _rebuild.locks().size(), _rebuild.most_locks());
        add_list_row(card, "stamp", {.title = item_title(stamp), .about = std::move(about), .item = cell_of(stamp)})
            .add(
                UiKit::btn("เอาออก", [this] { _rebuild.take_stamp(); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        return;
    }
    auto& row = card.add<Row>(8);
    auto& text = add_text(row, "ใส่บัตรเพื่อเก็บค่าที่ชอบไว้ ไม่ให้ถูกสุ่มใหม่", Sizes::NOTE);
    text.set_share(1);
    text.set_fit(Fit::FILL, Fit::CENTRE);
    row.add(UiKit::btn("ใส่บัตรล็อคเรท", [this] { _rebuild.put_stamp(); }, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
}

void RebuildWindow::add_options(Column& list) {
    auto& row = list.add<Row>(8);
    auto add_side = [&](const char* title, const Rebuild::Options& options, bool can_lock) {
        auto& side = row.add<Column>();
        side.set_share(1);
        auto& card = add_card(side, title);
        if (options.empty()) {
            add_text(card, NO_OPTIONS, Sizes::NOTE, UiKit::DIM);
        }
        for (const OwnedItem::Random& option : options) {
            add_option(card, option, can_lock);
        }
    };
    add_side("ค่าเดิม", _rebuild.before(), false);
    add_side("ค่าปัจจุบัน", _rebuild.current(), bool(_rebuild.stamp().id));
}

void RebuildWindow::add_option(Column& to, const OwnedItem::Random& option, bool can_lock) {
    bool is_locked = can_lock && _rebuild.locks().contains(option.type);
    auto& row = to.add<Row>(8);
    if (can_lock) {
        auto turn = [this, type = option.type] { _rebuild.lock_or_unlock(type); };
        auto& button = row.add(UiKit::btn(is_locked ? "🔒" : "🔓", turn, is_locked ? BoxKind::ON : BoxKind::BTN,
                                          Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = "lock " + std::to_string(option.type);
        button.set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
    }
    auto& text = add_text(row, Rebuild::written(option), Sizes::SMALL, is_locked ? UiKit::GOLD : UiKit::INK);
    text.set_share(1);
    text.set_fit(Fit::FILL, Fit::CENTRE);
}

void RebuildWindow::add_foot(Column& body) {
    std::vector<FormButton> buttons;
    bool is_busy = deeds.running(ROLL);
    if (_rebuild.can_go_back()) {
        // Not while he throws: by the answer other values would be the old ones.
        buttons.push_back({"ใช้ค่าเดิม", BoxKind::WARN, is_busy, [this] { _life.start(go_back()); }});
    }
    std::string label = is_busy               ? "กำลังปรับ…"
                        : !_rebuild.can_pay() ? format("เงินไม่พอ (%s)", with_commas(_rebuild.cost()))
                                              : format("ปรับเรท (%s)", with_commas(_rebuild.cost()));
    buttons.push_back({std::move(label), BoxKind::MAIN, is_busy || !_rebuild.can_pay(),
                       [this] { deeds.start(ROLL, [this] { return _rebuild.roll(); }); }, "ปรับเรท"});
    add_buttons(body, buttons);
}

Task<> RebuildWindow::go_back() {
    OwnedItem piece = _rebuild.piece();
    auto show = [piece, options = _rebuild.before()](Column& body) {
        constexpr float PICTURE = 60;
        body.add<ItemPicture>(cell_of(piece), PICTURE);
        for (const OwnedItem::Random& option : options) {
            add_text(body, Rebuild::written(option), Sizes::SMALL);
        }
        if (options.empty()) {
            add_text(body, NO_OPTIONS, Sizes::SMALL);
        }
    };
    if (co_await _game.winl.sure("กลับไปใช้ค่าออปชั่นเดิมก่อนปรับครั้งล่าสุด?", "ยืนยัน", show)) {
        _rebuild.go_back();
    }
}

}  // namespace velkor
