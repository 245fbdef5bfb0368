#include "play/cards/target_picker.h"

#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/cards/card_tables.h"
#include "style/sizes.h"
#include "windows/game_deed.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <memory>

namespace velkor {
namespace {

class TargetPicker : public std::enable_shared_from_this<TargetPicker> {
public:
    TargetPicker(GameHost& game, TargetForm form) : _game(game), _form(std::move(form)) { sort_out(); }

    void open() {
        auto self = shared_from_this();
        _dialog = &_game.winl.dialog({.name = "target",
                                      .title = _form.title,
                                      .build = [self](Column& body) { self->build(body); },
                                      .foot = [self](Column& foot) { self->add_reason(foot); },
                                      .buttons = {{"ยืนยัน", [self] { return self->confirm(); }}}});
    }

private:
    struct Piece {
        BagSpot spot;
        std::string about;   // below its name
        std::string reason;  // that it can't be the target
    };

    void sort_out() {
        std::optional<BagCell> own = _form.card.cell();
        for (const auto& [key, record] : _game.bag.inv) {
            std::optional<BagCell> cell = BagCell::from(record);
            const Item& kind = item_db().get_def(Id::from(at(record, "id")));
            if (!cell || cell == own || !kind) {
                continue;
            }
            BagSpot spot(_game.bag, *cell);
            if (_form.fits(record, kind)) {
                _fitting.push_back({spot, _form.caption ? _form.caption(record, kind) : "", ""});
            } else if (auto why = _form.why_not ? _form.why_not(record, kind) : std::nullopt) {
                _others.push_back({spot, why->brief, item_title(spot.item()) + " — " + why->whole});
            }
        }
        std::ranges::sort(_fitting, {}, [](const Piece& piece) { return piece.spot.cell(); });
    }

    void build(Column& body) {
        if (_form.card.item().id) {
            add_item_head(body, ItemCell{_form.card.item().id});
        }
        add_text(body, _form.about, Sizes::NOTE, UiKit::DIM);
        if (_fitting.empty()) {
            add_text(body, _form.if_none, Sizes::NOTE, "#ff9a8a"_color);
        }
        add_pieces(body, _fitting, 1);
        if (!_others.empty()) {
            constexpr float PALE = 0.55f;
            add_text(body, format("ใช้กับบัตรนี้ไม่ได้ (%d) · แตะเพื่อดูเหตุผล", _others.size()), Sizes::LEAST, UiKit::DIM);
            add_pieces(body, _others, PALE);
        }
    }

    void add_pieces(Column& body, const std::vector<Piece>& pieces, float opacity) {
        constexpr int COLUMNS = 2;
        auto& grid = body.add<Grid>(COLUMNS, 6);
        for (const Piece& piece : pieces) {
            const OwnedItem& item = piece.spot.item();
            std::string title = item_title(item) + (wears_costume(item.dis) ? " 👗" : "");
            bool chosen = piece.reason.empty() && _chosen == &piece;
            auto& button = grid.add(item_btn(cell_of(item), title, piece.about, chosen, [this, &piece] {
                _chosen = piece.reason.empty() ? &piece : nullptr;
                _reason = piece.reason;
                _dialog->soon();
            }));
            button.name = "target " + piece.spot.cell().value_or(BagCell{}).key();
            button.set_opacity(opacity);
        }
    }

    void add_reason(Column& foot) const {
        if (!_reason.empty()) {
            add_text(foot, _reason, Sizes::NOTE, "#ffb08a"_color);
        }
    }

    // Whether the dialog stays.
    bool confirm() {
        if (_form.card.item().id && !_form.card) {
            say_card_is_gone(_game);
            return false;
        }
        if (!_chosen) {
            _game.notices.toast("เลือกไอเทมเป้าหมายก่อน");
        } else if (!_chosen->spot) {
            say_card_is_gone(_game);
        } else {
            start_flow(_game, use(shared_from_this(), _chosen->spot));
        }
        return true;
    }

    static Task<> use(std::shared_ptr<TargetPicker> self, BagSpot piece) {
        bool is_all = co_await self->_form.use(std::move(piece));
        if (is_all && self->_dialog) {
            self->_dialog->close();
        }
    }

    GameHost& _game;
    TargetForm _form;
    std::vector<Piece> _fitting, _others;
    const Piece* _chosen = nullptr;
    std::string _reason;
    Ref<Dialog> _dialog;
};

}  // namespace

void choose_target(GameHost& game, TargetForm form) { std::make_shared<TargetPicker>(game, std::move(form))->open(); }

}  // namespace velkor
