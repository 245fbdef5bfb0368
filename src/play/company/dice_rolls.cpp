#include "play/company/dice_rolls.h"

#include "core/ask.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/party.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/ui/scroll.h"
#include "hud/overlay_of.h"
#include "items/item_picture.h"
#include "service/net.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/item_controls.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<DiceRolls> MADE;

constexpr std::string_view SOMETHING = "ไอเทม", A_MEMBER = "สมาชิก";

// "หมอก 87, ฝน 40": whoever rolled the most comes first.
std::string written(const List& dice, const std::function<std::string(int64_t)>& name_of) {
    std::vector<std::pair<int64_t, int64_t>> rolls;
    rolls.reserve(dice.size());
    for (const Value& one : dice) {
        rolls.emplace_back(as_integer(at(one, 1)), as_integer(at(one, size_t(0))));
    }
    std::ranges::sort(rolls, std::greater());
    std::vector<std::string> all;
    all.reserve(rolls.size());
    for (auto [points, player] : rolls) {
        all.push_back(format("%s %d", name_of(player), points));
    }
    return join(all, ", ");
}

}  // namespace

DiceRolls::DiceRolls(GameHost& game) : _game(game) {
    game.replies.x45.on(_life, "tenderAdd", this, &DiceRolls::add);
    game.replies.x45.on(_life, "tenderBid", this, &DiceRolls::count);
    game.replies.x45.on(_life, "tenderFb", this, &DiceRolls::end);
    game.replies.x45.on(_life, "junk", this, &DiceRolls::drop);
    // It tells of every wound of a member, too.
    game.party.changed.connect(_life, [this] {
        if (!_game.party.joined()) {
            forget();
        } else if (_game.party.leads() != _leads) {
            draw();
        }
    });
    // Nobody tells those who were away how it ended.
    net().ended.connect(_life, [this] { forget(); });
    game.settings.themed.connect(_life, [this] { draw(); });
}

// ---- what the server says

void DiceRolls::add(const Value& m) {
    Roll roll{.id = integer(m, "id"), .item = OwnedItem::from(at(m, "item"))};
    _game.notices.sys_line(format("[ปาร์ตี้] 🎲 %s — ทอยเต๋าเพื่อลุ้นรับ", item_title(roll.item)));
    if (_game.winl.is_open() || _game.phone->sheet.is_open()) {
        _game.notices.toast(format("🎲 ทอยเต๋าลุ้นรับ %s: ปิดหน้าต่างเพื่อทอย", item_title(roll.item)));
    }
    auto known = std::ranges::find(_rolls, roll.id, &Roll::id);
    if (known == _rolls.end()) {
        _rolls.push_back(std::move(roll));
    } else {
        *known = std::move(roll);
    }
    draw();
}

void DiceRolls::count(const Value& m) {
    for (const Value& id : list(m, "ids")) {
        auto roll = std::ranges::find(_rolls, as_integer(id), &Roll::id);
        if (roll != _rolls.end()) {
            roll->rolled += 1;
            roll->own = integer(m, "gaea", -1) == _game.own_character.gaea() ? Roll::ROLLED : roll->own;
        }
    }
    draw();
}

void DiceRolls::end(const Value& m) {
    constexpr int64_t NOBODY = 0xFFFFFFFF;
    auto roll = std::ranges::find(_rolls, integer(m, "id"), &Roll::id);
    std::string name(text(m, "name"));
    if (name.empty()) {
        name = roll == _rolls.end() ? SOMETHING : item_title(roll->item);
    }
    if (roll != _rolls.end()) {
        _rolls.erase(roll);
    }
    int64_t owner = integer(m, "owner");
    if (owner == 0 || owner == NOBODY) {
        _game.notices.sys_line(format("[ปาร์ตี้] 🎲 %s: ไม่มีใครทอย", name));
    } else {
        std::string dice = written(list(m, "dice"), [this](int64_t player) { return name_of(player); });
        _game.notices.sys_line(
            format("[ปาร์ตี้] 🎲 %s → %s ได้ไป%s", name, name_of(owner), dice.empty() ? dice : " (" + dice + ")"));
        if (owner == _game.own_character.gaea()) {
            _game.notices.toast(format("🎉 คุณได้ %s!", name));
        }
    }
    draw();
}

void DiceRolls::drop(const Value& m) {
    std::erase_if(_rolls, [&m](const Roll& roll) { return roll.id == integer(m, "id"); });
    _game.notices.sys_line(format("[ปาร์ตี้] หัวหน้าทิ้ง %s", text(m, "name", SOMETHING)));
    draw();
}

void DiceRolls::forget() {
    if (!std::exchange(_rolls, {}).empty()) {
        draw();
    }
}

