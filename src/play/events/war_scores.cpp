#include "engine/base/text.h"
#include "play/events/war_board.h"

namespace velkor {

WarScores WarScores::from(std::string_view feed) {
    WarScores scores;
    for (const FeedLine& line : read_feed(feed)) {
        scores.read(line);
    }
    return scores;
}

void WarScores::read(const FeedLine& line) {
    constexpr size_t WHOLE_ROW = 5;
    const std::string& value = line.field(1);
    size_t size = line.fields.size();
    int64_t number = whole_number(value);
    Tab* tab = number >= 0 && number < int64_t(TABS) ? &tabs[size_t(number)] : nullptr;
    if (line.is('X')) {
        on = size > 1 && value != "off" && value != "0";
    } else if (line.is('W')) {
        for (size_t i = 0; i <= TABS; ++i) {
            if (const std::string& name = line.field(i + 1); !name.empty()) {
                (i == 0 ? title : tabs[i - 1].name) = name;
            }
        }
    } else if (line.is('H') && size > 1 && tab) {
        tab->headings.assign(line.fields.begin() + 2, line.fields.end());
    } else if (line.is('S') && size > 1) {
        status = line.rest(2);
    } else if (line.is('Z')) {
        live = value == "1" || value == "live" || value == "on";
    } else if (line.is('K')) {
        round = value;
    } else if (line.is('O')) {
        opens = value == "1" || value == "on";
    } else if (line.is('N') && size > 1) {
        notes.push_back(line.rest(2));
    } else if ((line.is('T') || line.is('F')) && size >= WHOLE_ROW && tab) {
        Row row{line.field(2), line.field(3), line.field(4), line.field(WHOLE_ROW)};
        if (line.is('T')) {
            tab->rows.push_back(std::move(row));
        } else {
            tab->own = std::move(row);
        }
    }
}

}  // namespace velkor
