#include "play/chat/item_links.h"

#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "engine/text/rich.h"
#include "hud/phone.h"
#include "items/item_db.h"
#include "items/item_picture.h"
#include "items/worn_item.h"
#include "play/character/equipment_tab.h"
#include "windows/item_actions.h"
#include "windows/item_card.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<ItemLinks> MADE;

constexpr std::string_view LABEL = "🔗 ลิงก์ในแชท", META = "cl:";

const ItemAction LINK{ItemAction::LINK, LABEL, [](GameHost&, const OwnedItem&) { return true; },
                      [](GameHost& game, BagSpot spot) { game.part<ItemLinks>().link(spot); }};
const WornAction LINK_WORN{LABEL, [](GameHost& game, Slot slot) { game.part<ItemLinks>().link(slot); }};

std::string label_of(const OwnedItem& item) {
    std::string name = replaced(replaced(item_db().name_of(item.id), "<", ""), ">", "");
    return "<" + name + (item.grade() > 0 ? format(" +%d", item.grade()) : "") + ">";
}

// As the server describes pieces.
Value record_of(const OwnedItem& item) {
    Record record{{"id", item.id.pair()}, {"n", item.n}, {"dmg", item.dmg}, {"def", item.def}};
    List options;
    for (const OwnedItem::Random& option : item.ro) {
        options.push_back(List{option.type, option.value});
    }
    set(record, "ro", std::move(options));
    if (item.gres) {
        set(record, "gres", List(item.gres->begin(), item.gres->end()));
    }
    if (item.dis) {
        set(record, "dis", item.dis.pair());
    }
    return record;
}

}  // namespace

ItemLinks::ItemLinks(GameHost& game) : _game(game) {
    game.chat.links = {.take = [this](const std::string& text) { return take(text); },
                       .wrap = [this](const List& links, const std::string& from) { return wrap(links, from); },
                       .open = [this](std::string_view meta) { open(meta); }};
    game.phone->sheet.link_fmt = [](const ChatLine& line, Color) { return markup_of(line); };
    game.own_character.replaced.connect(_life, [this] { _pending.clear(); });
}

// ---- into the line

void ItemLinks::link(const BagSpot& spot) {
    if (spot) {
        put({label_of(spot.item()), spot, spot.item()});
    }
}

void ItemLinks::link(Slot slot) {
    OwnedItem item = worn_item(_game.own_character.me, slot);
    put({label_of(item), slot, item});
}

void ItemLinks::put(Pending link) {
    constexpr size_t MOST = 3, LONGEST_LINE = 100;
    if (!item_db().get_def(link.item.id)) {
        return;
    }
    ChatSheet& sheet = _game.phone->sheet;
    _game.winl.close();
    sheet.open();
    forget_erased();
    if (_pending.size() >= MOST) {
        return _game.notices.toast("ลิงก์ไอเทมได้สูงสุด 3 ชิ้นต่อข้อความ");
    }
    if (text_length(sheet.written()) + text_length(link.label) > LONGEST_LINE) {
        return _game.notices.toast("ข้อความยาวเกินไป ลบข้อความบางส่วนก่อน");
    }
    sheet.insert(link.label);
    _game.notices.toast(format("ใส่ลิงก์ %s ในช่องแชทแล้ว — พิมพ์ต่อแล้วกดส่ง", link.label));
    _pending.push_back(std::move(link));
}

void ItemLinks::forget_erased() {
    std::string written = _game.phone->sheet.written();
    std::erase_if(_pending, [&written](const Pending& link) { return !contains(written, link.label); });
}

// ---- on its way

std::optional<std::array<int64_t, 2>> ItemLinks::find(const Pending& link) const {
    constexpr int64_t IN_BAG = 1, WORN = 2;
    constexpr int ROW = 16;  // from which bit on it stands
    if (const auto* spot = std::get_if<BagSpot>(&link.place)) {
        std::optional<BagCell> cell = spot->cell();
        return cell ? std::optional(std::array{IN_BAG, int64_t(cell->x) | int64_t(cell->y) << ROW}) : std::nullopt;
    }
    Slot slot = std::get<Slot>(link.place);
    bool still_worn = worn_item(_game.own_character.me, slot).is_piece(link.item);
    return still_worn ? std::optional(std::array{WORN, int64_t(slot)}) : std::nullopt;
}

ChatLinks::Taken ItemLinks::take(const std::string& text) {
    struct Found {
        size_t from, to;
        std::array<int64_t, 2> place;
        const OwnedItem* item;
    };
    std::vector<Found> all;
    for (const Pending& link : _pending) {
        size_t length = text_length(link.label), from = text_find(text, link.label);
        auto is_taken = [&](const Found& other) { return from < other.to && other.from < from + length; };
        while (from != NOWHERE && std::ranges::any_of(all, is_taken)) {
            from = text_find(text, link.label, from + 1);
        }
        std::optional<std::array<int64_t, 2>> place = find(link);
        if (from != NOWHERE && place) {
            all.push_back({from, from + length, *place, &link.item});
        }
    }
    std::ranges::sort(all, {}, &Found::from);
    ChatLinks::Taken taken;
    for (const Found& one : all) {
        taken.sent.push_back(List{one.place[0], one.from, one.to, one.place[1], 0});
        taken.shown.push_back(Value{{"s", one.from}, {"e", one.to}, {"it", record_of(*one.item)}});
    }
    // Something else may have been sent than what the player is writing.
    forget_erased();
    return taken;
}

// ---- in what was said

List ItemLinks::wrap(const List& links, const std::string& sender) {
    constexpr size_t MOST = 700;
    List wrapped;
    for (const Value& link : links) {
        _shown.push_back({++_last_id, OwnedItem::from(at(link, "it")), sender});
        wrapped.push_back(Value{
            {"s", integer(link, "s")}, {"e", integer(link, "e")}, {"id", _last_id}, {"it", keep(at(link, "it"))}});
    }
    while (_shown.size() > MOST) {
        _shown.pop_front();
    }
    return wrapped;
}

void ItemLinks::open(std::string_view meta) {
    if (!meta.starts_with(META)) {
        return;
    }
    auto found = std::ranges::find(_shown, whole_number(meta.substr(META.size())), &Shown::id);
    if (found == _shown.end()) {
        return _game.notices.toast("ลิงก์นี้หมดอายุแล้ว");
    }
    item_card(_game, found->item, found->from);
}

std::string markup_of(const ChatLine& line) {
    std::vector<const Value*> links;
    for (const Value& link : line.links) {
        links.push_back(&link);
    }
    std::ranges::sort(links, {}, [](const Value* link) { return integer(*link, "s"); });
    auto length = int64_t(text_length(line.text)), done = int64_t(0);
    auto part = [&line](int64_t from, int64_t to) {
        return escape_markup(text_part(line.text, size_t(from), size_t(to - from)));
    };
    std::string markup;
    for (const Value* link : links) {
        int64_t from = integer(*link, "s"), to = integer(*link, "e");
        if (from < done || to <= from || to > length) {
            continue;
        }
        markup += part(done, from);
        markup += format("[url=%s%d][b][color=#%s]%s[/color][/b][/url]", META, integer(*link, "id"),
                         color_digits(rank_color(Id::from(at(at(*link, "it"), "id")))), part(from, to));
        done = to;
    }
    return markup + part(done, length);
}

}  // namespace velkor
