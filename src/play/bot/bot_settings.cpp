#include "play/bot/bot_settings.h"

#include "engine/files/json_files.h"

#include <algorithm>

namespace velkor {
namespace {

constexpr std::string_view FILE_NAME = "bot.json";

struct Switch {
    std::string_view key;
    bool BotSettings::* member;
};
constexpr Switch SWITCHES[] = {
    {"pick_item", &BotSettings::pick_item}, {"pick_money", &BotSettings::pick_money},
    {"pick_q", &BotSettings::pick_q},       {"qlock", &BotSettings::qlock},
    {"hunt", &BotSettings::hunt},           {"home", &BotSettings::home},
    {"no_melee", &BotSettings::no_melee},   {"skills", &BotSettings::skills},
    {"keep_on", &BotSettings::keep_on},     {"saver", &BotSettings::saver},
};

struct Number {
    std::string_view key;
    int BotSettings::* member;
    int least, most;
};
constexpr Number NUMBERS[] = {
    {"radius", &BotSettings::radius, 40, 400},     {"atk_tab", &BotSettings::atk_tab, 0, 3},
    {"atk_mask", &BotSettings::atk_mask, 0, 1023}, {"buff_sec", &BotSettings::buff_sec, 10, 600},
    {"hours", &BotSettings::hours, 0, 12},         {"death", &BotSettings::death, 0, 2},
    {"death_cap", &BotSettings::death_cap, 0, 3},  {"pvp", &BotSettings::pvp, 0, 2},
};

int number(const Value& m, std::string_view key, int otherwise, int least, int most) {
    return int(std::clamp<int64_t>(integer(m, key, otherwise), least, most));
}

std::vector<std::string> texts(const List& all) {
    std::vector<std::string> found;
    for (const Value& one : all) {
        if (one.is_string()) {
            found.emplace_back(as_text(one));
        }
    }
    return found;
}

}  // namespace

bool BotSettings::exist() { return user_files().exists(FILE_NAME); }

void BotSettings::load() {
    *this = {};
    if (exist()) {
        read(with_integers(read_json_file(user_files(), FILE_NAME)));
    }
}

void BotSettings::read(const Value& file) {
    _file = as_record(file);
    for (const Switch& one : SWITCHES) {
        this->*one.member = truth(file, one.key, this->*one.member);
    }
    for (const Number& one : NUMBERS) {
        this->*one.member = number(file, one.key, this->*one.member, one.least, one.most);
    }
    for (size_t i = 0; i < pot.size(); ++i) {
        const Value& rule = at(list(file, "pot"), i);
        pot[i] = {truth(rule, "on", pot[i].on), number(rule, "pct", pot[i].pct, 5, 95),
                  number(rule, "slot", pot[i].slot, 0, 3)};
    }
    for (size_t i = 0; i < buffs.size(); ++i) {
        const Value& rule = at(list(file, "buffs"), i);
        buffs[i] = {truth(rule, "on", buffs[i].on), number(rule, "slot", buffs[i].slot, 0, 39)};
    }
    mobs = texts(list(file, "mobs"));
    q_chosen = at(file, "q_off").is_array();
    if (q_chosen) {
        q_off = texts(list(file, "q_off"));
    }
}

void BotSettings::save() const {
    Record file = _file;
    for (const Switch& one : SWITCHES) {
        set(file, one.key, this->*one.member);
    }
    for (const Number& one : NUMBERS) {
        set(file, one.key, this->*one.member);
    }
    List potions, kept_up;
    for (const Potion& rule : pot) {
        potions.push_back({{"on", rule.on}, {"pct", rule.pct}, {"slot", rule.slot}});
    }
    for (const Buff& rule : buffs) {
        kept_up.push_back({{"on", rule.on}, {"slot", rule.slot}});
    }
    set(file, "pot", std::move(potions));
    set(file, "buffs", std::move(kept_up));
    set(file, "mobs", List(mobs.begin(), mobs.end()));
    if (q_chosen) {
        set(file, "q_off", List(q_off.begin(), q_off.end()));
    }
    write_json_file(user_files(), FILE_NAME, file);
}

}  // namespace velkor
