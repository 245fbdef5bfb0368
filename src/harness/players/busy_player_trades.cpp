// What the busy player makes of things, sells to others and sends to them.
#include "core/bag.h"
#include "core/current_world.h"
#include "engine/base/text.h"
#include "engine/ui/ui.h"
#include "harness/fresh_hand.h"
#include "harness/players/busy_player.h"
#include "hud/hud_actions.h"
#include "play/crafting/batch.h"
#include "play/mail/post_box.h"
#include "play/market/own_stall.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/pets.h"
#include "world/world.h"

#include <algorithm>
#include <utility>

namespace velkor {
namespace {

constexpr Id COTTON{300, 1}, SILK{303, 25}, STALL_CARD{200, 21};

}  // namespace

Task<> BusyPlayer::feed_pet(World& world) {
    FreshHand hand(_app);
    _app.hud_actions.open("PET");
    if (world.pets.my_pet.empty()) {
        co_await hand.press("เรียกออกมา");
        co_await until([&world] { return !world.pets.my_pet.empty(); });
    }
    int64_t before = world.pets.pet_full;
    co_await hand.press("feed");
    _feats["meals"] += co_await until([&world, before] { return world.pets.pet_full > before; }, 3);
}

// ---- crafts

// From somebody's stall.
Task<> BusyPlayer::buy_cotton(World& world) {
    constexpr double UNTIL_ALL_HAS_COME = 1;
    co_await walk(world, SQUARE);
    FreshHand hand(_app);
    Bag& bag = _app.bag;
    for (const auto& [id, title] : std::map(world.actors.pm_titles)) {
        Actor* seller = world.actors.pcs.find(id);
        if (!seller) {
            continue;
        }
        world.signals.shop_tapped(*seller);
        std::string buy;
        co_await until([&buy] { return !(buy = button_named("buy ", " " + COTTON.key())).empty(); }, 3);
        if (buy.empty()) {
            continue;
        }
        co_await seconds(UNTIL_ALL_HAS_COME);  // or the row moves away under the finger
        int64_t held = bag.count_of(COTTON);
        co_await hand.press(buy);
        std::string all;
        co_await until([&all] { return !(all = button_named("ทั้งหมด (")).empty(); }, 1);
        if (!all.empty()) {
            co_await hand.press(all);
        }
        co_await hand.press("ตกลง");
        co_await hand.press(button_named("ยืนยันซื้อ"));
        _feats["bargains"] += co_await until([&bag, held] { return bag.count_of(COTTON) > held; });
        co_return;
    }
}

Task<> BusyPlayer::craft(World& world) {
    constexpr int64_t NEEDED = 3;
    constexpr double LONGEST = 60;
    // Some may have come after he stopped looking.
    if (_app.bag.count_of(COTTON) < NEEDED || _feats["bargains"] == 0) {
        co_await buy_cotton(world);
    }
    if (_app.bag.count_of(COTTON) < NEEDED) {
        co_return;
    }
    FreshHand hand(_app);
    _app.hud_actions.open("PRODUCT");
    co_await frames(2);
    if (contains(Hand::screen_text(), "☐")) {
        co_await hand.press("only possible");
    }
    co_await hand.press("recipe 1002");
    co_await hand.press("สูงสุด");
    co_await hand.press("ผลิต");
    const auto& batch = _app.part<Batch>();
    int64_t before = _app.bag.count_of(SILK);
    co_await until([&batch] { return batch.run().has_value(); }, 1);
    co_await until([&batch] { return !batch.run(); }, LONGEST);
    _feats["crafts"] += co_await until([this, before] { return _app.bag.count_of(SILK) > before; }, 2);
}

// ---- a stall

Task<> BusyPlayer::buy_card(Id card, std::string tab, std::string price) {
    FreshHand hand(_app);
    _app.hud_actions.open("MENU_ITEMSHOP_BUTTON");
    co_await until([] { return !button_named("buy ").empty(); });
    co_await hand.press(std::move(tab));
    co_await hand.press("buy " + card.key());
    co_await hand.press(std::move(price));
    co_await until([this, card] { return _app.bag.count_of(card) > 0; });
}

// The first thing that lies in the bag, for so little that somebody buys one.
Task<> BusyPlayer::sell_at_stall(World& world) {
    constexpr double UNTIL_SOMEBODY_BUYS = 30;
    if (_app.bag.count_of(STALL_CARD) == 0) {
        co_await buy_card(STALL_CARD, "การ์ด / ตั๋ว", "ยืนยันซื้อ (20 Cash)");
    }
    _app.winl.close();
    co_await walk(world, SQUARE);
    FreshHand hand(_app);
    const auto& stall = _app.part<OwnStall>();
    _app.hud_actions.open("PMARKET");
    co_await hand.press("เพิ่มไอเทม");
    co_await hand.press("0");
    co_await until([] { return Ui::main().typing(); }, 1);
    _app.program.window().push(TypedText{"1"});
    co_await hand.press("ตกลง");
    co_await frames(2);
    if (contains(Hand::screen_text(), "จำนวนที่จะขาย")) {
        co_await hand.press("ตกลง");
    }
    co_await hand.press("เปิดร้าน");
    if (co_await until([&stall] { return stall.is_open(); })) {
        int64_t before = _app.bag.money();
        bool sold = co_await until([this, before] { return _app.bag.money() > before; }, UNTIL_SOMEBODY_BUYS);
        co_await close_stall();
        _feats["stalls"] += sold && !stall.is_open();
    }
}

// Until then the character can't take a step.
Task<> BusyPlayer::close_stall() {
    const auto& stall = _app.part<OwnStall>();
    for (int attempt = 0; attempt < 3 && stall.is_open(); ++attempt) {
        FreshHand hand(_app);
        _app.hud_actions.open("PMARKET");
        co_await hand.press("ปิดร้าน");
        co_await until([&stall] { return !stall.is_open(); });
    }
}

// ---- letters

Task<> BusyPlayer::take_letters() {
    FreshHand hand(_app);
    auto& box = _app.part<PostBox>();
    co_await until([&box] { return box.is_open() && box.has_come(); });
    std::vector<const Letter*> letters = box.letters();
    auto full = std::ranges::find_if(letters, [](const Letter* letter) { return letter->holds_something(); });
    if (full == letters.end()) {
        // What he had asked for has come, though the answer or the whole connection got lost.
        _feats["parcels"] += std::exchange(_awaits_parcel, false);
        co_return;
    }
    std::string key = (*full)->key(), take;
    auto is_empty = [&box, key] { return box.letter(key) && !box.letter(key)->holds_something(); };
    co_await hand.press("letter " + key);
    // What it costs is only known of a letter that was opened.
    co_await until([&take, key] { return !(take = button_named("take for ", " " + key)).empty(); });
    _awaits_parcel = true;
    co_await hand.press(take);
    if (co_await until(is_empty)) {
        _feats["parcels"] += std::exchange(_awaits_parcel, false);
    }
}

Task<> BusyPlayer::write_letter(World& world) {
    if (!co_await talk_with(world, "86,1")) {
        co_return;
    }
    co_await take_letters();
    FreshHand hand(_app);
    auto& box = _app.part<PostBox>();
    box.draft = {.number = box.draft.number + 1};  // what was written the last time may still stand there
    int number = box.draft.number;
    auto field = [number](const char* name) { return format("%s of letter %d", name, number); };
    co_await hand.press("เขียนจดหมาย");
    co_await hand.type(field("to"), "สายฝน");
    co_await hand.type(field("title"), "คิดถึง");
    // One like a letter whose answer got lost would be asked about.
    co_await hand.type(field("text"), format("วันนี้ลมดี ไปเล่นว่าวกันไหม (%d)", number));
    co_await hand.type(field("money"), "1");
    co_await hand.press("ส่งจดหมาย (แนบเงิน 1)");
    _feats["letters"] += co_await until([&box, number] { return box.draft.number > number; });
}

}  // namespace velkor
