// The whole chat, over the left side of the screen: what was said, by kinds, and a line to write. It takes the finger
// itself, with ordinary controls.
//
//     phone.sheet.open();
//     phone.sheet.write_to("@สมชาย ");                        // the player only has to go on
#pragma once

#include "hud/chat_log.h"
#include "hud/hud_part.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace engine {
class Column;
class DropDown;
class ScrollArea;
class TextField;
}  // namespace engine

namespace velkor {

class ChatSheet final : public HudPart {
public:
    ChatSheet(HudFrame& frame, ChatLog& log);

    // Markup for a line with links; the colour is that of its kind.
    std::function<std::string(const ChatLine& line, Color color)> link_fmt;

    void open();
    // Lets go of the keyboard. What was written stays in its line.
    void close();
    bool is_open() const { return visible(); }

    // "all", "party", "club", "whisper" or "sys". What is written there goes to those who are heard there.
    void show_tab(std::string_view tab);
    // Goes to their tab, unless they can be read here.
    void show_whispers();
    // Somebody whispered: he hears the next answer, but not the one that is being written to somebody else. So does
    // whoever the player has just whispered to by his name.
    void whispered(std::string_view name);
    // Opens the sheet, where the next line goes to him, whoever else whispers meanwhile.
    void answer(std::string_view name);
    // Raises "chat_send_text" with what was written, and what sends it to the chosen channel in front of it. It stays
    // in its line until it was sent, and a whisper also shows then.
    void send();
    void sent(std::string_view line);
    // Opens the sheet with a text in its line, the caret behind it.
    void write_to(std::string_view text);
    // At the caret.
    void insert(std::string_view text);
    // What stands in its line, and wasn't sent yet.
    std::string written() const;

private:
    void build() override;
    void update(double seconds) override;
    void add_header(Control& sheet, float width);
    void add_writing_line(Control& sheet, float width);
    void add_log(Control& sheet);
    // Down to the screen's edge, or to a keyboard: what one answers stands at its end.
    Rect log_rect() const;
    bool shows(const ChatLine& line) const;
    void show_lines();
    void add_line(const ChatLine& line);
    void take_last_line();
    void choose_listener();
    // Who hears the line as it stands there, in the colour that it will have.
    void show_listener();
    void talk_with(const std::string& name);
    std::vector<std::string> channels() const;
    // Beside it, however long a name is.
    void place_input();
    void forget();

    ChatLog& _log;
    std::string _tab = "all";
    Ref<TextField> _input;
    Ref<DropDown> _to;
    Ref<Control> _log_box;
    Ref<ScrollArea> _scroll;
    Ref<Column> _rows;
    size_t _channel = 0;
    std::optional<size_t> _usual;  // that one, while a whisper is answered that was tapped
    std::string _left;             // in its line, when it was closed
    struct Whispers {
        std::string from;  // the last who whispered, for whom "/r" stands
        std::string with;  // he, or whoever the player has named since
    };
    Whispers _latest;
    Whispers _answered;       // as it was when the line was begun: who hears it doesn't change while it is written
    bool _is_chosen = false;  // the player has chosen him since the sheet was opened
};

}  // namespace velkor
