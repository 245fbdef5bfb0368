/*
 * Reads markup in one pass into plain text and a list of looks. Text up to the next bracket is
 * copied, then the bracket is tried as a tag; if it is none, it stays as text. Open tags lie on a
 * stack whose entries hold the look of everything around them combined, so the top one alone
 * decides how new text looks. Parts are counted in code points, not bytes, as the layout expects.
 */
#include "engine/text/rich.h"

#include "engine/base/text.h"

namespace engine {

namespace {

// Longer ones are no tags; more within each other count as text. Both keep hostile markup cheap.
constexpr size_t LONGEST_TAG = 512;
constexpr size_t MOST_OPEN = 32;

enum class Tag : uint8_t { COLOR, BOLD, CENTRE, LINK };

bool is_color(std::string_view s) {
    return (s.size() == 7 || s.size() == 9) && s[0] == '#' &&
           s.find_first_not_of("0123456789abcdefABCDEF", 1) == s.npos;
}

class MarkupReader {
public:
    RichText read(std::string_view markup) {
        for (size_t i = 0; i < markup.size();) {
            size_t bracket = std::min(markup.find('[', i), markup.size());
            add(markup.substr(i, bracket - i));
            i = bracket;
            if (i == markup.size()) {
                break;
            }
            // Counted from the bracket: for "[b]" it is 2, the name is one character long and
            // reading goes on 3 further. The limited search keeps many unclosed brackets cheap.
            size_t end = markup.substr(i, LONGEST_TAG).find(']');
            if (end != markup.npos && take_tag(markup.substr(i + 1, end - 1))) {
                i += end + 1;
            } else {
                // Only the bracket is used up, so a tag right behind it still works: "[x[b]" gives
                // the text "[x" and then opens bold.
                add("[");
                ++i;
            }
        }
        return std::move(_out);
    }

private:
    struct Open {
        Tag tag;
        TextLook look;  // with this tag and all around it
    };

    void add(std::string_view text) {
        if (text.empty()) {
            return;
        }
        TextLook look = _open.empty() ? TextLook() : _open.back().look;
        // Parts begin with text, not with tags, so tags around nothing leave no trace. "[b]a[/b]b"
        // gives a bold part at 0 and a plain one at 1.
        if (_out.parts.empty() || _out.parts.back().look != look) {
            _out.parts.push_back({_length, look});
        }
        _out.text += text;
        _length += uint32_t(text_length(text));
    }

    // False when this is no tag.
    bool take_tag(std::string_view tag) {
        if (tag == "lb") {
            add("[");
            return true;
        }
        if (tag.starts_with('/')) {
            return close(tag.substr(1));
        }
        // Checked after "[lb]" and the closing tags, which therefore work at full depth too.
        if (_open.size() == MOST_OPEN) {
            return false;
        }
        if (tag == "b") {
            return open(Tag::BOLD, {});
        }
        if (tag == "center") {
            return open(Tag::CENTRE, {});
        }
        if (tag.starts_with("color=") && is_color(tag.substr(6))) {
            return open(Tag::COLOR, tag.substr(6));
        }
        return tag.starts_with("url=") && open(Tag::LINK, tag.substr(4));
    }

    bool open(Tag tag, std::string_view value) {
        TextLook look = _open.empty() ? TextLook() : _open.back().look;
        if (tag == Tag::LINK) {
            look.link = int(_out.links.size());
            _out.links.emplace_back(value);
        }
        if (tag == Tag::COLOR) {
            look.color = color_of(value);
            look.has_color = true;
        }
        // Only ever switches on, so a colour within bold text stays bold.
        look.bold |= tag == Tag::BOLD;
        look.centred |= tag == Tag::CENTRE;
        _open.push_back({tag, look});
        return true;
    }

    // Ends the innermost tag of this name. Tags that were opened within it and not closed end too.
    bool close(std::string_view name) {
        // In the order of `Tag`, whose values are the index.
        constexpr std::string_view NAMES[] = {"color", "b", "center", "url"};
        for (size_t i = _open.size(); i-- > 0;) {
            if (NAMES[size_t(_open[i].tag)] == name) {
                _open.erase(_open.begin() + ptrdiff_t(i), _open.end());
                return true;
            }
        }
        return false;
    }

    RichText _out;
    std::vector<Open> _open;
    uint32_t _length = 0;
};

}  // namespace

RichText parse_markup(std::string_view markup) {
    // Repaired first, so that no tag can part the bytes of a sign.
    return valid_utf8(markup) ? MarkupReader().read(markup) : MarkupReader().read(repaired_utf8(markup));
}

// Brackets alone are enough, as every tag starts with one: "[b]" becomes "[lb]b]" and is read back
// as "[b]".
std::string escape_markup(std::string_view text) { return replaced(text, "[", "[lb]"); }

}  // namespace engine
