// Makes rows of messages odder. It knows what a good one looks like from those that it was shown, and what else may be
// in one from what the program reads.
//
//     OddRows odd;
//     odd.learn(message);
//     odd.change(row, seed);
//
// A row is what happens to a player, one thing a line: a message; a number of seconds in which nothing comes; a text,
// which is what he opens in the menu; and a number in brackets, the button that he presses in it.
#pragma once

#include "asked_fields.h"

#include <random>
#include <set>
#include <string>
#include <vector>

namespace velkor {

// Keeps what it learned in two stores, whole messages by type and single values by field name, and
// edits rows in place with both. `change` reseeds the dice and runs a random number of single
// edits; these draw on the stores, on the fields that `AskedFields` lists for a type, and on a
// fixed list of extreme values. The owner fills `types`, `entries` and `endings`; while the first
// two are empty, the edits that need them turn into others. So the outcome depends on the seed and
// also on what was learned before.
class OddRows {
public:
    using Row = std::vector<Value>;

    // By which it is handed out: "money", or "x44/petStyle" for one of a family.
    static std::string type_of(const Value& message) {
        // A "sys" message has its kind in "name", the other families in "k". A family message
        // without a kind goes by the bare family name.
        std::string type(text(message, "t"));
        std::string_view kind = text(message, type == "sys" ? "name" : "k");
        return is_family(type) && !kind.empty() ? type + "/" + std::string(kind) : type;
    }

    std::vector<std::string> types;    // all that the program listens to
    std::vector<std::string> entries;  // of the menu
    std::set<std::string> endings;     // what takes the player out of his world, which costs time: few are enough

    void learn(const Value& message) {
        // Values are gathered only from the examples that are kept, so a seventh message of a type
        // adds nothing to either store.
        constexpr size_t ENOUGH = 6;
        // A new list gets its first message at once. `good_message` relies on that: it picks from
        // any list it finds without asking whether it is empty.
        auto& known = _examples[type_of(message)];
        if (known.size() < ENOUGH) {
            known.push_back(message);
            remember("", message);
        }
    }

    void change(Row& row, unsigned seed) {
        _dice.seed(seed);
        // 1, 2, 4 and so on up to 64 edits, each count as likely as the others, so light changes
        // are as common as heavy ones.
        for (int count = 1 << below(7); count > 0; --count) {
            change_once(row);
        }
        // Comes after the edits, so it also thins out endings that were just inserted or copied.
        // Each has one chance in 200 to stay.
        std::erase_if(row, [this](const Value& line) { return endings.contains(type_of(line)) && !one_in(200); });
    }

private:
    static bool is_family(std::string_view type) {
        return type == "sys" || type == "x42" || type == "x43" || type == "x44" || type == "x45";
    }

    // From 0 to `most` - 1. Zero or less counts as 1 and gives 0, so there is no division by zero.
    int below(int most) { return int(_dice() % unsigned(std::max(1, most))); }
    bool one_in(int count) { return below(count) == 0; }
    template <class Things>
    auto& any_of(Things& things) {
        // `things` must not be empty, as its size is the divisor. The result refers into the
        // container: copy it before the container grows.
        return things[_dice() % things.size()];
    }

    void remember(std::string_view key, const Value& v) {
        constexpr size_t ENOUGH = 40;
        // The limit holds for each field name. What is inside `v` is still visited when the list
        // is full, since other names may have room.
        if (auto& known = _values[std::string(key)]; known.size() < ENOUGH) {
            known.push_back(v);
        }
        // Items go under the name of their list, beside the list itself: {"pos": [5, 0]} leaves
        // [5, 0], 5 and 0 under "pos".
        for (const Value& item : as_list(v)) {
            remember(key, item);
        }
        for (const auto& member : as_record(v)) {
            remember(member.key(), member.value());
        }
    }

    // ---- rows

