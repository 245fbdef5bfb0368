#include "hud/chat_log.h"

#include "engine/base/text.h"

#include <algorithm>

namespace velkor {

void ChatLog::add(ChatLine line) {
    constexpr size_t LONGEST = 300;
    line.text = text_cut(line.text, LONGEST);
    std::ranges::replace(line.text, '\n', ' ');
    _lines.push_back(std::move(line));
    if (_lines.size() > MOST_LINES) {
        _lines.pop_front();
    }
    added();
}

void ChatLog::clear() {
    _lines.clear();
    cleared();
}

}  // namespace velkor
