#include "play/pets/pet_auto.h"

#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/patience.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "play/pets/food_amount.h"
#include "play/pets/pet_care.h"
#include "service/net.h"
#include "service/server_time.h"
#include "windows/choose_item.h"
#include "windows/kept_cell.h"
#include "world/actors.h"
#include "world/pets.h"
#include "world/world.h"

#include <algorithm>
#include <cmath>

namespace velkor {
namespace {

const GamePart<PetAuto> MADE;

constexpr double TENTHS = 10;  // the server counts in them
constexpr double ALL_BUT_FULL = 99.5;
constexpr std::string_view BY_ITSELF = "auto", IN_CARD = "card", BY_HAND = "manual";

std::string name_of(Id food) { return std::string(item_db().name_of(food)); }

}  // namespace

PetAuto::PetAuto(GameHost& game) : _game(game), _care(game.part<PetCare>()) {
    notes.load();
    game.dispatcher.watch(_life, "petFull", this, &PetAuto::measure);
    game.dispatcher.watch(_life, "petFail", this, &PetAuto::take_refusal);
    game.dispatcher.watch(_life, "petFoodFb", this, &PetAuto::take_answer);
    game.dispatcher.watch(_life, "petMe", [this](const Value&) { come_out(); });
    game.dispatcher.watch(_life, "petGone", [this](const Value&) { _goes_on = false; });
    game.own_character.replaced.connect(_life, [this] {
        _request.reset();
        _in_card.reset();
        _samples.clear();
        end_series();
    });
    _life.start(keep_watch());
}

void PetAuto::toggle(bool on) {
    notes.on = on;
    _rest_until = 0;
    end_series();
    _warned_of_none = _warned_of_few = false;
    notes.save();
    _game.notices.toast(on ? format("เปิดให้อาหารสัตว์เลี้ยงอัตโนมัติ (ต่ำกว่า %d%%)", notes.pct) : "ปิดให้อาหารสัตว์เลี้ยงอัตโนมัติ");
    look_after();
}

void PetAuto::feed_now() {
    if (!_care.pet()) {
        return _game.notices.toast("เรียกสัตว์เลี้ยงออกมาก่อน (หรือกดให้อาหารที่บัตรในหน้าสัตว์เลี้ยง)");
    }
    if (_request) {
        return;
    }
    _in_a_row = 0;
    double full = _care.fullness();
    if (full >= ALL_BUT_FULL) {
        return _game.notices.toast("สัตว์เลี้ยงอิ่มเต็มแล้ว");
    }
    feed(full, true, find_card(), std::string(BY_HAND));
}

// ---- watching

Task<> PetAuto::keep_watch() {
    constexpr double PAUSE = 0.5;
    while (true) {
        co_await seconds(PAUSE);
        look_after();
    }
}

void PetAuto::look_after() {
    constexpr double AFTER_A_SERIES = 60;
    World* world = _game.now.shown();
    if (world && _request && awake_time() >= _request->until) {
        give_up_waiting();
    }
    if (!notes.on) {
        return say_status("ปิดอยู่");
    }
    if (!world || _request || now() < _rest_until) {
        return;
    }
    if (world->actors.dead()) {
        return say_status("ตัวละครล้มอยู่ — รอ");
    }
    if (_in_card) {
        return look_after_card();
    }
    if (!_care.pet()) {
        end_series();
        return say_status("ยังไม่ได้เรียกสัตว์เลี้ยง");
    }
    double full = _care.fullness();
    bool hungry = full < notes.pct;
    if (!hungry && !_goes_on) {
        _in_a_row = 0;
        return say_status(format("อิ่ม %d%% · จะให้อาหารเมื่อต่ำกว่า %d%%", int(full), notes.pct));
    }
    if (_in_a_row >= MOST_IN_A_ROW) {
        end_series();
        return rest(AFTER_A_SERIES);
    }
    feed(full, hungry, find_card(), std::string(BY_ITSELF));
}

void PetAuto::rest(double seconds) { _rest_until = now() + seconds; }

void PetAuto::end_series() {
    _in_a_row = 0;
    _goes_on = false;
}

void PetAuto::say_status(std::string status) { _status = std::move(status); }

void PetAuto::set_quiet(bool quiet) {
    if (_game.now.world) {
        _game.now.world->pets.pet_feed_quiet = quiet;
    }
}

// ---- in its card

void PetAuto::take_refusal(const Value& m) {
    constexpr int64_t TOO_HUNGRY = 4;
    bool can_help = notes.on && notes.card_feed && _care.card.cell(BagSpot::Same::KIND);
    if (integer(m, "fb") != TOO_HUNGRY || !can_help) {
        return;
    }
    _in_card = InCard{_care.card};
    _rest_until = 0;
    _in_a_row = 0;
    _game.notices.say_sys("🍖 สัตว์เลี้ยงหิวจนเรียกไม่ออก — ให้อาหารที่บัตรอัตโนมัติ");
}

bool PetAuto::is_full_enough(double full) const {
    constexpr int MORE = 10;  // it shall not be hungry again at once
    return full >= std::max(target(), notes.pct + MORE);
}

void PetAuto::look_after_card() {
    if (!_in_card->card.cell(BagSpot::Same::KIND)) {
        return _in_card.reset();
    }
    bool has_eaten = _in_card->portions > 0;
    if (has_eaten && (is_full_enough(_in_card->full) || _in_card->portions >= MOST_IN_A_ROW)) {
        return leave_card();
    }
    feed(_in_card->full, true, _in_card->card, std::string(IN_CARD));
}

void PetAuto::leave_card() {
    constexpr double PAUSE = 3, TO_CALL = 1.2;
    BagSpot card = std::exchange(_in_card, std::nullopt)->card;
    end_series();
    if (!notes.recall || _care.pet() || !card.cell(BagSpot::Same::KIND)) {
        return;
    }
    rest(PAUSE);
    after(_life, TO_CALL, [this, card] { call_out(card); });
}

void PetAuto::call_out(const BagSpot& card) {
    if (_game.now.shown() && !_care.pet()) {
        _care.use_card(card);
    }
}

void PetAuto::come_out() {
    _samples.clear();
    if (std::exchange(_in_card, std::nullopt)) {
        _game.notices.say_sys("🍖 เรียกสัตว์เลี้ยงออกมาแล้วหลังให้อาหารที่บัตร");
    }
}

// ---- a meal

// The one from which the pet came, the only one, or that which the player chose.
std::optional<BagSpot> PetAuto::find_card() const {
    std::optional<BagSpot> only = _care.only_card();
    if (only || !notes.card) {
        return only;
    }
    std::vector<BagSpot> cards = spots_of(_game.bag, Item::PET_CARD);
    std::erase_if(cards,
                  [this](const BagSpot& spot) { return notes.card->kind && spot.item().id != notes.card->kind; });
    auto there = std::ranges::find(cards, notes.card->cell, [](const BagSpot& spot) { return *spot.cell(); });
    if (there != cards.end()) {
        return *there;
    }
    return cards.size() == 1 ? std::optional(cards.front()) : std::nullopt;
}

void PetAuto::feed(double full, bool hungry, const std::optional<BagSpot>& card, const std::string& how) {
    constexpr double PATIENCE = 6, WITHOUT_CARD = 5;
    std::optional<BagCell> to = card ? card->cell(BagSpot::Same::KIND) : std::nullopt;
    if (!to) {
        rest(WITHOUT_CARD);
        return say_status("มีบัตรสัตว์เลี้ยงหลายใบ — เลือกบัตรในหน้าตั้งค่า");
    }
    std::optional<BagSpot> food = pick(full, hungry);
    if (!food) {
        return find_no_food(full);
    }
    BagCell from = *food->cell();
    int64_t type = _care.pet() && how != IN_CARD ? integer(*_care.pet(), "type") : PetCare::pet_in(card->item().id);
    if (!net().send({{"c", "petFood"}, {"cx", to->x}, {"cy", to->y}, {"type", type}, {"x", from.x}, {"y", from.y}})) {
        return;
    }
    _warned_of_none = false;
    count_foods();
    bool measured = how == BY_ITSELF || (how == IN_CARD && _in_card->portions > 0);
    Id id = food->item().id;
    _request = Request{awake_time() + PATIENCE, id, name_of(id), measured ? full : -1, how};
    set_quiet(true);
    say_status(format("กำลังให้ %s…", _request->name));
}

void PetAuto::find_no_food(double full) {
    constexpr double PAUSE = 10;
    _goes_on = false;
    rest(PAUSE);
    if (foods().empty()) {
        say_status("อาหารสัตว์เลี้ยงหมด");
        if (!std::exchange(_warned_of_none, true)) {
            _game.notices.say_sys("🍖 อาหารสัตว์เลี้ยงหมดแล้ว — ระบบให้อาหารอัตโนมัติรออาหารใหม่");
        }
    } else if (notes.food) {
        say_status(format("ไม่มี %s ในกระเป๋า", name_of(notes.food)));
    } else {
        say_status(format("อิ่ม %d%% — ให้เพิ่มแล้วอาหารจะเกิน 100%% (ข้ามไว้กันเสียของ)", full));
    }
}

void PetAuto::count_foods() {
    int64_t left = food_count();
    if (left > notes.warn) {
        _warned_of_few = false;
    } else if (notes.warn > 0 && !std::exchange(_warned_of_few, true)) {
        _game.notices.say_sys(format("🍖 อาหารสัตว์เลี้ยงเหลือ %d ชิ้น", left));
    }
}

// ---- what the server answers

void PetAuto::take_answer(const Value& m) {
    enum Answer { FED, FED_TOO, FULL, WRONG_FOOD };
    constexpr double AFTER_A_MEAL = 1.2, WHEN_FULL = 60, FOR_ANOTHER_FOOD = 1.5, REFUSED = 600, OTHERWISE = 30;
    std::optional<Request> meal = std::exchange(_request, std::nullopt);
    if (!meal) {
        return;
    }
    set_quiet(false);
    int64_t answer = integer(m, "fb");
    if (answer == FED || answer == FED_TOO) {
        rest(AFTER_A_MEAL);
        take_meal(*meal, double(integer(m, "full")) / TENTHS);
    } else if (answer == FULL) {
        _goes_on = false;
        rest(WHEN_FULL);
        if (_in_card) {
            leave_card();
        }
    } else if (answer == WRONG_FOOD) {
        _refused[meal->food] = now() + REFUSED;
        rest(FOR_ANOTHER_FOOD);
        _game.notices.say_sys(format("🍖 %s ใช้กับสัตว์เลี้ยงตัวนี้ไม่ได้ — ข้ามอาหารนี้", meal->name));
    } else {
        rest(OTHERWISE);
    }
}

void PetAuto::take_meal(const Request& meal, double full) {
    std::string key = meal.food.key();
    if (meal.before >= 0 && full < ALL_BUT_FULL && full > meal.before) {
        set(notes.learned, key, std::lround(full - meal.before));
    }
    FeedingNotes::Day& today = notes.day();
    ++today.meals;
    set(today.used, key, integer(today.used, key) + 1);
    notes.log.push_front({server_time(), meal.name, meal.before, full, meal.how});
    notes.log.resize(std::min(notes.log.size(), FeedingNotes::MOST_MEALS));
    ++_in_a_row;
    if (_in_card) {
        _in_card->full = full;
        ++_in_card->portions;
    }
    _goes_on = target() > 0 && full < target() && _in_a_row < MOST_IN_A_ROW;
    if (notes.notify) {
        std::string before = meal.before < 0 ? "?" : format("%d%%", meal.before);
        _game.notices.say_sys(format("🍖 ให้อาหารอัตโนมัติ: %s · อิ่ม %s → %d%%", meal.name, before, full));
    }
    notes.save();
}

void PetAuto::give_up_waiting() {
    constexpr double PAUSE = 45;
    _request.reset();
    set_quiet(false);
    _goes_on = false;
    rest(PAUSE);
    if (_in_card) {
        leave_card();
    }
}

// ---- food

std::vector<BagSpot> PetAuto::foods() const {
    std::vector<BagSpot> foods = spots_of(_game.bag, Item::PET_FOOD);
    std::erase_if(foods, [this](const BagSpot& food) { return is_kept(_game, food); });
    return foods;
}

int64_t PetAuto::food_count() const {
    int64_t count = 0;
    for (const BagSpot& food : foods()) {
        count += std::max<int64_t>(1, food.item().n);
    }
    return count;
}

int PetAuto::amount(Id food) const {
    if (int64_t learned = integer(notes.learned, food.key()); learned > 0) {
        return int(learned);
    }
    std::string_view description = text(tables().record("data/itemdesc.json"), food.key());
    std::optional<int> written = percent_in_name(item_db().name_of(food));
    return written ? *written : percent_in_description(description).value_or(-1);
}

bool PetAuto::limited(Id food) { return contains(item_db().name_of(food), "วัน"); }

std::optional<BagSpot> PetAuto::pick(double full, bool hungry) const {
    constexpr double ASSUMED = 20, EXPIRES = 1000, UNKNOWN = 500;
    std::optional<BagSpot> best;
    double best_score = 0;
    for (const BagSpot& food : foods()) {
        Id id = food.item().id;
        auto refused = _refused.find(id);
        if ((refused != _refused.end() && refused->second > now()) || (notes.food && notes.food != id)) {
            continue;
        }
        if (notes.food) {
            return food;
        }
        int known = amount(id);
        double fills = known > 0 ? known : ASSUMED, wasted = std::max(0.0, full + fills - 100);
        if (notes.waste && !hungry && wasted > 0.5) {
            continue;
        }
        double score = wasted > 0 ? 200 - 4 * wasted : 100 + fills;
        score += (notes.limited && limited(id) ? EXPIRES : 0) - (known > 0 ? 0 : UNKNOWN);
        if (!best || score > best_score) {
            best = food;
            best_score = score;
        }
    }
    return best;
}

// ---- how fast it gets hungry

void PetAuto::measure(const Value& m) {
    constexpr size_t MOST = 24;
    _samples.push_back({now(), double(integer(m, "full"))});
    if (_samples.size() > MOST) {
        _samples.pop_front();
    }
}

double PetAuto::rate_h() const {
    constexpr double HOUR = 3600, LEAST = 60;
    double lost = 0, time = 0;
    for (size_t i = 1; i < _samples.size(); ++i) {
        double drop = _samples[i - 1].full - _samples[i].full, took = _samples[i].time - _samples[i - 1].time;
        if (drop > 0 && took > 0 && took < HOUR) {
            lost += drop;
            time += took;
        }
    }
    return time > LEAST ? lost / TENTHS / (time / HOUR) : -1;
}

}  // namespace velkor
