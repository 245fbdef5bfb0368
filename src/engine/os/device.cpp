/*
 * Tells the engine about the machine it runs on and acts on it, mostly through SDL, with Linux
 * files and processes where SDL has no answer. `Device::main` hands out one shared SdlDevice, or
 * whatever `replace` has put in its place. Questions about the display need the window and give
 * zeros without it. An address passes `is_web_address` before it is shown, and a restart is only
 * registered here: it happens when the program exits.
 */
#include "engine/os/device.h"

#include "engine/base/log.h"
#include "engine/os/sdl_window.h"

#include <SDL.h>
#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

#ifdef __ANDROID__
#include <sys/system_properties.h>
#endif

extern char** environ;

namespace engine {
namespace {

// Empty when the file can't be opened. Reads to the end without asking for a size, which files in
// /proc don't tell.
std::string read_file(const char* path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

#ifdef __ANDROID__
// The system's own way to show an address; nothing is started by us.
bool show_address(const std::string& address) { return SDL_OpenURL(address.c_str()) == 0; }

bool restart_at_exit() { return false; }
#else
// The browser gets the address as one argument and none of our files: a socket that it kept would never close.
bool show_address(const std::string& address) {
    static std::vector<pid_t> started;
    // Collects the openers that have ended, which would otherwise remain as zombies. `waitpid`
    // gives 0 for one that still runs; its process id or an error takes the entry off the list.
    std::erase_if(started, [](pid_t pid) { return waitpid(pid, nullptr, WNOHANG) != 0; });

    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    for (int output : {STDOUT_FILENO, STDERR_FILENO}) {
        posix_spawn_file_actions_addopen(&files, output, "/dev/null", O_WRONLY, 0);
    }
    posix_spawn_file_actions_addclosefrom_np(&files, STDERR_FILENO + 1);
    // A session of its own: Ctrl+C in our terminal doesn't close the player's browser.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);

    // The arguments must be writable, so both are copied into strings that live until the call is
    // over.
    std::string program = "xdg-open", argument = address;
    char* arguments[] = {program.data(), argument.data(), nullptr};
    pid_t pid = 0;
    // True says that the program was found and started, not that a browser came up.
    bool spawned = posix_spawnp(&pid, arguments[0], &files, &attributes, arguments, environ) == 0;
    posix_spawnattr_destroy(&attributes);
    posix_spawn_file_actions_destroy(&files);
    if (spawned) {
        started.push_back(pid);
    }
    return spawned;
}

// Takes this program's place, so that whoever started it goes on waiting for it.
void start_anew() {
    // An update has put a new program where this one was.
    constexpr std::string_view replaced = " (deleted)";
    std::string path(4096, '\0');
    // `readlink` adds no zero and returns the length, or -1 on failure, which leaves the path
    // empty and lets `execv` fail.
    path.resize(std::max<ssize_t>(0, readlink("/proc/self/exe", path.data(), path.size())));
    // "/opt/game/play (deleted)" becomes "/opt/game/play", where the new program now lies.
    if (path.ends_with(replaced)) {
        path.resize(path.size() - replaced.size());
    }
    std::string line = read_file("/proc/self/cmdline");  // each argument ends with a zero
    std::vector<char*> arguments;
    // For "play" and "--full" the line has 12 bytes: `at` goes from 0 to 5 and then to 12, which
    // ends the loop. The pointers lead into `line`, so it must not change afterwards.
    for (size_t at = 0; at < line.size(); at = line.find('\0', at) + 1) {
        arguments.push_back(&line[at]);
    }
    arguments.push_back(nullptr);
    // `execv` throws away what is still buffered, and at this point of the exit the C library has
    // not yet flushed it.
    std::fflush(nullptr);
    // Marks the files instead of closing them, so they stay open for the rest of the exit if
    // `execv` fails.
    close_range(STDERR_FILENO + 1, ~0u, CLOSE_RANGE_CLOEXEC);
    execv(path.c_str(), arguments.data());
}

bool restart_at_exit() {
    // Registered once, however often it is asked for; a second entry would be of no use. Exit
    // handlers run in reverse order, so those registered earlier are not reached when `execv`
    // succeeds.
    static bool registered = std::atexit(start_anew) == 0;
    return registered;
}
#endif

class SdlDevice final : public Device {
public:
    std::string model() override {
#ifdef __ANDROID__
        char name[PROP_VALUE_MAX] = "";
        __system_property_get("ro.product.model", name);
        return name;
#else
        std::string name = read_file("/sys/devices/virtual/dmi/id/product_name");
        // For an empty or blank name nothing is found, and npos + 1 is 0, so the name becomes
        // empty and the platform's is used.
        name.resize(name.find_last_not_of(" \n") + 1);
        return name.empty() ? SDL_GetPlatform() : name;
#endif
    }
    int processors() override { return std::max(1, SDL_GetCPUCount()); }
    bool is_android() override { return std::string_view(SDL_GetPlatform()) == "Android"; }
    bool is_phone() override { return is_android() || std::string_view(SDL_GetPlatform()) == "iOS"; }

    bool has_touch_screen() override {
        for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
            // Only a direct device is a screen; touch pads are listed here as well.
            if (SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT) {
                return true;
            }
        }
        return false;
    }

    uint64_t memory_used() override {
        std::istringstream numbers(read_file("/proc/self/statm"));
        uint64_t all = 0, resident = 0;
        numbers >> all >> resident;
        // The second number of statm counts pages: 2000 pages of 4096 bytes are 8192000 bytes.
        // Without the file the answer is 0.
        return resident * uint64_t(sysconf(_SC_PAGESIZE));
    }

    std::string runtime_name() override { return "SDL"; }
    std::string runtime_version() override {
        SDL_version v;
        SDL_GetVersion(&v);
        return std::to_string(v.major) + "." + std::to_string(v.minor) + "." + std::to_string(v.patch);
    }

    float density() override {
        float dots = 0;
        return sdl_window() && SDL_GetDisplayDPI(display(), &dots, nullptr, nullptr) == 0 ? dots : 0;
    }
    Vec2 screen_size() override {
        SDL_DisplayMode mode;
        if (!sdl_window() || SDL_GetDesktopDisplayMode(display(), &mode) != 0) {
            return {};
        }
        return {float(mode.w), float(mode.h)};
    }
    Rect safe_area() override { return {}; }

    void show_keyboard(Keyboard, const Rect& field) override {
        // The field comes in pixels, but SDL wants window units: at a scale of 2, an x of 300
        // becomes 150.
        float scale = pixels_per_unit();
        SDL_Rect place{int(field.x / scale), int(field.y / scale), int(field.w / scale), int(field.h / scale)};
        SDL_SetTextInputRect(&place);
        SDL_StartTextInput();
    }
    void hide_keyboard() override { SDL_StopTextInput(); }
    float keyboard_height() override { return 0; }

    std::string clipboard() override {
        char* text = SDL_GetClipboardText();
        // Null becomes an empty text, and the copy is made before SDL's own memory is freed.
        std::string copy = text ? text : "";
        SDL_free(text);
        return copy;
    }
    void set_clipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

    void keep_screen_on(bool on) override { on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver(); }

    void vibrate(double seconds) override {
        // Elsewhere the first thing that can shake would be somebody's gamepad.
        if (!is_phone() || SDL_InitSubSystem(SDL_INIT_HAPTIC) != 0) {
            return;
        }
        // Opened once and kept. If that fails, the null is kept too, and later calls do nothing.
        static SDL_Haptic* motor = SDL_HapticOpen(0);
        if (motor && SDL_HapticRumbleInit(motor) == 0) {
            // Takes milliseconds: 0.25 seconds become 250, and anything above 10 seconds becomes
            // 10000.
            SDL_HapticRumblePlay(motor, 1, uint32_t(std::clamp(seconds, 0.0, 10.0) * 1000));
        }
    }

    bool open_address(const std::string& address) override {
        if (!is_web_address(address)) {
            log_warn("not an address to open");
            return false;
        }
        if (!show_address(address)) {
            log_warn("nothing here opens addresses");
            return false;
        }
        return true;
    }

    void move_to_background() override {
        if (sdl_window()) {
            SDL_MinimizeWindow(sdl_window());
        }
    }

    bool restart() override { return restart_at_exit(); }

private:
    // SDL answers with a negative number when it can't tell; the first display is taken then.
    static int display() { return std::max(0, SDL_GetWindowDisplayIndex(sdl_window())); }

    static float pixels_per_unit() {
        int pixels = 0, units = 0;
        if (sdl_window()) {
            SDL_GL_GetDrawableSize(sdl_window(), &pixels, nullptr);
            SDL_GetWindowSize(sdl_window(), &units, nullptr);
        }
        return pixels > 0 && units > 0 ? float(pixels) / float(units) : 1;
    }
};

// Not owned: whoever sets it keeps it alive until another takes its place. Null brings the real
// device back.
Device* replacement = nullptr;

}  // namespace

Device& Device::main() {
    static SdlDevice real;
    return replacement ? *replacement : real;
}

void Device::replace(Device* device) { replacement = device; }

bool is_web_address(const std::string& address) {
    // Without "://" the whole address counts as the scheme. A bare "http" gets through the
    // comparison below, but fails at the end, where more than 4 + 3 characters are asked for.
    std::string scheme = address.substr(0, address.find("://"));
    std::transform(scheme.begin(), scheme.end(), scheme.begin(), [](unsigned char c) { return std::tolower(c); });
    if (scheme != "http" && scheme != "https" && scheme != "market") {
        return false;
    }
    constexpr size_t longest = 8192;
    constexpr std::string_view forbidden = "\"<>\\^`{|}\x7f";
    // The bytes are taken as unsigned, so those of UTF-8 characters lie above the space and are
    // let through.
    bool clean = std::none_of(address.begin(), address.end(), [&](unsigned char c) {
        return c <= ' ' || forbidden.find(char(c)) != std::string_view::npos;
    });
    return clean && address.size() > scheme.size() + 3 && address.size() <= longest;
}

std::string environment(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

double environment_number(const char* name, double otherwise) {
    std::string value = environment(name);
    char* end = nullptr;
    double number = std::strtod(value.c_str(), &end);
    // Text after the number is ignored, so "12abc" gives 12. An unset variable, a word, "nan" and
    // a number too large for a double give `otherwise`.
    return end != value.c_str() && std::isfinite(number) ? number : otherwise;
}

}  // namespace engine
