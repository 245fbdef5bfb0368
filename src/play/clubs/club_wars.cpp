#include "play/clubs/club_wars.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/players.h"
#include "engine/base/text.h"
#include "models/actor.h"
#include "play/clubs/alliance.h"
#include "play/clubs/club_talk.h"
#include "service/replies.h"
#include "service/server_time.h"
#include "service/thai_clock.h"
#include "windows/win_layer.h"

#include <algorithm>
#include <array>

namespace velkor {
namespace {

const GamePart<ClubWars> MADE;

constexpr char CHALLENGE[] = "club war", PEACE[] = "peace";

using enum Answer::Way;
constexpr Answer BATTLE_FB[] = {
    {0, TOAST, "ประกาศสงครามไม่สำเร็จ"},
    {1, TOAST, "อีกฝ่ายรับคำท้าแล้ว — Club Battle จะเริ่มใน 1 นาที"},
    {2, TOAST, "ไม่มีสิทธิ์ประกาศสงคราม"},
    {3, TOAST, "เป้าหมายไม่ใช่หัวหน้าคลับ"},
    {4, 5, TOAST, "กำลังทำสงครามกับคลับนี้อยู่แล้ว"},
    {6, TOAST, "สงครามพร้อมกันเต็มจำนวนแล้ว"},
    {7, TOAST, "คลับเป้าหมายรับสงครามเต็มแล้ว"},
    {8, TOAST, "อีกฝ่ายปฏิเสธสงคราม"},
    {9, TOAST, "แผนที่นี้ประกาศสงครามไม่ได้"},
    {10, TOAST, "คลับกำลังยุบ"},
    {11, TOAST, "คลับเป้าหมายกำลังยุบ"},
    {12, TOAST, "เป็นพันธมิตรกันอยู่"},
    {13, TOAST, "อันดับคลับไม่ถึง"},
    {14, TOAST, "อันดับคลับเป้าหมายไม่ถึง"},
    {15, TOAST, "อยู่ระหว่างประลอง"},
    {16, TOAST, "เป้าหมายอยู่ระหว่างประลอง"},
    {17, TOAST, "อยู่ระหว่างสงครามชิงเมือง"},
    {18, TOAST, "เวลาสงครามสั้นเกินไป"},
    {19, TOAST, "เวลาสงครามนานเกินไป"},
    {20, TOAST, "อยู่ระหว่างศึกรวมคลับ"},
    {21, TOAST, "ประกาศสงครามในแผนที่ศึกรวมคลับไม่ได้"},
    {22, TOAST, "ไม่มีสิทธิ์"},
    {TOAST, "ประกาศสงครามไม่สำเร็จ (%d)"},
};
constexpr Answer PEACE_FB[] = {
    {0, TOAST, "ขอสงบศึกไม่สำเร็จ"},
    {1, TOAST, "สงบศึกแล้ว"},
    {2, TOAST, "ไม่มีสิทธิ์"},
    {3, TOAST, "หัวหน้าฝ่ายตรงข้ามออฟไลน์"},
    {4, TOAST, "อีกฝ่ายปฏิเสธการสงบศึก"},
    {5, TOAST, "แผนที่นี้ทำไม่ได้"},
    {6, TOAST, "ไม่ได้ทำสงครามกับคลับนี้"},
    {7, TOAST, "ยังสงบศึกไม่ได้ (เพิ่งเริ่มสงคราม)"},
    {8, TOAST, "ทำในแผนที่ศึกรวมคลับไม่ได้"},
    {9, TOAST, "ไม่มีสิทธิ์"},
    {TOAST, "ขอสงบศึกไม่สำเร็จ (%d)"},
};
constexpr Answer SURRENDER_FB[] = {
    {0, TOAST, "ยอมแพ้ไม่สำเร็จ"},
    {1, TOAST, "ยอมแพ้แล้ว"},
    {2, TOAST, "ไม่มีสิทธิ์"},
    {3, TOAST, "แผนที่นี้ทำไม่ได้"},
    {4, TOAST, "ไม่ได้ทำสงครามกับคลับนี้"},
    {5, TOAST, "ยังยอมแพ้ไม่ได้ (เพิ่งเริ่มสงคราม)"},
    {6, TOAST, "ทำในแผนที่ศึกรวมคลับไม่ได้"},
    {7, TOAST, "ไม่มีสิทธิ์"},
    {TOAST, "ยอมแพ้ไม่สำเร็จ (%d)"},
};

struct Result {
    std::string_view line, word;
};
// By the code with which a battle ends; the enemy's name goes into the line, and then the score.
constexpr std::array<Result, 6> RESULTS{{
    {"คลับแบทเทิลกับ %s จบลงด้วยผลเสมอ", "DRAW"},
    {"ชนะคลับ %s ในคลับแบทเทิลด้วยคะแนน %s 🏆", "VICTORY"},
    {"แพ้คลับ %s ในคลับแบทเทิลด้วยคะแนน %s", "DEFEAT"},
    {"พักรบกับคลับ %s แล้ว", "ARMISTICE"},
    {"ยอมแพ้ต่อคลับ %s แล้ว", "DEFEAT"},
    {"คลับ %s ยอมแพ้ต่อคลับของเรา 🏆", "VICTORY"},
}};

std::optional<int64_t> known(const Value& m, std::string_view key) {
    return at(m, key).is_number() ? std::optional(count_in(m, key)) : std::nullopt;
}

std::optional<int64_t> moment(const Value& m, std::string_view key) {
    return at(m, key).is_number() ? std::optional(integer(m, key)) : std::nullopt;
}

ClubWars::Battle read_battle(const Value& m) {
    return {.club = Club::real_id(integer(m, "club")),
            .name = std::string(text(m, "name")),
            .start = moment(m, "start"),
            .end = moment(m, "end"),
            .kill = known(m, "kill"),
            .death = known(m, "death"),
            .ally = integer(m, "ally")};
}

// Who wants peace. The name may not be known. It is about all who fight, so it is heard also from a master whom the
// player has blocked.
Asker enemy(const Value& m) { return {Asker::CLUB, std::to_string(Club::real_id(integer(m, "club")))}; }

std::string length_text(int64_t minutes) {
    constexpr int64_t HOUR = 60;
    std::string rest = minutes % HOUR != 0 || minutes < HOUR ? format("%d นาที", minutes % HOUR) : "";
    return minutes < HOUR ? rest : format("%d ชม. %s", minutes / HOUR, rest);
}

}  // namespace

ClubWars::ClubWars(GameHost& game) : _game(game) {
    on_club(game, _life, "lobbyBattle", this, &ClubWars::take_battles);
    on_club(game, _life, "battleOn", this, &ClubWars::begin);
    on_club(game, _life, "battleKill", this, &ClubWars::take_score);
    on_club(game, _life, "battlePt", this, &ClubWars::count);
    on_club(game, _life, "battleOver", this, &ClubWars::end);
    game.replies.x43.on(_life, "battleAsk", this, &ClubWars::ask_to_fight);
    game.replies.x43.on(_life, "battleStart", this, &ClubWars::announce);
    game.replies.x43.on(_life, "armAsk", this, &ClubWars::ask_for_peace);
    say_answers(game, _life, "battleFb", BATTLE_FB);
    say_answers(game, _life, "armFb", PEACE_FB);
    say_answers(game, _life, "subFb", SURRENDER_FB);
    game.part<Club>().ended.connect(_life, [this] {
        battles.clear();
        _game.winl.take_back(CHALLENGE);
        _game.winl.take_back(PEACE);
    });
    // Nobody tells those who were away that one has ended.
    game.now.entered.connect(_life, [this](double) {
        std::erase_if(battles, [](const Battle& one) { return one.end && double(*one.end) < server_time(); });
    });
    game.players.deeds.push_back(
        [this](const OtherPlayer& player, std::vector<PlayerDeed>& menu) { add_deeds(player, menu); });
}

const ClubWars::Battle* ClubWars::battle(int64_t club) const {
    auto found = std::ranges::find(battles, Club::real_id(club), &Battle::club);
    return found == battles.end() ? nullptr : &*found;
}

ClubWars::Battle* ClubWars::find(const Value& m) {
    auto found = std::ranges::find(battles, Club::real_id(integer(m, "club")), &Battle::club);
    return found == battles.end() ? nullptr : &*found;
}

// ---- how they begin

// All that run.
void ClubWars::take_battles(const Value& m) {
    battles.clear();
    for (const Value& entry : list(m, "list")) {
        if (Battle battle = read_battle(entry); battle.club != 0 && !find(entry)) {
            battles.push_back(std::move(battle));
        }
    }
}

void ClubWars::ask_to_fight(const Value& m) {
    auto answer = [&](bool ok) {
        return [ok, who = keep(at(m, "db")), ally = integer(m, "ally")] {
            send_x43("battleAns", {{"db", who}, {"ok", ok}, {"ally", ally}});
        };
    };
    std::string club(text(m, "club"));
    _game.winl.request({.question = {CHALLENGE, {Asker::CLUB, club, integer(m, "db")}, Question::TO_THINK},
                        .title = format("⚔ คลับ %s ท้าสงคราม%sกับคลับของคุณ เป็นเวลา %s", club,
                                        integer(m, "ally") != 0 ? "พันธมิตร" : "คลับ", length_text(count_in(m, "min"))),
                        .accept = {"รับคำท้า", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)}});
}

