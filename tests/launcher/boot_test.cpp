/*
 * Checks how a start chooses between a downloaded code pack and the built-in code. A test saves an
 * entry as pending, and each call of start makes a new Boot, so the active pack, the counted tries
 * and the packs marked bad pass from one start to the next through the state file alone, as
 * between real runs. The status names the outcome: pack, builtin, reverted, or rejected with a
 * reason. mark_good stands for arriving at the sign-in page and sets the tries back to 0.
 */
#include "../engine/files/full_disk.h"
#include "downloads.h"
#include "engine/base/text.h"
#include "engine/files/json_files.h"
#include "engine/files/resources.h"
#include "launcher/build_settings.h"
#include "launcher/interface.h"
#include "launcher/pack_name.h"

#include <functional>
#include <list>

namespace velkor {
namespace {

class BootTest : public WithDownloads {
protected:
    // What a start of the program comes to, and whether it gets as far as the sign-in page.
    std::string start(bool arrives = false) {
        Boot boot(rules_of_this_build());
        boot.start();
        if (arrives) {
            boot.mark_good();
        }
        return boot.status;
    }

    // This replaces the whole state, so tries and bad marks are lost too. A test that needs them
    // must read the state and set "pending" in it. Empty rules do, as nothing is checked here.
    void offer(const Record& entry) { Boot({}).save_state({{"pending", entry}}); }
    Record state() { return Boot({}).state(); }
};

TEST(PackName, OnlyPlainNamesEndInAFile) {
    // Dots in front are fine, since without a separator they don't lead to another folder.
    for (std::string_view good : {"a.pck", "map_12-0f3a.pck", "..a.pck", "เพลง.pck"}) {
        EXPECT_TRUE(is_pack_name(good)) << good;
    }
    for (std::string_view bad : {"", ".", "..", "a", "a.pck.part", "a.PCK", "/a.pck", "../a.pck", "b/a.pck", "b\\a.pck",
                                 "c:a.pck", "a\n.pck"}) {
        EXPECT_FALSE(is_pack_name(bad)) << bad;
    }
    // The length is given because a plain literal would end at the zero byte, and just "a" would
    // be tested.
    EXPECT_FALSE(is_pack_name(std::string_view("a\0.pck", 6)));
    EXPECT_FALSE(is_pack_name(std::string(300, 'a') + ".pck"));
}

TEST_F(BootTest, RefusesWhatIsNotAsItShouldBe) {
    // Both limits equal the code of this app, so one step to either side is already outside.
    Record good = download({{"data/a.json", "1"}}, "new.pck",
                           {{"cv", BUILTIN_CV + 1}, {"apk_min", APK_CODE}, {"apk_max", APK_CODE}});
    // A well-formed signature by the same key, but for other contents. The second pack has its own
    // name so that new.pck stays as it is.
    std::string other_signature(text(download({{"data/a.json", "2"}}, "other.pck"), "sig"));
    std::string bytes = *files.read("code/new.pck");
    // The functions are called long after this, in the loop, so they hold copies of their values.
    auto with = [](std::string_view key, const Value& value) { return [=](Record& entry) { set(entry, key, value); }; };
    auto file_is = [&](std::string content) {
        return [this, content](Record&) { files.write("code/new.pck", content); };
    };
    std::string changed = bytes;
    // One flipped bit keeps the length, so the size passes and the hash has to notice.
    changed[changed.size() / 2] ^= 1;

    struct Case {
        std::string reason;
        std::function<void(Record&)> change;
    };
    // One reason is reported per entry, so each change must spoil just what its case is about. In
    // the release cases the file is untouched, but the entry no longer agrees with the facts that
    // download packed into it. The hash is compared letter by letter, so capitals don't match.
    const Case cases[] = {
        {"", [](Record&) {}},
        {"older than the app", with("cv", BUILTIN_CV)},
        {"older than the app", [](Record& entry) { remove(entry, "cv"); }},
        {"needs a newer app", with("apk_min", APK_CODE + 1)},
        {"made for an older app", with("apk_max", APK_CODE - 1)},
        {"file name", with("file", "../code/new.pck")},
        {"file name", with("file", 7)},
        {"file missing", with("file", "gone.pck")},
        {"size", file_is(bytes.substr(0, bytes.size() - 1))},
        {"size", [](Record& entry) { remove(entry, "size"); }},
        {"sha256", file_is(changed)},
        {"sha256", [](Record& entry) { set(entry, "sha256", Value(upper_case(text(entry, "sha256")))); }},
        {"signature", with("sig", "")},
        {"signature", with("sig", "no base64")},
        {"signature", with("sig", Value(other_signature))},
        // An old pack, offered as a new one or to others.
        {"release", with("cv", BUILTIN_CV + 2)},
        {"release", with("apk_min", APK_CODE - 1)},
        {"release", [](Record& entry) { remove(entry, "apk_max"); }},
        {"release", with("play", true)},
    };
    for (const Case& c : cases) {
        // The case before may have shortened or changed the file, so it is written again each
        // time.
        files.write("code/new.pck", bytes);
        Record entry = good;
        c.change(entry);
        EXPECT_EQ(Boot(rules_of_this_build()).check(entry), c.reason) << write_json(entry);
        offer(entry);
        EXPECT_EQ(start(), c.reason.empty() ? "pack" : "rejected:" + c.reason);
        // An entry becomes the active one when it passes, and a rejected one must leave no active
        // pack behind.
        EXPECT_EQ(at(state(), "active").is_object(), c.reason.empty()) << c.reason;
    }
    EXPECT_EQ(Boot(rules_of_this_build()).check(nullptr), "no entry");
}

TEST_F(BootTest, TakesWhatAReleaseMakes) {
    files.write("a", "1");
    // Here the release tool makes the pack and the entry goes through a written manifest. This
    // shows that check agrees with real output and not just with the helper of these tests.
    Record plan{{"code", {{"cv", BUILTIN_CV + 1}, {"apk_max", APK_CODE}, {"play", true}, {"files", {{"a", "a"}}}}}};
    Folder release(files.path("code"));
    ASSERT_TRUE(pack::make_release(plan, root, release, practice_key()));
    EXPECT_EQ(Boot(rules_of_this_build()).check(at(read_json_file(release, "manifest.json"), "code")), "");
}

TEST_F(BootTest, ThePracticeKeyCountsOnlyInPractice) {
    offer(download({{"data/a.json", "1"}}));
    // The pack is already signed with the practice key, so what changes is whether a start accepts
    // that key.
    unsetenv("VK_PRACTICE");
    EXPECT_EQ(start(), "rejected:key");
}

TEST_F(BootTest, TheStoresBuildTakesNoLibraries) {
    // The packs need different names, since both files must still be there when they are checked.
    Record data = download({{"data/a.json", "1"}}, "data.pck");
    // One for another system is a library all the same.
    Record code = download({{"lib/android-aarch64/libgame.so", "code"}}, "code.pck");
    BootRules rules = rules_of_this_build();
    rules.store = true;
    EXPECT_EQ(Boot(rules).check(data), "");
    EXPECT_EQ(Boot(rules).check(code), "library");
}

TEST_F(BootTest, IsDroppedAfterTwoStartsThatDoNotArrive) {
    Record entry = download({{"data/a.json", "1"}});
    offer(entry);
    // Arriving clears the count, so five failures with a good start after each don't add up.
    // Below, two in a row bring the tries to 2, and the third start gives the pack up. After that
    // no pack is active and the built-in code runs.
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(start(false), "pack");
        EXPECT_EQ(start(true), "pack");
    }
    EXPECT_EQ(start(), "pack");
    EXPECT_EQ(start(), "pack");
    EXPECT_EQ(start(), "reverted");
    EXPECT_EQ(start(), "builtin");

