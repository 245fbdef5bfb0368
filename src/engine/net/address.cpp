/*
 * Cuts an address into scheme, host, port and target through views of the given text, and checks
 * the pieces together at the end, so that a malformed address yields nothing at all. Query values
 * are looked up separately and need no parsed address.
 */
#include "engine/net/address.h"

#include "engine/base/bytes.h"

#include <algorithm>
#include <charconv>

namespace engine {
namespace {

constexpr size_t MAX_ADDRESS = 64 * 1024;

// 0 marks an unknown scheme, which parse_address refuses even when the address names a port
// itself.
int usual_port(std::string_view scheme) {
    if (scheme == "https" || scheme == "wss") {
        return 443;
    }
    return scheme == "http" || scheme == "ws" ? 80 : 0;
}

bool is_in_host(char c) {
    return (c >= '0' && c <= '9') || ((c | 32) >= 'a' && (c | 32) <= 'z') || c == '-' || c == '.' || c == '_';
}
// The cast makes bytes from 128 up count as large, so UTF-8 passes while spaces and control
// characters do not.
bool is_in_target(char c) { return uint8_t(c) > ' ' && c != 127; }

// 0 when it is none.
int port_of(std::string_view digits) {
    int port = 0;
    // The number must reach to the end of the text: "80a" stops after 80 and gives 0, as do an
    // empty text and "65536".
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), port);
    bool whole = error == std::errc() && end == digits.data() + digits.size();
    return whole && port > 0 && port < 65536 ? port : 0;
}

}  // namespace

std::optional<Address> parse_address(std::string_view text) {
    size_t colon = text.find("://");
    if (colon == text.npos || text.size() > MAX_ADDRESS) {
        return {};
    }
    Address address;
    address.scheme = text.substr(0, colon);
    text.remove_prefix(colon + 3);
    std::string_view place = text.substr(0, text.find('/'));
    std::string_view target = text.substr(place.size());
    std::string_view host = place.substr(0, place.find(':'));
    address.host = host;
    address.port = host.size() < place.size() ? port_of(place.substr(host.size() + 1)) : usual_port(address.scheme);
    address.target = target.empty() ? "/" : target.substr(0, target.find('#'));

    bool sound = !host.empty() && std::ranges::all_of(host, is_in_host) && usual_port(address.scheme) != 0 &&
                 address.port != 0 && std::ranges::all_of(target, is_in_target);
    return sound ? std::optional(std::move(address)) : std::nullopt;
}

std::string query_value(std::string_view address, std::string_view key) {
    size_t from = address.find('?');
    while (from != address.npos) {
        std::string_view pair = address.substr(from + 1);
        pair = pair.substr(0, pair.find_first_of("&#"));
        // The '=' must follow at once, so the key "t" does not match "token=1".
        if (pair.starts_with(key) && pair.substr(key.size()).starts_with('=')) {
            return percent_decoded(pair.substr(key.size() + 1));
        }
        from = address.find('&', from + 1);
    }
    return {};
}

}  // namespace engine