    void change_once(Row& row) {
        // An empty row takes 0 and so gets messages, or without `types` a menu entry or a button.
        // Otherwise 8 of the 20 numbers go to changing a message that is there.
        int what = row.empty() ? 0 : below(20);
        // One more than the size, so that the end is a possible place too.
        auto at = row.begin() + below(int(row.size()) + 1);
        if (what < 5 && !types.empty()) {
            Row more;
            // Counts down to 0 inclusive: 1 to 12 messages, which stay together in the row.
            for (int count = below(12); count >= 0; --count) {
                more.push_back(any_message());
            }
            row.insert(at, more.begin(), more.end());
        } else if (what < 6 && !entries.empty()) {
            row.insert(at, Value(any_of(entries)));
        } else if (what < 8) {
            row.insert(at, List{below(40)});
        } else if (what < 9) {
            // 0.02 is there twice to be drawn twice as often.
            constexpr double SPANS[] = {0.02, 0.02, 0.1, 1, 12};
            row.insert(at, SPANS[below(5)]);
        } else if (row.empty()) {
            return;
        } else if (what < 10) {
            row.erase(row.begin() + below(int(row.size())));
        } else if (what < 11) {
            // A copy, because the insertion may move the lines that a reference would point to.
            Value again = any_of(row);
            row.insert(row.begin() + below(int(row.size()) + 1), again);
        } else if (what < 12) {
            // Both picks may be the same line.
            std::swap(any_of(row), any_of(row));
        } else if (Value& m = any_of(row); m.is_object()) {
            // A picked line that is no record is left alone. The type is read before the change
            // and steers all of it.
            change_record(m.as_object(), type_of(m));
        }
    }

    Value any_message() {
        const std::string& type = any_of(types);
        Value message = good_message(type);
        // Half of the messages stay as they are, a quarter get one change, an eighth two, and so
        // on.
        while (one_in(2)) {
            change_record(message.as_object(), type);
        }
        return message;
    }

    Value good_message(const std::string& type) {
        // Three times in four a known example is used, if there is one. Otherwise the message is
        // built from its type and the fields that are asked for.
        if (auto known = _examples.find(type); known != _examples.end() && !one_in(4)) {
            return any_of(known->second);
        }
        size_t slash = type.find('/');
        // Undoes `type_of`: "x44/petStyle" becomes "t": "x44" and "k": "petStyle". Without a slash
        // the whole type is "t".
        Record m{{"t", type.substr(0, slash)}};
        if (slash != type.npos) {
            m[type.starts_with("sys") ? "name" : "k"] = type.substr(slash + 1);
        }
        for (const auto& [name, kind] : AskedFields::all[type]) {
            // Fields set above are kept, so the message still has its type. Each other one is
            // missing one time in eight.
            if (!m.contains(name) && !one_in(8)) {
                m[name] = fitting(type, name, kind);
            }
        }
        return m;
    }

    // ---- values

    void change_value(Value& v, const std::string& type, const std::string& key) {
        // One time in four even a record or list is replaced whole. Otherwise the change goes down
        // into it, and a plain value or an empty list is replaced.
        if (one_in(4)) {
            v = one_in(2) ? odd() : known_or_odd(key);
        } else if (v.is_object()) {
            // The type remains that of the whole message, so a nested record may be given fields
            // that are asked of the message.
            change_record(v.as_object(), type);
        } else if (v.is_array() && !v.as_array().empty()) {
            change_list(v.as_array(), type, key);
        } else {
            v = one_in(2) ? odd() : known_or_odd(key);
        }
    }

    void change_record(Record& m, const std::string& type) {
        const auto& asked = AskedFields::all[type];
        if (!asked.empty() && one_in(3)) {
            auto field = std::next(asked.begin(), below(int(asked.size())));
            m[field->first] = fitting(type, field->first, field->second);
        } else if (!m.empty()) {
            auto member = std::next(m.begin(), below(int(m.size())));
            std::string key = member->key();
            // Nothing happens then: a changed "t" or "k" would send the message to other
            // listeners, or to none.
            if (key == "t" || key == "k") {
                return;
            }
            if (one_in(5)) {
                m.erase(member);
            } else {
                change_value(member->value(), type, key);
            }
        }
    }