void ClubWars::announce(const Value& m) {
    _game.winl.take_back(CHALLENGE, {Asker::CLUB, std::string(text(m, "name"))});
    club_line(_game, format("[คลับ] ⚔ %sแบทเทิลกับ %s จะเริ่มใน 1 นาที", integer(m, "ally") != 0 ? "Alliance " : "คลับ",
                            text(m, "name")));
}

void ClubWars::begin(const Value& m) {
    Battle battle = read_battle(m);
    if (battle.club == 0) {
        return;
    }
    _game.winl.take_back(CHALLENGE, {Asker::CLUB, battle.name});
    battle.kill = battle.death = 0;
    if (Battle* old = find(m)) {
        battle.kill = old->kill;
        battle.death = old->death;
        *old = std::move(battle);
        return;
    }
    club_line(_game,
              format("[คลับ] ⚔ %sแบทเทิลระหว่างคลับ %s กับ %s เริ่มต้นแล้ว (จบ %s)", battle.ally != 0 ? "Alliance " : "คลับ",
                     text(_game.part<Club>().club, "name"), battle.name, thai_date_text(battle.end.value_or(0))));
    _game.notices.toast("⚔ CLUB BATTLE vs " + battle.name);
    battles.push_back(std::move(battle));
}

// ---- how they go

