// Asks the server something and waits for its answer.
//
//     Task<> PostBox::take(int64_t letter) {
//         std::optional<Value> answer = co_await ask({{"c", "postTake"}, {"id", letter}}, "postTakeFb", "id");
//         if (!answer) {
//             say_no_answer(_game);                               // it may have done it all the same
//         } else if (integer(*answer, "res") == 0) ...
//     }
//     co_await ask({{"c", "x44"}, {"op", "petDual"}, {"x", 3}, {"y", 0}}, "x44/petDual");
//
// Everybody else has had the answer by then: the bag already holds what was taken out of a letter. When the line ends
// before, or the question is held back, the flow that asked ends too, without a word.
#pragma once

#include "engine/base/event.h"
#include "engine/base/value.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

// `type` is that of the answer, "x44/petDual" for one of a family; there may be several, between blanks. One answer
// wakes everyone who waits for its type, so `by` names the field that says what it is about: it has to be the same in
// the command and in the answer. None when no such answer came within `patience` seconds.
Task<std::optional<Value>> ask(Value command, std::string type, std::string by = "", double patience = 8);
// For answers that name what they are about in another way than the command does.
Task<std::optional<Value>> ask(Value command, std::string type, std::function<bool(const Value&)> is_mine,
                               double patience = 8);

// What is said when no answer came to a question that changes nothing, so that it may be asked again. After all others
// `say_no_answer` (windows/paying.h) says what to look at first.
constexpr std::string_view ASK_AGAIN = "เซิร์ฟเวอร์ไม่ตอบ ลองใหม่อีกครั้ง";

// For flows that wait in a way of their own for what the server does: nobody will answer once the line has ended, so a
// flow that holds one of these ends then.
//
//     NeedsLine line;
//     while (game.bag.item(cell).n > left) co_await within(game.bag.changed, PATIENCE);
class NeedsLine {
public:
    NeedsLine();

private:
    Life _life;
};

}  // namespace velkor
