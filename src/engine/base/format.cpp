// Numbers, colours and formats of text.h.
#include "engine/base/bytes.h"
#include "engine/base/text.h"

#include <fast_float/fast_float.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace engine {
namespace {

// A double has up to 309 digits before the point; with sign, point and 30 decimals that makes 341
// characters. Raising this by more than 19 needs a larger buffer below.
constexpr int MAX_DECIMALS = 30;
// Room for the longest real with so many decimals.
using Digits = char[360];

template <class Number, class... Options>
std::string digits_of(Number n, Options... options) {
    Digits digits;
    // `std::to_chars` writes no closing zero; the pointer it returns marks the end of the text.
    return {digits, std::to_chars(digits, std::end(digits), n, options...).ptr};
}

template <class Real>
std::string real_text(Real n) {
    // Whole numbers take the fixed form, because the shortest form of 100000 would be "1e+05".
    // Infinity fails the size test and NaN the comparison, so both go to the plain form.
    bool whole = std::trunc(n) == n && std::abs(n) < Real(1.8e19);
    return whole ? digits_of(n + 0, std::chars_format::fixed) : digits_of(n);  // + 0: there is no -0
}

std::string fixed(double n, int decimals) {
    return digits_of(n, std::chars_format::fixed, std::min(decimals, MAX_DECIMALS));
}

// What stands between "%" and the letter.
struct Directive {
    bool left = false, zeros = false, plus = false, blank = false;
    size_t width = 0;
    // -1 means that no point was given; "%.f" has a point without digits and gets 0.
    int decimals = -1;
    char letter = 0;
};

// Widths in a format that came from a broken table must not eat the memory.
int read_size(std::string_view s, size_t& i) {
    int n = 0;
    for (; i < s.size() && is_digit(uint8_t(s[i])); ++i) {
        // The limit holds at each digit, so `n * 10` can't overflow: "12345" goes 1, 12, 123, 999,
        // 999.
        n = std::min(n * 10 + (s[i] - '0'), 999);
    }
    return n;
}

// Moves behind the directive; without a letter the text was cut off.
Directive read_directive(std::string_view s, size_t& i) {
    Directive d;
    // Flags may come in any order and more than once. A leading zero counts here and not as part
    // of the width: "%05d" sets `zeros` and leaves the width 5.
    for (; i < s.size() && contains("-0+ #", s.substr(i, 1)); ++i) {
        d.left |= s[i] == '-';
        d.zeros |= s[i] == '0';
        d.plus |= s[i] == '+';
        d.blank |= s[i] == ' ';
    }
    d.width = size_t(read_size(s, i));
    if (i < s.size() && s[i] == '.') {
        d.decimals = read_size(s, ++i);
    }
    // Skips C's length letters, since an argument knows its own type: "%lld" reads as "%d". At the
    // end of the text the search gives npos, which the minimum turns into the size.
    i = std::min(s.find_first_not_of("lhzjt", i), s.size());
    if (i < s.size()) {
        d.letter = s[i++];
    }
    return d;
}

// Negative digits bring their own minus. For the others "+" wins over the blank when both flags
// are set.
std::string with_sign(std::string digits, const Directive& d) {
    if (digits.starts_with('-')) {
        return digits;
    }
    return (d.plus ? "+" : d.blank ? " " : "") + digits;
}

std::string padded(std::string s, const Directive& d, bool number) {
    size_t length = text_length(s);
    if (length >= d.width) {
        return s;
    }
    size_t missing = d.width - length;
    // Left alignment wins over the zero flag: zeros behind a number would change its value.
    if (d.left) {
        return s.append(missing, ' ');
    }
    bool zeros = d.zeros && number;
    // Zeros go between the sign and the digits: -5 with "%04d" becomes "-005", not "00-5". Texts
    // are filled with blanks even when the zero flag is set.
    size_t sign = zeros && std::string_view("+- ").find(s[0]) != std::string_view::npos ? 1 : 0;
    return s.insert(sign, missing, zeros ? '0' : ' ');
}

std::string print(const Printable& argument, const Directive& d) {
    switch (d.letter) {
        case 'd':
        case 'i':
        case 'u':
            return padded(with_sign(digits_of(argument.integer()), d), d, true);
        case 'x':
            // The cast shows negative numbers in two's complement: -1 prints as sixteen times "f".
            return padded(digits_of(uint64_t(argument.integer()), 16), d, true);
        case 'X':
            return padded(upper_case(digits_of(uint64_t(argument.integer()), 16)), d, true);
        case 'f':
            return padded(with_sign(fixed(argument.real(), d.decimals < 0 ? 6 : d.decimals), d), d, true);
        // Any other letter prints the argument as text. Here the decimals limit the length
        // instead: "%.3s" cuts at 3.
        default: {
            std::string s = argument.text();
            return padded(d.decimals < 0 ? s : text_cut(s, size_t(d.decimals)), d, false);
        }
    }
}

// The argument of a mark such as "%12%" at the start of a text, none when there is no such argument.
const std::string* marked(std::string_view s, std::span<const std::string> arguments, size_t& length) {
    size_t i = 1;
    // For "%12%" the number is 12, `i` stops at the closing percent sign, `length` becomes 4 and
    // the argument is the one at index 11. "%%" has no digits, reads as 0 and is refused below.
    // `length` is written only on success.
    int number = s.starts_with('%') ? read_size(s, i) : 0;
    if (i >= s.size() || s[i] != '%' || number < 1 || size_t(number) > arguments.size()) {
        return nullptr;
    }
    length = i + 1;
    return &arguments[size_t(number) - 1];
}

}  // namespace

