// Values to JSON texts.
#include "engine/base/text.h"
#include "engine/base/value.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {
namespace {

namespace json = boost::json;

// Builds the text by recursion: `write` picks the form by kind, and lists and records call it
// again for what they hold. Everything is appended to `_out`, which `take` may move away, so a
// writer serves for one value.
class Writer {
public:
    explicit Writer(JsonStyle style) : _style(style) {}

    void write(const Value& v) {
        switch (v.kind()) {
            case json::kind::null:
                _out += "null";
                break;
            case json::kind::bool_:
                _out += v.get_bool() ? "true" : "false";
                break;
            case json::kind::int64:
                _out += std::to_string(v.get_int64());
                break;
            case json::kind::uint64:
                _out += std::to_string(v.get_uint64());
                break;
            case json::kind::double_:
                // JSON knows neither infinity nor NaN, so they become null. A whole real loses its
                // point: 2.0 is written as "2" and reads back as an integer.
                _out += std::isfinite(v.get_double()) ? number_text(v.get_double()) : "null";
                break;
            case json::kind::string:
                write_text(v.get_string());
                break;
            case json::kind::array:
                write_list(v.get_array());
                break;
            case json::kind::object:
                write_record(v.get_object());
                break;
        }
    }
    // A text that was cut inside a letter would make the receiver refuse the whole message.
    std::string take() { return valid_utf8(_out) ? std::move(_out) : repaired_utf8(_out); }

private:
    void write_text(std::string_view s) {
        _out += '"';
        for (char c : s) {
            write_letter(c);
        }
        _out += '"';
    }

    void write_letter(char c) {
        // The two texts are paired by position: the line break is third in `letters`, and its name
        // "n" is third in `names`.
        constexpr std::string_view letters = "\"\\\n\r\t", names = "\"\\nrt";
        constexpr char hex[] = "0123456789abcdef";
        // Without the cast the bytes of UTF-8 letters, negative where char is signed, would count
        // as control characters.
        if (uint8_t(c) >= ' ' && c != '"' && c != '\\') {
            _out += c;
        } else if (size_t i = letters.find(c); i < letters.size()) {
            _out += {'\\', names[i]};
        } else {
            _out += {'\\', 'u', '0', '0', hex[c >> 4], hex[c & 15]};
        }
    }

    void write_list(const List& items) {
        _out += '[';
        ++_depth;
        for (size_t i = 0; i < items.size(); ++i) {
            begin_item(i == 0);
            write(items[i]);
        }
        end_items(items.empty());
        _out += ']';
    }

    void write_record(const Record& m) {
        // Sorting pointers leaves the record untouched and copies no values. With the other styles
        // the members keep the record's own order.
        std::vector<const json::key_value_pair*> members;
        for (const auto& member : m) {
            members.push_back(&member);
        }
        if (_style == JsonStyle::SORTED) {
            std::sort(members.begin(), members.end(), [](auto* a, auto* b) { return a->key() < b->key(); });
        }
        _out += '{';
        ++_depth;
        for (size_t i = 0; i < members.size(); ++i) {
            begin_item(i == 0);
            write_text(members[i]->key());
            _out += _style == JsonStyle::INDENTED ? ": " : ":";
            write(members[i]->value());
        }
        end_items(members.empty());
        _out += '}';
    }

    void begin_item(bool first) {
        if (!first) {
            _out += ',';
        }
        begin_line();
    }
    // The depth falls before the line break, so that the closing bracket stands under the line
    // that opened it. Without items there is no break, and an empty list stays "[]".
    void end_items(bool none) {
        --_depth;
        if (!none) {
            begin_line();
        }
    }
    void begin_line() {
        if (_style == JsonStyle::INDENTED) {
            _out += '\n';
            _out.append(_depth * 2, ' ');
        }
    }

    std::string _out;
    JsonStyle _style;
    // Open lists and records around the current place. Each `++_depth` needs its `end_items`, or
    // all later lines are indented wrongly.
    size_t _depth = 0;
};

}  // namespace

std::string write_json(const Value& v, JsonStyle style) {
    Writer writer(style);
    writer.write(v);
    return writer.take();
}

}  // namespace engine
