#include "play/chat/stat_commands.h"

#include "core/notices.h"
#include "core/own_character.h"
#include "engine/base/text.h"
#include "hud/chat.h"
#include "service/net.h"

#include <algorithm>
#include <optional>

namespace velkor {
namespace {

const GamePart<StatCommands> MADE;

// By their place among the points of a character.
constexpr std::pair<std::string_view, size_t> WORDS[] = {{"pow", 0}, {"str", 1}, {"vit", 1}, {"spi", 2},
                                                         {"int", 2}, {"dex", 3}, {"stm", 5}, {"sta", 5}};

struct StatCommand {
    std::string_view word;
    size_t stat;
    int64_t points;
};

std::optional<StatCommand> read(std::string_view line) {
    std::string written = lower_case(trimmed(line));
    for (auto [word, stat] : WORDS) {
        if (!written.starts_with('/') || written.compare(1, word.size(), word) != 0) {
            continue;
        }
        std::string rest = written.substr(1 + word.size()), number = trimmed(rest);
        std::string_view digits = number;
        if (digits.starts_with('-')) {
            digits.remove_prefix(1);
        }
        bool is_number = number.empty() || (!digits.empty() && std::ranges::all_of(digits, is_digit));
        bool is_apart = rest.empty() || !is_digit(char32_t(rest.front()));
        return is_number && is_apart ? std::optional(StatCommand{word, stat, whole_number(number)}) : std::nullopt;
    }
    return std::nullopt;
}

}  // namespace

StatCommands::StatCommands(GameHost& game) : _game(game) {
    game.chat.takers.push_back([this](std::string_view line) { return take(line); });
}

bool StatCommands::take(std::string_view line) {
    constexpr size_t STATS = 6;
    std::optional<StatCommand> command = read(line);
    if (!command) {
        return false;
    }
    if (command->points <= 0) {
        _game.notices.sys_line("วิธีใช้: /pow /dex /spi /str /stm ตามด้วยจำนวนแต้ม เช่น /str 10");
        return true;
    }
    int64_t free = integer(_game.own_character.me, "statPoint");
    if (free <= 0) {
        _game.notices.toast("ไม่มีแต้มสถานะเหลือ");
        return true;
    }
    int64_t spent = std::min(command->points, free);
    List add(STATS, Value(0));
    add[command->stat] = spent;
    net().send({{"c", "statsUp"}, {"add", std::move(add)}});
    _game.notices.sys_line(format("อัพ %s +%d (แต้มคงเหลือก่อนอัพ %d)", upper_case(command->word), spent, free));
    return true;
}

}  // namespace velkor
