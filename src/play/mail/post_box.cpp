#include "play/mail/post_box.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "play/bag/parting.h"
#include "service/net.h"
#include "windows/kept_cell.h"
#include "windows/list_row.h"
#include "windows/paying.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <tuple>

namespace velkor {
namespace {

constexpr std::string_view SEE_THE_LETTERS = "ดูจดหมายก่อนลองอีกครั้ง";

const GamePart<PostBox> MADE;

using enum Answer::Way;
constexpr Answer REFUSED[] = {
    {1, TOAST, "ไม่พบตัวละครผู้รับ"},
    {2, TOAST, "ไม่พบผู้ส่ง"},
    {3, TOAST, "เงินไม่พอ (ค่าส่ง/เงินแนบ)"},
    {4, TOAST, "ไอเทมแนบไม่ถูกต้อง"},
    {5, TOAST, "ไอเทมนี้ส่งทางไปรษณีย์ไม่ได้"},
    {6, TOAST, "ค่าเก็บปลายทางไม่ถูกต้อง"},
    {7, TOAST, "ส่งหาตัวละครในไอดีเดียวกันไม่ได้"},
    {8, TOAST, "เลเวลยังไม่ถึงที่ส่งจดหมายได้"},
    {9, TOAST, "เงินแนบมากเกินกำหนด"},
    {10, TOAST, "รอสักครู่ก่อนส่งฉบับถัดไป"},
    {11, TOAST, "ไม่พบจดหมาย"},
    {12, TOAST, "รับไอเทมไปแล้ว"},
    {13, TOAST, "รับเงินไปแล้ว"},
    {14, TOAST, "ช่องเก็บของไม่พอ"},
    {19, TOAST, "ต้องเปิดตู้ไปรษณีย์ก่อน (คุยกับตู้ไปรษณีย์ หรือใช้บัตรเปิดตู้)"},
    {TOAST, "%s (%d)"},
};

// `failed` is for a reason without a name.
void say_result(Notices& notices, int64_t result, std::string_view done, std::string_view failed) {
    result == 0 ? notices.toast(std::string(done)) : say(notices, REFUSED, result, failed);
}

// Some servers write 0 and 1.
bool is_set(const Value& flag) { return as_truth(flag) || as_integer(flag) != 0; }

std::string key_in(const Value& m) { return value_text(at(m, "id")); }

// The answer may write the letter's number as a text, or the other way round.
Task<std::optional<Value>> ask_about(const Letter& letter, Record command, std::string answer) {
    set(command, "id", letter.id);
    return ask(std::move(command), std::move(answer),
               [key = letter.key()](const Value& m) { return key_in(m) == key; });
}

}  // namespace

Letter Letter::from_post(const Value& post) {
    Letter letter{.id = keep(at(post, "id")),
                  .title = std::string(engine::text(post, "title")),
                  .from = std::string(engine::text(post, "fromName")),
                  .text = std::string(engine::text(post, "text")),
                  .sent = integer(post, "sent"),
                  .state = integer(post, "state"),
                  .money = std::max<int64_t>(0, integer(post, "money")),
                  .charge = std::max<int64_t>(0, integer(post, "charge")),
                  .kind = integer(post, "cls"),
                  .item_taken = is_set(at(post, "itemTaken")),
                  .money_taken = is_set(at(post, "moneyTaken"))};
    if (at(post, "item").is_object()) {
        letter.item = OwnedItem::from(at(post, "item"));
    }
    return letter;
}

std::string Letter::key() const { return value_text(id); }

PostBox::PostBox(GameHost& game) : _game(game) {
    auto on = [&](const char* type, void (PostBox::*handler)(const Value&)) {
        game.dispatcher.on(_life, type, [this, handler](const Value& m) {
            (this->*handler)(m);
            changed();
        });
    };
    on("postBoxFb", &PostBox::take_box);
    on("postData", &PostBox::take_letter);
    on("postTakeFb", &PostBox::take_what_was_in);
    on("postReturnFb", &PostBox::take_return);
    on("postSendFb", &PostBox::take_sending);
    game.dispatcher.on(_life, "postInfo", [this](const Value& m) {
        _has_come |= integer(m, "all") <= 0;
        changed();
    });
    game.dispatcher.on(_life, "postDelFb", [this](const Value& m) {
        _letters.erase(key_in(m));
        changed();
    });
    game.dispatcher.on(_life, "postNew", [this](const Value&) {
        _game.notices.say_sys("📬 มีจดหมายใหม่ — เปิดตู้ไปรษณีย์เพื่ออ่าน");
        news();
    });
    game.own_character.replaced.connect(_life, [this] { forget(); });
}

void PostBox::forget() {
    _is_open = _has_come = false;
    _letters.clear();
    _seen_back.clear();
    draft = {.number = draft.number + 1};
    _unanswered.reset();
    changed();
}

// ---- the box

void PostBox::open_at(int64_t number) {
    constexpr int64_t LOW = 65535;
    net().send({{"c", "postBoxOpen"}, {"mid", number & LOW}, {"sid", number >> 16 & LOW}});
}

void PostBox::open_by(const BagSpot& card) {
    if (std::optional<BagCell> cell = card.cell()) {
        spend(_game, card, {{"c", "postBoxCard"}, {"x", cell->x}, {"y", cell->y}}, "postBoxFb");
    }
}

void PostBox::leave() {
    if (std::exchange(_is_open, false)) {
        net().send({{"c", "postBoxClose"}});
        changed();
    }
}

void PostBox::take_box(const Value& m) {
    constexpr int64_t OPEN = 1, NO_CARD = 2;
    int64_t result = integer(m, "fb");
    _is_open = result == OPEN;
    if (_is_open) {
        return;
    }
    _game.notices.toast(!truth(m, "card")   ? "เปิดตู้ไปรษณีย์ไม่สำเร็จ (อยู่ไกลตู้เกินไป?)"
                        : result == NO_CARD ? "ไม่มีบัตรเปิดตู้ไปรษณีย์"
                                            : "ใช้บัตรเปิดตู้ไปรษณีย์ไม่สำเร็จ");
}

// ---- letters

// Those that are known stay to be read until the new ones have come, each in a message of its own.
void PostBox::fetch() {
    _come.emplace();
    net().send({{"c", "postGet"}});
}

void PostBox::take_letter(const Value& m) {
    _has_come = true;
    const Value& post = at(m, "post");
    std::string key = key_in(post);
    int64_t rows = integer(m, "rows", 1);
    bool is_none = !post.is_object() || at(post, "id").is_null() || key == "0" || rows <= 0;
    if (!is_none) {
        Letter letter = Letter::from_post(post);
        letter.back_was_seen = _seen_back.contains(key);
        _letters[key] = std::move(letter);
    }
    if (_come && !is_none) {
        _come->insert(key);
    }
    if (_come && (is_none || int64_t(_come->size()) >= rows)) {
        std::erase_if(_letters, [this](const auto& known) { return !_come->contains(known.first); });
        _come.reset();
    }
}

std::vector<const Letter*> PostBox::letters() const {
    constexpr int64_t HIDDEN[] = {2, 3};
    std::vector<const Letter*> all;
    for (const auto& [key, letter] : _letters) {
        if (std::ranges::find(HIDDEN, letter.state) == std::end(HIDDEN)) {
            all.push_back(&letter);
        }
    }
    std::ranges::sort(all, std::greater(), [](const Letter* one) { return std::pair(one->sent, one->key()); });
    return all;
}

const Letter* PostBox::letter(const std::string& key) const {
    auto found = _letters.find(key);
    return found == _letters.end() ? nullptr : &found->second;
}

void PostBox::read(const std::string& key) {
    auto found = _letters.find(key);
    if (found == _letters.end() || !found->second.is_new()) {
        return;
    }
    Letter& letter = found->second;
    net().send({{"c", "postOpen"}, {"id", letter.id}});
    if (letter.state == Letter::CAME_BACK) {
        letter.back_was_seen = true;
        _seen_back.insert(key);
    } else {
        letter.state = Letter::READ;
    }
}

// Of a letter that has to be paid for, the money is taken once the item was.
Task<> PostBox::take(std::string key) {
    const Letter* from = letter(key);
    if (!from || !from->holds_something()) {
        co_return;
    }
    if (!_is_open) {
        _game.notices.toast("ต้องเปิดตู้ไปรษณีย์ (คุยกับตู้ไปรษณีย์ หรือใช้บัตรเปิดตู้) ก่อนรับของ");
        co_return;
    }
    bool money = from->has_money() && from->to_pay() == 0;
    Record command{{"c", "postTake"}, {"id", nullptr}, {"item", from->has_item()}, {"money", money}};
    if (!co_await ask_about(*from, std::move(command), "postTakeFb")) {
        say_no_answer(_game);
    }
}

// An answer that was lost on the way is made up for by the refusal that follows.
void PostBox::take_what_was_in(const Value& m) {
    constexpr int64_t ITEM_IS_TAKEN = 12, MONEY_IS_TAKEN = 13;
    int64_t result = integer(m, "res", -1);
    if (auto found = _letters.find(key_in(m)); found != _letters.end()) {
        found->second.item_taken |= result == ITEM_IS_TAKEN || (result == 0 && truth(m, "item"));
        found->second.money_taken |= result == MONEY_IS_TAKEN || (result == 0 && truth(m, "money"));
    }
    say_result(_game.notices, result, "รับของจากจดหมายแล้ว", "รับของไม่สำเร็จ");
}

Task<> PostBox::send_back(std::string key) {
    const Letter* one = letter(key);
    if (one && !co_await ask_about(*one, {{"c", "postReturn"}}, "postReturnFb")) {
        say_no_answer(_game, SEE_THE_LETTERS);
    }
}

void PostBox::take_return(const Value& m) {
    int64_t result = integer(m, "res", -1);
    if (result == 0) {
        _letters.erase(key_in(m));
    }
    say_result(_game.notices, result, "ตีกลับจดหมายแล้ว", "ตีกลับไม่สำเร็จ");
}

Task<> PostBox::destroy(std::string key) {
    const Letter* one = letter(key);
    if (one && !co_await ask_about(*one, {{"c", "postDelete"}}, "postDelFb")) {
        say_no_answer(_game, SEE_THE_LETTERS);
    }
}

// ---- writing

int64_t PostBox::Draft::sum() const { return std::max<int64_t>(0, whole_number(replaced(trimmed(money), ",", ""))); }

bool PostBox::Draft::is_like(const Draft& o) const {
    return std::tie(to, title, text, money, count) == std::tie(o.to, o.title, o.text, o.money, o.count) &&
           thing.item().id == o.thing.item().id;
}

void PostBox::attach(const BagSpot& thing) {
    if (thing && may_part(_game, thing)) {
        draft.thing = thing;
        draft.count = std::max<int64_t>(1, thing.item().n);
        changed();
    }
}

OwnedItem PostBox::attached() const {
    std::optional<BagCell> cell = draft.count > 0 ? draft.thing.cell() : std::nullopt;
    OwnedItem item = cell ? draft.thing.item() : OwnedItem();
    if (cell) {
        item.n = std::min(draft.count, std::max<int64_t>(1, _game.bag.item(*cell).n));
    }
    return item;
}

bool PostBox::can_be_sent() const {
    const char* missing = !_is_open                   ? "ต้องเปิดตู้ไปรษณีย์ก่อนส่ง (คุยกับตู้ไปรษณีย์ หรือใช้บัตรเปิดตู้)"
                          : trimmed(draft.to).empty() ? "ใส่ชื่อผู้รับ"
                          : trimmed(draft.title).empty() || trimmed(draft.text).empty() ? "ใส่หัวเรื่องและข้อความ"
                          : draft.sum() > _game.bag.money()                             ? "เงินไม่พอ"
                                                                                        : nullptr;
    if (missing) {
        _game.notices.toast(missing);
    }
    return !missing;
}

Task<bool> PostBox::wants_to_send_it_again() const {
    auto show = [money = _game.bag.money()](Column& body) {
        add_text(body, "ครั้งก่อนเซิร์ฟเวอร์ไม่ได้ตอบ จดหมายอาจไปถึงแล้ว ดูเงินและไอเทมในกระเป๋าก่อน");
        add_text(body, format("เงินตอนนี้ %s", with_commas(money)));
    };
    return _game.winl.sure("ส่งจดหมายฉบับนี้อีกครั้ง?", "ส่งอีกครั้ง", show);
}

Task<> PostBox::send() {
    if (!can_be_sent()) {
        co_return;
    }
    if (_unanswered && draft.is_like(*_unanswered) && !co_await wants_to_send_it_again()) {
        co_return;
    }
    Value thing;
    if (draft.count > 0) {
        std::optional<BagCell> cell = draft.thing.cell();
        if (!cell) {
            draft.thing = {};
            draft.count = 0;
            _game.notices.toast("ไอเทมที่แนบไม่อยู่ในกระเป๋าแล้ว");
            changed();
            co_return;
        }
        if (!may_move(_game, draft.thing)) {
            co_return;
        }
        OwnedItem item = attached();
        thing = {{"x", cell->x}, {"y", cell->y}, {"n", item.n}, {"id", item.id.pair()}};
    }
    _unanswered = draft;
    if (!co_await ask({{"c", "postSend"},
                       {"to", trimmed(draft.to)},
                       {"title", trimmed(draft.title)},
                       {"text", draft.text},
                       {"money", draft.sum()},
                       {"item", std::move(thing)}},
                      "postSendFb")) {
        say_no_answer(_game);
    }
}

void PostBox::take_sending(const Value& m) {
    int64_t result = integer(m, "res", -1);
    bool is_about_this = !_unanswered || draft.is_like(*_unanswered);
    if (result == 0 && is_about_this) {
        draft = {.number = draft.number + 1};
    }
    _unanswered.reset();
    say_result(_game.notices, result, "ส่งจดหมายแล้ว", "ส่งจดหมายไม่สำเร็จ");
}

}  // namespace velkor
