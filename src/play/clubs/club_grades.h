// The grades of a club's members and what each may do. The master may do everything.
//
//     auto& grades = game.part<ClubGrades>();
//     if (grades.can(ClubRight::NOTICE)) ...
//     grades.grade_name(integer(member, "grade"));                 // "ผู้ช่วย"
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

struct ClubRight {
    enum Bit : uint32_t {
        JOIN = 1,
        KICK = 2,
        NOTICE = 4,
        MARK = 8,
        MATCH = 16,
        RANK = 32,
        GRADE = 64,
        ITEM = 128,
        MONEY = 256,
        ALLY = 512,
        ALLYDIS = 1024,
        BATTLE = 2048,
    };
    Bit bit;
    std::string_view label, icon;

    // In the order in which they are shown.
    static const std::array<ClubRight, 12> ALL;
};

class ClubGrades {
public:
    explicit ClubGrades(GameHost& game);

    struct Grade {
        std::string name;  // empty for the usual one
        uint32_t flag = 0;
    };
    // Those that players see, from the lowest up.
    std::span<const Grade> shown() const;
    bool known() const { return !_grades.empty(); }

    std::string grade_name(int64_t i) const;
    bool can(ClubRight::Bit right) const;
    // With who may put the club's disc in, and who leads.
    std::string mem_grade_txt(const Value& member) const;
    // The character who may put the disc in; 0 for nobody.
    uint32_t cd_db() const { return _cd_db; }

private:
    // Null for a number that no grade has.
    Grade* grade(int64_t i);
    void take_grade(const Value& m);
    void take_flags(const Value& m);
    void take_name(const Value& m);
    void take_member(const Value& m);
    void take_disc(const Value& m);

    GameHost& _game;
    std::vector<Grade> _grades;
    uint32_t _cd_db = 0;
    Life _life;
};

}  // namespace velkor