void ClubWars::take_score(const Value& m) {
    if (Battle* battle = find(m)) {
        battle->kill = count_in(m, "kill");
        battle->death = count_in(m, "death");
    }
}

void ClubWars::count(const Value& m) {
    Battle* battle = find(m);
    if (!battle) {
        return;
    }
    bool ours = truth(m, "kill");
    battle->kill = battle->kill.value_or(0) + (ours ? 1 : 0);
    battle->death = battle->death.value_or(0) + (ours ? 0 : 1);
    club_line(_game, format("[คลับ] ⚔ %s %s · %d:%d", ours ? "ฆ่าศัตรูจากคลับ" : "ถูกสังหารโดยคลับ", battle->name,
                            *battle->kill, *battle->death));
}

void ClubWars::end(const Value& m) {
    _game.winl.take_back(PEACE, enemy(m));
    Battle* battle = find(m);
    std::string name = battle ? battle->name : "คลับศัตรู";
    if (battle) {
        battles.erase(battles.begin() + (battle - battles.data()));
    }
    const Result& result = RESULTS[size_t(std::clamp<int64_t>(integer(m, "fb"), 0, RESULTS.size() - 1))];
    std::string score = format("%s:%s", count_in(m, "kill"), count_in(m, "death"));
    club_line(_game, "[คลับ] ⚔ " + format(result.line, name, score));
    _game.notices.toast(format("%s · Club Battle vs %s", result.word, name));
}

void ClubWars::ask_for_peace(const Value& m) {
    auto answer = [&](bool ok) {
        return [ok, club = keep(at(m, "club")), req = keep(at(m, "req")), ally = integer(m, "ally")] {
            send_x43("armAns", {{"club", club}, {"req", req}, {"ok", ok}, {"ally", ally}});
        };
    };
    const Battle* battle = find(m);
    _game.winl.request({.question = {PEACE, enemy(m), Question::TO_THINK},
                        .title = format("🕊 คลับ %s ขอสงบศึกกับคลับของคุณ", battle ? battle->name : "ศัตรู"),
                        .accept = {"ยอมสงบศึก", answer(true)},
                        .refuse = {"ปฏิเสธ", answer(false)}});
}

// ---- challenging another club, by its master

void ClubWars::add_deeds(const OtherPlayer& player, std::vector<PlayerDeed>& menu) {
    const Club& club = _game.part<Club>();
    const auto& alliance = _game.part<Alliance>();
    const Record& info = player.actor ? player.actor->info : Record();
    uint32_t theirs = Club::real_id(integer(info, "club"));
    if (!club.leads() || theirs == 0 || theirs == club.id() || player.character == 0) {
        return;
    }
    bool leads = at(info, "cmaster").is_null() || uint32_t(integer(info, "cmaster")) == uint32_t(player.character);
    if (leads && !battle(theirs)) {
        auto add = [&](std::string title, int ally) {
            auto ask = [this, who = player.character, name = player.name, ally] { war_ask(who, name, ally); };
            menu.push_back({PlayerDeed::CLUB_WAR, std::move(title), ask});
        };
        add("ท้าดวลแบบคลับแบทเทิล", 0);
        if (!alliance.allies.empty() && alliance.leads()) {
            add("ท้าดวลแบบ Alliance Battle", 1);
        }
    }
    if (!alliance.has(theirs)) {
        auto ask = [this, who = player.character, name = player.name] { _game.part<Alliance>().ask(who, name); };
        menu.push_back({PlayerDeed::CLUB_WAR, "ขอเป็นพันธมิตร", ask});
    }
}

void ClubWars::war_ask(int64_t character, const std::string& name, int ally) {
    constexpr std::pair<std::string_view, int> LENGTHS[] = {
        {"30 นาที", 30}, {"1 ชั่วโมง", 60}, {"3 ชั่วโมง", 180}, {"24 ชั่วโมง", 1440}};
    std::vector<Prompts::Choice> choices;
    for (auto [label, minutes] : LENGTHS) {
        choices.push_back({std::string(label), [character, minutes, ally] {
                               send_x43("battle", {{"db", character}, {"min", minutes}, {"ally", ally}});
                           }});
    }
    _game.winl.confirm_here(format("ท้าสงคราม%sกับ %s เป็นเวลา?", ally != 0 ? "พันธมิตร" : "คลับ", name), std::move(choices));
}

}  // namespace velkor
