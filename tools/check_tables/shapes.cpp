/*
 * Walks a table and its shape side by side and reports the places where they differ, with the path
 * of keys and indexes that leads there. check() reads and parses, then compare() chooses by the
 * JSON type of the shape and goes down through lists, rows and records until a word is left for
 * fits(). Names are looked up in the other tables at once, but files are only collected in _files,
 * so files() is complete only after the last check().
 */
#include "check_tables/shapes.h"

#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"

namespace tables_check {
namespace {

// All 32 bits set, which would unpack to "65535,65535"; is_known() lets it pass without a lookup.
constexpr int64_t NO_PACKED_ID = 4294967295;

// Both ends belong to the range, and an end left out becomes 1e300 or its negative, so "1.." takes
// 1 and more. A range that isn't empty needs its "..", because both halves are read.
bool within(double value, std::string_view range) {
    if (range.empty()) {
        return true;
    }
    std::vector<std::string> ends = split(range, "..");
    return value >= real_number(ends[0], -1e300) && value <= real_number(ends[1], 1e300);
}

bool is_number(const Value& value) { return value.is_int64() || value.is_uint64() || value.is_double(); }

std::string shown(const Value& value) {
    std::string text = write_json(value);
    return text.size() > 80 ? text_cut(text, 60) + "..." : text;
}

// Keys are texts, also when they are numbers.
Value key_value(std::string_view key, std::string_view kind) {
    // Only a key that reads the same when written back becomes a number: "7" does, but "007" stays
    // a text and then fails as an int. This also tells the fallback -1 from a real "-1".
    int64_t number = whole_number(key, -1);
    return kind.starts_with("int") && std::to_string(number) == key ? Value(number) : Value(key);
}

// The tables whose keys are names for others.
std::string_view table_of(std::string_view kind) {
    // Maps are not among these, since their table holds a list instead of keys; is_map() searches
    // that.
    static const std::map<std::string_view, std::string_view> ALL = {
        {"item", "data/items.json"},
        {"crow", "data/crows.json"},
        {"skill", "data/skills.json"},
        {"quest", "data/quests.json"},
    };
    auto table = ALL.find(kind);
    return table == ALL.end() ? std::string_view() : table->second;
}

bool is_map(std::string_view key) {
    for (const Value& map : list(tables().record("data/maps.json"), "maps")) {
        if (key == std::to_string(integer(map, "mid")) + "," + std::to_string(integer(map, "sid"))) {
            return true;
        }
    }
    return false;
}

std::string pair_key(int64_t main, int64_t sub) { return std::to_string(main) + "," + std::to_string(sub); }

// "51,4" from [51, 4], from [51, 4, how many] or from 51 + 4 * 65536.
std::string key_of(const Value& name, std::string_view form) {
    // A list of the wrong length, or a count of 0 as in [51, 4, 0], gives an empty key instead of
    // half a name.
    size_t size = form == "pair" ? 2 : form == "counted" ? 3 : 0;
    if (size != 0) {
        bool good = as_list(name).size() == size && (size == 2 || as_integer(at(name, 2)) > 0);
        return good ? pair_key(as_integer(at(name, size_t(0)), -1), as_integer(at(name, 1), -1)) : "";
    }
    if (form == "packed") {
        // The low 16 bits are the first number and the rest the second: 262195 is 51 + 4 * 65536
        // and gives "51,4". What is no integer counts as -1 and gives "65535,-1".
        return pair_key(as_integer(name, -1) & 0xffff, as_integer(name, -1) >> 16);
    }
    return is_number(name) ? std::to_string(as_integer(name)) : std::string(as_text(name));
}

}  // namespace

void Shapes::check(const std::string& path, Problems& problems) {
    const Value& shape = at(_shapes, path);
    std::string text = resources().read_text(path).value_or("");
    std::optional<Value> table = parse_json(text);
    // A file that can't be read counts as empty text. When the shape is unknown too, only that is
    // told.
    if (shape.is_null() || !table) {
        problems.add(path, shape.is_null() ? "shapes.json doesn't know this table" : "is no JSON");
        return;
    }
    // This needs the raw text, because a parsed record has just one value left for each key.
    for (const std::string& key : doubled_keys(text)) {
        problems.add(path, key + " stands there twice");
    }
    compare(*table, shape, path, problems);
}

void Shapes::compare(const Value& value, const Value& shape, const std::string& where, Problems& problems) {
    if (shape.is_string()) {
        compare_word(value, as_text(shape), where, problems);
    } else if (shape.is_array()) {
        if (!value.is_array()) {
            problems.add(where, "is no list: " + shown(value));
        }
        for (size_t i = 0; i < as_list(value).size(); ++i) {
            compare(at(value, i), at(shape, size_t(0)), where + " [" + std::to_string(i) + "]", problems);
        }
    } else if (const List& either = list(shape, "either"); !either.empty()) {
        // Each try writes into a list of its own, so that the complaints of shapes that don't fit
        // stay out of the report. The first that fits ends the search.
        bool any = std::ranges::any_of(either, [&](const Value& one) {
            Problems tried;
            compare(value, one, where, tried);
            return tried.lines().empty();
        });
        if (!any) {
            problems.add(where, "fits nothing that it may be: " + shown(value));
        }
    } else if (at(shape, "row").is_array() || at(shape, "times").is_number()) {
        compare_row(as_list(value), as_record(shape), where, problems);
    } else if (!value.is_object()) {
        problems.add(where, "is no record: " + shown(value));
    } else {
        compare_record(as_record(value), as_record(shape), where, problems);
    }
}

// Without "least" the length must be exact; a row of three with "least" 2 takes two or three
// values. After a wrong length nothing more is compared, as the values might stand in the wrong
// places.
void Shapes::compare_row(const List& value, const Record& shape, const std::string& where, Problems& problems) {
    const List& row = list(shape, "row");
    size_t most = row.empty() ? size_t(integer(shape, "times")) : row.size();
    size_t least = size_t(integer(shape, "least", int64_t(most)));
    if (value.size() < least || value.size() > most) {
        problems.add(where, "has " + std::to_string(value.size()) + " values instead of " + std::to_string(most));
        return;
    }
    for (size_t i = 0; i < value.size(); ++i) {
        compare(value[i], row.empty() ? at(shape, "of") : row[i], where + " [" + std::to_string(i) + "]", problems);
    }
}

void Shapes::compare_record(const Record& value, const Record& shape, const std::string& where, Problems& problems) {
    // Only the first key of the shape decides whether this is a record with keys of one kind; its
    // brackets are cut off, so "<int 0..5>" checks each key as "int 0..5".
    if (std::string_view key = shape.empty() ? "" : std::string_view(shape.begin()->key()); key.starts_with("<")) {
        std::string_view kind = key.substr(1, key.size() - 2);
        for (const auto& [name, one] : value) {
            std::string here = where + " " + std::string(name);
            compare_word(key_value(name, kind), kind, here, problems);
            compare(one, shape.begin()->value(), here, problems);
        }
        return;
    }
    // Two passes are needed: this one finds keys that the shape lacks, the next one finds keys
    // that the value lacks.
    for (const auto& [name, one] : value) {
        if (!shape.contains(name) && !shape.contains(std::string(name) + "?")) {
            problems.add(where, "nobody reads \"" + std::string(name) + "\"");
        }
    }
    for (const auto& [name, one] : shape) {
        bool optional = std::string_view(name).ends_with("?");
        std::string key(std::string_view(name).substr(0, name.size() - (optional ? 1 : 0)));
        if (value.contains(key)) {
            compare(value.at(key), one, join(std::array{where, key}, " "), problems);
        } else if (!optional) {
            problems.add(where, "\"" + key + "\" is missing");
        }
    }
}

void Shapes::compare_word(const Value& value, std::string_view word, const std::string& where, Problems& problems) {
    // This is asked before the word is split, so "as" takes the whole rest as a name and can't be
    // one of several choices. A shape may lead back to itself if it goes deeper into the value on
    // the way.
    if (word.starts_with("as ")) {
        compare(value, at(_shapes, word.substr(3)), where, problems);
        return;
    }
    for (const std::string& one : split(word, " | ")) {
        if (fits(value, one, where)) {
            return;
        }
    }
    problems.add(where, shown(value) + " is not: " + std::string(word));
}

// The first part is the kind, the second its range, path or form: "item packed" becomes "item" and
// "packed". Kinds not handled here are taken as names and go to is_known().
bool Shapes::fits(const Value& value, std::string_view word, const std::string& where) {
    std::vector<std::string> parts = split(word, " ");
    const std::string& kind = parts[0];
    std::string more = parts.size() > 1 ? parts[1] : "";
    if (kind == "nothing") {
        return value.is_string() && as_text(value).empty();
    }
    if (kind == "text" || kind == "words") {
        return value.is_string() && (kind == "text" || !trimmed(as_text(value)).empty());
    }
    if (kind == "truth") {
        return value.is_bool();
    }
    if (kind == "real") {
        return is_number(value) && within(as_real(value), more);
    }
    if (kind == "int") {
        // A number parsed as a double is refused, even if it is whole like 3.0.
        return (value.is_int64() || value.is_uint64()) && within(as_real(value), more);
    }
    if (kind == "file") {
        if (!value.is_string() || as_text(value).empty()) {
            return false;
        }
        _files.emplace(replaced(more, "*", lower_case(as_text(value))), where);
        return true;
    }
    if (kind == "effect") {
        // "Fire.egp" and "Fire" both become "data/fx/eff/fire.json". A bare ".egp" leaves nothing
        // and is refused as an empty file name.
        std::string_view name = as_text(value);
        name.remove_suffix(name.ends_with(".egp") ? 4 : 0);
        return fits(Value(name), "file data/fx/eff/*.json", where);
    }
    return is_known(kind, value, more);
}

bool Shapes::is_known(std::string_view kind, const Value& name, std::string_view form) {
    if (form == "packed" && as_integer(name) == NO_PACKED_ID) {
        return true;
    }
    std::string key = key_of(name, form);
    return kind == "map" ? is_map(key) : tables().record(table_of(kind)).contains(key);
}

// Goes through the text with one set of keys for each open record, so {"a": 1, "b": {"a": 2}} has
// no doubled key. Lists need no set, since keys stand only in records.
std::set<std::string> doubled_keys(std::string_view json) {
    std::set<std::string> doubled;
    std::vector<std::set<std::string>> open;  // the keys of all records around this place
    std::string last;
    for (size_t i = 0; i < json.size(); ++i) {
        switch (json[i]) {
            case '{':
                open.emplace_back();
                break;
            case '}':
                if (!open.empty()) {
                    open.pop_back();
                }
                break;
            case ':':
                // A colon outside of a string makes the string before it a key; strings are
                // skipped whole, so their own colons and braces don't count.
                if (!open.empty() && !open.back().insert(last).second) {
                    doubled.insert(last);
                }
                break;
            case '"': {
                size_t start = ++i;
                while (i < json.size() && json[i] != '"') {
                    // A backslash takes the next character with it, so an escaped quote doesn't
                    // end the string.
                    i += json[i] == '\\' ? 2 : 1;
                }
                last = json.substr(start, i - start);
                break;
            }
            default:
                break;
        }
    }
    return doubled;
}

}  // namespace tables_check
