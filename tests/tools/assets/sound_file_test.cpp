#include "assets/kit/sound_file.h"

#include "../../engine/files/temporary_folder.h"
#include "engine/sound/sound_file.h"

#include <cmath>
#include <numbers>

namespace assets {
namespace {

// What the game hears on the left, or all there is.
std::vector<float> heard(const std::string& bytes) {
    std::unique_ptr<engine::SoundFile> file = engine::SoundFile::open(bytes);
    std::vector<float> all;
    while (file) {
        std::vector<int16_t> some = file->read(1000);
        if (some.empty()) {
            break;
        }
        for (size_t i = 0; i < some.size(); i += size_t(file->channels())) {
            all.push_back(float(some[i]) / 32767);
        }
    }
    return all;
}

using SoundFileTest = engine::WithFolder;

TEST_F(SoundFileTest, LoopsHaveNoSeamAndComeOutTheSameEachTime) {
    std::vector<float> round(66'150);  // a tone that fits exactly
    for (size_t i = 0; i < round.size(); ++i) {
        round[i] = 0.5f * std::sin(2 * std::numbers::pi_v<float> * 300 * float(i) / float(round.size()));
    }
    save_ogg(root + "/first/song.ogg", round, round);
    save_ogg(root + "/second/song.ogg", round, round);
    save_mp3(root + "/first/knock.mp3", round);

    std::string song = files.read("first/song.ogg").value_or("");
    std::vector<float> played = heard(song);
    ASSERT_EQ(played.size(), round.size());
    EXPECT_NEAR(played.front(), played.back(), 0.03f);
    EXPECT_TRUE(song == files.read("second/song.ogg"));
    EXPECT_EQ(heard(files.read("first/knock.mp3").value_or("")).size(), round.size());
}

}  // namespace
}  // namespace assets
