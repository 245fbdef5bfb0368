// Cards that lend stats to a garment, and those that take them off again.
#include "core/bag.h"
#include "core/notices.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/cards/card_orders.h"
#include "play/cards/card_tables.h"
#include "play/cards/stat_rent.h"
#include "play/cards/target_picker.h"
#include "service/server_time.h"
#include "style/sizes.h"
#include "windows/game_deed.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/until_gone.h"
#include "windows/win_layer.h"

#include <memory>

namespace velkor {
namespace {

int64_t today() { return int64_t(server_time()); }

// ---- how the points are dealt

struct Deal {
    BagSpot card, garment;
    int part;
    StatRent rent;
    Ref<Dialog> dialog = {};
    bool is_done = false;
};

void add_stat(Column& body, const std::shared_ptr<Deal>& deal, const StatRent::Stat& stat) {
    constexpr float STEP = 42;
    StatRent& rent = deal->rent;
    int points = rent.points(stat.id), most = rent.most_points(stat);
    bool can = rent.can_have(stat);
    auto& row = body.add<Row>(4);
    auto& texts = row.add<Column>();
    texts.set_share(1);
    texts.set_fit(Fit::FILL, Fit::CENTRE);
    Color ink = points > 0 ? UiKit::GOLD : can ? UiKit::INK : UiKit::DIM;
    texts.add(UiKit::label(std::string(stat.name), Sizes::SMALL, ink, points > 0));
    texts.add(UiKit::label(format("%s · %d/%d", StatRent::written(stat, points), points, most), Sizes::LEAST,
                           points > 0 ? UiKit::INK : UiKit::DIM));
    auto add_step = [&](std::string text, int to) {
        auto press = [deal, &stat, to] {
            deal->rent.set(stat, to);
            deal->dialog->soon();
        };
        auto& button = row.add(UiKit::btn(text, press, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
        button.name = format("stat %d %s", stat.id, text);
        button.set_least_size({STEP, Sizes::LOW_BUTTON});
        button.set_disabled(!can);
    };
    for (int step : {-10, -1, 1, 10}) {
        add_step(format("%+d", step), points + step);
    }
    add_step("สุด", most);
}

void add_head(Column& head, const Deal& deal) {
    int64_t length = length_of_rent(deal.card.item().id);
    std::string lasts = length > 0 ? " · สเตตัสอยู่ได้ " + duration_text(length) : "";
    add_item_head(head, deal.garment.item(),
                  format("%s%s · %s", item_db().name_of(deal.card.item().id), lasts, suit_name(deal.part)));
    head.add(
        UiKit::label(format("แต้มที่เหลือ %d / %d", deal.rent.left(), deal.rent.budget()), Sizes::TEXT, UiKit::GOLD, true));
}

void build(Column& body, const std::shared_ptr<Deal>& deal) {
    for (size_t group = 0; group < StatRent::groups().size(); ++group) {
        const StatRent::Group& about = StatRent::groups()[group];
        body.add(UiKit::label(format("%s [%d/%d]", about.name, deal->rent.chosen_in(group), about.cap), Sizes::SMALL,
                              UiKit::GOLD, true));
        for (const StatRent::Stat& stat : StatRent::stats()) {
            if (stat.group == group && deal->rent.most_points(stat) > 0) {
                add_stat(body, deal, stat);
            }
        }
    }
    add_text(body,
             "* ป้องกัน (ทั่วไป) กับ ป้องกัน (เพิ่มเติม) เลือกได้อย่างเดียว · ฟื้นฟู HP / MP / SP เลือกคู่กับ ฟื้นฟู HP+MP+SP ไม่ได้ · "
             "ใส่แล้วเปลี่ยนไม่ได้จนกว่าจะหมดเวลาหรือใช้บัตรลบสเตตัส",
             Sizes::LEAST, UiKit::DIM);
}

// All of it is read: the title would be cut off after a few lines.
Task<> confirm(GameHost& game, std::shared_ptr<Deal> deal) {
    std::vector<std::string> wishes;
    List stats;
    for (const StatRent::Chosen& one : deal->rent.chosen()) {
        wishes.push_back(format("%s %s", one.stat->name, StatRent::written(*one.stat, one.points)));
        stats.push_back({one.stat->id, one.points});
    }
    auto show = [deal, all = join(wishes, " · ")](Column& body) {
        add_item_head(body, deal->garment.item());
        add_text(body, all, Sizes::TEXT);
        if (int left = deal->rent.left(); left > 0) {
            add_text(body, format("⚠ ยังเหลือแต้ม %d แต้ม — แต้มที่เหลือจะหายไป", left), Sizes::SMALL, "#ffb08a"_color);
        }
    };
    if (co_await game.winl.sure("ยืนยันเช่าสเตตัส:", "ยืนยันเช่าสเตตัส", show)) {
        game.part<CardOrders>().lay("cstat", deal->card, deal->garment, {{"inv", std::move(stats)}});
        deal->is_done = true;
        if (deal->dialog) {
            deal->dialog->close();
        }
    }
}

// False when the player left it: then he may choose another garment.
Task<bool> deal_points(GameHost& game, BagSpot card, BagSpot garment) {
    int part = item_db().get_def(garment.item().id).suit;
    if (StatRent::budget_of(part) == 0) {
        game.notices.toast("ชุดส่วนนี้ใส่สเตตัสไม่ได้");
        co_return false;
    }
    auto deal = std::make_shared<Deal>(card, garment, part, StatRent(part));
    auto clear = [deal] {
        deal->rent.clear();
        deal->dialog->soon();
        return true;
    };
    auto take = [&game, deal] {
        if (deal->rent.chosen().empty()) {
            game.notices.toast("กรุณาเลือกสเตตัส");
        } else {
            start_flow(game, confirm(game, deal));
        }
        return true;
    };
    deal->dialog = &game.winl.dialog({.name = "rent stats",
                                      .title = "🎽 ใส่สเตตัสให้ชุด",
                                      .build = [deal](Column& body) { build(body, deal); },
                                      .head = [deal](Column& head) { add_head(head, *deal); },
                                      .buttons = {{"รีเซ็ต", clear, BoxKind::BTN}, {"ยืนยัน", take}}});
    co_await until_gone(deal->dialog);
    co_return deal->is_done;
}

// ---- which garment

void choose_garment(GameHost& game, const BagSpot& card) {
    Id id = card.item().id;
    int64_t length = length_of_rent(id);
    auto fits = [id](const Value& garment, const Item& kind) {
        return may_rent_stats(garment, kind) && StatRent::budget_of(kind.suit) > 0 &&
               !why_no_rent(garment, kind, id, today());
    };
    auto caption = [](const Value& garment, const Item&) {
        int64_t end = end_of_garment(garment);
        return end > 0 ? "เหลือ " + duration_text(end - today()) : "ไม่มีวันหมดอายุ";
    };
    auto why_not = [id](const Value& garment, const Item& kind) -> std::optional<TargetForm::Reason> {
        std::optional<NoRent> why = why_no_rent(garment, kind, id, today());
        return why ? std::optional(TargetForm::Reason{why->brief, why->whole}) : std::nullopt;
    };
    std::string lasts =
        length > 0 ? format(" · บัตรนี้ให้สเตตัส %s — ชุดต้องเหลือเวลานานกว่านั้น", duration_text(length)) : std::string();
    choose_target(game, {.title = "🎽 บัตรเช่าสเตตัส",
                         .card = card,
                         .about = "เลือกชุดแฟชั่นในกระเป๋าที่จะใส่สเตตัส" + lasts,
                         .fits = fits,
                         .if_none = "ไม่มีชุดแฟชั่นที่ใช้บัตรนี้ได้ในกระเป๋า — ชุดที่สวมอยู่ต้องถอดใส่กระเป๋าก่อน",
                         .use = [&game, card](BagSpot garment) { return deal_points(game, card, std::move(garment)); },
                         .why_not = why_not,
                         .caption = caption});
}

const ItemUse RENT{"x44:cstat", choose_garment};

// ---- and off again

Task<bool> release(GameHost& game, BagSpot card, BagSpot garment) {
    std::string question = format("ลบสเตตัสของ %s? เมื่อลบแล้วจะไม่สามารถกู้คืนได้", item_db().name_of(garment.item().id));
    auto show = [garment](Column& body) { add_item_head(body, garment.item()); };
    if (!co_await game.winl.sure(std::move(question), "ลบสเตตัส", show)) {
        co_return false;
    }
    game.part<CardOrders>().lay("csrel", card, garment);
    co_return true;
}

const ItemUse RELEASE{
    "x44:csrel", [](GameHost& game, const BagSpot& card) {
        choose_target(game,
                      {.title = "🧽 บัตรลบสเตตัส",
                       .card = card,
                       .about = "เลือกชุดที่จะลบสเตตัสเช่าออก (บัตรจะถูกใช้ 1 ใบ · ลบแล้วกู้คืนไม่ได้)",
                       .fits = [](const Value& garment, const Item&) { return has_rented_stats(garment); },
                       .if_none = "ไม่มีชุดที่มีสเตตัสเช่าในกระเป๋า — ชุดที่สวมอยู่ต้องถอดใส่กระเป๋าก่อน",
                       .use = [&game, card](BagSpot garment) { return release(game, card, std::move(garment)); }});
    }};

}  // namespace
}  // namespace velkor
