// JSON texts to values. The parser of Boost.JSON 1.81 gets the last bit of long reals wrong, so that they would change
// each time a file is read and written; here these are read again. The library has to be compiled into this file:
// its handler, with one function replaced, is not to be had otherwise.
#include "engine/base/deep_json.h"

#include <boost/json/src.hpp>

#include <fast_float/fast_float.h>
#include <boost/json/basic_parser_impl.hpp>

#include <cmath>

namespace engine {
namespace {

namespace json = boost::json;

// Real tables nest about ten levels deep. The limit keeps hostile texts off our stack.
constexpr size_t MOST_DEPTH = 64;

struct Handler : json::detail::handler {
    using handler::handler;

    bool on_double(double r, json::string_view digits, json::error_code&) {
        // Fifteen digits near 1 come out of a single exact division or multiplication.
        bool exact = digits.size() <= 16 && std::abs(r) > 1e-6 && std::abs(r) < 1e15;
        if (!exact) {
            // Out of range leaves what the parser made of it: infinity or zero.
            fast_float::from_chars(digits.begin(), digits.end(), r);
        }
        st.push_double(r);
        return true;
    }
};

std::optional<Value> parse(std::string_view text, json::storage_ptr memory, size_t most_depth) {
    constexpr std::string_view byte_order_mark = "\xEF\xBB\xBF";
    if (text.starts_with(byte_order_mark)) {
        text.remove_prefix(byte_order_mark.size());
    }
    json::parse_options options;
    options.max_depth = most_depth;
    unsigned char buffer[4096];
    json::basic_parser<Handler> parser(options, json::storage_ptr(), buffer, sizeof buffer);
    parser.handler().st.reset(std::move(memory));
    json::error_code error;
    size_t read = parser.write_some(false, text.data(), text.size(), error);
    if (error || read < text.size()) {
        return {};
    }
    return parser.handler().st.release();
}

}  // namespace

std::optional<Value> parse_json(std::string_view text) { return parse(text, {}, MOST_DEPTH); }

std::optional<Value> parse_json(std::string_view text, size_t most_depth) { return parse(text, {}, most_depth); }

std::optional<Value> parse_json(std::string_view text, json::storage_ptr memory) {
    return parse(text, std::move(memory), MOST_DEPTH);
}

}  // namespace engine
