#include "engine/files/ini_file.h"
#include "engine/files/json_files.h"

#include "full_disk.h"
#include "temporary_folder.h"

namespace engine {
namespace {

using SettingsTest = WithFolder;

TEST_F(SettingsTest, json_settings_read_as_defaults_when_broken) {
    EXPECT_TRUE(read_json_file(files, "settings.json").is_null());
    Value settings = {{"volume", 60}, {"ชื่อ", "ก ข"}};
    EXPECT_TRUE(write_json_file(files, "settings.json", settings));
    EXPECT_TRUE(same(read_json_file(files, "settings.json"), settings));
    for (std::string_view broken : {"", "{\"volume\": 6", "{} {}", "\0\0\0", "volume=60"}) {
        ASSERT_TRUE(files.write("settings.json", broken));
        EXPECT_EQ(integer(read_json_file(files, "settings.json"), "volume", 7), 7) << broken;
    }
    EXPECT_TRUE(files.write("settings.json", "[1]"));
    EXPECT_TRUE(read_json_file(files, "settings.json").is_array());
}

TEST_F(SettingsTest, state_falls_back_to_its_backup) {
    EXPECT_TRUE(read_state(files, "packs/state.json").empty());
    ASSERT_TRUE(write_state(files, "packs/state.json", {{"run", 1}}));
    ASSERT_TRUE(write_state(files, "packs/state.json", {{"run", 2}}));
    EXPECT_EQ(files.list("packs"), (std::vector<std::string>{"state.bak.json", "state.json"}));
    auto run = [&] { return integer(read_state(files, "packs/state.json"), "run"); };
    EXPECT_EQ(run(), 2);

    auto odd = [](const Record& state) { return integer(state, "run") % 2 == 1; };
    EXPECT_EQ(integer(read_state(files, "packs/state.json", odd), "run"), 1);

    ASSERT_TRUE(files.write("packs/state.json", "{\"run\": 3"));
    EXPECT_EQ(run(), 1);
    ASSERT_TRUE(write_state(files, "packs/state.json", {{"run", 3}}));
    EXPECT_EQ(integer(read_json_file(files, "packs/state.bak.json"), "run"), 1);  // not the broken one
    ASSERT_TRUE(files.remove("packs/state.json"));  // as after a crash between the two renames
    EXPECT_EQ(run(), 1);
    ASSERT_TRUE(write_state(files, "packs/state.json", {{"run", 3}}));
    EXPECT_EQ(run(), 3);
    {
        FullDisk full;
        EXPECT_FALSE(write_state(files, "packs/state.json", {{"run", 4}, {"more", FullDisk::too_much()}}));
    }
    EXPECT_EQ(run(), 3);
}

TEST_F(SettingsTest, ini_files_keep_what_they_do_not_know) {
    ASSERT_TRUE(files.write("app.cfg",
                            "; written by hand\r\n"
                            "[login]\r\n"
                            "  user = สมชาย ใจดี \n"
                            "vkch=3\n"
                            "music=false\n"
                            "what is this\n"
                            "\n"
                            "[patch]\n"
                            "url=https://example.com/?a=b\n"));
    IniFile config(files, "app.cfg");
    EXPECT_EQ(config.text("login", "user"), "สมชาย ใจดี");
    EXPECT_EQ(config.integer("login", "vkch", -1), 3);
    EXPECT_FALSE(config.truth("login", "music", true));
    EXPECT_EQ(config.text("patch", "url"), "https://example.com/?a=b");
    EXPECT_EQ(config.text("patch", "user", "?"), "?");
    EXPECT_EQ(config.integer("login", "user", -1), -1);
    EXPECT_TRUE(config.truth("login", "user", true));

    config.set("login", "vkch", -4);
    config.set("login", "save", true);
    config.set("new", "big", int64_t(1) << 40);
    ASSERT_TRUE(config.save());
    EXPECT_EQ(files.read("app.cfg"),
              "; written by hand\r\n"
              "[login]\r\n"
              "  user = สมชาย ใจดี \n"
              "vkch=-4\n"
              "music=false\n"
              "what is this\n"
              "save=true\n"
              "\n"
              "[patch]\n"
              "url=https://example.com/?a=b\n"
              "\n"
              "[new]\n"
              "big=1099511627776\n");
}

TEST_F(SettingsTest, an_ini_file_that_could_not_be_read_is_not_replaced) {
    files.write("app.cfg", "[login]\nuser=a\n");
    std::filesystem::resize_file(root + "/app.cfg", 1LL << 40);  // more than anyone reads
    IniFile config(files, "app.cfg");
    config.set("login", "channel", 3);
    EXPECT_FALSE(config.save());
    EXPECT_EQ(files.size("app.cfg"), 1LL << 40);
}

TEST_F(SettingsTest, ini_files_give_back_every_text) {
    const std::vector<std::string> texts = {
        "plain",      " blanks around ", "a = b",   "[x]",        "; no remark", "#",
        "\"quoted\"", "\"open",          "back\\n", "two\nlines", "x]",          "",
        "ชื่อ ตัวละคร",  "tab\t",           "cr\r",    "\\\"",       "=",           "\"a\"=b"};
    for (const std::string& text : texts) {
        IniFile file(files, "names.cfg");
        file.set(text, text, text);
        file.set("t", text, text);
        ASSERT_TRUE(file.save());
    }
    IniFile file(files, "names.cfg");
    for (const std::string& text : texts) {
        EXPECT_EQ(file.text(text, text, "missing"), text);
        EXPECT_EQ(file.text("t", text, "missing"), text);
    }
}

}  // namespace
}  // namespace engine
