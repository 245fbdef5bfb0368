#include "hud/chat_log.h"

namespace velkor {

void ChatLog::add(ChatLine line) {
    _lines.push_back(std::move(line));
    if (_lines.size() > MOST_LINES) {
        _lines.pop_front();
    }
    added();
}

}  // namespace velkor
