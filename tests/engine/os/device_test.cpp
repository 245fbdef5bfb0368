#include "engine/os/device.h"
#include "engine/os/fake_device.h"
#include "engine/os/window.h"

#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

namespace engine {
namespace {

namespace fs = std::filesystem;

class DeviceTest : public testing::Test {
protected:
    void SetUp() override {
        std::string pattern = testing::TempDir() + "device.XXXXXX";
        folder = mkdtemp(pattern.data());
    }
    void TearDown() override { fs::remove_all(folder); }

    std::vector<std::string> lines(const char* name) {
        std::vector<std::string> all;
        std::ifstream file(folder / name);
        for (std::string line; std::getline(file, line);) {
            all.push_back(line);
        }
        return all;
    }

    fs::path folder;
};

TEST_F(DeviceTest, tells_about_this_machine) {
    Device& device = Device::main();
    EXPECT_FALSE(device.model().empty());
    EXPECT_GE(device.processors(), 1);
    EXPECT_GT(device.memory_used(), 1 << 20);
    EXPECT_FALSE(device.is_phone());
    EXPECT_TRUE(device.runtime_version().starts_with("2."));
    // Without a window nothing may depend on one.
    EXPECT_EQ(device.density(), 0);
    device.show_keyboard(Keyboard::NUMBER, {1, 2, 3, 4});
    device.hide_keyboard();
    device.move_to_background();

    auto window = Window::open({.headless = true});
    device.set_clipboard("น้ำ");
    EXPECT_EQ(device.clipboard(), "น้ำ");
    EXPECT_EQ(device.density(), 0);
    device.keep_screen_on(true);
    device.vibrate(0.4);
}

TEST_F(DeviceTest, addresses_reach_the_browser_as_they_are_and_nothing_else_does) {
    std::ofstream(folder / "xdg-open") << "#!/bin/sh\nprintf '%s\\n' \"$#\" \"$1\" > " << folder / "part" << "\nmv "
                                       << folder / "part" << " " << folder / "got" << "\n";
    fs::permissions(folder / "xdg-open", fs::perms::owner_all);
    std::string path = environment("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
    std::string address = "https://a.example/?q=$(touch%20/tmp/x);ls&b='*'";
    EXPECT_TRUE(Device::main().open_address(address));
    for (int i = 0; i < 1000 && lines("got").empty(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_EQ(lines("got"), (std::vector<std::string>{"1", address}));

    setenv("PATH", (folder / "none").c_str(), 1);
    EXPECT_FALSE(Device::main().open_address(address));
    setenv("PATH", path.c_str(), 1);

    EXPECT_TRUE(is_web_address("market://details?id=a.b"));
    EXPECT_TRUE(is_web_address("HTTP://ไทย.example/ก"));
    for (const char* bad : {"", "file:///etc/passwd", "-h", "https://", "javascript:alert(1)", "https:/a", "ssh://a",
                            "https://a b", "https://a\n-x", "https://a\"b", " https://a", "x https://a"}) {
        EXPECT_FALSE(is_web_address(bad)) << bad;
    }
    EXPECT_FALSE(is_web_address("https://" + std::string(100'000, 'a')));
}

// The test is also the program that restarts: it starts itself, and that copy writes down its number each time it runs.
TEST_F(DeviceTest, restarts_in_its_own_place) {
    if (std::string file = environment("RESTART_FILE"); !file.empty()) {
        bool first = !fs::exists(file);
        std::ofstream(file, std::ios::app) << getpid() << '\n';
        EXPECT_TRUE(!first || Device::main().restart());
        return;
    }
    pid_t child = fork();
    if (child == 0) {
        setenv("RESTART_FILE", (folder / "runs").c_str(), 1);
        execl("/proc/self/exe", "test", "--gtest_filter=DeviceTest.restarts*", "--gtest_brief=1", nullptr);
        _exit(1);
    }
    int status = 0;
    waitpid(child, &status, 0);
    EXPECT_EQ(status, 0);
    EXPECT_EQ(lines("runs"), std::vector<std::string>(2, std::to_string(child)));
}

TEST_F(DeviceTest, switches_are_off_when_empty) {
    setenv("SWITCH_TEST", "", 1);
    EXPECT_EQ(environment("SWITCH_TEST"), "");
    EXPECT_EQ(environment_number("SWITCH_TEST", 7), 7);
    setenv("SWITCH_TEST", "2.5", 1);
    EXPECT_EQ(environment_number("SWITCH_TEST"), 2.5);
    for (const char* bad : {"yes", "nan", "1e999"}) {
        setenv("SWITCH_TEST", bad, 1);
        EXPECT_EQ(environment_number("SWITCH_TEST", 7), 7) << bad;
    }
    unsetenv("SWITCH_TEST");
}

TEST_F(DeviceTest, a_fake_stands_in_while_it_exists) {
    {
        FakeDevice phone;
        phone.phone = true;
        phone.keyboard = 300;
        EXPECT_TRUE(Device::main().is_phone());
        EXPECT_EQ(Device::main().keyboard_height(), 0);
        Device::main().show_keyboard(Keyboard::PASSWORD, {});
        EXPECT_EQ(Device::main().keyboard_height(), 300);
    }
    EXPECT_FALSE(Device::main().is_phone());
}

}  // namespace
}  // namespace engine