std::string with_commas(int64_t n) {
    std::string s = std::to_string(n);
    // Goes from the end to the front, so an inserted comma doesn't shift what is still to come:
    // 1234567 becomes "1234,567", then "1,234,567". With a minus the limit is 4, or -123 would
    // turn into "-,123".
    for (size_t i = s.size(); i > (n < 0 ? 4u : 3u);) {
        i -= 3;
        s.insert(i, 1, ',');
    }
    return s;
}

std::string number_text(double n) { return real_text(n); }
// Floats need their own overload: 0.1f widened to a double would print as 0.10000000149011612.
std::string number_text(float n) { return real_text(n); }

std::string short_number(double n) {
    double nearest = std::round(n);
    // The tolerance grows with the number: from 50000 on it reaches a half, so that such numbers
    // lose their decimals altogether. Infinity and NaN also leave here, before the digits are
    // trimmed.
    if (!std::isfinite(n) || std::abs(n - nearest) < 1e-5 * std::max(1.0, std::abs(n))) {
        return number_text(nearest);
    }
    std::string s = fixed(n, 2);
    // There is a point in the text, so the loop ends there at the latest and zeros before it stay:
    // 100.004 goes from "100.00" to "100." to "100".
    while (s.back() == '0') {
        s.pop_back();
    }
    if (s.back() == '.') {
        s.pop_back();
    }
    // -0.001 is rounded to "-0.00" and trimmed to "-0".
    return s == "-0" ? "0" : s;
}

int64_t whole_number(std::string_view s, int64_t otherwise) {
    std::string digits = replaced(trimmed(s), ",", "");
    bool negative = digits.starts_with('-');
    // The sign is taken off by hand: `std::from_chars` refuses a plus, and an unsigned number
    // takes no minus either. Reading stops at the first letter that is no digit, so "12 apples"
    // gives 12; only a text without leading digits gives `otherwise`.
    size_t start = negative || digits.starts_with('+') ? 1 : 0;
    uint64_t n = 0;
    auto [end, error] = std::from_chars(digits.data() + start, digits.data() + digits.size(), n);
    if (error == std::errc::invalid_argument) {
        return otherwise;
    }
    // Numbers out of range end at the nearest limit. The smallest int64 has a magnitude one above
    // `largest` and so takes this way too, which keeps the negation below from overflowing.
    constexpr uint64_t largest = INT64_MAX;
    if (error == std::errc::result_out_of_range || n > largest) {
        return negative ? INT64_MIN : INT64_MAX;
    }
    return negative ? -int64_t(n) : int64_t(n);
}

double real_number(std::string_view s, double otherwise) {
    std::string digits = replaced(trimmed(s), ",", "");
    size_t start = digits.starts_with('+') ? 1 : 0;
    double n = 0;
    auto [end, error] = fast_float::from_chars(digits.data() + start, digits.data() + digits.size(), n);
    // Unlike in `whole_number`, a number out of range gives `otherwise`, and so do "inf" and
    // "nan", which the parser itself accepts.
    return error == std::errc() && std::isfinite(n) ? n : otherwise;
}

