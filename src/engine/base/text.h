// Text operations. All texts are UTF-8, and every index, length and limit counts code points, Thai marks included.
// Broken UTF-8 never fails: each byte that doesn't belong reads as U+FFFD.
//
//     std::string name = text_cut(trimmed(field.text()), 12);
//     label.set_text(format("Lv.%d  HP %s/%s (%.1f%%)", level, with_commas(hp), with_commas(most), percent));
//     for (const std::string& word : split_filled(line, " ")) ...
#pragma once

#include "engine/base/math.h"
#include "engine/base/value.h"

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

constexpr size_t NOWHERE = std::string_view::npos;

// ---- code points
size_t text_length(std::string_view s);
std::string text_part(std::string_view s, size_t from, size_t count = NOWHERE);
// The first so many code points.
std::string text_cut(std::string_view s, size_t count);
// From an index in code points to one in bytes and back; both stop at the end of the text.
size_t byte_index(std::string_view s, size_t code_point);
size_t code_point_index(std::string_view s, size_t byte);

// Reads the code point at `byte` and moves on: while (i < s.size()) use(next_code_point(s, i));
char32_t next_code_point(std::string_view s, size_t& byte);
void append_code_point(std::string& s, char32_t c);
std::u32string code_points(std::string_view s);
std::string from_code_points(std::u32string_view s);
constexpr bool is_digit(char32_t c) { return c >= '0' && c <= '9'; }
constexpr bool is_thai(char32_t c) { return c >= 0x0E01 && c <= 0x0E5B; }

bool valid_utf8(std::string_view s);
std::string repaired_utf8(std::string_view s);

// ---- letters
std::string lower_case(std::string_view s);
std::string upper_case(std::string_view s);
// Without the blanks, tabs and line ends around it.
std::string trimmed(std::string_view s);

// ---- searching; the index is one in code points, NOWHERE when there is none
size_t text_find(std::string_view s, std::string_view part, size_t from = 0);
bool contains(std::string_view s, std::string_view part);
// Without regard to case.
bool same_letters(std::string_view a, std::string_view b);
bool contains_letters(std::string_view s, std::string_view part);
bool contains_letters(std::string_view s, std::initializer_list<std::string_view> any_of);
// "*" stands for any run of code points, "?" for any one.
bool matches(std::string_view s, std::string_view pattern);

// ---- taking apart and putting together
std::vector<std::string> split(std::string_view s, std::string_view by);
// The same without empty parts.
std::vector<std::string> split_filled(std::string_view s, std::string_view by);
std::string replaced(std::string_view s, std::string_view part, std::string_view with);

template <class Texts>
std::string join(const Texts& texts, std::string_view by) {
    std::string out;
    bool first = true;
    for (std::string_view s : texts) {
        out += first ? std::string_view() : by;
        out += s;
        first = false;
    }
    return out;
}

// ---- paths: of "ui/icons/sword.small.png" these are "sword.small.png", "ui/icons", "png", "ui/icons/sword.small"
std::string file_name(std::string_view path);  // tables write "ui\icons\sword.png", too
std::string file_folder(std::string_view path);
std::string file_extension(std::string_view path);
std::string without_extension(std::string_view path);

// ---- numbers
// -1,234,567
std::string with_commas(int64_t n);
// The shortest form that reads as the same number; whole ones have no point.
std::string number_text(double n);
std::string number_text(float n);
// At most two decimals: 7.5, 10, 0.33.
std::string short_number(double n);
// The number at the start of a text, blanks before it and commas within it left out; what is too long for 64 bits
// gives the largest or smallest one.
int64_t whole_number(std::string_view s, int64_t otherwise = 0);
double real_number(std::string_view s, double otherwise = 0);

// ---- colours
// From "#rrggbb" or "#rrggbbaa"; the "#" may be missing.
Color color_of(std::string_view s, Color otherwise = {});
// To "rrggbb".
std::string color_digits(Color c);

// ---- formats
// One thing to print: a text, a number, a truth value, a point or a Value.
class Printable {
public:
    Printable(bool b) : _value(b) {}
    template <std::integral T>
    Printable(T n) : _value(std::in_range<int64_t>(n) ? Any(int64_t(n)) : Any(double(n))) {}
    Printable(double n) : _value(n) {}
    Printable(float n) : _value(n) {}
    Printable(const char* s) : _value(std::string_view(s ? s : "")) {}
    Printable(std::string_view s) : _value(s) {}
    Printable(const std::string& s) : _value(std::string_view(s)) {}
    Printable(const Value& v);
    Printable(Vec2 v);
    Printable(Vec3 v);

    // Each reads every kind: a text counts as the number at its start.
    std::string text() const;
    int64_t integer() const;
    double real() const;

private:
    using Any = std::variant<bool, int64_t, double, float, std::string_view, std::string>;
    Any _value;
};

std::string format_all(std::string_view pattern, std::span<const Printable> arguments);

// As in C: %s %d %x %f %% with flags, width and precision; widths count code points. A missing argument prints
// as nothing, and one of another kind is converted.
template <std::convertible_to<std::string_view> Pattern, class... A>
std::string format(const Pattern& pattern, A&&... arguments) {
    const std::array<Printable, sizeof...(A)> all{Printable(arguments)...};
    return format_all(pattern, all);
}

// For texts out of tables, which mark their arguments as %1%, %2% ...; "%%" is a percent sign.
std::string fill_marks(std::string_view s, std::span<const std::string> arguments);

}  // namespace engine
