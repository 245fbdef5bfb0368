/*
 * Looks up a code in the caller's table and hands the row's text, with the code filled in, to the
 * notice call that its way selects.
 */
#include "app_core/answers.h"

#include "engine/base/text.h"
#include "hud/notices.h"

#include <algorithm>

namespace velkor {

void say(Notices& notices, std::span<const Answer> answers, int64_t code) {
    // Both ends count, and the first fit wins, so general rows must stand last.
    auto answer = std::ranges::find_if(answers, [code](const Answer& a) { return code >= a.from && code <= a.to; });
    if (answer == answers.end() || answer->way == Answer::SILENT) {
        return;
    }
    std::string text = engine::format(answer->says, code);
    if (answer->way == Answer::LINE) {
        notices.say_sys(text);
    } else if (answer->way == Answer::CHAT) {
        notices.sys_line(text);
    } else {
        notices.toast(std::move(text));
    }
}

}  // namespace velkor
