// What was found to be wrong, one line each.
#pragma once

#include <set>
#include <string>

namespace tables_check {

class Problems {
public:
    void add(const std::string& where, const std::string& what) { _lines.insert(where + ": " + what); }
    const std::set<std::string>& lines() const { return _lines; }

private:
    std::set<std::string> _lines;
};

}  // namespace tables_check
