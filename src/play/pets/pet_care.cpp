#include "play/pets/pet_care.h"

#include "core/answers.h"
#include "core/ask.h"
#include "core/bag.h"
#include "core/current_world.h"
#include "core/notices.h"
#include "core/own_character.h"
#include "core/service_answers.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "items/item_db.h"
#include "service/net.h"
#include "windows/choose_item.h"
#include "windows/game_deed.h"
#include "windows/kept_cell.h"
#include "windows/paying.h"
#include "windows/used_up.h"
#include "windows/win_layer.h"
#include "world/drops.h"
#include "world/pets.h"
#include "world/world.h"

#include <algorithm>

namespace velkor {
namespace {

const GamePart<PetCare> MADE;

using enum Answer::Way;

constexpr std::string_view NO_CARD = "ไม่มีบัตรสัตว์เลี้ยงในกระเป๋า";
constexpr char WHOM_TO_FEED[] = "ให้อาหารสัตว์เลี้ยงตัวไหน";

constexpr Answer DRESSED[] = {
    {0, TOAST, "ใส่อุปกรณ์สัตว์เลี้ยงไม่สำเร็จ"},
    {2, TOAST, "อุปกรณ์นี้ไม่ตรงกับช่องของสัตว์เลี้ยง"},
    {3, TOAST, "ไอเทมนี้ไม่ใช่อุปกรณ์สัตว์เลี้ยง"},
    {TOAST, "ใส่/ถอดอุปกรณ์สัตว์เลี้ยงไม่สำเร็จ (%d)"},
};

// Which sort of pet is in a card: it decides what that eats. All others are the first.
constexpr std::pair<Id, int> PETS_IN_CARDS[] = {{{142, 188}, 3}, {{143, 60}, 4},   {{143, 62}, 5},
                                                {{143, 171}, 9}, {{143, 172}, 10}, {{143, 173}, 11}};

}  // namespace

PetCare::PetCare(GameHost& game) : _game(game) {
    game.own_character.replaced.connect(_life, [this] { card = {}; });
    game.own_character.anew.connect(_life, [this] { _was_out = false; });
    net().ended.connect(_life, [this] { _was_out = _was_out || pet(); });
    game.now.entered.connect(_life, [this](double) { _life.start(call_again()); });
    game.service_answers.pick_refused.connect(_life, [this](int64_t code, bool& kept) { kept |= keeps_refusal(code); });
    game.dispatcher.on(_life, "petSlot", this, &PetCare::take_dressing);
    game.dispatcher.on(_life, "petSkAct", this, &PetCare::take_skills);
}

bool PetCare::keeps_refusal(int64_t code) {
    constexpr int64_t BAG_FULL = 2;
    constexpr double PAUSE = 60;
    const World* world = _game.now.shown();
    if (!world || !world->drops.asked_for_pet()) {
        return false;
    }
    return code != BAG_FULL || now() - std::exchange(_found_full, now()) < PAUSE;
}

// ---- the pet that is out

// With the line the server may have put it away, or it doesn't say again that it is out.
Task<> PetCare::call_again() {
    constexpr double TO_BE_TOLD = 2;
    co_await seconds(TO_BE_TOLD);
    if (!_game.now.shown() || !std::exchange(_was_out, false) || pet()) {
        co_return;
    }
    if (std::optional<BagSpot> from = only_card()) {
        use_card(*from);
    }
}

const Record* PetCare::pet() const {
    const World* world = _game.now.shown();
    return world && !world->pets.my_pet.empty() ? &world->pets.my_pet : nullptr;
}

double PetCare::fullness() const {
    constexpr double TENTHS = 10;  // the server counts in them
    const World* world = _game.now.shown();
    return world ? std::clamp(double(world->pets.pet_full) / TENTHS, 0.0, 100.0) : 0;
}

std::vector<PetCare::Skill> PetCare::skills_of(const Record& pet) {
    std::vector<Skill> skills;
    for (const Value& known : list(pet, "skills")) {
        if (Id id = Id::from(at(known, size_t(0)))) {
            skills.push_back({id, as_integer(at(known, 1)) + 1});
        }
    }
    return skills;
}

int PetCare::slots_of(const Record& pet) { return int(std::clamp<int64_t>(integer(pet, "maxSlot", 1), 1, 2)); }

std::string PetCare::skill_name(Id skill) const {
    std::string_view name = text(at(_game.tables.skill_tab(), skill.key()), "n");
    if (name.empty()) {
        return format("สกิล %d/%d", skill.main, skill.sub);
    }
    for (std::string_view prefix : {"PET ", "PET"}) {
        if (name.starts_with(prefix)) {
            name.remove_prefix(prefix.size());
            break;
        }
    }
    return std::string(name);
}

bool PetCare::came_from(const BagSpot& which) const {
    bool is_card = item_db().get_def(which.item().id).type == Item::PET_CARD;
    std::optional<BagCell> known = card.cell(BagSpot::Same::KIND);
    return pet() && is_card && (!known || known == which.cell(BagSpot::Same::KIND));
}

std::optional<BagSpot> PetCare::only_card() const {
    if (card.cell(BagSpot::Same::KIND)) {
        return card;
    }
    std::vector<BagSpot> cards = spots_of(_game.bag, Item::PET_CARD);
    return cards.size() == 1 ? std::optional(cards.front()) : std::nullopt;
}

bool PetCare::is_out_or_say() {
    if (!pet()) {
        _game.notices.toast("เรียกสัตว์เลี้ยงออกมาก่อน");
    }
    return pet();
}

void PetCare::use_card(const BagSpot& which) {
    if (pet()) {
        return put_away();
    }
    if (std::optional<BagCell> cell = which.cell(BagSpot::Same::KIND)) {
        card = which;
        net().send({{"c", "petUse"}, {"x", cell->x}, {"y", cell->y}});
    }
}

void PetCare::put_away() {
    if (const Record* out = pet()) {
        net().send({{"c", "petUnuse"}, {"guid", at(*out, "guid")}, {"dbnum", integer(*out, "dbnum")}});
    }
}

// ---- food

int64_t PetCare::pet_in(Id card) {
    auto found = std::ranges::find(PETS_IN_CARDS, card, &std::pair<Id, int>::first);
    return found == std::end(PETS_IN_CARDS) ? 0 : found->second;
}

Task<> PetCare::feed() {
    std::optional<BagSpot> which = co_await choose_card(WHOM_TO_FEED, pet() ? "ไม่พบบัตรสัตว์เลี้ยงในกระเป๋า" : NO_CARD);
    if (which) {
        co_await feed_in(*which);
    }
}

Task<std::optional<BagSpot>> PetCare::choose_card(std::string question, std::string_view if_none) {
    if (pet() && card.cell(BagSpot::Same::KIND)) {
        co_return card;
    }
    std::vector<BagSpot> cards = spots_of(_game.bag, Item::PET_CARD);
    if (cards.empty()) {
        _game.notices.toast(std::string(if_none));
        co_return std::nullopt;
    }
    co_return co_await choose_if_several(_game, std::move(question), std::move(cards));
}

Task<> PetCare::feed_in(BagSpot which) {
    std::vector<BagSpot> foods = spots_of(_game.bag, Item::PET_FOOD);
    if (foods.empty()) {
        _game.notices.toast("ไม่มีอาหารสัตว์เลี้ยงในกระเป๋า");
        co_return;
    }
    if (std::optional<BagSpot> food = co_await choose_if_several(_game, "เลือกอาหาร", std::move(foods))) {
        co_await give(which, *food);
    }
}

Task<> PetCare::feed_with(BagSpot food) {
    if (std::optional<BagSpot> which = co_await choose_card(WHOM_TO_FEED, NO_CARD)) {
        co_await give(*which, food);
    }
}

Task<> PetCare::give(BagSpot which, BagSpot food) {
    std::optional<BagCell> from = food.cell(), to = which.cell(BagSpot::Same::KIND);
    if (!from || !to || !may_move(_game, food)) {
        co_return;
    }
    card = which;
    int64_t type = pet() ? integer(*pet(), "type") : pet_in(which.item().id);
    Record command{{"c", "petFood"}, {"cx", to->x}, {"cy", to->y}, {"type", type}, {"x", from->x}, {"y", from->y}};
    if (!co_await ask(std::move(command), "petFoodFb")) {
        say_no_answer(_game);
    }
}

// ---- skills

Task<> PetCare::learn() {
    std::vector<BagSpot> lessons = spots_of(_game.bag, Item::PET_LESSON);
    if (lessons.empty()) {
        _game.notices.toast("ไม่มีบัตรสกิลสัตว์เลี้ยงในกระเป๋า");
        co_return;
    }
    std::optional<BagSpot> lesson = co_await choose_item(_game, "เลือกบัตรสกิล", std::move(lessons));
    if (lesson) {
        co_await teach(*lesson);
    }
}

Task<> PetCare::teach(BagSpot lesson) {
    std::optional<BagCell> cell = lesson.cell();
    if (!cell || !is_out_or_say()) {
        co_return;
    }
    co_await spend_and_hear(_game, lesson, {{"c", "petLearn"}, {"x", cell->x}, {"y", cell->y}}, "petLearnFb");
}

Task<> PetCare::choose_skill(int slot) {
    std::vector<Skill> skills = pet() ? skills_of(*pet()) : std::vector<Skill>();
    if (skills.empty()) {
        _game.notices.toast("สัตว์เลี้ยงยังไม่มีสกิล — ใช้บัตรสกิลสัตว์เลี้ยงเพื่อเรียน");
        co_return;
    }
    std::vector<WinLayer::PickRow> rows;
    rows.reserve(skills.size() + 1);
    for (const Skill& skill : skills) {
        rows.push_back({skill_name(skill.id) + format(" Lv.%d", skill.level)});
    }
    rows.push_back({"— ไม่ใช้สกิล —"});
    std::optional<size_t> chosen = co_await _game.winl.pick(format("ช่องสกิล %d", slot + 1), std::move(rows));
    if (!chosen) {
        co_return;
    }
    Record command{{"c", "petSkill"}, {"mid", nullptr}, {"sid", nullptr}, {"slot", slot}};
    if (*chosen < skills.size()) {
        set(command, "mid", skills[*chosen].id.main);
        set(command, "sid", skills[*chosen].id.sub);
    }
    net().send(std::move(command));
}

void PetCare::take_skills(const Value& m) {
    const Record* out = pet();
    if (!out || integer(m, "guid", -1) != integer(*out, "guid")) {
        return;
    }
    for (size_t slot = 0; slot < 2; ++slot) {
        if (Id skill = Id::from(at(list(m, "act"), slot))) {
            _game.now.world->pets.use_skill(int64_t(slot), skill);
        }
    }
}

// ---- what it wears

bool PetCare::can_wear(const OwnedItem& item) {
    int suit = item_db().get_def(item.id).suit;
    return suit == FIRST_SUIT || suit == SECOND_SUIT;
}

void PetCare::put_on(const BagSpot& piece) {
    constexpr int INTO_A_FREE_ONE = 256;
    std::optional<BagCell> cell = piece.cell();
    if (!is_out_or_say() || !cell || !may_move(_game, piece)) {
        return;
    }
    const Value& wearer = at(tables().record("data/petacc.json"), piece.item().id.key());
    if (wearer.is_number() && as_integer(wearer) != integer(*pet(), "type")) {
        return _game.notices.toast("อุปกรณ์นี้เป็นของสัตว์เลี้ยงชนิดอื่น ใส่ให้ตัวนี้ไม่ได้");
    }
    int suit = item_db().get_def(piece.item().id).suit;
    bool is_worn = bool(Id::from(at(list(*pet(), "puton"), suit == SECOND_SUIT ? 1 : 0)));
    net().send({{"c", "petEquip"}, {"suit", is_worn ? suit : suit + INTO_A_FREE_ONE}, {"x", cell->x}, {"y", cell->y}});
}

void PetCare::take_off(int suit) {
    constexpr int INTO_THE_BAG = 256;
    if (pet()) {
        net().send({{"c", "petUnequip"}, {"suit", suit + INTO_THE_BAG}, {"x", 0}, {"y", 0}});
    }
}

void PetCare::take_dressing(const Value& m) {
    constexpr int64_t TAKEN_OFF = 0, DONE = 1;
    int64_t suit = integer(m, "suit"), answer = integer(m, "fb");
    Id item = Id::from(at(m, "item"));
    bool worked = answer == DONE || (answer == TAKEN_OFF && at(m, "item").is_null());
    if (!worked || (suit != FIRST_SUIT && suit != SECOND_SUIT)) {
        return say(_game.notices, DRESSED, answer);
    }
    if (!pet()) {
        return;
    }
    _game.notices.sys_line(item ? format("สัตว์เลี้ยงสวม %s แล้ว", item_db().name_of(item))
                                : format("ถอดอุปกรณ์ช่อง %s ของสัตว์เลี้ยงแล้ว", suit == FIRST_SUIT ? "A" : "B"));
    _game.now.world->pets.dress(suit, item);
}

}  // namespace velkor
