#include "launcher/build_settings.h"

#include "code_key.h"

#include <cstdlib>

namespace velkor {
namespace {

std::string chosen(const char* variable) {
    const char* value = std::getenv(variable);
    return value ? value : "";
}

// Everybody has the private half of the practice key.
bool accepts_key() { return !CODE_KEY_IS_FOR_PRACTICE || !chosen("VK_PRACTICE").empty(); }

}  // namespace

std::string home_folder() {
    std::string home = chosen("VK_HOME");
    if (!home.empty()) {
        return home;
    }
    std::string data = chosen("XDG_DATA_HOME");
    return (data.empty() ? chosen("HOME") + "/.local/share" : data) + "/velkor";
}

bool is_play() {
#ifdef STORE_BUILD
    return true;
#else
    return !chosen("VK_PLAY").empty();
#endif
}

std::string_view code_key() { return CODE_KEY; }

BootRules rules_of_this_build() {
    return {.key = accepts_key() ? CODE_KEY : "", .store = is_play(), .off = !chosen("VK_NOCODE").empty()};
}

}  // namespace velkor