std::string DiceRolls::name_of(int64_t player) const {
    if (player == _game.own_character.gaea()) {
        return std::string(text(_game.own_character.me, "name", "คุณ"));
    }
    for (const Value& member : list(_game.party.party, "members")) {
        if (integer(member, "gaea", -1) == player) {
            return std::string(text(member, "name", A_MEMBER));
        }
    }
    return std::string(A_MEMBER);
}

// ---- what the player wants

// The server hears nothing of those who pass.
void DiceRolls::choose(int64_t id, bool rolls) {
    auto roll = std::ranges::find(_rolls, id, &Roll::id);
    if (roll == _rolls.end() || roll->own != Roll::OPEN) {
        return;
    }
    roll->own = rolls ? Roll::ROLLED : Roll::PASSED;
    if (rolls) {
        net().send({{"c", "x45"}, {"op", "tender"}, {"pid", _game.party.id()}, {"ids", List{id}}});
    }
    draw();
}

Task<> DiceRolls::throw_away(int64_t id) const {
    co_await ask({{"c", "x45"}, {"op", "junk"}, {"pid", _game.party.id()}, {"id", id}}, "x45/junk", "id");
}

// ---- the box

// On low screens one roll high, so that it fits between what one needs in a fight, and below a question of somebody
// else. The next one follows when he has decided, and all can be scrolled to.
void DiceRolls::draw() {
    constexpr float WIDTH = 204, DOWN = 2;
    _leads = _game.party.leads();
    HudOverlay* overlay = overlay_of(_game);
    if (_box) {
        _box->free();
    }
    if (_rolls.empty() || !overlay) {
        return;
    }
    StyleBox look = UiKit::flat(Color{0.06f, 0.06f, 0.08f, 0.93f}, "#c8962c"_color, 1, Sizes::ROUNDER);
    look.margins = {4, 1, 1, 1};
    auto& box = overlay->add<Panel>(look);
    box.name = "dice rolls";
    box.set_pointer_mode(PointerMode::STOP);
    box.set_least_size({WIDTH, 0});
    auto& area = box.add<ScrollArea>();
    area.name = "dice rolls list";
    area.set_most_height(Sizes::LOW_BUTTON * (_game.phone->is_low() ? 1 : 3));
    auto& rows = area.add<Column>(0);
    auto open = std::ranges::count(_rolls, Roll::OPEN, &Roll::own);
    int number = 0;
    for (bool is_open : {true, false}) {
        for (const Roll& roll : _rolls) {
            if ((roll.own == Roll::OPEN) == is_open) {
                add_roll(rows, roll, is_open && open > 1 ? format("%d/%d", ++number, open) : "🎲");
            }
        }
    }
    box.shrink_to_content();
    _box = &box;
    overlay->edge().lay_over(box, [this](Vec2, Vec2) {
        return Vec2{_game.phone->status.area().right(), _game.winl.below_request() + DOWN};
    });
}

void DiceRolls::add_roll(Column& to, const Roll& roll, const std::string& sign) {
    constexpr float THUMB_WIDTH = 40, CLOSE = -3;
    auto& row = to.add<Row>(4);
    auto& name = row.add(UiKit::label(format("%s %s  (%d)", sign, item_title(roll.item), roll.rolled), Sizes::NOTE,
                                      rank_color(roll.item.id), true));
    name.set_wrap(true, 2);
    name.set_overflow(Overflow::ELLIPSIS);
    name.set_line_spacing(CLOSE);
    name.set_share(1);
    auto add_button = [&](Own<KitButton> made) {
        auto& button = row.add(std::move(made));
        button.name = format("%s %d", button.text(), roll.id);
        button.set_least_size({THUMB_WIDTH, Sizes::LOW_BUTTON});
    };
    if (roll.own == Roll::OPEN) {
        for (auto [label, kind, rolls] : {std::tuple("ทอย", BoxKind::MAIN, true), {"สละ", BoxKind::BTN, false}}) {
            auto pressed = [this, id = roll.id, rolls] { choose(id, rolls); };
            add_button(UiKit::btn(label, pressed, kind, Sizes::SMALL, Sizes::LOW_BUTTON));
        }
    } else {
        auto& chosen =
            row.add(UiKit::label(roll.own == Roll::ROLLED ? "ทอยแล้ว" : "สละแล้ว", Sizes::SMALL, "#9fd8ff"_color, true));
        chosen.set_align(TextAlign::CENTRE);
        chosen.set_least_size({2 * THUMB_WIDTH, Sizes::LOW_BUTTON});
    }
    if (_leads) {
        auto thrown = [this, id = roll.id] { return throw_away(id); };
        add_button(
            _deeds.btn("ทิ้ง", format("throw away %d", roll.id), thrown, BoxKind::WARN, Sizes::SMALL, Sizes::LOW_BUTTON));
    }
}

}  // namespace velkor
