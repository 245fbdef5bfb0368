#include "engine/base/value.h"

#include "engine/base/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <vector>

namespace engine {
namespace {

namespace json = boost::json;

// Every real with a smaller magnitude holds each of its integers exactly.
constexpr double MAX_EXACT = 9e15;

// What stands in for everything that is missing. Never destroyed, so that it serves statics too.
template <class T>
const T& nothing() {
    static const T& it = *new T;
    return it;
}

std::optional<int64_t> to_integer(double r) {
    constexpr double limit = 9223372036854775808.0;
    if (!(r >= -limit && r < limit)) {
        return {};
    }
    return int64_t(r);
}

bool whole(double r) { return std::trunc(r) == r; }

bool same_number(const Value& a, const Value& b) {
    if (a.is_double() && b.is_double()) {
        return a.get_double() == b.get_double();
    }
    if (a.is_double()) {
        return same_number(b, a);
    }
    if (b.is_double()) {
        double r = b.get_double();
        return whole(r) && r == a.to_number<double>() && (!a.is_int64() || to_integer(r) == a.get_int64());
    }
    return a == b;
}

class Writer {
public:
    explicit Writer(JsonStyle style) : _style(style) {}

    void write(const Value& v) {
        switch (v.kind()) {
            case json::kind::null: _out += "null"; break;
            case json::kind::bool_: _out += v.get_bool() ? "true" : "false"; break;
            case json::kind::int64: write_number(v.get_int64()); break;
            case json::kind::uint64: write_number(v.get_uint64()); break;
            case json::kind::double_: write_real(v.get_double()); break;
            case json::kind::string: write_text(v.get_string()); break;
            case json::kind::array: write_list(v.get_array()); break;
            case json::kind::object: write_record(v.get_object()); break;
        }
    }
    // A text that was cut inside a letter would make the receiver refuse the whole message.
    std::string take() { return valid_utf8(_out) ? std::move(_out) : repaired_utf8(_out); }

private:
    template <class Number, class... Format>
    void write_number(Number n, Format... format) {
        char digits[32];
        _out.append(digits, std::to_chars(digits, std::end(digits), n, format...).ptr);
    }

    void write_real(double r) {
        if (!std::isfinite(r)) {
            _out += "null";
        } else if (whole(r) && std::abs(r) < 1.8e19) {
            write_number(r + 0.0, std::chars_format::fixed);  // -0 becomes 0
        } else {
            write_number(r);
        }
    }

    void write_text(std::string_view s) {
        _out += '"';
        for (char c : s) {
            write_letter(c);
        }
        _out += '"';
    }

    void write_letter(char c) {
        static constexpr char hex[] = "0123456789abcdef";
        switch (c) {
            case '"': _out += "\\\""; return;
            case '\\': _out += "\\\\"; return;
            case '\n': _out += "\\n"; return;
            case '\r': _out += "\\r"; return;
            case '\t': _out += "\\t"; return;
        }
        if (uint8_t(c) < ' ') {
            _out += {'\\', 'u', '0', '0', hex[c >> 4], hex[c & 15]};
        } else {
            _out += c;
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
    size_t _depth = 0;
};

}  // namespace

int64_t as_integer(const Value& v, int64_t otherwise) {
    if (v.is_int64()) {
        return v.get_int64();
    }
    return v.is_double() ? to_integer(v.get_double()).value_or(otherwise) : otherwise;
}

double as_real(const Value& v, double otherwise) {
    switch (v.kind()) {
        case json::kind::int64: return double(v.get_int64());
        case json::kind::uint64: return double(v.get_uint64());
        case json::kind::double_: return std::isfinite(v.get_double()) ? v.get_double() : otherwise;
        default: return otherwise;
    }
}

bool as_truth(const Value& v, bool otherwise) { return v.is_bool() ? v.get_bool() : otherwise; }

std::string_view as_text(const Value& v, std::string_view otherwise) {
    return v.is_string() ? std::string_view(v.get_string()) : otherwise;
}

const List& as_list(const Value& v) { return v.is_array() ? v.get_array() : nothing<List>(); }
const Record& as_record(const Value& v) { return v.is_object() ? v.get_object() : nothing<Record>(); }

const Value& at(const Value& m, std::string_view key) { return at(as_record(m), key); }

const Value& at(const Record& m, std::string_view key) {
    const Value* found = m.if_contains(key);
    return found ? *found : nothing<Value>();
}

const Value& at(const Value& list, size_t index) {
    const List& items = as_list(list);
    return index < items.size() ? items[index] : nothing<Value>();
}

Value keep(const Value& v) { return Value(v, json::storage_ptr()); }

bool same(const Value& a, const Value& b) {
    if (a.is_number() && b.is_number()) {
        return same_number(a, b);
    }
    if (a.is_array() && b.is_array()) {
        return std::equal(a.get_array().begin(), a.get_array().end(), b.get_array().begin(), b.get_array().end(), same);
    }
    if (a.is_object() && b.is_object()) {
        auto same_member = [](const auto& x, const auto& y) { return x.key() == y.key() && same(x.value(), y.value()); };
        const Record &x = a.get_object(), &y = b.get_object();
        return std::equal(x.begin(), x.end(), y.begin(), y.end(), same_member);
    }
    return a == b;
}

void set(Record& m, std::string_view key, Value v) { m.insert_or_assign(key, std::move(v)); }

bool remove(Record& m, std::string_view key) {
    auto found = m.find(key);
    if (found == m.end()) {
        return false;
    }
    m.stable_erase(found);
    return true;
}

std::string value_text(const Value& v) { return v.is_string() ? std::string(as_text(v)) : write_json(v); }

std::string write_json(const Value& v, JsonStyle style) {
    Writer writer(style);
    writer.write(v);
    return writer.take();
}

Value with_integers(const Value& v) {
    if (v.is_double() && whole(v.get_double()) && std::abs(v.get_double()) < MAX_EXACT) {
        return int64_t(v.get_double());
    }
    if (v.is_array()) {
        List items;
        items.reserve(v.get_array().size());
        for (const Value& item : v.get_array()) {
            items.push_back(with_integers(item));
        }
        return items;
    }
    if (v.is_object()) {
        Record m;
        m.reserve(v.get_object().size());
        for (const auto& member : v.get_object()) {
            m.emplace(member.key(), with_integers(member.value()));
        }
        return m;
    }
    return keep(v);
}

}  // namespace engine
