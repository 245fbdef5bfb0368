// What was said, as far as the player can read it again.
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"

#include <deque>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

struct ChatLine {
    std::string text;
    std::string kind;  // "chat", "party", "club", "whisper" or "sys"
    List links;        // to items in it, made by those who can open them
    std::string with;  // of a whisper: the other one
};

class ChatLog {
public:
    static constexpr size_t MOST_LINES = 200;

    // In one line, and no longer than anyone would read, whatever somebody wrote.
    void add(ChatLine line);
    void clear();
    const std::deque<ChatLine>& lines() const { return _lines; }

    Event<> added;  // it is the last one
    Event<> cleared;

private:
    std::deque<ChatLine> _lines;
};

}  // namespace velkor
