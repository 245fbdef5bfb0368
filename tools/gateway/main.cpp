// gateway FOLDER [TROUBLE...] [pace=N] [-- PROGRAM...]
//
// The practice gateway as a program. The folder keeps its accounts; see trouble.h for what can be wrong with it.
// With a program after the dashes it starts that one as its client, on a port of their own, and ends with it. Both run
// N times faster than the clock, if the client has no display and the machine is quick enough.
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/files/resources.h"
#include "engine/net/net.h"
#include "gateway/gateway.h"

#include <spawn.h>
#include <sys/wait.h>
#include <algorithm>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <thread>

namespace gateway {
namespace {

constexpr int USUAL_PORT = 8443;

volatile std::sig_atomic_t asked_to_end = 0;
double pace = 1;

void run_frame() {
    constexpr double FRAME = 0.01;
    static double before = real_now();
    double time = real_now();
    step_clock(pace * (time - std::exchange(before, time)));
    poll_net();
    Timers::main().run();
    std::this_thread::sleep_for(std::chrono::duration<double>(FRAME / pace));
}

// Gives its exit code when it has ended.
std::optional<int> exit_code(pid_t program) {
    int status = 0;
    if (waitpid(program, &status, WNOHANG) == 0) {
        return std::nullopt;
    }
    return WIFEXITED(status) ? WEXITSTATUS(status) : 128 + WTERMSIG(status);
}

int run_client(const Gateway& gateway, const Folder& folder, char** words) {
    setenv("VK_HOST", gateway.address().c_str(), 1);
    setenv("VK_WEB", gateway.address().c_str(), 1);
    setenv("VK_CERT", folder.path("certificate.pem").c_str(), 1);
    // Code packs may be signed with the practice key.
    setenv("VK_PRACTICE", "1", 1);
    setenv("VK_PACE", number_text(pace).c_str(), 1);
    pid_t program = 0;
    if (posix_spawnp(&program, words[0], nullptr, nullptr, words, environ) != 0) {
        log_warn(std::string(words[0]) + " can't be started.");
        return 1;
    }
    // Whoever ends this program from the keyboard ends the client too, and the client is waited for.
    std::optional<int> code;
    while (!code) {
        run_frame();
        code = exit_code(program);
    }
    return *code;
}

int run(int count, char** words) {
    if (count < 2) {
        log_info("gateway FOLDER [TROUBLE...] [pace=N] [-- PROGRAM...]");
        return 2;
    }
    for (const char* folder : {PROJECT, ASSETS}) {
        resources().add_packaged(std::make_unique<PackagedFolder>(folder));
    }
    Folder folder(words[1], Folder::Rights::OWNER);
    Gateway gateway(folder);
    int next = 2;
    for (; next < count && std::string_view(words[next]) != "--"; ++next) {
        std::string_view word = words[next];
        if (constexpr std::string_view PACE = "pace="; word.starts_with(PACE)) {
            pace = std::clamp(real_number(word.substr(PACE.size())), 1.0, 100.0);
        } else {
            gateway.trouble = gateway.trouble.with(word);
        }
    }
    bool has_client = next + 1 < count;
    if (!gateway.open(has_client ? 0 : USUAL_PORT)) {
        return 1;
    }
    std::signal(SIGINT, [](int) { asked_to_end = 1; });
    std::signal(SIGTERM, [](int) { asked_to_end = 1; });
    log_info("Practice server: sign in as lom with the password lom. More: https://" + gateway.address() + "/practice");
    if (has_client) {
        return run_client(gateway, folder, words + next + 1);
    }
    while (!asked_to_end) {
        run_frame();
    }
    return 0;
}

}  // namespace
}  // namespace gateway

int main(int count, char** words) { return gateway::run(count, words); }
