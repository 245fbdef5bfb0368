/*
 * Finds the first row that fits a code, fills in its words and shows them the way that row names.
 */
#include "core/answers.h"

#include "core/notices.h"
#include "engine/base/text.h"

#include <algorithm>

namespace velkor {

const Answer& Answers::to(int64_t code) const {
    // Needs no test for the end, since the last row fits whatever code comes.
    return *std::ranges::find_if(_rows, [code](const Answer& a) { return code >= a.from && code <= a.to; });
}

std::string in_words(Answers answers, int64_t code, std::string_view about) {
    // The code goes in first, so a "%d" inside `about` stays untouched.
    return replaced(replaced(answers.to(code).says, "%d", std::to_string(code)), "%s", about);
}

void say(Notices& notices, Answers answers, int64_t code, std::string_view about) {
    std::string text = in_words(answers, code, about);
    switch (answers.to(code).way) {
        case Answer::LINE:
            return notices.say_sys(text);
        case Answer::TOAST:
            return notices.toast(std::move(text));
        case Answer::CHAT:
            return notices.sys_line(text);
        case Answer::SILENT:
            return;
    }
}

}  // namespace velkor
