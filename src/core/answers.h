// What the server's answers mean, by their code, in words for the player. The table lies with whoever asks:
//
//     using enum Answer::Way;
//     constexpr Answer TAKEN[] = {
//         {1, LINE, "รับของจากจดหมายแล้ว"},
//         {2, 4, TOAST, "ช่องเก็บของเต็ม"},             // for codes from 2 to 4
//         {TOAST, "รับของไม่สำเร็จ (%d)"},              // for all others
//     };
//     say(notices, TAKEN, integer(*answer, "fb"));
//
// Nobody reads a code in any other way: then none stays without a word. But the last row says "ไม่สำเร็จ" only where all
// other codes are refusals: a success of which nobody has heard yet would read as a failure.
#pragma once

#include <cstddef>
#include <cstdint>
#include <limits>
#include <span>
#include <string>
#include <string_view>

namespace velkor {

class Notices;

// What one code means, or several. The first row that fits counts; "%d" is the code, "%s" whom or what it is about.
struct Answer {
    enum Way {
        LINE,    // also to be read later, in the chat
        TOAST,   // for a moment
        CHAT,    // only to be read later
        SILENT,  // it is seen anyway
    };
    static constexpr int64_t LEAST = std::numeric_limits<int64_t>::min(), MOST = std::numeric_limits<int64_t>::max();

    constexpr Answer(int64_t first, int64_t last, Way how, std::string_view text)
        : from(first), to(last), way(how), says(text) {}
    constexpr Answer(int64_t code, Way how, std::string_view text = "") : Answer(code, code, how, text) {}
    constexpr Answer(Way how, std::string_view text = "") : Answer(LEAST, MOST, how, text) {}

    int64_t from, to;
    Way way;
    std::string_view says;
};

// A table, of which the last row covers all codes that no other names. One without it doesn't compile.
class Answers {
public:
    template <size_t N>
    consteval Answers(const Answer (&rows)[N]) : _rows(rows) {  // NOLINT: tables turn into it by themselves
        if (rows[N - 1].from != Answer::LEAST || rows[N - 1].to != Answer::MOST) {
            throw "the last row has to be for all other codes";
        }
    }
    const Answer& to(int64_t code) const;

private:
    std::span<const Answer> _rows;
};

void say(Notices& notices, Answers answers, int64_t code, std::string_view about = "");
// For those who show it in a place of their own.
std::string in_words(Answers answers, int64_t code, std::string_view about = "");

}  // namespace velkor
