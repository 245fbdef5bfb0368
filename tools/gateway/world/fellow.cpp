/*
 * Plays heroes that have no person behind them. Every tick shortens a pause, and once it has run
 * out decide() picks the next deed: a stall, the current prey, a rest or a stroll. What the hero
 * is told arrives in hear(), which answers with commands sent a second later, or sets the prey,
 * the seller or the pause that the next decision reads. Deeds go out as commands through
 * World::act(). add_fellows() puts two of them and a stall keeper into an area.
 */
#include "gateway/world/fellow.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "gateway/characters.h"
#include "gateway/world/bag.h"
#include "gateway/world/clubs.h"
#include "gateway/world/monster.h"
#include "gateway/world/stall_keeper.h"
#include "gateway/world/summon.h"
#include "gateway/world/world.h"

#include <algorithm>
#include <array>

namespace gateway {
namespace {

constexpr std::array<Vec3, 7> NICE_PLACES{
    {{30, 0, -40}, {-40, 0, 30}, {110, 0, 70}, {-50, 0, -130}, {90, 0, -110}, {330, 0, 5}, {40, 0, 60}}};
constexpr Vec3 MEADOW{540, 0, 0};
constexpr std::array<std::string_view, 12> WORDS{"วันนี้ลมดีจัง ไปเล่นว่าวกันไหม",
                                                 "ปุยนุ่นนุ่มมากกก",
                                                 "ใครเห็นร่มเราบ้าง กบยืมไปอีกแล้ว",
                                                 "ก๋วยเตี๋ยวเจ๊ลูกชิ้นชามนี้คือที่สุด",
                                                 "ระวังไก่หัวร้อนนะ มันไม่ชอบให้มองหน้า",
                                                 "ฝนตกทีไร อยากนอนใต้ต้นไม้กลางลานทุกที",
                                                 "ใครมีว่าวกลับบ้านเหลือบ้าง ขี้เกียจเดินแล้ว",
                                                 "เมื่อกี้กดปุ่มรถ แล้วเกือบชนลุงเบ็ด",
                                                 "เห็ดง่วงหลับอยู่ดีๆ ไปปลุกทำไมก็ไม่รู้",
                                                 "อัพ STR แล้วอึดขึ้นจริง โดนไก่จิกยังยิ้มได้",
                                                 "ด้วงที่โรงไฟฟ้าเก่าให้เงินดีนะ แต่เลเวล 10 ก่อนค่อยไป",
                                                 "คืนนี้โคมที่ลานสวยเป็นพิเศษเลย"};

// What a merchant would ask for one. Each improvement makes it worth a quarter more.
int64_t usual_price(const Value& good) {
    // A kind price of 100, a bundle of 1 and grade 2 give 3 * 100 / 1 * 6 / 4 = 450. A kind price
    // of 1 in a bundle of 20 comes to 0, which is why buy() still accepts A_TRIFLE.
    constexpr int64_t TIMES_WHAT_HE_PAYS = 3;
    const Value& id = at(good, "id");
    return TIMES_WHAT_HE_PAYS * kind_of(id).price / bundle(id) * (4 + grade_of(good)) / 4;
}

}  // namespace

// The hero is made from _character, so that member has to stay declared before _hero.
Fellow::Fellow(const World& world, Area& area, Record character)
    : _world(world), _character(std::move(character)), _hero(area.add<Hero>(_character, nullptr)) {
    // Each starts at a random line, so that several fellows don't recite WORDS in step.
    _next_words = size_t(random_integer(0, int64_t(WORDS.size()) - 1));
    // They look around before they set out.
    _pause = random_real(8, 15);
    _hero.told.connect(_life, [this](const Value& event) { hear(event); });
}

void Fellow::act(const Value& command) const { _world.act(_hero, command); }

// As fast as somebody types.
void Fellow::act_soon(const Value& command) {
    constexpr double TO_THINK = 1;
    // The command is often a temporary of the caller and is gone when the timer fires, so the
    // lambda holds what keep() returns instead of the reference.
    after(_life, TO_THINK, [this, command = keep(command)] { act(command); });
}

void Fellow::walk(Vec3 to, bool runs) const {
    // The height of the goal is ignored, as the ground is asked for the point at its x and z. A
    // walk to the hero's own place is how fight() and wait_for_others() make him stop.
    act({{"c", "move"},
         {"from", triple(_hero.place)},
         {"to", triple(_hero.area->ground().at(to.x, to.z))},
         {"run", runs}});
}

void Fellow::tick(double seconds) {
    // The pause also runs while he is dead or the area sleeps, so he may decide at the first tick
    // after that.
    _pause -= seconds;
    if (_hero.alive() && _pause <= 0 && _hero.area->is_awake()) {
        decide();
    }
}

Task<> Fellow::keep_playing() {
    constexpr double STEP = 0.1;
    // The hero can leave during the wait, so the reference is tested again before each tick.
    for (Ref<Hero> there = &_hero; there && !there->gone; co_await seconds(STEP)) {
        tick(STEP);
    }
}

void Fellow::decide() {
    constexpr int ENOUGH = 5;
    // Health is low below a third: of 300 points, 99 make him tired (297 < 300) and 100 don't.
    bool tired = _beaten >= ENOUGH || _hero.hp * 3 < _hero.full_hp;
    if (_seller) {
        go_shopping();
    } else if (_prey && _prey->alive()) {
        fight(*_prey);
    } else if (_prey) {
        // Prey that is held but dead counts as beaten, whoever struck the last blow. It is let go
        // here, so that the next decision can rest or look for another.
        _prey = nullptr;
        ++_beaten;
        _pause = random_real(1, 3);
    } else if (tired) {
        rest();
    } else {
        stroll();
    }
}

// To a monster, if one is near; else to the meadow.
void Fellow::stroll() {
    constexpr float SIGHT = 130;
    std::vector<Monster*> monsters = _hero.area->near<Monster>(_hero.place, SIGHT);
    // Monsters above his own level are left alone, and so are dead ones that still lie about.
    std::erase_if(monsters, [this](const Monster* m) { return !m->alive() || m->strength().level > _hero.level(); });
    if (!monsters.empty()) {
        // The pause is not touched, so the fight starts with the next tick.
        _prey = monsters[size_t(random_integer(0, int64_t(monsters.size()) - 1))];
    } else if (!_hero.walks()) {
        float off = 40;
        walk(MEADOW + Vec3{float(random_real(-off, off)), 0, float(random_real(-off, off))}, true);
        _pause = 1;
    }
}

void Fellow::fight(Creature& monster) {
    // Distances run from centre to centre, so both radii are added to the reach of the weapon.
    float reach = _hero.reach() + _hero.radius() + monster.radius();
    if (ground_distance(_hero.place, monster.place) > reach) {
        // The goal lies on his side of the monster and 2 inside the reach. With a reach of 30, a
        // monster at x = 100 and himself at x = 0 he walks to x = 72. The short pause lets him
        // correct his way when it moves.
        walk(monster.place + normalized(_hero.place - monster.place) * (reach - 2), true);
        _pause = 0.4;
        return;
    }
    if (_hero.walks()) {
        walk(_hero.place, false);
    }
    // About one blow in five is a skill. The others go through the swings 0, 1 and 2 in turn.
    if (random_real() < 0.2) {
        cast(monster);
    } else {
        act({{"c", "attack"}, {"crow", int(monster.kind)}, {"id", monster.number}, {"sel", _swing++ % 3}});
    }
    _pause = 1.1;
}

void Fellow::cast(const Creature& monster) {
    // Only the first skill of the character is used. The monster is named as the target and again
    // as the sole entry of the target list, and its place serves for both positions.
    const Value& skill = at(at(_character, "skills"), size_t(0));
    act({{"c", "skill"},
         {"mid", at(skill, size_t(0))},
         {"sid", at(skill, 1)},
         {"tcrow", int(monster.kind)},
         {"tid", monster.number},
         {"sel", triple(monster.place)},
         {"pos", triple(monster.place)},
         {"tars", List{{int(monster.kind), monster.number}}}});
}

void Fellow::rest() {
    // No pause is set here, so he asks again at every tick until he has arrived.
    if (_hero.walks()) {
        return;
    }
    // Home is everything below x = 270. The nice place at x = 330 lies beyond it, so from there he
    // runs on to a random place instead of talking.
    bool at_home = _hero.place.x < MEADOW.x / 2;
    if (at_home && random_real() < 0.5) {
        act({{"c", "chat"}, {"type", 2}, {"text", WORDS[_next_words++ % WORDS.size()]}});
        // Only talking at home can clear the count, at three chances in ten. Until then five
        // beaten monsters keep him tired, even in full health.
        _beaten = random_real() < 0.3 ? 0 : _beaten;
    } else {
        walk(NICE_PLACES[size_t(random_integer(0, int64_t(NICE_PLACES.size()) - 1))], !at_home);
    }
    _pause = random_real(4, 12);
}

// ---- others

void Fellow::wait_for_others(double seconds) {
    // Without prey the next decision can't resume the fight. The new pause replaces the old one,
    // so a later call can also shorten a long wait. A seller is kept and visited afterwards.
    _prey = nullptr;
    _pause = seconds;
    walk(_hero.place, false);
}

void Fellow::hear(const Value& event) {
    constexpr double COUNTDOWN = 5;
    std::string_view type = text(event, "t");
    if (type == "chat") {
        listen(event);
    } else if (type == "partyInvite") {
        act_soon({{"c", "partyAnswer"}, {"ans", 0}, {"inv", event}});
    } else if (type == "friendLure") {
        act_soon({{"c", "friendAnswer"}, {"ok", true}, {"name", at(event, "name")}});
    } else if (type == "conftAsk") {
        act_soon({{"c", "confrontAns"}, {"ok", true}});
    } else if (type == "conftStart") {
        wait_for_others(COUNTDOWN);
    } else if (type == "conftFight") {
        // A duel is fought like a hunt: the rival becomes the prey, and the blows begin when the
        // pause from conftStart has run out. At conftEnd wait_for_others() drops him, so that they
        // stop even if he still lives.
        _prey = _hero.rival.get();
    } else if (type == "conftEnd") {
        wait_for_others(2);
    } else if (text(event, "name") == "NET_MSG_PVE_ENTRANCE_ACK_AC") {
        act_soon({{"c", "sys"}, {"type", 1891}, {"mp", {at(_character, "id"), 1, at(list(event, "mp"), size_t(0))}}});
    } else if (type == "x43") {
        agree(event);
    } else if (text(event, "k") == "tenderAdd") {
        act_soon({{"c", "x45"}, {"op", "tender"}, {"ids", List{at(event, "id")}}});
    } else if (type.starts_with("trade")) {
        trade(event);
    } else if (type == "pmOpenBrd") {
        constexpr double LONGEST_WAY = 60;
        // If nobody with that number is in the area, _seller stays empty and decide() goes on as
        // usual.
        _seller = _hero.area->find<Hero>(Thing::PLAYER, integer(event, "gaea"));
        _gives_up = now() + LONGEST_WAY;
    } else if (type == "pmItem") {
        buy(event);
    }
}

// To a war, to peace, to an alliance, and to leading the club.
void Fellow::agree(const Value& question) {
    constexpr std::pair<std::string_view, std::string_view> ANSWERS[] = {
        {"battleAsk", "battleAns"}, {"armAsk", "armAns"}, {"allyAsk", "allyAns"}, {"authAsk", "authAns"}};
    for (auto [asked, answer] : ANSWERS) {
        if (text(question, "k") == asked) {
            // The question itself becomes the answer: its own two labels go, and all other fields
            // return unchanged, so the asker can tell what was agreed to. A question of kind
            // "armAsk" goes back as op "armAns". Kinds that are not in the list get no answer.
            Record command = question.as_object();
            remove(command, "t");
            remove(command, "k");
            set(command, "c", "x43");
            set(command, "op", Value(answer));
            set(command, "ok", true);
            act_soon(command);
        }
    }
}

// To a stall that has opened, for one thing that is worth its price.
void Fellow::go_shopping() {
    constexpr float BESIDE = 25;
    constexpr double TO_LOOK = 6;
    // He aims at a point 12.5 from the seller, well within the 25 that count as beside. When his
    // time is up he asks for the goods from wherever he stands.
    if (ground_distance(_hero.place, _seller->place) > BESIDE && now() < _gives_up) {
        if (!_hero.walks()) {
            walk(_seller->place + normalized(_hero.place - _seller->place) * (BESIDE / 2), true);
        }
        _pause = 0.5;
        return;
    }
    // The wish is set before the goods are asked for, since buy() ignores what it is told without
    // one. _seller is emptied only after its number has been read, and the pause leaves time for
    // the answers.
    _wants_something = true;
    act_soon({{"c", "pmInfo"}, {"id", _seller->number}});
    _seller = nullptr;
    wait_for_others(TO_LOOK);
}

void Fellow::buy(const Value& good) {
    constexpr int64_t A_TRIFLE = 1;
    int64_t price = integer(good, "price");
    bool is_fair = price <= std::max(usual_price(good), A_TRIFLE) && price <= Bag(_hero).money();
    // The exchange stands last, so goods that are sold, too dear or beyond his money don't use up
    // the wish. The first fair one does, and the rest of the stall is then passed over.
    if (is_fair && !truth(good, "sold") && std::exchange(_wants_something, false)) {
        const Value& slot = at(good, "sale");
        act_soon(
            {{"c", "pmBuy"}, {"id", at(good, "gaea")}, {"sx", at(slot, size_t(0))}, {"sy", at(slot, 1)}, {"num", 1}});
    }
}

// Somehow he always has one.
std::optional<Cell> Fellow::single_potion() const {
    const Value potion{1, 18};
    Bag bag(_hero);
    // tradePut names a cell and no amount, so he looks for a potion that lies there alone.
    for (const Value& item : bag.items()) {
        if (same(at(item, "id"), potion) && integer(item, "n", 1) == 1) {
            return cell_in(item);
        }
    }
    // Otherwise a new potion is put into a free cell. If the bag has none, or put_at() fails, the
    // result is empty and trade() offers nothing.
    std::optional<Cell> cell = bag.free_cell();
    return cell && bag.put_at(*cell, piece(potion)) ? cell : std::nullopt;
}

// He gives one of his potions for whatever he gets, and waits for the other at every step.
void Fellow::trade(const Value& event) {
    constexpr double A_WHILE = 60;
    std::string_view type = text(event, "t");
    // He is also told of his own steps. Without this test he would answer his own lock or consent
    // with another one.
    bool by_other = integer(event, "gaea") != _hero.number;
    if (type == "tradeAsk") {
        act_soon({{"c", "tradeAns"}, {"ok", true}});
    } else if (type == "tradeFb" && integer(event, "ans") == 0) {
        // The long wait keeps him from wandering off during the trade. Its end or cancelling cuts
        // the wait to two seconds.
        wait_for_others(A_WHILE);
        if (std::optional<Cell> potion = single_potion()) {
            act_soon({{"c", "tradePut"}, {"x", 0}, {"y", 0}, {"ix", potion->x}, {"iy", potion->y}});
        }
    } else if (type == "rideAsk") {
        wait_for_others(A_WHILE);
        act_soon({{"c", "x42"}, {"op", "rideAns"}, {"master", at(event, "master")}, {"ok", true}});
    } else if (type == "tradeLock" && by_other) {
        act_soon({{"c", "tradeLock"}});
    } else if (type == "tradeAgree" && by_other && integer(event, "fb") == 0) {
        act_soon({{"c", "tradeAgree"}});
    } else if (type == "tradeDone" || type == "tradeCancel") {
        wait_for_others(2);
    }
}

void Fellow::listen(const Value& chat) {
    constexpr int64_t WHISPER = 3;
    constexpr double A_WHILE = 20;
    std::string_view said = text(chat, "text");
    const Hero* speaker = _hero.area->hero(text(chat, "name"));
    bool whispers = integer(chat, "type") == WHISPER;
    // The speaker must be in the same area. A whisper always gets an answer, open talk only with
    // one of these words. The greeting that he sends himself contains none of them, so it doesn't
    // by itself set off another fellow.
    if (!speaker || !(whispers || contains_letters(said, {"หวัดดี", "hello", "ปาร์ตี้", "party", "คลับ", "club", "สงคราม",
                                                          "พันธมิตร", "แชทกลุ่ม"}))) {
        return;
    }
    wait_for_others(A_WHILE);
    // The first match wins, so the order of these tests decides: who speaks of a party and a war
    // at once is only invited to the party.
    if (contains_letters(said, {"ปาร์ตี้", "party"})) {
        act_soon({{"c", "partyInvite"}, {"cha", speaker->id()}, {"opt", {5, 1, 1}}});
        return;
    }
    const Value who = speaker->id();
    if (contains_letters(said, {"สงคราม"})) {
        // With a friend of the own club he goes against others.
        bool together = integer(record(speaker->character, "kept"), "club") == integer(_hero.kept(), "club");
        act_soon(
            {{"c", "x43"}, {"op", "battle"}, {"db", together ? Value(RIVAL_MASTER) : who}, {"min", 30}, {"ally", 0}});
        return;
    }
    if (contains_letters(said, {"พันธมิตร"})) {
        act_soon({{"c", "x43"}, {"op", "allyReq"}, {"db", who}});
        return;
    }
    if (contains_letters(said, {"แชทกลุ่ม"})) {
        act_soon({{"c", "x43"}, {"op", "gcInvite"}, {"db", who}});
        return;
    }
    if (contains_letters(said, {"คลับ", "club"})) {
        act_soon({{"c", "clubInvite"}, {"id", speaker->number}, {"name", text(chat, "name")}});
        return;
    }
    // What is left is a greeting, or a whisper without any of the words above. The answer goes out
    // in the same kind of chat, and to a name only if it was whispered.
    act_soon({{"c", "chat"},
              {"type", at(chat, "type")},
              {"to", whispers ? text(chat, "name") : ""},
              {"text", format("สวัสดี %s! ลมดีจังเลยเนอะ", text(chat, "name"))}});
}

void add_fellows(World& world, Area& area, std::vector<std::unique_ptr<Fellow>>& to) {
    constexpr int64_t FIRST_ID = 900'001;
    for (const auto& [number, name, class_index] : {std::tuple{0, "ต้นกล้า", 1}, std::tuple{1, "น้ำค้าง", 2}}) {
        Record character = new_character(
            FIRST_ID + number,
            {{"name", name}, {"cls", class_index}, {"level", 7}, {"school", number}, {"hair", 2 + number}});
        // The number also picks the place to start from: fellow 1 stands at {-40, 0, 30} and has
        // the id 900002.
        character["pos"] = triple(NICE_PLACES[size_t(number)]);
        character["money"] = 20'000;
        character["title"] = number == 0 ? "นักเดินทาง" : "";
        character["grade"] = {{"5", number == 0 ? 7 : 12}};
        constexpr int THEIR_CLUB = 1;
        character["kept"] = {{"club", THEIR_CLUB}};
        to.push_back(std::make_unique<Fellow>(world, area, std::move(character)));
        // The summon needs its hero, who is in the area only since the Fellow was made above.
        if (number == 1) {
            const Value spirit{9, 2};
            area.add<Summon>(*area.hero(name), spirit);
        }
    }
    Record keeper =
        new_character(FIRST_ID + 2, {{"name", "ใบเตย"}, {"cls", 3}, {"level", 9}, {"school", 2}, {"hair", 1}});
    keeper["pos"] = {-95, 0, -20};
    keeper["hides"] = true;  // what she wears, from those who want to know
    to.push_back(std::make_unique<StallKeeper>(world, area, std::move(keeper)));
}

}  // namespace gateway
