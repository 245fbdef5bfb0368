/*
 * Turns words like "delay=0.4" into the members of a Trouble and back. Two tables tie each word to
 * its member, one for numbers and one for message names, and reading, writing and listing all walk
 * them. A new member therefore needs just its entry there to be known everywhere.
 */
#include "gateway/trouble.h"

#include "engine/base/log.h"
#include "engine/base/text.h"

#include <array>
#include <utility>

namespace gateway {
namespace {

using namespace engine;

// The size has to match the entries: if it were larger, the rest would be empty names with null
// members, which text() would follow.
constexpr std::array<std::pair<std::string_view, double Trouble::*>, 12> NUMBERS{{{"delay", &Trouble::delay},
                                                                                  {"jitter", &Trouble::jitter},
                                                                                  {"repeat", &Trouble::repeat},
                                                                                  {"loss", &Trouble::loss},
                                                                                  {"tunnel", &Trouble::tunnel},
                                                                                  {"drop", &Trouble::drop},
                                                                                  {"pushy", &Trouble::pushy},
                                                                                  {"untold", &Trouble::untold},
                                                                                  {"queue", &Trouble::queue},
                                                                                  {"refuse", &Trouble::refuse},
                                                                                  {"linger", &Trouble::linger},
                                                                                  {"code", &Trouble::code}}};
constexpr std::array<std::pair<std::string_view, std::string Trouble::*>, 3> MESSAGES{
    {{"cut", &Trouble::cut}, {"silent", &Trouble::silent}, {"lost", &Trouble::lost}}};

// False when neither table has the word; the trouble is unchanged then.
bool set(Trouble& trouble, std::string_view word, std::string_view value) {
    for (auto [name, member] : NUMBERS) {
        if (word == name) {
            trouble.*member = real_number(value);
            return true;
        }
    }
    for (auto [name, member] : MESSAGES) {
        if (word == name) {
            trouble.*member = value;
            return true;
        }
    }
    return false;
}

}  // namespace

// Works on a copy, so the words add to what was set before and the original stays. Commas and
// ampersands become spaces: "delay=0.4,cut=me" gives two parts. An unknown part is logged, and the
// others still count.
Trouble Trouble::with(std::string_view words) const {
    Trouble changed = *this;
    std::string parts = replaced(replaced(std::string(words), ",", " "), "&", " ");
    for (const std::string& part : split_filled(parts, " ")) {
        // Only the first equals sign divides. A word without one gets an empty value, so "cut"
        // alone takes back an earlier cut=me.
        size_t equals = part.find('=');
        std::string value = equals == part.npos ? "" : part.substr(equals + 1);
        if (!set(changed, part.substr(0, equals), value)) {
            log_warn("There is no such trouble as \"" + part + "\".");
        }
    }
    return changed;
}

std::string Trouble::text() const {
    const Trouble good;
    std::vector<std::string> words;
    for (auto [name, member] : NUMBERS) {
        // Compared with the defaults and not with 0, since code starts at 1011 and would otherwise
        // always be listed.
        if (this->*member != good.*member) {
            words.push_back(std::string(name) + "=" + number_text(this->*member));
        }
    }
    for (auto [name, member] : MESSAGES) {
        // Empty means that no message is chosen; Line::passes() turns away empty messages before
        // it compares names.
        if (!(this->*member).empty()) {
            words.push_back(std::string(name) + "=" + this->*member);
        }
    }
    // Joined by commas, at which with() divides again.
    return join(words, ",");
}

// In the order of the tables, numbers before messages.
std::string Trouble::words() {
    std::vector<std::string> words;
    words.reserve(NUMBERS.size() + MESSAGES.size());
    for (auto [name, member] : NUMBERS) {
        words.emplace_back(name);
    }
    for (auto [name, member] : MESSAGES) {
        words.emplace_back(name);
    }
    return join(words, " ");
}

}  // namespace gateway
