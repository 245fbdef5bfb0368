/*
 * Reads Boost.JSON values without failing: a wrong kind or a missing member gives the caller's
 * default or a shared empty object. Lookups go through `at`, whose null the as_ functions turn
 * into a default, so calls can be chained. Comparing and rewriting recurse through lists and
 * records. Returned references and views point into the value that was passed in, or at the
 * default, and last no longer than that.
 */
#include "engine/base/value.h"

#include <algorithm>
#include <cmath>

namespace engine {
namespace {

namespace json = boost::json;

// Every real with a smaller magnitude holds each of its integers exactly.
constexpr double MAX_EXACT = 9e15;

// What stands in for everything that is missing. Never destroyed, so that it serves statics too.
template <class T>
const T& nothing() {
    static const T& it = *new T;
    return it;
}

std::optional<int64_t> to_integer(double r) {
    constexpr double limit = 9223372036854775808.0;
    // The limit is 2^63, which a double holds exactly while the largest int64_t isn't
    // representable, hence `<` above and `>=` below. NaN fails both comparisons, so the negated
    // test turns it away too.
    if (!(r >= -limit && r < limit)) {
        return {};
    }
    return int64_t(r);
}

bool whole(double r) { return std::trunc(r) == r; }

bool same_number(const Value& a, const Value& b) {
    if (a.is_double() && b.is_double()) {
        return a.get_double() == b.get_double();
    }
    // Swapped so that the real is in `b`; two reals have already returned, so this recurses once
    // at most.
    if (a.is_double()) {
        return same_number(b, a);
    }
    if (b.is_double()) {
        double r = b.get_double();
        // Comparing as doubles alone would round: 9007199254740993 becomes 9007199254740992.0 and
        // would equal that real. Turning the real back into an integer tells the two apart.
        return whole(r) && r == a.to_number<double>() && (!a.is_int64() || to_integer(r) == a.get_int64());
    }
    return a == b;
}

}  // namespace

// Larger numbers mean nothing in any message or table, and are read as the largest that does. So sums can't overflow,
// nor can seconds that become milliseconds.
int64_t as_integer(const Value& v, int64_t otherwise) {
    constexpr auto MOST = int64_t(MAX_EXACT);
    if (v.is_int64()) {
        return std::clamp(v.get_int64(), -MOST, MOST);
    }
    if (v.is_uint64()) {
        // 10^18 fits int64_t and is capped to 9e15, but 10^19 doesn't fit and gives the default.
        return std::in_range<int64_t>(v.get_uint64()) ? std::min(int64_t(v.get_uint64()), MOST) : otherwise;
    }
    std::optional<int64_t> whole = v.is_double() ? to_integer(v.get_double()) : std::nullopt;
    return whole ? std::clamp(*whole, -MOST, MOST) : otherwise;
}

double as_real(const Value& v, double otherwise) {
    switch (v.kind()) {
        case json::kind::int64:
            return double(v.get_int64());
        case json::kind::uint64:
            return double(v.get_uint64());
        case json::kind::double_:
            // Infinities and NaN count as missing, so callers never calculate with them.
            return std::isfinite(v.get_double()) ? v.get_double() : otherwise;
        default:
            return otherwise;
    }
}

bool as_truth(const Value& v, bool otherwise) { return v.is_bool() ? v.get_bool() : otherwise; }

std::string_view as_text(const Value& v, std::string_view otherwise) {
    return v.is_string() ? std::string_view(v.get_string()) : otherwise;
}

const List& as_list(const Value& v) { return v.is_array() ? v.get_array() : nothing<List>(); }
const Record& as_record(const Value& v) { return v.is_object() ? v.get_object() : nothing<Record>(); }

const Value& at(const Value& m, std::string_view key) { return at(as_record(m), key); }

const Value& at(const Record& m, std::string_view key) {
    const Value* found = m.if_contains(key);
    return found ? *found : nothing<Value>();
}

const Value& at(const Value& list, size_t index) { return at(as_list(list), index); }
const Value& at(const List& list, size_t index) { return index < list.size() ? list[index] : nothing<Value>(); }

// The empty storage_ptr means the default memory. A plain copy would share the memory resource of
// `v` and die with it.
Value keep(const Value& v) { return Value(v, json::storage_ptr()); }

bool same(const Value& a, const Value& b) {
    if (a.is_number() && b.is_number()) {
        return same_number(a, b);
    }
    if (a.is_array() && b.is_array()) {
        // With both ends given, std::equal also finds lists of different length unequal.
        return std::equal(a.get_array().begin(), a.get_array().end(), b.get_array().begin(), b.get_array().end(), same);
    }
    if (a.is_object() && b.is_object()) {
        auto same_member = [](const auto& x, const auto& y) {
            return x.key() == y.key() && same(x.value(), y.value());
        };
        const Record &x = a.get_object(), &y = b.get_object();
        return std::equal(x.begin(), x.end(), y.begin(), y.end(), same_member);
    }
    return a == b;
}

void set(Record& m, std::string_view key, Value v) { m.insert_or_assign(key, std::move(v)); }

// {a:1, b:2} with {b:3, c:4} gives {a:1, b:3, c:4}: replaced members stay in place, new ones go to
// the end.
Record with(Record m, const Record& more) {
    for (const auto& [key, value] : more) {
        set(m, key, value);
    }
    return m;
}

bool remove(Record& m, std::string_view key) {
    auto found = m.find(key);
    if (found == m.end()) {
        return false;
    }
    // A plain erase would move the last member into the gap, and `same` and the printed text
    // depend on the order.
    m.stable_erase(found);
    return true;
}

std::string value_text(const Value& v) { return v.is_string() ? std::string(as_text(v)) : write_json(v); }

Value with_integers(const Value& v) {
    // The bound also keeps out infinity and reals such as 1e300, which are whole but would
    // overflow the cast.
    if (v.is_double() && whole(v.get_double()) && std::abs(v.get_double()) < MAX_EXACT) {
        return int64_t(v.get_double());
    }
    if (v.is_array()) {
        List items;
        items.reserve(v.get_array().size());
        for (const Value& item : v.get_array()) {
            items.push_back(with_integers(item));
        }
        return items;
    }
    if (v.is_object()) {
        Record m;
        m.reserve(v.get_object().size());
        for (const auto& member : v.get_object()) {
            m.emplace(member.key(), with_integers(member.value()));
        }
        return m;
    }
    return keep(v);
}

}  // namespace engine
