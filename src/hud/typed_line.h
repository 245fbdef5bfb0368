// A line that a player typed into the chat, taken apart: who shall hear it, and what.
//
//     TypedLine line = read_typed_line("/p ไปไหนกันดี");             // for the party: "ไปไหนกันดี"
//     line = read_typed_line("@สายฝน อยู่ไหน");                      // for one player
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace velkor {

// The numbers are those of messages.
enum class ChatType : uint8_t {
    NEAR = 2,
    WHISPER = 3,
    PARTY = 4,
    CLUB = 6,
    ALLIANCE = 7,
    AREA = 8,
    PARTY_SEARCH = 9,
    YELL = 10,
};

struct TypedLine {
    ChatType type = ChatType::NEAR;
    std::string to;         // for a whisper
    bool is_reply = false;  // a whisper to whoever whispered last
    std::string text;       // may be empty
};

TypedLine read_typed_line(std::string_view line);

// How the player's own line begins in the chat, and its kind there.
struct ChatTypeLook {
    std::string_view tag, kind;
};
ChatTypeLook look_of(ChatType type);

}  // namespace velkor