Color color_of(std::string_view s, Color otherwise) {
    if (s.starts_with('#')) {
        s.remove_prefix(1);
    }
    std::string channels = from_hex(s);
    // The second test refuses texts for which `from_hex` didn't give one byte for every two
    // digits.
    if ((s.size() != 6 && s.size() != 8) || channels.size() * 2 != s.size()) {
        return otherwise;
    }
    auto channel = [&](size_t i) { return float(u8_at(channels, i)) / 255; };
    return {channel(0), channel(1), channel(2), channels.size() > 3 ? channel(3) : 1};
}

// The shift drops the opacity, the lowest byte. Six places keep leading zeros: blue is "0000ff".
std::string color_digits(Color c) { return format("%06x", c.rgba8() >> 8); }

Printable::Printable(const Value& v) {
    switch (v.kind()) {
        case boost::json::kind::bool_:
            _value = v.get_bool();
            break;
        case boost::json::kind::int64:
            _value = v.get_int64();
            break;
        case boost::json::kind::double_:
            _value = v.get_double();
            break;
        case boost::json::kind::string:
            _value = as_text(v);
            break;
        // Null, lists, records and unsigned numbers beyond int64 have no case of their own and are
        // kept as their text.
        default:
            _value = value_text(v);
    }
}

Printable::Printable(Vec2 v) : _value("(" + number_text(v.x) + ", " + number_text(v.y) + ")") {}
Printable::Printable(Vec3 v)
    : _value("(" + number_text(v.x) + ", " + number_text(v.y) + ", " + number_text(v.z) + ")") {}

std::string Printable::text() const {
    struct Text {
        std::string operator()(bool b) { return b ? "true" : "false"; }
        std::string operator()(int64_t n) { return std::to_string(n); }
        std::string operator()(double n) { return number_text(n); }
        std::string operator()(float n) { return number_text(n); }
        std::string operator()(std::string_view s) { return std::string(s); }
        std::string operator()(const std::string& s) { return s; }
    };
    return std::visit(Text(), _value);
}

int64_t Printable::integer() const {
    // Floats and strings have no overload here: a float widens to double and a string converts to
    // a view.
    struct Integer {
        int64_t operator()(bool b) { return b; }
        int64_t operator()(int64_t n) { return n; }
        int64_t operator()(double n) { return as_integer(n); }
        int64_t operator()(std::string_view s) { return whole_number(s); }
    };
    return std::visit(Integer(), _value);
}

double Printable::real() const {
    struct Real {
        double operator()(bool b) { return b; }
        double operator()(int64_t n) { return double(n); }
        double operator()(double n) { return n; }
        double operator()(std::string_view s) { return real_number(s); }
    };
    return std::visit(Real(), _value);
}

std::string format_all(std::string_view pattern, std::span<const Printable> arguments) {
    std::string out;
    size_t next = 0;
    for (size_t i = 0; i < pattern.size();) {
        size_t percent = std::min(pattern.find('%', i), pattern.size());
        out += pattern.substr(i, percent - i);
        i = percent + 1;
        if (percent == pattern.size()) {
            break;
        }
        Directive d = read_directive(pattern, i);
        // "%%" and a directive that was cut off both print one percent sign and use up no
        // argument.
        if (d.letter == '%' || d.letter == 0) {
            out += '%';
        } else {
            // Arguments are taken in order. When they run out, an empty text stands in, still
            // padded to the width; surplus arguments are ignored.
            out += print(next < arguments.size() ? arguments[next++] : Printable(""), d);
        }
    }
    return out;
}

// Replaces marks by number, so a translation may reorder or repeat them. Inserted arguments aren't
// searched for marks, because only `s` is read on. A mark without an argument stays as it is.
std::string fill_marks(std::string_view s, std::span<const std::string> arguments) {
    std::string out;
    while (!s.empty()) {
        size_t length = 1;
        if (const std::string* argument = marked(s, arguments, length)) {
            out += *argument;
        } else {
            out += s[0];
            size_t unused;
            // "%%" becomes one percent sign unless the second one opens a mark: with the argument
            // "x", "%%1%" gives "%x", while "100%%" gives "100%".
            bool doubled = s.starts_with("%%") && !marked(s.substr(1), arguments, unused);
            length = doubled ? 2 : 1;
        }
        s.remove_prefix(length);
    }
    return out;
}

}  // namespace engine
