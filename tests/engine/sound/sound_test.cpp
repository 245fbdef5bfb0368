#include "engine/base/time.h"
#include "engine/base/workers.h"
#include "engine/sound/sounds.h"

#include <AL/al.h>
#include <gtest/gtest.h>
#include <sndfile.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

// The library that decodes OGG forgets some kilobytes for each damaged file.
extern "C" const char* __lsan_default_suppressions() { return "leak:vorbis_info_init"; }

namespace engine {
namespace {

namespace fs = std::filesystem;

// The pause between two starts of a sound is measured with the machine's own clock.
void wait_for_next_start() { std::this_thread::sleep_for(std::chrono::milliseconds(100)); }

// What would be heard goes to a file, from which the tests read it.
class SoundTest : public testing::Test {
protected:
    static void SetUpTestSuite() {
        std::string pattern = testing::TempDir() + "sound.XXXXXX";
        folder = mkdtemp(pattern.data());
        std::ofstream(folder / "openal.conf") << "[wave]\nfile = " << (folder / "heard.wav").string() << "\n";
        setenv("ALSOFT_CONF", (folder / "openal.conf").c_str(), 1);
        const char* drivers = std::getenv("SOUND_TEST_DRIVERS");
        setenv("ALSOFT_DRIVERS", drivers ? drivers : "wave", 1);
    }
    static void TearDownTestSuite() { fs::remove_all(folder); }

    SoundTest() { files.add_packaged(std::make_unique<PackagedFolder>(folder.string())); }

