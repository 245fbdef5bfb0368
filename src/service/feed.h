// Pages that the server describes line by line: what an activity tells, who looks for a party, who wins a war. Each
// line is a letter that says what it is, and fields with "|" between them.
//
//     for (const FeedLine& line : read_feed(text(m, "text"))) {         // "W|g|ล่าไก่|คืนนี้ | ทุกคืน"
//         if (line.is('W')) add_row(feed_color(line.field(1)), line.field(2), line.rest(3));
//     }
#pragma once

#include "engine/base/math.h"

#include <string>
#include <string_view>
#include <vector>

namespace velkor {

using namespace engine;

struct FeedLine {
    std::vector<std::string> fields;  // the first one is the letter

    bool is(char letter) const { return fields[0].size() == 1 && fields[0][0] == letter; }
    // Empty when it is missing.
    const std::string& field(size_t i) const;
    // From that field on: free text may hold the sign between fields.
    std::string rest(size_t i) const;
};

// Without those that are empty.
std::vector<FeedLine> read_feed(std::string_view text);
// A part of a page has no line that begins with "E|".
bool is_whole_page(const std::vector<FeedLine>& lines);
// Null without one. Of several the last counts.
const FeedLine* last_of(const std::vector<FeedLine>& lines, char letter);

// By its letter; white for those that nobody knows.
Color feed_color(std::string_view letter);
// How many letters may be typed when a page wishes for so many.
uint32_t feed_input_length(const FeedLine& input);

}  // namespace velkor
