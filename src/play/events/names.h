// What the events are called. Texts that shout use the names in capital letters.
#pragma once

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

// The three schools, called as everywhere (data/gametext.json), and who belongs to none.
struct School {
    std::string_view name, code;  // the code has two letters
    std::string_view color;       // as markup writes it
};
constexpr size_t NO_SCHOOL = 3;
constexpr std::array<School, 3> SCHOOLS = {{
    {"สายลม", "SL", "#e85a4f"},
    {"ตะวัน", "TW", "#4f9be8"},
    {"จันทรา", "JT", "#58c46d"},
}};

}  // namespace velkor
