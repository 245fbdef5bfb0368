// Compares tables with shapes.json, which says what each of them may hold. Its words:
//
//     "text", "words" (not empty), "int", "int 0..5", "int 1..", "real", "truth"
//     "item", "crow", "skill", "map", "quest"      the name of one in its table, as "51,4"; quests by their number
//     "item pair", "item counted", "item packed"   the same as [51, 4], as [51, 4, how many], and as one number
//     "file data/crow/*"                           a file that must exist, with the value in place of the star
//     "effect"                                     an effect's file, with or without ".egp"
//     "a | b"                                      either of them
//     [shape]                                      a list of any length
//     {"row": [shape...], "least": 2}              a list of these, the last ones may be missing
//     {"times": 20, "of": shape}                   a list of exactly so many
//     {"key": shape, "key?": shape}                a record; the second key may be missing, others may not be there
//     {"<item>": shape}                            a record whose keys are all of one kind
//     {"either": [shape...]}                       whichever fits
//     "as lobby item"                              the shape that stands in shapes.json under this name
#pragma once

#include "check_tables/problems.h"
#include "engine/base/value.h"

#include <map>
#include <set>
#include <string>
#include <string_view>

namespace tables_check {

using namespace engine;

class Shapes {
public:
    explicit Shapes(const Record& shapes) : _shapes(shapes) {}

    // Reads a table, and everything that is wrong with it by itself.
    void check(const std::string& path, Problems& problems);
    void need_file(const std::string& path, const std::string& where) { _files.emplace(path, where); }
    // Paths that the tables name, and where.
    const std::map<std::string, std::string>& files() const { return _files; }

private:
    void compare(const Value& value, const Value& shape, const std::string& where, Problems& problems);
    void compare_record(const Record& value, const Record& shape, const std::string& where, Problems& problems);
    void compare_row(const List& value, const Record& shape, const std::string& where, Problems& problems);
    void compare_word(const Value& value, std::string_view word, const std::string& where, Problems& problems);
    bool fits(const Value& value, std::string_view word, const std::string& where);
    bool is_known(std::string_view kind, const Value& name, std::string_view form);

    const Record& _shapes;
    std::map<std::string, std::string> _files;
};

// Keys that stand twice in the same record: only the last one would count.
std::set<std::string> doubled_keys(std::string_view json);

}  // namespace tables_check
