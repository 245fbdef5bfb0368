#include "engine/base/text.h"
#include "extensions/boxes/war_board.h"

namespace velkor {
namespace {

std::string field(const std::vector<std::string>& line, size_t i) { return i < line.size() ? line[i] : ""; }

// What is free text may hold the sign between fields.
std::string rest(const std::vector<std::string>& line) {
    constexpr size_t BEGINS = 2;
    return line.size() > BEGINS ? join(std::vector(line.begin() + BEGINS, line.end()), "|") : "";
}

}  // namespace

WarScores WarScores::from(std::string_view feed) {
    WarScores scores;
    for (std::string& line : split(feed, "\n")) {
        line.resize(line.find_last_not_of(" \t\r") + 1);
        scores.read(split(line, "|"));
    }
    return scores;
}

void WarScores::read(const std::vector<std::string>& line) {
    constexpr size_t WHOLE_ROW = 5;
    std::string type = field(line, 0), value = field(line, 1);
    int64_t number = whole_number(value);
    Tab* tab = number >= 0 && number < int64_t(TABS) ? &tabs[size_t(number)] : nullptr;
    if (type == "X") {
        on = line.size() > 1 && value != "off" && value != "0";
    } else if (type == "W") {
        for (size_t i = 0; i <= TABS; ++i) {
            if (std::string name = field(line, i + 1); !name.empty()) {
                (i == 0 ? title : tabs[i - 1].name) = name;
            }
        }
    } else if (type == "H" && line.size() > 1 && tab) {
        tab->headings.assign(line.begin() + 2, line.end());
    } else if (type == "S" && line.size() > 1) {
        status = rest(line);
    } else if (type == "Z") {
        live = value == "1" || value == "live" || value == "on";
    } else if (type == "K") {
        round = value;
    } else if (type == "O") {
        opens = value == "1" || value == "on";
    } else if (type == "N" && line.size() > 1) {
        notes.push_back(rest(line));
    } else if ((type == "T" || type == "F") && line.size() >= WHOLE_ROW && tab) {
        Row row{line[2], line[3], line[4], field(line, WHOLE_ROW)};
        if (type == "T") {
            tab->rows.push_back(std::move(row));
        } else {
            tab->own = std::move(row);
        }
    }
}

}  // namespace velkor
