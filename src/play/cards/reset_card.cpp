// Potions that give points of stats back: one takes the same part of each, for the other the player chooses.
#include "core/answers.h"
#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "items/item_db.h"
#include "play/cards/card_orders.h"
#include "play/cards/card_tables.h"
#include "service/replies.h"
#include "style/sizes.h"
#include "windows/form.h"
#include "windows/item_actions.h"
#include "windows/item_controls.h"
#include "windows/list_row.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <memory>
#include <numeric>

namespace velkor {
namespace {

constexpr size_t STATS = 6;
using Stats = std::array<int64_t, STATS>;

int64_t sum(const Stats& stats) { return std::accumulate(stats.begin(), stats.end(), int64_t(0)); }

struct Reset {
    static constexpr int64_t ALL = 60000;

    BagSpot potion;
    int64_t amount = 0;
    bool chosen = false;  // by the player
    Stats now{}, less{};
    Ref<Dialog> dialog;

    int64_t left() const { return amount - sum(less); }
    void change(size_t stat, int64_t step) {
        less[stat] = std::clamp<int64_t>(less[stat] + std::min(step, left()), 0, now[stat]);
    }
    std::string after(size_t stat) const {
        int64_t total = sum(now);
        if (chosen) {
            return std::to_string(now[stat] - less[stat]);
        }
        if (amount >= total) {
            return "0";
        }
        double kept = 1 - double(amount) / double(std::max<int64_t>(1, total));
        return format("≈%d", int64_t(std::round(std::max(0.0, double(now[stat]) * kept))));
    }
};

// ---- the dialog

void add_stat(Column& body, const std::shared_ptr<Reset>& reset, size_t stat) {
    constexpr std::array NAMES{"พลัง (POW)", "แข็งแรง (STR)", "จิต (SPI)", "คล่องแคล่ว (DEX)", "ปัญญา (INT)", "อดทน (STA)"};
    constexpr float NUMBER = 40, RESULT = 60;
    auto& row = body.add<Row>(6);
    auto add = [&row](std::string text, Color color, float width) {
        auto& label = row.add(UiKit::label(std::move(text), Sizes::TEXT, color, true));
        label.set_least_size({width, 0});
        label.set_align(TextAlign::RIGHT);
        label.set_fit(Fit::FILL, Fit::CENTRE);
    };
    auto& name = row.add(UiKit::label(NAMES[stat], Sizes::SMALL, reset->now[stat] > 0 ? UiKit::INK : UiKit::DIM));
    name.set_share(1);
    name.set_fit(Fit::FILL, Fit::CENTRE);
    add(std::to_string(reset->now[stat]), {1, 1, 1}, NUMBER);
    if (reset->chosen) {
        for (int step : {-5, -1, 1, 5}) {
            auto press = [reset, stat, step] {
                reset->change(stat, step);
                reset->dialog->soon();
            };
            auto& button =
                row.add(UiKit::btn(format("%+d", step), press, BoxKind::BTN, Sizes::SMALL, Sizes::LOW_BUTTON));
            button.name = format("stat %d %+d", stat, step);
            button.set_least_size({Sizes::BUTTON, Sizes::LOW_BUTTON});
            button.set_disabled(reset->now[stat] == 0);
        }
        int64_t less = reset->less[stat];
        add(less > 0 ? format("−%d", less) : "0", "#ff9a8a"_color, NUMBER);
    }
    add("→ " + reset->after(stat), UiKit::GOLD, RESULT);
}

// It stays in view, since it changes with every press.
void add_sum(Column& head, const Reset& reset) {
    head.add(UiKit::label(format("เลือกแล้ว %d / %d", sum(reset.less), reset.amount), Sizes::NOTE, UiKit::GOLD, true));
}

void build(Column& body, const std::shared_ptr<Reset>& reset) {
    bool all = reset->amount >= Reset::ALL;
    std::string back = all ? "คืนแต้มสเตตัสทั้งหมด" : format("คืนแต้มสเตตัสได้สูงสุด %d แต้ม", reset->amount);
    add_item_head(body, reset->potion.item());
    add_hero(body,
             reset->chosen ? "เลือกค่าสเตตัสที่จะลดได้เอง"
             : all         ? "รีเซ็ตสเตตัสทั้งหมด"
                           : "ลดสเตตัสเฉลี่ยทุกค่าอัตโนมัติ",
             back + " · แต้มสกิลที่เรียนไว้จะถูกคืนทั้งหมดด้วย");
    for (size_t stat : {0, 1, 2, 3, 5, 4}) {
        add_stat(body, reset, stat);
    }
    add_text(body, "หลังรีเซ็ตให้แจกแต้มใหม่ที่หน้าต่างตัวละคร · สกิลต้องเรียน/อัปเลเวลใหม่", Sizes::LEAST, UiKit::DIM);
}

// Whether the dialog stays.
bool drink(GameHost& game, const Reset& reset) {
    if (reset.chosen && sum(reset.less) == 0) {
        game.notices.toast("เลือกค่าที่จะลดอย่างน้อย 1 แต้ม");
        return true;
    }
    send_card(game, "reset", reset.potion,
              {{"amount", reset.amount},
               {"itemType", reset.chosen ? Item::CHOSEN_RESET : Item::EVEN_RESET},
               {"stats", List(reset.less.begin(), reset.less.end())}});
    return false;
}

void open(GameHost& game, const BagSpot& potion) {
    auto reset = std::make_shared<Reset>(potion);
    reset->amount = as_integer(card_extra("cure", potion.item().id));
    if (reset->amount <= 0) {
        return game.notices.toast("อ่านข้อมูลน้ำยาไม่ได้");
    }
    reset->chosen = item_db().get_def(potion.item().id).type == Item::CHOSEN_RESET;
    for (size_t i = 0; i < STATS; ++i) {
        reset->now[i] = std::max<int64_t>(as_integer(at(list(game.own_character.me, "stats"), i)), 0);
    }
    std::function<void(Column&)> head;
    if (reset->chosen) {
        head = [reset](Column& to) { add_sum(to, *reset); };
    }
    reset->dialog = &game.winl.dialog({.name = "reset",
                                       .title = reset->chosen ? "🧪 น้ำยาลืมจิต" : "🧪 น้ำยาลบความจำ",
                                       .build = [reset](Column& body) { build(body, reset); },
                                       .head = std::move(head),
                                       .buttons = {{"ใช้น้ำยา", [&game, reset] { return drink(game, *reset); }}}});
}

const ItemUse POTION{"reset", open};

// ---- the answer

using enum Answer::Way;

constexpr Answer REFUSED[] = {
    {2, TOAST, "ไม่พบน้ำยาในกระเป๋า"},
    {3, TOAST, "กระเป๋าเต็ม"},
    {TOAST, "รีเซ็ตไม่สำเร็จ"},
};

class ResetAnswers {
public:
    explicit ResetAnswers(GameHost& game) : _game(game) {
        game.replies.x42.on(_life, "reset", this, &ResetAnswers::take);
    }

private:
    void take(const Value& m) {
        constexpr int64_t DONE = 1, ALSO_DONE = 4;
        int64_t code = integer(m, "fb");
        if (code != DONE && code != ALSO_DONE) {
            return say(_game.notices, REFUSED, code);
        }
        const Record& me = _game.own_character.me;
        int64_t points = integer(m, "stats");
        _game.notices.toast(
            format("รีเซ็ตสำเร็จ · คืนแต้มสเตตัส %s แต้มสกิล %s", with_commas(points), with_commas(integer(m, "skills"))));
        const List& less = list(m, "reset");
        List stats = list(me, "stats");
        for (size_t i = 0; i < std::min(stats.size(), less.size()); ++i) {
            stats[i] = std::max<int64_t>(as_integer(stats[i]) - as_integer(less[i]), 0);
        }
        _game.own_character.write({{"stats", std::move(stats)}, {"statPoint", integer(me, "statPoint") + points}});
    }

    GameHost& _game;
    Life _life;
};
const GamePart<ResetAnswers> MADE;

}  // namespace
}  // namespace velkor