    void change_list(List& items, const std::string& type, const std::string& key) {
        constexpr size_t MOST = 5000;
        // The list must not be empty, which `change_value` sees to. 0 drops an item, 1 repeats one
        // at the end, 2 sometimes resizes, and the rest change an item.
        int what = below(8);
        if (what == 0) {
            items.erase(items.begin() + below(int(items.size())));
        } else if (what == 1) {
            Value again = any_of(items);
            items.push_back(again);
        } else if (what == 2 && one_in(6)) {
            Value again = any_of(items);
            // Sizes from 3 to 3072, doubling. This may also shorten: a list of 100 is cut to 3
            // when the dice give 0.
            items.resize(std::min(MOST, size_t(3) << below(11)), again);
        } else {
            change_value(any_of(items), type, key);
        }
    }

    Value fitting(const std::string& type, const std::string& key, AskedFields::Kind kind) {
        // First come odd values, then mostly those seen under this name; only what is left is made
        // up by kind.
        if (one_in(8)) {
            return odd();
        }
        if (auto known = _values.find(key); known != _values.end() && !one_in(3)) {
            return any_of(known->second);
        }
        switch (kind) {
            case AskedFields::NUMBER:
                return below(one_in(2) ? 4 : 300);
            case AskedFields::TRUTH:
                return one_in(2);
            case AskedFields::TEXT:
                return Value("ลม");
            case AskedFields::RECORD:
                return some_record(type);
            default:
                // LIST and ANY end here.
                return some_list(type);
        }
    }

    Value some_record(const std::string& type) {
        Record m;
        for (const auto& [name, kind] : AskedFields::all[type]) {
            if (name != "t" && name != "k" && !one_in(3)) {
                // These don't go through `fitting`, which could call `some_record` for the same
                // type again and nest deeper and deeper.
                bool is_deep = kind == AskedFields::RECORD || kind == AskedFields::LIST || kind == AskedFields::ANY;
                m[name] = is_deep ? known_or_odd(name) : fitting(type, name, kind);
            }
        }
        return m;
    }

    Value some_list(const std::string& type) {
        List items;
        // Drawn once for the list, so its items have one shape; only with 3 is each item drawn
        // from the odd ones by itself.
        int kind = below(4);
        for (int count = below(6); count > 0; --count) {
            items.push_back(kind == 0   ? some_record(type)
                            : kind == 1 ? Value(below(100))
                            : kind == 2 ? Value({below(90), below(9)})
                                        : odd());
        }
        return items;
    }

    Value known_or_odd(const std::string& key) {
        auto known = _values.find(key);
        // Lists in `_values` get a value when they are made, so one that is found has something to
        // pick.
        return known == _values.end() ? odd() : any_of(known->second);
    }

    // What no honest server would send.
    Value odd() {
        // Built once, as some of these are long; callers get copies that they may change.
        static const List ALL{nullptr,
                              0,
                              1,
                              -1,
                              65535,
                              4294967295,
                              INT64_MAX,
                              INT64_MIN,
                              UINT64_MAX,
                              1e300,
                              -1e300,
                              1e-300,
                              -0.5,
                              0.5,
                              true,
                              false,
                              "",
                              "0",
                              "%s%n%d",
                              "[b]x[/b",
                              "\n\n\n",
                              "\xe0\xb9\x88\xe0\xb9\x88\xe0\xb9\x88",
                              std::string(48, 'f'),
                              std::string(20000, 'x'),
                              std::string(300, '\n'),
                              List(),
                              Record(),
                              {0, 0},
                              {1, 0},
                              {-1, -1},
                              {65535, 65535},
                              {1e300, -1e300, "x"},
                              {nullptr, nullptr, nullptr},
                              {{{"i", 1}, {"id", {26, 6}}}, {{"i", 1e300}}},
                              List(3000, 7)};
        return any_of(ALL);
    }

    std::mt19937 _dice;
    // By `type_of`, at most six each.
    std::map<std::string, std::vector<Value>> _examples;
    std::map<std::string, std::vector<Value>> _values;  // by the name of their field
};

}  // namespace velkor
