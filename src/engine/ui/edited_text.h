// A text while someone writes it: with a caret, a selection and a limit. All places are counted in code points.
// Functions that change the text tell whether they did.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

class EditedText {
public:
    explicit EditedText(bool many_lines) : _many_lines(many_lines) {}

    const std::string& text() const { return _text; }
    uint32_t length() const { return _length; }
    // The caret goes to the end.
    void set_text(std::string_view text);
    // Of code points. What is too long already stays as it is.
    void set_limit(uint32_t most) { _limit = most; }

    // ---- the caret, and the other end of the selection
    uint32_t caret() const { return _caret; }
    uint32_t anchor() const { return _anchor; }
    void move_caret(uint32_t to, bool selecting = false);
    void select(uint32_t from, uint32_t to);
    bool has_selection() const { return _caret != _anchor; }
    uint32_t selection_begin() const;
    uint32_t selection_end() const;
    std::string selected() const;
    // Where the next word, or the one before, begins. Words are what stands between blanks.
    uint32_t word_after(uint32_t place) const;
    uint32_t word_before(uint32_t place) const;
    void select_word(uint32_t place);

    // ---- writing
    // In place of the selection, as much as there is room for.
    bool insert(std::string_view typed);
    bool erase(uint32_t from, uint32_t to);
    bool erase_selection() { return erase(selection_begin(), selection_end()); }
    // One step back from the caret, before which a sign begins at `sign`: Thai marks come off their letter one by
    // one, as they were typed, while an emoji goes whole.
    bool take_back(uint32_t sign);

private:
    std::string written(std::string_view text) const;

    std::string _text;
    uint32_t _length = 0;
    uint32_t _caret = 0, _anchor = 0;
    uint32_t _limit = 4000;
    bool _many_lines;
};

}  // namespace engine
