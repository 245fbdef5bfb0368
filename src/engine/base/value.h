// Messages, tables and open records: values of Boost.JSON, read by a few functions that no input can make fail.
//
//     int64_t hp = integer(m, "hp");                  // 0 when missing or of another kind
//     std::string_view name = text(m, "name", "?");
//     for (const Value& item : list(m, "items")) ...
//
// Records keep the order in which keys were added. Erase with `stable_erase`, never `erase`.
// A frame's messages live until the next frame; who keeps a part of one copies it out with `keep(v)`.
#pragma once

#include <boost/json.hpp>

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

using Value = boost::json::value;
using Record = boost::json::object;
using List = boost::json::array;

// ---- a value on its own, or the default when it is of another kind. Whole reals count as integers and back;
// reals are cut towards zero, and what doesn't fit 64 bits gives the default. Integers end at +-9e15.
int64_t as_integer(const Value& v, int64_t otherwise = 0);
double as_real(const Value& v, double otherwise = 0);
bool as_truth(const Value& v, bool otherwise = false);
std::string_view as_text(const Value& v, std::string_view otherwise = {});
const List& as_list(const Value& v);
const Record& as_record(const Value& v);

// ---- a member of a record, or an element of a list. Missing reads like null.
const Value& at(const Value& m, std::string_view key);
const Value& at(const Record& m, std::string_view key);
const Value& at(const Value& list, size_t index);
const Value& at(const List& list, size_t index);

template <class M>
int64_t integer(const M& m, std::string_view key, int64_t otherwise = 0) {
    return as_integer(at(m, key), otherwise);
}
template <class M>
double real(const M& m, std::string_view key, double otherwise = 0) {
    return as_real(at(m, key), otherwise);
}
template <class M>
bool truth(const M& m, std::string_view key, bool otherwise = false) {
    return as_truth(at(m, key), otherwise);
}
template <class M>
std::string_view text(const M& m, std::string_view key, std::string_view otherwise = {}) {
    return as_text(at(m, key), otherwise);
}
template <class M>
const List& list(const M& m, std::string_view key) {
    return as_list(at(m, key));
}
template <class M>
const Record& record(const M& m, std::string_view key) {
    return as_record(at(m, key));
}

// A copy in ordinary memory, for whoever keeps a part of a message.
Value keep(const Value& v);
// Equal by meaning: 3 and 3.0 are the same, records must have the same order.
bool same(const Value& a, const Value& b);
// Adds or replaces; a replaced value keeps its place.
void set(Record& m, std::string_view key, Value v);
bool remove(Record& m, std::string_view key);
// `m` with all that `more` has too, which wins.
Record with(Record m, const Record& more);

// A text that is the same for equal values: integers without a point (whole reals too), `true`, lists in
// brackets, records in braces in their order. For keys and for printing, not for files.
std::string value_text(const Value& v);

// ---- JSON texts. Nothing throws; none means that the text is broken. Nesting is limited.
std::optional<Value> parse_json(std::string_view json);
std::optional<Value> parse_json(std::string_view json, boost::json::storage_ptr memory);

enum class JsonStyle { LINE, INDENTED, SORTED };
std::string write_json(const Value& v, JsonStyle style = JsonStyle::LINE);
// Whole reals below 9e15 become integers, in new containers.
Value with_integers(const Value& v);

}  // namespace engine
