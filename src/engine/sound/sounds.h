// Everything that can be heard: one piece of music, and short sounds in the world.
//
//     Sounds sounds;
//     sounds.play_music("music/town.ogg", 0.4f);
//     sounds.play("sounds/door.mp3", {.volume = 0.85f, .place = door});
//     sounds.listen_from(camera);                       // once a frame
//
// Volumes are factors: 1 is as recorded, 0 silent. Without a sound device all of this runs on in silence. A file that
// is missing or damaged is one line in the log.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/math.h"
#include "engine/files/loader.h"
#include "engine/sound/sound_file.h"

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

namespace engine {

class MusicStream;

struct SoundOptions {
    float volume = 1;
    std::optional<Vec3> place;  // none: at the listener's ears
    bool varies = false;        // a little higher or lower each time, as nothing in a fight sounds twice the same
};

class Sounds {
public:
    explicit Sounds(const Resources& from = resources());
    Sounds(const Sounds&) = delete;
    Sounds& operator=(const Sounds&) = delete;
    ~Sounds();

    // Of everything, music included.
    void set_volume(float volume);
    // Silent while the program is in the background, whatever begins there. Then the music goes on where it stood.
    void pause(bool on);
    // Where the ears are; the camera looks along its -z axis.
    void listen_from(const Placement& camera);

    // The same sound starts at most once in 90 ms, but a louder one takes the place of the last. Ten can be heard at a
    // time, and one more cuts off the oldest; one that is too far away takes nobody's place. The first time a sound is
    // wanted it is loaded in the background, so it comes a moment later.
    void play(const std::string& path, const SoundOptions& options = {});
    // Loads it, so that it comes at once when it is wanted.
    void prepare(const std::string& path);
    // The device is short of memory: sounds that aren't being played go, and are loaded again when they are wanted.
    void forget_unheard();
    // How many sounds have started so far, those that were too far away included.
    int started() const { return _started; }

    // Loops until something else is played, which fades in while it fades out. A track that is playing already goes on,
    // with the new volume; so does the last one when the file is missing.
    void play_music(const std::string& path, float volume = 1);
    // The same, but from the beginning.
    void restart_music(const std::string& path, float volume = 1);
    void stop_music();
    // The track that is playing, empty when none.
    const std::string& music() const { return _track; }

    // How much of a sound arrives from so far away.
    static float loudness(float distance);

private:
    struct Player {
        unsigned source = 0;
        unsigned buffer = 0;
        SoundOptions options;
    };
    struct Known {
        double last_start = -1;  // in real seconds
        float loudness = 0;      // of that one, as it arrived
        Player* player = nullptr;
        unsigned buffer = 0;
        size_t size = 0;     // 0 until it is loaded
        int failed_at = -1;  // how many packs there were when it could not be loaded
    };
    void open();
    bool is_silent() const { return _paused || _volume <= 0; }
    void rest_or_play();
    Task<> load(std::string path);
    Task<> load_and_start(std::string path, SoundOptions options);
    void keep(Known& known, const Samples& samples);
    void forget_oldest(const Known& but);
    void forget(Known& known);
    void start(Known& known, const SoundOptions& options);
    float loudness_of(const SoundOptions& options) const;
    void set_loudness(const Player& player) const;
    static Task<> fade_out(std::unique_ptr<MusicStream> music);

    const Resources& _resources;
    Loader<Samples> _loader;
    void* _device = nullptr;
    void* _context = nullptr;
    bool _opened = false;
    bool _paused = false;
    bool _rests = false;  // the device plays nothing, not even silence
    float _volume = 1;
    Placement _ears;
    std::array<Player, 10> _players;
    size_t _next_player = 0;
    std::unordered_map<std::string, Known> _known;
    size_t _kept = 0;  // bytes in all buffers
    int _started = 0;
    std::unique_ptr<MusicStream> _music;
    std::string _track, _missing_track;
    Life _life;
};

}  // namespace engine
