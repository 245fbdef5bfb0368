/*
 * Keeps the choices for a new character and refuses those that come too early: a sex needs a
 * school, a class needs a sex, a style needs a class. request() turns them into the service's
 * numbers once all are made.
 */
#include "lobby/pages/creation.h"

#include "engine/base/text.h"

#include <algorithm>

namespace velkor {
namespace {

// By sex, then by place.
constexpr std::array<std::array<int, Creation::CLASSES>, 2> CLASS_INDEX{
    {{4, 1, 8, 0, 9, 10, 12, 14, 16}, {5, 7, 2, 6, 3, 11, 13, 15, 17}}};
// By style, then by sex.
constexpr std::array<std::array<int, 2>, 2> STYLES{{{7, 6}, {9, 9}}};
constexpr std::array<std::array<int, 8>, 2> HAIR_COLORS{
    {{30719, 22923, 32486, 24447, 32258, 32594, 31743, 32767}, {18008, 30278, 31503, 24004, 32488, 27245, 28364, 0}}};

}  // namespace

bool Creation::pick_school(int school) {
    if (school == _school) {
        return false;
    }
    _school = school;
    return true;
}

bool Creation::pick_sex(int sex) {
    if (_school < 0 || sex == _sex) {
        return false;
    }
    _sex = sex;
    // Class numbers and faces depend on the sex: face 6 exists among a man's 7 but not among a
    // woman's 6.
    _cls = -1;
    _styles = {};
    return true;
}

bool Creation::pick_class(int place) {
    if (_sex < 0 || place == _cls || place >= OFFERED_CLASSES) {
        return false;
    }
    _cls = place;
    _styles = {};
    return true;
}

bool Creation::shift(Style style, int by) {
    if (_cls < 0) {
        return false;
    }
    int count = STYLES[style][size_t(_sex)];
    // Adding count keeps a step back from going negative: face 0 of 7 by -1 gives 6.
    _styles[style] = (_styles[style] + by + count) % count;
    return true;
}

int Creation::class_index() const { return _cls < 0 ? -1 : CLASS_INDEX[size_t(_sex)][size_t(_cls)]; }

// Needs a sex. Hair 8 takes the colour of hair 0.
int Creation::hair_color() const { return HAIR_COLORS[size_t(_sex)][size_t(_styles[HAIR] % 8)]; }

Record Creation::request(std::string_view name) const {
    // The service counts the sexes the other way round.
    return {{"cls", class_index()},  {"sex", _sex == MAN ? 1 : 0}, {"school", _school}, {"hair", _styles[HAIR]},
            {"face", _styles[FACE]}, {"hairColor", hair_color()},  {"name", name}};
}

bool Creation::good_name(std::string_view name) {
    // Counted in code points, since a Thai letter takes three bytes in UTF-8.
    std::u32string signs = code_points(name);
    return signs.size() >= 2 && std::ranges::all_of(signs, [](char32_t c) {
               return is_digit(c) || is_thai(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
           });
}

}  // namespace velkor
