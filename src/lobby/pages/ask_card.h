// The lobby's question: a card over the page with up to two fields for digits, such as the second password.
//
//     add<AskCard>(AskCard::Question{.title = "ลบตัวละคร", .fields = 1, .danger = true, .ok_text = "ลบ"},
//                  [this](const std::string& digits) { erase(digits); });
#pragma once

#include "engine/ui/control.h"

#include <functional>
#include <string>

namespace engine {
class Column;
class TextField;
}  // namespace engine

namespace velkor {

using namespace engine;

class FitText;

// Without `ok_text` it can only be cancelled.
struct LobbyQuestion {
    std::string title;
    std::string hint;
    int fields = 0;
    bool danger = false;
    std::string ok_text;
};

class AskCard final : public Control {
public:
    // It is gone by the time of the answer; a cancelled one has none.
    AskCard(const LobbyQuestion& question, std::function<void(const std::string&)> answered);

    // 4 to 20 digits.
    static bool good_digits(const std::string& text);

private:
    TextField& add_field(Column& column, const char* placeholder);
    void confirm();

    std::function<void(const std::string&)> _answered;
    TextField* _first = nullptr;
    TextField* _second = nullptr;
    FitText* _problem = nullptr;
};

}  // namespace velkor
