#include "engine/ui/edited_text.h"

#include "engine/base/text.h"

#include <algorithm>

namespace engine {
namespace {

constexpr std::string_view BLANKS = " \n";

}  // namespace

void EditedText::set_text(std::string_view text) {
    _text = written(text);
    _length = uint32_t(text_length(_text));
    _caret = _anchor = _length;
}

// As it may stand in this text: without control characters, and line breaks only where there are many lines.
std::string EditedText::written(std::string_view text) const {
    std::string out;
    out.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        char32_t c = next_code_point(text, i);
        bool line_end = c == '\n' || c == 0x2028 || c == 0x2029;
        if (line_end || c == '\t') {
            append_code_point(out, line_end && _many_lines ? '\n' : ' ');
        } else if (c >= ' ' && c != 0x7F && !(c >= 0x80 && c < 0xA0)) {
            append_code_point(out, c);
        }
    }
    return out;
}

// ---- caret and selection

void EditedText::move_caret(uint32_t to, bool selecting) {
    _caret = std::min(to, _length);
    _anchor = selecting ? _anchor : _caret;
}

void EditedText::select(uint32_t from, uint32_t to) {
    _anchor = std::min(from, _length);
    _caret = std::min(to, _length);
}

uint32_t EditedText::selection_begin() const { return std::min(_caret, _anchor); }
uint32_t EditedText::selection_end() const { return std::max(_caret, _anchor); }

std::string EditedText::selected() const {
    return text_part(_text, selection_begin(), selection_end() - selection_begin());
}

uint32_t EditedText::word_after(uint32_t place) const {
    size_t blank = std::min(_text.find_first_of(BLANKS, byte_index(_text, place)), _text.size());
    return uint32_t(code_point_index(_text, std::min(_text.find_first_not_of(BLANKS, blank), _text.size())));
}

uint32_t EditedText::word_before(uint32_t place) const {
    std::string_view before = std::string_view(_text).substr(0, byte_index(_text, place));
    size_t last = before.find_last_not_of(BLANKS);
    size_t blank = last == before.npos ? before.npos : before.find_last_of(BLANKS, last);
    return uint32_t(code_point_index(_text, blank == before.npos ? 0 : blank + 1));
}

void EditedText::select_word(uint32_t place) {
    size_t at = byte_index(_text, place);
    size_t blank = at == 0 ? _text.npos : _text.find_last_of(BLANKS, at - 1);
    size_t end = std::min(_text.find_first_of(BLANKS, at), _text.size());
    select(uint32_t(code_point_index(_text, blank == _text.npos ? 0 : blank + 1)),
           uint32_t(code_point_index(_text, end)));
}

// ---- writing

bool EditedText::insert(std::string_view typed) {
    uint32_t kept = _length - (selection_end() - selection_begin());
    std::string text = text_cut(written(typed), _limit > kept ? _limit - kept : 0);
    if (text.empty()) {
        return false;
    }
    erase_selection();
    _text.insert(byte_index(_text, _caret), text);
    uint32_t count = uint32_t(text_length(text));
    _length += count;
    move_caret(_caret + count);
    return true;
}

bool EditedText::erase(uint32_t from, uint32_t to) {
    to = std::min(to, _length);
    if (from >= to) {
        return false;
    }
    size_t begin = byte_index(_text, from);
    _text.erase(begin, byte_index(_text, to) - begin);
    _length -= to - from;
    move_caret(from);
    return true;
}

bool EditedText::take_back(uint32_t sign) {
    if (has_selection()) {
        return erase_selection();
    }
    if (_caret == 0) {
        return false;
    }
    size_t last = byte_index(_text, _caret - 1);
    bool thai = is_thai(next_code_point(_text, last));
    return erase(thai ? _caret - 1 : std::min(sign, _caret - 1), _caret);
}

}  // namespace engine
