#include "hud/typed_line.h"

#include "engine/base/text.h"

#include <algorithm>
#include <array>
#include <optional>

namespace velkor {
namespace {

using namespace engine;

constexpr std::string_view BLANKS = " \t\r\n\v\f";

struct Prefix {
    std::string_view word;
    bool needs_blank;  // so that "/south" is no "/s"
    ChatType type;
};
// Longer words stand before those with which they begin.
constexpr std::array<Prefix, 15> PREFIXES{{{"/say", true, ChatType::NEAR},
                                           {"/s", true, ChatType::NEAR},
                                           {"/party", false, ChatType::PARTY},
                                           {"/p", false, ChatType::PARTY},
                                           {"#", false, ChatType::PARTY},
                                           {"/club", false, ChatType::CLUB},
                                           {"/c", false, ChatType::CLUB},
                                           {"%", false, ChatType::CLUB},
                                           {"/union", false, ChatType::ALLIANCE},
                                           {"/u", false, ChatType::ALLIANCE},
                                           {"!", false, ChatType::ALLIANCE},
                                           {"/1", true, ChatType::AREA},
                                           {"/2", true, ChatType::PARTY_SEARCH},
                                           {"/yell", true, ChatType::YELL},
                                           {"/y", true, ChatType::YELL}}};

std::string_view without_blanks_before(std::string_view s) {
    return s.substr(std::min(s.find_first_not_of(BLANKS), s.size()));
}

// What follows the word and the blanks behind it; none when the line doesn't begin so.
std::optional<std::string_view> behind(std::string_view line, std::string_view word, bool needs_blank) {
    if (!same_letters(line.substr(0, word.size()), word)) {
        return std::nullopt;
    }
    std::string_view rest = line.substr(word.size());
    if (needs_blank && (rest.empty() || BLANKS.find(rest.front()) == NOWHERE)) {
        return std::nullopt;
    }
    return without_blanks_before(rest);
}

std::optional<std::string_view> behind_any(std::string_view line, std::initializer_list<std::string_view> words) {
    for (std::string_view word : words) {
        if (auto rest = behind(line, word, true)) {
            return rest;
        }
    }
    return std::nullopt;
}

// A name and a blank; what follows may still be missing.
std::optional<TypedLine> read_whisper(std::string_view line) {
    std::optional<std::string_view> rest = behind_any(line, {"/whisper", "/w"});
    if (line.starts_with('@')) {
        rest = line.substr(1);
    }
    size_t end = rest ? rest->find_first_of(BLANKS) : NOWHERE;
    if (end == 0 || end == NOWHERE) {
        return std::nullopt;
    }
    return TypedLine{ChatType::WHISPER, std::string(rest->substr(0, end)), false,
                     std::string(without_blanks_before(rest->substr(end)))};
}

}  // namespace

TypedLine read_typed_line(std::string_view line) {
    if (std::optional<TypedLine> whisper = read_whisper(line)) {
        return *whisper;
    }
    if (auto reply = behind_any(line, {"/reply", "/r"})) {
        return {ChatType::WHISPER, "", true, std::string(*reply)};
    }
    for (const Prefix& prefix : PREFIXES) {
        if (auto text = behind(line, prefix.word, prefix.needs_blank)) {
            return {prefix.type, "", false, std::string(*text)};
        }
    }
    return {.text = std::string(line)};
}

ChatTypeLook look_of(ChatType type) {
    switch (type) {
        case ChatType::NEAR:
            return {"", "chat"};
        case ChatType::WHISPER:
            return {"[กระซิบ] ", "whisper"};
        case ChatType::PARTY:
            return {"[ปาร์ตี้] ", "party"};
        case ChatType::CLUB:
            return {"[คลับ] ", "club"};
        case ChatType::ALLIANCE:
            return {"[พันธมิตร] ", "club"};
        case ChatType::AREA:
            return {"[พื้นที่] ", "chat"};
        case ChatType::PARTY_SEARCH:
            return {"[หาปาร์ตี้] ", "chat"};
        case ChatType::YELL:
            return {"[ตะโกน] ", "chat"};
    }
    return {};
}

}  // namespace velkor
