// What the server's answers mean, by their code, in words for the player. The table lies with whoever asks:
//
//     using enum Answer::Way;
//     constexpr Answer TAKEN[] = {
//         {1, LINE, "รับของจากจดหมายแล้ว"},
//         {2, 4, TOAST, "ช่องเก็บของเต็ม"},             // for codes from 2 to 4
//         {TOAST, "รับของไม่สำเร็จ (%d)"},              // for all others
//     };
//     say(notices, TAKEN, integer(*answer, "fb"));
#pragma once

#include <cstdint>
#include <limits>
#include <span>
#include <string_view>

namespace velkor {

class Notices;

// What one code means, or several. The first row that fits counts; "%d" is the code.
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

// Nothing is said about a code that no row fits.
void say(Notices& notices, std::span<const Answer> answers, int64_t code);

}  // namespace velkor
