// What is answered to which command. Many commands of a family share one name and are told apart by a second word, in
// "op", "k", "kind" or "type": {"c": "x45", "op": "partyAuth"} is answered by what was added as "x45/partyAuth".
//
//     answers.add("pickup", pick_up);
//     answers.add("x45/partyAuth", hand_over);
//     if (const Answer* answer = answers.find(command)) ...
//
// What clients hear of a family is told apart in the same way:
//
//     hero.say(family_news("x45", "rebuyFb", {{"fb", 1}}));             // {"t": "x45", "k": "rebuyFb", "fb": 1}
#pragma once

#include "engine/base/value.h"

#include <array>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace gateway {

using namespace engine;

inline Value family_news(std::string_view family, std::string_view kind, Record fields = {}) {
    Record message{{"t", family}, {"k", kind}};
    for (auto& [key, value] : fields) {
        message[key] = std::move(value);
    }
    return message;
}

template <class Answer>
class Answers {
public:
    // Only one for each: otherwise the order in which they come would decide.
    void add(std::string name, Answer answer) {
        auto [added, is_new] = _all.try_emplace(std::move(name), std::move(answer));
        if (!is_new) {
            throw std::logic_error("Two parts answer the command \"" + added->first + "\".");
        }
    }

    // A whole family may have one answer for those of its commands that have none of their own.
    const Answer* find(const Value& command) const {
        std::string name(text(command, "c"));
        const Answer* whole = find_name(name);
        const Answer* own = find_name(name + "/" + second_word(command));
        return own ? own : whole;
    }

    std::vector<std::string> names() const {
        std::vector<std::string> all;
        for (const auto& [name, answer] : _all) {
            all.push_back(name);
        }
        return all;
    }

    // By which a command would be added.
    static std::string name_of(const Value& command) {
        std::string word = second_word(command);
        return std::string(text(command, "c")) + (word.empty() ? "" : "/" + word);
    }

private:
    static std::string second_word(const Value& command) {
        constexpr std::array<std::string_view, 4> KEYS{"op", "k", "kind", "type"};
        for (std::string_view key : KEYS) {
            const Value& word = at(command, key);
            if (word.is_string() || word.is_number()) {
                return value_text(word);
            }
        }
        return "";
    }
    const Answer* find_name(std::string_view name) const {
        auto found = _all.find(name);
        return found == _all.end() ? nullptr : &found->second;
    }

    std::map<std::string, Answer, std::less<>> _all;
};

}  // namespace gateway
