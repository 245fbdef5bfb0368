// What the events are called. Texts that shout use the names in capital letters.
#pragma once

#include "play/company/about_player.h"

#include <array>
#include <string_view>

namespace velkor {

constexpr std::string_view BASE_WAR = "ยึดฐานโรงเรียน";
constexpr std::string_view CLUB_ARENA = "ศึกรวมคลับ", CLUB_ARENA_CODE = "CVC";
constexpr std::string_view FLAG_MATCH = "ชิงธง", FLAG_MATCH_TITLE = "ชิงธง (Capture the Flag)";
constexpr std::string_view CROWN_MATCH = "ศึกชิงมงกุฎ";
constexpr std::string_view STAGE_DUNGEON = "หอคอยร้อยด่าน";
constexpr std::string_view DEFENCE_DUNGEON = "ป้อมพิทักษ์";
constexpr std::string_view CERTIFIER = "เครื่องยืนยันพื้นที่";

// The three schools, and who belongs to none.
struct School {
    int64_t number;
    std::string_view code;   // of two letters
    std::string_view color;  // as markup writes it

    std::string name() const { return short_school_name(number); }
};
constexpr size_t NO_SCHOOL = 3;
constexpr std::array<School, 3> SCHOOLS = {{
    {0, "SL", "#e85a4f"},
    {1, "TW", "#4f9be8"},
    {2, "JT", "#58c46d"},
}};

}  // namespace velkor
