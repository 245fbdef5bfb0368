// Which fields the program reads in which messages, and as what. So a fuzzer can make up any message, without a list
// that has to follow the program. The linker sends each look at a value here first, see cmake/subsystems.cmake.
//
//     AskedFields::type = "petMe";
//     dispatcher.take(message);
//     AskedFields::type.clear();
//     for (auto [name, kind] : AskedFields::all["petMe"]) ...
#pragma once

#include "engine/base/value.h"

#include <map>
#include <string>

namespace velkor {

using namespace engine;

struct AskedFields {
    enum Kind { ANY, NUMBER, TRUTH, TEXT, LIST, RECORD };

    static inline thread_local std::string type;  // of the message that is being read; of others nobody wants to know
    static inline std::map<std::string, std::map<std::string, Kind>> all;

    static void ask(std::string_view key) {
        if (!type.empty()) {
            _asked = &all[type][std::string(key)];
        }
    }
    // What is read first after a field was asked for is the field.
    static void read_as(Kind kind) {
        if (Kind* asked = std::exchange(_asked, nullptr)) {
            *asked = kind;
        }
    }

private:
    static inline thread_local Kind* _asked = nullptr;
};

#define VELKOR_BEFORE(result, name, parameters, symbol, arguments, note) \
    result before_##name parameters __asm__("__wrap_" symbol);           \
    result really_##name parameters __asm__("__real_" symbol);           \
    result before_##name parameters {                                    \
        note;                                                            \
        return really_##name arguments;                                  \
    }

VELKOR_BEFORE(const Value&, at_value, (const Value& m, std::string_view key),
              "_ZN6engine2atERKN5boost4json5valueESt17basic_string_viewIcSt11char_traitsIcEE", (m, key),
              AskedFields::ask(key))
VELKOR_BEFORE(const Value&, at_record, (const Record& m, std::string_view key),
              "_ZN6engine2atERKN5boost4json6objectESt17basic_string_viewIcSt11char_traitsIcEE", (m, key),
              AskedFields::ask(key))
VELKOR_BEFORE(int64_t, as_integer, (const Value& v, int64_t otherwise), "_ZN6engine10as_integerERKN5boost4json5valueEl",
              (v, otherwise), AskedFields::read_as(AskedFields::NUMBER))
VELKOR_BEFORE(double, as_real, (const Value& v, double otherwise), "_ZN6engine7as_realERKN5boost4json5valueEd",
              (v, otherwise), AskedFields::read_as(AskedFields::NUMBER))
VELKOR_BEFORE(bool, as_truth, (const Value& v, bool otherwise), "_ZN6engine8as_truthERKN5boost4json5valueEb",
              (v, otherwise), AskedFields::read_as(AskedFields::TRUTH))
VELKOR_BEFORE(std::string_view, as_text, (const Value& v, std::string_view otherwise),
              "_ZN6engine7as_textERKN5boost4json5valueESt17basic_string_viewIcSt11char_traitsIcEE", (v, otherwise),
              AskedFields::read_as(AskedFields::TEXT))
VELKOR_BEFORE(const List&, as_list, (const Value& v), "_ZN6engine7as_listERKN5boost4json5valueE", (v),
              AskedFields::read_as(AskedFields::LIST))
VELKOR_BEFORE(const Record&, as_record, (const Value& v), "_ZN6engine9as_recordERKN5boost4json5valueE", (v),
              AskedFields::read_as(AskedFields::RECORD))

#undef VELKOR_BEFORE

}  // namespace velkor
