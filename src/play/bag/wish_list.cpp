#include "play/bag/wish_list.h"

#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/players.h"
#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/crypto/digest.h"
#include "engine/files/json_files.h"
#include "items/item_db.h"
#include "service/server_time.h"
#include "style/sizes.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"

#include <algorithm>

namespace velkor {
namespace {

const MenuEntry WISHES{"BAG_WISHES", [](GameHost& game) { game.part<WishList>().show(); }};

constexpr size_t MOST = 80;
constexpr Color ENOUGH = "#7ef0a8"_color, TOO_LITTLE = "#ff9a8a"_color;

}  // namespace

WishList::WishList(GameHost& game) : _game(game) {
    game.bag.changed.connect(_life, [this] {
        if (_dialog) {
            _dialog->soon();
        }
    });
    game.players.renamed.connect(_life, [this](const std::string& before, const std::string& name) {
        if (name == _game.own_character.name()) {
            user_files().rename(file_of(before), file_of(name));
        }
    });
}

// ---- the list

std::string WishList::file_of(std::string_view character) {
    constexpr size_t DIGITS = 12;
    return "wish_" + to_hex(md5(character)).substr(0, DIGITS) + ".json";
}

void WishList::load() {
    std::string name = file_of(text(_game.own_character.me, "name", "-"));
    if (_loaded == name) {
        return;
    }
    _loaded = name;
    _wishes.clear();
    Value file = read_json_file(user_files(), name);
    for (const Value& wish : as_list(file)) {
        if (Id item = Id::from(at(wish, "id")); item && _wishes.size() < MOST) {
            _wishes.push_back({item, integer(wish, "p", -1), std::string(text(wish, "f")), integer(wish, "t")});
        }
    }
}

void WishList::save() const {
    List all;
    for (const Wish& wish : _wishes) {
        all.push_back({{"id", wish.item.pair()}, {"p", wish.price}, {"f", wish.seen_in}, {"t", wish.time}});
    }
    write_json_file(user_files(), _loaded, all, JsonStyle::LINE);
}

bool WishList::has(Id item) {
    load();
    return std::ranges::count(_wishes, item, &Wish::item) > 0;
}

void WishList::forget(Id item) {
    load();
    std::erase_if(_wishes, [item](const Wish& wish) { return wish.item == item; });
    save();
}

void WishList::toggle(Id item, std::optional<int64_t> price, std::string seen_in) {
    std::string name(item_db().name_of(item));
    if (has(item)) {
        forget(item);
        return _game.notices.sys_line(format("เอา %s ออกจากรายการโปรด", name));
    }
    _wishes.insert(_wishes.begin(),
                   {item, std::max<int64_t>(price.value_or(-1), -1), std::move(seen_in), int64_t(server_time())});
    _wishes.resize(std::min(_wishes.size(), MOST));
    save();
    _game.notices.sys_line(format("★ เพิ่ม %s ในรายการโปรด", name));
}

// ---- how it looks

void WishList::show() {
    _dialog = &_game.winl.dialog({.name = "wishes",
                                  .title = "★ รายการโปรด",
                                  .build = [this](Column& body) { build(body); },
                                  .buttons = {{"ปิด", {}, BoxKind::BTN}}});
}

void WishList::build(Column& body) {
    load();
    if (_wishes.empty()) {
        add_text(body,
                 "ยังไม่มีไอเทมในรายการโปรด\nเปิดร้านค้า NPC แล้วกด ☆ ที่รายละเอียดสินค้า เพื่อจดไว้ซื้อทีหลัง — "
                 "ระบบจะบอกว่าเงินพอหรือยัง",
                 Sizes::SMALL, UiKit::DIM);
    }
    for (const Wish& wish : _wishes) {
        add_wish(body, wish);
    }
}

void WishList::add_wish(Column& to, const Wish& wish) {
    std::string about = wish.seen_in.empty() ? "บันทึกไว้" : wish.seen_in;
    if (int64_t held = _game.bag.count_of(wish.item); held > 0) {
        about += format(" · มีในกระเป๋า %d", held);
    }
    std::string key = "wish " + wish.item.key();
    ListRow row = add_list_row(
        to, key, {.title = std::string(item_db().name_of(wish.item)), .about = about, .item = {wish.item}});
    if (wish.price >= 0) {
        int64_t missing = wish.price - _game.bag.money();
        std::string verdict = missing > 0 ? "ขาด " + with_commas(missing) : "เงินพอ";
        auto& price = row.row().add(
            UiKit::label(with_commas(wish.price) + "\n" + verdict, Sizes::LEAST, missing > 0 ? TOO_LITTLE : ENOUGH));
        price.set_align(TextAlign::RIGHT);
    }
    auto take_off = [this, item = wish.item] {
        forget(item);
        _dialog->soon();
    };
    row.add(UiKit::btn("✕", take_off, BoxKind::WARN, Sizes::TEXT, Sizes::LOW_BUTTON))
        .set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
}

}  // namespace velkor