    // It doesn't come back, and another one may.
    Record next = state();
    set(next, "pending", entry);
    // The changed old state is saved, not a fresh one, as the bad mark lives in it. The second
    // pack has the same cv and file name but other contents, so the mark belongs to neither of
    // those two.
    Boot({}).save_state(next);
    EXPECT_EQ(start(), "rejected:marked bad");
    set(next, "pending", download({{"data/a.json", "2"}}));
    Boot({}).save_state(next);
    EXPECT_EQ(start(), "pack");
}

TEST_F(BootTest, ClientsThatStartTogetherCountAsOneStart) {
    offer(download({{"data/a.json", "1"}}));
    {
        // The clients stay alive together until the block ends. Their four starts make one try,
        // the start after them makes the second, and the next one reverts.
        std::list<Boot> clients;
        for (int i = 0; i < 4; ++i) {
            clients.emplace_back(rules_of_this_build()).start();
            EXPECT_EQ(clients.back().status, "pack");
        }
    }
    EXPECT_EQ(start(), "pack");
    EXPECT_EQ(start(), "reverted") << "none of them arrived";
}

// Without a network, with a full disk, or when the player doesn't want to download so much now.
TEST_F(BootTest, AStartThatEndsWithAQuestionSaysNothingAboutThePack) {
    offer(download({{"data/a.json", "1"}}));
    auto start_and_ask = [](bool goes_on) {
        Boot boot(rules_of_this_build());
        boot.start();
        // This takes back the try that start has just counted, and true counts it again. Five
        // starts that end at the question leave the tries at 0, and two that go on bring them to
        // 2, so the next start reverts.
        boot.set_counted(false);
        if (goes_on) {
            boot.set_counted(true);
        }
        return boot.status;
    };
    for (int i = 0; i < 5; ++i) {
        EXPECT_EQ(start_and_ask(false), "pack");
    }
    EXPECT_EQ(start_and_ask(true), "pack");
    EXPECT_EQ(start_and_ask(true), "pack");
    EXPECT_EQ(start(), "reverted") << "it ended after the question";
}

TEST_F(BootTest, ABrokenStateFileIsReadFromTheOneBefore) {
    offer(download({{"data/a.json", "1"}}));
    EXPECT_EQ(start(true), "pack");
    files.write("code/state.json", "{\"active\": {\"cv");
    EXPECT_EQ(start(true), "pack");
    // Valid JSON that isn't a record is as useless as a torn file. With the older copy empty as
    // well, the built-in code is what remains.
    files.write("code/state.json", "[]");
    files.write("code/state.bak.json", "");
    EXPECT_EQ(start(), "builtin");
}

TEST_F(BootTest, AFullDiskNeitherLosesThePackNorLetsItStartUncounted) {
    Record before{{"active", download({{"data/a.json", "1"}})}, {"tries", 1}, {"filler", FullDisk::too_much()}};
    Boot({}).save_state(before);
    {
        // While the disk is full the new try can't be saved, so the start is refused and the old
        // state stays whole. Once the block ends, the same pack starts again.
        FullDisk full;
        EXPECT_EQ(start(true), "rejected:state");
        EXPECT_EQ(state(), before);
    }
    EXPECT_EQ(start(), "pack");
}

TEST_F(BootTest, ARunWithoutCodePacksTouchesNothing) {
    offer(download({{"data/a.json", "1"}}));
    std::string before = *files.read("code/state.json");
    setenv("VK_NOCODE", "1", 1);
    EXPECT_EQ(start(true), "builtin");
    // The variable holds for the whole process and would reach the tests that follow.
    unsetenv("VK_NOCODE");
    EXPECT_EQ(files.read("code/state.json"), before);
}

TEST_F(BootTest, ClearingForgetsPacksAndSaysWhy) {
    Boot boot(rules_of_this_build());
    boot.clear("off");
    // With nothing to forget, clearing doesn't even create the file.
    EXPECT_FALSE(files.exists("code/state.json"));
    boot.save_state({{"pending", Record{}}, {"active", Record{}}, {"tries", 1}, {"bad", List{"x"}}});
    boot.clear("manifest");
    // The bad marks outlive the clearing, or a pack that was given up could come back.
    EXPECT_EQ(boot.state(), Record({{"tries", 0}, {"bad", List{"x"}}, {"cleared", "manifest"}}));
}

TEST_F(BootTest, TheGameGoesOnWithWhatTheLauncherDecided) {
    offer(download({{"data/boot_test.json", "new"}}));
    Boot launcher(rules_of_this_build());
    launcher.start();
    std::string path = launcher.pack_path();
    // The new download has the same name as the one just verified. The game must still read "new",
    // so pack_path has to lead to the verified contents and not merely to that name.
    download({{"data/boot_test.json", "swapped after it was verified"}});
    // The info holds bare pointers, so path and launcher must live until continue_from has
    // returned.
    LaunchInfo info{.size = sizeof info, .pack = path.c_str(), .status = launcher.status.c_str()};
    Boot game({});
    game.continue_from(info);
    EXPECT_EQ(game.status, "pack");
    EXPECT_EQ(game.mounted, "new.pck");
    EXPECT_EQ(game.code_cv, BUILTIN_CV + 1);
    EXPECT_EQ(resources().read_text("data/boot_test.json"), "new");
    game.mark_good();
    // The launcher counted the try and the game clears it, through the state file they share.
    EXPECT_EQ(integer(state(), "tries"), 0);
}

TEST_F(BootTest, APackThatCannotBeMountedGetsNoFurtherTries) {
    offer(download({{"data/a.json", "1"}}));
    EXPECT_EQ(start(), "pack");
    files.write("other.pck", "no pack");
    std::string path = files.path("other.pck");
    LaunchInfo info{.size = sizeof info, .pack = path.c_str(), .status = "pack"};
    Boot game({});
    game.continue_from(info);
    // Arriving doesn't clear the tries here, because the pack wasn't in use. Otherwise a pack that
    // can't be mounted would get a new chance with every good start.
    game.mark_good();
    EXPECT_EQ(game.status, "rejected:mount");
    EXPECT_EQ(game.code_cv, BUILTIN_CV);
    EXPECT_EQ(integer(state(), "tries"), 1);
}

}  // namespace
}  // namespace velkor
