// Others in a match or a dungeon wait for the answer: it comes before all else, and only an answer ends it.
#pragma once

#include "core/prompts.h"

#include <cmath>

namespace velkor {

inline bool hurries(const Prompts::Request& request) {
    const Question& question = request.question;
    return request.is_question() && question.asker.kind == Asker::GAME && std::isfinite(question.seconds);
}

}  // namespace velkor
