// What a new character shall be: chosen step by step, school first, then man or woman, then class, then face and hair.
//
//     Creation creation;
//     creation.pick_school(1) && creation.pick_sex(Creation::WOMAN) && creation.pick_class(2);
//     net().send(creation.request("ฟ้าใส"));
#pragma once

#include "engine/base/value.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Creation {
public:
    enum Sex : int8_t { MAN, WOMAN };
    enum Style : uint8_t { FACE, HAIR };
    static constexpr int SCHOOLS = 3;
    // Places of the class buttons; the last of them are not offered.
    static constexpr int CLASSES = 9, OFFERED_CLASSES = 8;
    // Not everybody may choose this one.
    static constexpr int EXTREME = 0;

    // ---- what was chosen; -1 is nothing yet
    int school() const { return _school; }
    int sex() const { return _sex; }
    int cls() const { return _cls; }
    int style(Style style) const { return _styles[style]; }

    // ---- false when nothing changes: it is too early for this step, or was chosen before
    bool pick_school(int school);
    bool pick_sex(int sex);
    bool pick_class(int place);
    // To the next one or back, round and round.
    bool shift(Style style, int by);

    // The number of the class, which is another one for men and women; -1 before there is one.
    int class_index() const;
    // 5 bits each for red, green and blue; 0 is the hair's own colour.
    int hair_color() const;
    // The choices as the service wants them.
    Record request(std::string_view name) const;

    // 2 signs at least; Thai, Latin letters and digits.
    static bool good_name(std::string_view name);

private:
    int _school = -1, _sex = -1, _cls = -1;
    std::array<int, 2> _styles{};
};

}  // namespace velkor
