#include "play/crafting/production.h"

#include "core/ask.h"
#include "core/game_texts.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/attention/free_moment.h"
#include "service/net.h"
#include "windows/item_actions.h"
#include "windows/paying.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"

namespace velkor {
namespace {

const GamePart<Production> MADE;

void forget_type(GameHost& game, const BagSpot& card, int type) {
    if (std::optional<BagCell> cell = card.cell()) {
        spend(game, card, {{"c", "productTypeDel"}, {"types", List{type}}, {"x", cell->x}, {"y", cell->y}},
              "productTypeDel");
    }
}

// The card that gives back the point of a type.
Task<> choose_what_to_forget(GameHost& game, BagSpot card) {
    constexpr double PATIENCE = 5;
    Recipes& recipes = game.part<Production>().recipes;
    recipes.load();
    if (!co_await ask({{"c", "productLists"}}, "productTypes", "", PATIENCE)) {
        game.notices.toast(std::string(ASK_AGAIN));
        co_return;
    }
    co_await free_screen(game);
    std::vector<Prompts::Choice> choices;
    for (int type : recipes.studied) {
        if (!recipes.pub.contains(type)) {
            choices.push_back(
                {"ล้างหมวด " + recipes.type_name(type), [&game, card, type] { forget_type(game, card, type); }});
        }
    }
    if (choices.empty()) {
        game.notices.toast(game_text("PRODUCT_RESET_FAIL", 0, "ยังไม่ได้เรียนหมวดการผลิต"));
        co_return;
    }
    game.winl.confirm("คู่มือลบความจำผสมไอเท็ม — เลือกหมวดที่จะล้าง", std::move(choices));
}

const ItemUse FORGET{"prodreset", [](GameHost& game, BagSpot card) {
                         start_anew(game, "prodreset", choose_what_to_forget(game, std::move(card)));
                     }};

}  // namespace

Production::Production(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (Production::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("productTypes", &Production::take_types);
    on("productBooks", &Production::take_books);
    on("productTypeAdd", &Production::take_new_type);
    on("productTypeDel", &Production::take_forgotten);
    on("productLearnFb", &Production::take_read_book);
    game.own_character.replaced.connect(_life, [this] {
        recipes.studied.clear();
        recipes.books.clear();
    });
}

void Production::ask() { net().send({{"c", "productLists"}}); }

// ---- what the server says

void Production::take_types(const Value& m) {
    recipes.studied.clear();
    for (const Value& type : list(m, "list")) {
        recipes.studied.insert(int(as_integer(type, -1)));
    }
}

void Production::take_books(const Value& m) {
    recipes.books.clear();
    for (const Value& key : list(m, "list")) {
        recipes.books.insert(as_integer(key));
    }
}

void Production::take_new_type(const Value& m) {
    if (!truth(m, "ok")) {
        _game.notices.toast("เรียนหมวดการผลิตไม่สำเร็จ (แต้มเรียนไม่พอ หรือหมวดนี้เปิดไม่ได้)");
        return;
    }
    int type = int(integer(m, "type"));
    recipes.studied.insert(type);
    learned_type(type);
    _game.notices.say_sys(format("เรียนหมวด %s แล้ว", recipes.type_name(type)));
}

void Production::take_forgotten(const Value& m) {
    if (!truth(m, "ok")) {
        _game.notices.toast("ล้างหมวดการผลิตไม่สำเร็จ");
        return;
    }
    const List& types = list(m, "types");
    for (const Value& type : types) {
        recipes.studied.erase(int(as_integer(type, -1)));
    }
    _game.notices.say_sys(format("คืนแต้มเรียน %d หมวด", types.size()));
    ask();
}

void Production::take_read_book(const Value& m) {
    int64_t item = integer(m, "item");
    std::string name = item != 0 ? format(": %s", item_db().name_of(Id::from_packed(uint32_t(item)))) : "";
    _game.notices.say_sys("เรียนสูตรผลิตแล้ว" + name);
    ask();
}

// ---- studying

void Production::ask_to_study(int type) {
    std::string name = recipes.type_name(type);
    if (recipes.unable.contains(type)) {
        return _game.notices.toast("หมวดนี้เปิดไม่ได้");
    }
    if (recipes.points() == 0) {
        return _game.notices.toast(format("%s: ไม่มีแต้มเรียนหมวดการผลิตเหลือ", name));
    }
    std::string question = filled(game_text("PRODUCT_WINDOW_STUDY_MSG", 0, "เรียนหมวด %1%?"), {name});
    auto study = [this, type] { order(_game, {{"c", "productTypeAdd"}, {"type", type}}, "productTypeAdd"); };
    _game.winl.confirm(format("%s (เหลือ %d/%d แต้ม)", question, recipes.points(), recipes.pmax), {{"เรียน", study}});
}

}  // namespace velkor
