// Asks the player something, over whatever shows at the moment. There is one such question at a time: a new one takes
// the place of the last, whose choices then never run.
//
//     prompts.confirm("ออกจากปาร์ตี้?", {{"ออกจากปาร์ตี้", [this] { leave(); }}});
//     prompts.request(name + " ชวนเข้าปาร์ตี้", {"เข้าร่วม", [this] { answer(true); }},
//                     {"ปฏิเสธ", [this] { answer(false); }});
//
// Titles and labels are plain text: what a player wrote may stand in them as it is.
#pragma once

#include <functional>
#include <string>
#include <vector>

namespace velkor {

class Prompts {
public:
    struct Choice {
        std::string label;
        std::function<void()> act;
    };

    // The choices from the top down, and below them one to leave everything as it is. A choice may ask the next
    // question.
    virtual void confirm(std::string title, std::vector<Choice> choices) = 0;

    // What another player wants to know. Who doesn't answer for 20 seconds has refused; who closes the question, or
    // turns to something else, has said nothing at all.
    virtual void request(std::string title, Choice accept, Choice refuse) = 0;

protected:
    ~Prompts() = default;
};

}  // namespace velkor
