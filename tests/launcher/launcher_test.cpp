// The real launcher, with games that only say who they are and what they were told.
#include "downloads.h"
#include "launcher/game_library.h"

#include <cstdio>

namespace velkor {
namespace {

// Builds a program folder in the temporary folder, with the client beside its packaged game, and
// runs it as a separate process. VK_HOME gives that process the same user folder as the test, so
// states saved here are what the launcher finds.
class LauncherTest : public WithDownloads {
protected:
    LauncherTest() {
        files.make_folder("program");
        std::filesystem::copy_file(CLIENT, root + "/program/client");
        std::filesystem::copy_file(PACKAGED_GAME, root + "/program/libgame.so");
        setenv("VK_HOME", root.c_str(), 1);
    }
    ~LauncherTest() override { unsetenv("VK_HOME"); }

    // The last line that a start prints: the game's.
    std::string start() {
        // Error output is joined in, so that the launcher's messages and the game's text arrive in
        // one stream.
        std::FILE* program = popen((root + "/program/client 2>&1").c_str(), "r");
        std::string output;
        char block[4096];
        while (size_t count = std::fread(block, 1, sizeof block, program)) {
            output.append(block, count);
        }
        pclose(program);
        // The game's text has no line end after it. If there is no line break at all, npos + 1 is
        // 0 and the whole output is returned.
        return output.substr(output.rfind('\n') + 1);
    }

    void offer(const std::map<std::string, std::string>& contents) {
        Boot({}).save_state({{"pending", download(contents)}});
    }

    static std::string downloaded_game() {
        std::filesystem::path path = DOWNLOADED_GAME;
        return Folder(path.parent_path()).read(path.filename().string()).value_or("");
    }
};

TEST_F(LauncherTest, RunsTheGameOfThePackOrThePackagedOne) {
    EXPECT_EQ(start(), "packaged, pack no, builtin");
    offer({{packed_game_path(), downloaded_game()}});
    EXPECT_EQ(start(), "downloaded, pack yes, pack");
    // A library for another system is no reason to refuse: the packaged game runs and still gets
    // the pack for its data.
    offer({{"lib/another-system/libgame.so", "code"}, {"data/a.json", "1"}});
    EXPECT_EQ(start(), "packaged, pack yes, pack");
    offer({{packed_game_path(), "no library"}});
    EXPECT_EQ(start(), "packaged, pack no, rejected:library");
    files.write("code/new.pck", "signed, but no pack");
    // The file is signed after it was overwritten, so size, hash and signature fit and the
    // mounting is what fails.
    Boot({}).save_state({{"pending", sign("new.pck")}});
    EXPECT_EQ(start(), "packaged, pack no, rejected:mount");
}

TEST_F(LauncherTest, DoesNotTryForEverWhatIsDownloadedAgain) {
    Record entry = download({{packed_game_path(), "no library"}});
    // Offers the same entry before each start but keeps the rest of the state. The tries therefore
    // add up over two rejections, the third start marks the pack bad, and the fourth refuses it
    // for that mark.
    auto start_with_download = [&] {
        Record state = Boot({}).state();
        set(state, "pending", entry);
        Boot({}).save_state(state);
        return start();
    };
    EXPECT_EQ(start_with_download(), "packaged, pack no, rejected:library");
    EXPECT_EQ(start_with_download(), "packaged, pack no, rejected:library");
    EXPECT_EQ(start_with_download(), "packaged, pack no, reverted");
    EXPECT_EQ(start_with_download(), "packaged, pack no, rejected:marked bad");
}

TEST_F(LauncherTest, LeavesAGameThatNeverArrivesAfterTwoStarts) {
    offer({{packed_game_path(), downloaded_game()}});
    // The test game returns at once and doesn't call mark_good, so each run counts as one that
    // didn't arrive.
    EXPECT_EQ(start(), "downloaded, pack yes, pack");
    EXPECT_EQ(start(), "downloaded, pack yes, pack");
    EXPECT_EQ(start(), "packaged, pack no, reverted");
    EXPECT_EQ(start(), "packaged, pack no, builtin");
}

}  // namespace
}  // namespace velkor
