// Addresses like "https://play.example:8443/files/list.json?t=7", taken apart.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace engine {

struct Address {
    std::string scheme;
    std::string host;
    int port = 0;
    std::string target;  // path and query, at least "/"
};

// None when it is malformed.
std::optional<Address> parse_address(std::string_view text);

// The decoded value of a key in the query of an address or target; empty when missing.
std::string query_value(std::string_view address, std::string_view key);

}  // namespace engine
