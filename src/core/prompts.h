// Asks the player something, over whatever shows at the moment.
//
//     prompts.confirm("ออกจากปาร์ตี้?", {{"ออกจากปาร์ตี้", [this] { leave(); }}});
//     prompts.request({.question = {"party", {Asker::PLAYER, name}, Question::SOON},
//                      .title = name + " ชวนเข้าปาร์ตี้",
//                      .accept = {"เข้าร่วม", [this] { answer(true); }},
//                      .refuse = {"ปฏิเสธ", [this] { answer(false); }}});
//     prompts.take_back("party");
//
// `confirm` is for what the player began: there is one such question at a time, and a new one takes the place of the
// last, whose choices then never run. One that comes later by itself, with an answer of the server, lies above the last
// and leaves it as it is. What somebody else wants to know is a `request`: a card that lies above everything and takes
// nothing away but its own place. What becomes of it is in requests.h.
//
// Titles and labels are plain text: what a player wrote may stand in them as it is. Further lines of a title are
// smaller.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {

// What a player is called whose name nobody has told.
constexpr std::string_view SOMEBODY = "ผู้เล่น";

// Who wants something of the player.
struct Asker {
    enum Kind : uint8_t {
        PLAYER,
        CLUB,  // through one of its members
        GAME,
    };
    Asker(Kind is, std::string called, int64_t who = 0) : kind(is), name(std::move(called)), character(who) {}

    Kind kind;
    std::string name;   // empty when nobody tells
    int64_t character;  // of the player, which he keeps when he changes his name; 0 when nobody tells

    bool has_name() const { return !name.empty(); }
    // For what the player reads.
    std::string called() const { return has_name() ? name : std::string(SOMEBODY); }

    bool operator==(const Asker& other) const {
        bool is_same_character = character == other.character;
        return kind == other.kind &&
               ((character != 0 && is_same_character) || (name == other.name && (has_name() || is_same_character)));
    }
};

// What he wants, and how long he waits for the answer.
struct Question {
    static constexpr double SOON = 20, TO_THINK = 60;
    Question(std::string what, Asker who, double how_long)
        : kind(std::move(what)), asker(std::move(who)), seconds(how_long) {}

    std::string kind;
    Asker asker;
    double seconds;
};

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
    // About somebody or something on this map: it is closed when that is left.
    virtual void confirm_here(std::string title, std::vector<Choice> choices) = 0;

    struct Request {
        Question question;
        std::string title;
        // Who has seen it and doesn't answer in time has refused. Who closes the question has said nothing at all.
        // Without a label there is nothing to refuse: it is only to be read, when nothing else is open.
        Choice accept, refuse = {};
        std::string about = {};               // in smaller letters below the title
        std::function<void()> too_late = {};  // when time is up, if that isn't the same as refusing
        // The answer names nobody, so the server takes it for whoever asked last.
        bool is_to_the_last = false;
        // Both have to stand on the same map for it, so leaving that refuses it.
        bool is_here = false;

        bool is_question() const { return !refuse.label.empty(); }
        // Others in a match or a dungeon wait for the answer, and only an answer ends it.
        bool hurries() const { return question.asker.kind == Asker::GAME && is_question(); }
    };
    virtual void request(Request request) = 0;
    // Nobody wants an answer any more: to questions of this kind, or to the one of this asker.
    virtual void take_back(std::string_view kind) = 0;
    virtual void take_back(std::string_view kind, const Asker& asker) = 0;

protected:
    ~Prompts() = default;
};

}  // namespace velkor
