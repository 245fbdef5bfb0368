/*
 * Builds the service's addresses and user agents from hosts fixed by the build, which the
 * environment may replace. Hosts aren't kept: each call reads the environment again.
 */
#include "service/service.h"

#include "engine/base/log.h"
#include "engine/files/folder.h"
#include "engine/net/net.h"
#include "engine/os/device.h"

#include <fstream>
#include <iterator>

namespace velkor {
namespace {

using namespace engine;

// An empty variable counts as one that isn't set, so the build's name stays in force.
std::string chosen(const char* variable, const char* otherwise) {
    std::string value = environment(variable);
    return value.empty() ? otherwise : value;
}

std::string introduced(const std::string& runtime) {
    return std::string("VELKOR-App/") + APP_VERSION + " (" + runtime + ")";
}

}  // namespace

std::string game_host() { return chosen("VK_HOST", GAME_HOST); }

std::string web_host() { return chosen("VK_WEB", WEB_HOST); }

std::string game_address(std::string_view path) { return "https://" + game_host() + std::string(path); }

std::string web_address(std::string_view path) { return "https://" + web_host() + std::string(path); }

std::string user_agent() { return introduced(Device::main().runtime_name()); }

std::string gateway_user_agent() {
    return introduced(Device::main().runtime_name() + " " + Device::main().runtime_version());
}

// A file that can't be opened reads as empty text, which is still passed on; the answer of
// trust_certificates() alone decides whether the warning appears.
void trust_chosen_certificates() {
    std::string file = environment("VK_CERT");
    if (file.empty()) {
        return;
    }
    std::ifstream stream(file, std::ios::binary);
    if (!trust_certificates(std::string(std::istreambuf_iterator<char>(stream), {}))) {
        log_warn("No certificate could be read from " + file + ".");
    }
}

}  // namespace velkor