    // A tone, as loud as recordings go.
    static void record(const std::string& name, int format, double seconds, int channels = 1, int rate = 44100) {
        SF_INFO info{};
        info.samplerate = rate;
        info.channels = channels;
        info.format = format;
        SNDFILE* file = sf_open((folder / name).c_str(), SFM_WRITE, &info);
        ASSERT_TRUE(file) << name << ": " << sf_strerror(nullptr);
        std::vector<float> second(size_t(rate) * size_t(channels));
        for (size_t i = 0; i < second.size(); ++i) {
            second[i] = 0.99f * std::sin(float(i / size_t(channels)) * TAU * 441 / float(rate));
        }
        for (double left = seconds; left > 0; left -= 1) {
            sf_writef_float(file, second.data(), sf_count_t(std::min(left, 1.0) * rate));
        }
        sf_close(file);
    }
    static std::string bytes_of(const std::string& name) {
        std::ifstream file(folder / name, std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    // Until so much more was heard.
    static void listen(double seconds) {
        auto size = [] {
            std::error_code none;
            auto bytes = fs::file_size(folder / "heard.wav", none);
            return none ? 0 : bytes;
        };
        auto wanted = size() + uintmax_t(seconds * 44100 * 2 * sizeof(float));
        for (int i = 0; i < 1000 && size() < wanted; ++i) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
    }
    // The loudness of both ears in every twentieth of a second since the first sound.
    static std::vector<Vec2> heard() {
        SF_INFO info{};
        SNDFILE* file = sf_open((folder / "heard.wav").c_str(), SFM_READ, &info);
        std::vector<Vec2> all;
        std::vector<float> part(size_t(info.samplerate / 20) * size_t(info.channels));
        while (file && sf_readf_float(file, part.data(), info.samplerate / 20) > 0) {
            Vec2 loudest;
            for (size_t i = 0; i < part.size(); i += size_t(info.channels)) {
                loudest = {std::max(loudest.x, part[i]), std::max(loudest.y, part[i + 1])};
            }
            if (!all.empty() || length(loudest) > 0) {
                all.push_back(loudest);
            }
        }
        sf_close(file);
        return all;
    }

    static inline fs::path folder;
    Resources files;
};

TEST_F(SoundTest, decodes_what_games_use_and_refuses_the_rest) {
    record("a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0.5, 2);
    record("a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 0.5);
    record("a.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.5, 2);
    record("a.flac", SF_FORMAT_FLAC | SF_FORMAT_PCM_16, 0.5);
    for (std::string name : {"a.ogg", "a.mp3", "a.wav", "a.flac"}) {
        std::string bytes = bytes_of(name);
        std::optional<Samples> samples = decode_samples(bytes);
        ASSERT_TRUE(samples) << name;
        EXPECT_EQ(samples->rate, 44100);
        EXPECT_NEAR(double(samples->values.size()), 22050, 3000) << name;
        // A tone has no jumps, unless its peaks wrap around.
        for (size_t i = 1; i < samples->values.size(); ++i) {
            ASSERT_LT(std::abs(samples->values[i] - samples->values[i - 1]), 9000) << name << ' ' << i;
        }
        // Cut off or damaged, it may give something or nothing.
        for (size_t size = 0; size < bytes.size(); size += 1 + bytes.size() / 20) {
            decode_samples(bytes.substr(0, size));
            std::string damaged = bytes;
            damaged[size] = char(damaged[size] ^ 0x55);
            decode_samples(damaged);
        }
    }
    record("a.aiff", SF_FORMAT_AIFF | SF_FORMAT_PCM_16, 0.1);
    record("surround.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.1, 6);
    record("empty.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0);
    for (std::string name : {"a.aiff", "surround.wav", "empty.wav"}) {
        EXPECT_FALSE(decode_samples(bytes_of(name))) << name;
    }
    record("long.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 100, 1, 8000);
    EXPECT_EQ(decode_samples(bytes_of("long.wav"))->values.size(), 30 * 8000);
}

TEST_F(SoundTest, starts_each_sound_once_in_90_ms) {
    record("hit.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.2);
    record("other.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.2);
    std::ofstream(folder / "broken.mp3") << "ID3 and nothing else";
    Sounds sounds(files);
    sounds.play("other.wav");
    for (int round = 1; round <= 2; ++round) {
        wait_for_next_start();
        double begin = real_now();
        for (const char* name : {"hit.wav", "hit.wav", "missing.wav", "broken.mp3", "", "hit.wav"}) {
            sounds.play(name);
        }
        bool in_time = real_now() - begin < 0.09;
        finish_background_work();
        EXPECT_TRUE(sounds.started() == 1 + round || !in_time) << sounds.started();
    }
}

TEST_F(SoundTest, a_louder_one_takes_the_place_of_one_that_has_just_begun) {
    record("hit.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.2);
    Sounds sounds(files);
    sounds.prepare("hit.wav");
    finish_background_work();
    double begin = real_now();
    for (float volume : {0.3f, 0.2f, 0.8f, 0.5f}) {
        sounds.play("hit.wav", {.volume = volume, .varies = true});
    }
    EXPECT_TRUE(sounds.started() == 2 || real_now() - begin >= 0.09) << sounds.started();
}

TEST_F(SoundTest, keeps_only_so_many_sounds_and_loads_the_others_again) {
    Sounds sounds(files);
    for (std::string name : {"long0.wav", "long1.wav", "long2.wav"}) {
        record(name, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 30, 1, 96'000);
        sounds.play(name);
        finish_background_work();
    }
    EXPECT_EQ(alGetError(), AL_NO_ERROR) << "what still plays can't be forgotten";
    wait_for_next_start();
    int before = sounds.started();
    sounds.play("long2.wav");
    EXPECT_EQ(sounds.started(), before + 1);
    sounds.play("long0.wav");
    EXPECT_EQ(sounds.started(), before + 1);
}

TEST_F(SoundTest, short_of_memory_it_keeps_what_is_being_played) {
    Sounds sounds(files);
    for (std::string name : {"playing.wav", "prepared.wav"}) {
        record(name, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 30);
    }
    sounds.prepare("prepared.wav");
    sounds.play("playing.wav");
    finish_background_work();
    wait_for_next_start();
    sounds.forget_unheard();
    int before = sounds.started();
    sounds.play("playing.wav");
    EXPECT_EQ(sounds.started(), before + 1);
    sounds.play("prepared.wav");
    EXPECT_EQ(sounds.started(), before + 1) << "has to be loaded again";
    finish_background_work();
    EXPECT_EQ(sounds.started(), before + 2);
}

TEST_F(SoundTest, is_heard_from_where_it_is) {
    record("hit.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.3);
    auto play = [this](Vec3 place) {
        {
            Sounds sounds(files);
            sounds.listen_from(Placement::looking({100, 0, 0}, {100, 0, 50}));
            sounds.play("hit.wav", {.volume = 0.5f, .place = place});
            finish_background_work();
            listen(0.3);
        }
        std::vector<Vec2> parts = heard();
        return parts.empty() ? Vec2{} : *std::max_element(parts.begin(), parts.end(), [](Vec2 a, Vec2 b) {
            return length(a) < length(b);
        });
    };
    // Looking along +z, +x lies to the left.
    Vec2 left = play({150, 0, 0}), far = play({400, 0, 0});
    EXPECT_GT(left.x, 2 * left.y);
    EXPECT_GT(left.x, 4 * far.x);
    EXPECT_GT(far.x, 0);
    EXPECT_EQ(play({600, 0, 0}), Vec2{});
    EXPECT_EQ(Sounds::loudness(10), 1);
    EXPECT_EQ(Sounds::loudness(120), 0.5f);
}

TEST_F(SoundTest, what_nobody_hears_cuts_off_nothing) {
    record("long.wav", SF_FORMAT_WAV | SF_FORMAT_PCM_16, 2);
    {
        Sounds sounds(files);
        sounds.prepare("long.wav");
        finish_background_work();
        sounds.play("long.wav");
        EXPECT_EQ(sounds.started(), 1);
        for (int i = 0; i < 10; ++i) {
            std::string far = "far" + std::to_string(i) + ".wav";
            record(far, SF_FORMAT_WAV | SF_FORMAT_PCM_16, 0.1);
            sounds.play(far, {.place = Vec3{1000, 0, 0}});
        }
        finish_background_work();
        EXPECT_EQ(sounds.started(), 11);
        listen(0.5);
    }
    std::vector<Vec2> parts = heard();
    ASSERT_GT(parts.size(), 8u);
    EXPECT_GT(length(parts[8]), 0);
}

TEST_F(SoundTest, music_loops) {
    record("town.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0.4, 2);
    {
        Sounds sounds(files);
        sounds.play_music("town.ogg", 0.5f);
        listen(1.6);
    }
    std::vector<Vec2> parts = heard();
    auto loud = std::count_if(parts.begin(), parts.end(), [](Vec2 part) { return part.x > 0.2f && part.y > 0.2f; });
    EXPECT_GT(loud, 2 * 0.4 * 20);
    EXPECT_LT(parts.front().x, 0.2f) << "it fades in";
}

TEST_F(SoundTest, music_goes_on_until_there_is_something_else) {
    record("town.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0.4, 2);
    std::ofstream(folder / "broken.ogg") << "OggS";
    Sounds sounds(files);
    sounds.play_music("town.ogg");
    sounds.play_music("missing.ogg");
    EXPECT_EQ(sounds.music(), "town.ogg");
    sounds.play_music("broken.ogg");
    EXPECT_EQ(sounds.music(), "broken.ogg");
    sounds.restart_music("town.ogg");
    sounds.pause(true);
    sounds.pause(false);
    sounds.stop_music();
    EXPECT_EQ(sounds.music(), "");
}

TEST_F(SoundTest, runs_on_in_silence_without_a_device) {
    // The library chooses its device once in a program, so this takes another one.
    setenv("SOUND_TEST_DRIVERS", "none", 1);
    std::string self = fs::read_symlink("/proc/self/exe");
    EXPECT_EQ(std::system(("'" + self + "' --gtest_brief=1 --gtest_filter='*starts_each*:*music_goes*'").c_str()), 0);
    unsetenv("SOUND_TEST_DRIVERS");
}

}  // namespace
}  // namespace engine
