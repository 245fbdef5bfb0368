// Asks the player something, over whatever shows at the moment.
//
//     prompts.confirm("ออกจากปาร์ตี้?", {{"ออกจากปาร์ตี้", [this] { leave(); }}});
//     prompts.request(name + " ชวนเข้าปาร์ตี้", {"เข้าร่วม", [this] { answer(true); }},
//                     {"ปฏิเสธ", [this] { answer(false); }});
//
// `confirm` is for what the player began: there is one such question at a time, and a new one takes the place of the
// last, whose choices then never run. What somebody else wants to know is a `request`: it lies above everything, takes
// nothing away, and never a tap that was meant for something else. While one waits for its answer, the next ones wait
// for their turn.
//
// Titles and labels are plain text: what a player wrote may stand in them as it is. Further lines of a title are
// smaller.
#pragma once

#include "engine/ui/containers.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

class Prompts {
public:
    struct Choice {
        std::string label;
        std::function<void()> act;
        bool warns = false;  // to kick, leave or delete: red, like the button that led here
    };

    // The choices from the top down, and below them one to leave everything as it is. A choice may ask the next
    // question.
    virtual void confirm(std::string title, std::vector<Choice> choices) = 0;

    struct Request {
        std::string title;
        Choice accept, refuse;
        // Who doesn't answer for so long has refused; 0 is for ever. Who closes the question has said nothing at all.
        double seconds = 20;
        // A bar shows how time runs. Such a question can't wait and lies above the others, and has no way out but its
        // two answers.
        bool counts_down = false;
        std::function<void(engine::Column&)> build = {};  // between title and answers
        std::function<void()> too_late = {};              // when time is up, if that isn't the same as refusing
        // The next one of a name takes the place of the last, and whoever asked may take it back.
        std::string name = {};
        // Others wait for it, so it has no way out but its two answers.
        bool must_be_answered = false;
    };
    virtual void request(Request request) = 0;
    // It goes without an answer.
    virtual void take_back(std::string_view name) = 0;
    void request(std::string title, Choice accept, Choice refuse) {
        request(Request{std::move(title), std::move(accept), std::move(refuse)});
    }

protected:
    ~Prompts() = default;
};

}  // namespace velkor
