// Whatever arrives as text: JSON through all readers and back, formats and marks out of tables, encodings, dates.
#include "engine/base/bytes.h"
#include "engine/base/calendar.h"
#include "engine/base/text.h"

#include <cstdlib>

using namespace engine;

namespace {

void expect(bool holds) {
    if (!holds) {
        std::abort();
    }
}

void read_everywhere(const Value& v) {
    as_integer(v);
    as_truth(v);
    expect(as_real(v) == as_real(v));
    expect(text(v, "a").size() + list(v, "b").size() + record(v, "c").size() < SIZE_MAX);
    for (const Value& item : as_list(v)) {
        read_everywhere(item);
    }
    for (const auto& member : as_record(v)) {
        read_everywhere(member.value());
    }
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    std::string_view s(reinterpret_cast<const char*>(data), size);
    if (auto v = parse_json(s)) {
        read_everywhere(*v);
        std::string written = write_json(*v);
        auto again = parse_json(written);
        expect(again && write_json(*again) == written);
        expect(same(with_integers(*v), *v) || contains(written, "null"));
        format_all("%s %d %.2f %x", std::array<Printable, 4>{*v, *v, *v, *v});
    }
    std::string_view first = s.substr(0, size / 2), second = s.substr(size / 2);
    expect(from_code_points(code_points(s)) == repaired_utf8(s));
    expect(text_length(s) == text_length(text_cut(s, 3)) + text_length(s.substr(byte_index(s, 3))));
    expect(matches(s, "*"));
    matches(first, second);
    format_all(s, std::array<Printable, 2>{first, 12.5});
    fill_marks(s, std::array<std::string, 2>{"%1%", "x"});
    expect(from_hex(to_hex(s)) == s);
    from_hex(s);
    from_base64(s);
    percent_decoded(s);
    from_tis620(to_tis620(s));
    whole_number(s);
    real_number(s);
    color_of(s);
    read_utc(s);
    return 0;
}
