#include "engine/sound/sounds.h"

#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/time.h"
#include "engine/base/timers.h"
#include "engine/sound/music_stream.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

namespace engine {
namespace {

constexpr double least_pause = 0.09;
constexpr double LOWER = 0.94, HIGHER = 1.06;
constexpr double latest_start = 0.5;    // a sound that took longer to load no longer fits what one sees
constexpr size_t most_kept = 16 << 20;  // bytes; the largest single sound takes 12 million

// Up to here a sound keeps its full loudness; it fades out entirely between the other two.
constexpr float near = 60, fading = 360, inaudible = 450;

void place(unsigned source, const std::optional<Vec3>& at) {
    Vec3 p = at.value_or(Vec3{});
    alSourcei(source, AL_SOURCE_RELATIVE, at ? AL_FALSE : AL_TRUE);
    alSource3f(source, AL_POSITION, p.x, p.y, p.z);
}

}  // namespace

Sounds::Sounds(const Resources& from) : _resources(from), _loader(decode_samples, from) {}

Sounds::~Sounds() {
    _life.cut();
    _music.reset();
    if (_context) {
        for (Player& player : _players) {
            alDeleteSources(1, &player.source);
        }
        for (auto& [path, known] : _known) {
            alDeleteBuffers(1, &known.buffer);
        }
        alcMakeContextCurrent(nullptr);
        alcDestroyContext(static_cast<ALCcontext*>(_context));
    }
    if (_device) {
        alcCloseDevice(static_cast<ALCdevice*>(_device));
    }
}

// At the first sound, because some systems take their time. Where it fails, all calls go on without an effect.
void Sounds::open() {
    if (std::exchange(_opened, true)) {
        return;
    }
    ALCdevice* device = alcOpenDevice(nullptr);
    ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
    _device = device;
    _context = context;
    if (!alcMakeContextCurrent(context) || !context) {
        log_warn("no sound device, so there is silence");
        return;
    }
    rest_or_play();
    alDistanceModel(AL_NONE);
    alListenerf(AL_GAIN, _volume);
    for (Player& player : _players) {
        alGenSources(1, &player.source);
    }
    listen_from(_ears);
}

void Sounds::set_volume(float volume) {
    _volume = std::max(0.f, volume);
    if (_context) {
        alListenerf(AL_GAIN, _volume);
    }
    rest_or_play();
}

void Sounds::pause(bool on) {
    _paused = on;
    rest_or_play();
}

// A device that plays silence keeps the phone awake as much as music does.
void Sounds::rest_or_play() {
    if (!_device || _rests == is_silent()) {
        return;
    }
    _rests = is_silent();
    const char* name = _rests ? "alcDevicePauseSOFT" : "alcDeviceResumeSOFT";
    auto* device = static_cast<ALCdevice*>(_device);
    if (auto* call = reinterpret_cast<LPALCDEVICEPAUSESOFT>(alcGetProcAddress(device, name))) {
        call(device);
    }
}

float Sounds::loudness(float distance) {
    return near / std::max(near, distance) * std::clamp((inaudible - distance) / (inaudible - fading), 0.f, 1.f);
}

float Sounds::loudness_of(const SoundOptions& options) const {
    float arriving = options.place ? loudness(distance(*options.place, _ears.origin)) : 1;
    return std::max(0.f, options.volume) * arriving;
}

void Sounds::set_loudness(const Player& player) const {
    alSourcef(player.source, AL_GAIN, loudness_of(player.options));
}

void Sounds::listen_from(const Placement& camera) {
    _ears = camera;
    if (!_context) {
        return;
    }
    Vec3 ahead = -camera.z, up = camera.y, at = camera.origin;
    float directions[] = {ahead.x, ahead.y, ahead.z, up.x, up.y, up.z};
    alListener3f(AL_POSITION, at.x, at.y, at.z);
    alListenerfv(AL_ORIENTATION, directions);
    for (const Player& player : _players) {
        if (player.buffer) {
            set_loudness(player);
        }
    }
}

void Sounds::play(const std::string& path, const SoundOptions& options) {
    open();
    Known& known = _known[path];
    double time = real_now();
    bool is_new = known.last_start < 0 || time - known.last_start >= least_pause;
    float loud = loudness_of(options);
    if (!is_new && loud <= known.loudness) {
        return;
    }
    known.last_start = time;
    known.loudness = loud;
    if (is_new) {
        known.player = nullptr;
    }
    if (known.size > 0) {
        start(known, options);
    } else if (known.failed_at != _resources.mounts()) {
        _life.start(load_and_start(path, options));
    }
}

void Sounds::prepare(const std::string& path) {
    open();
    const Known& known = _known[path];
    if (known.size == 0 && known.failed_at != _resources.mounts()) {
        _life.start(load(path));
    }
}

Task<> Sounds::load(std::string path) {
    int mounts = _resources.mounts();
    std::shared_ptr<const Samples> samples = co_await _loader.load(path);
    Known& known = _known[path];
    if (!samples) {
        known.failed_at = mounts;
    } else if (known.size == 0) {
        keep(known, *samples);
    }
}

Task<> Sounds::load_and_start(std::string path, SoundOptions options) {
    double asked = now();
    co_await load(path);
    Known& known = _known[path];
    if (known.size > 0 && now() - asked < latest_start) {
        start(known, options);
    }
}

void Sounds::keep(Known& known, const Samples& samples) {
    known.size = samples.values.size() * sizeof(int16_t);
    _kept += known.size;
    while (_kept > most_kept) {
        forget_oldest(known);
    }
    alGenBuffers(1, &known.buffer);
    alBufferData(known.buffer, AL_FORMAT_MONO16, samples.values.data(), int(known.size), samples.rate);
}

void Sounds::forget_oldest(const Known& but) {
    Known* oldest = nullptr;
    for (auto& [path, known] : _known) {
        if (known.size > 0 && &known != &but && (!oldest || known.last_start < oldest->last_start)) {
            oldest = &known;
        }
    }
    forget(*oldest);
}

void Sounds::forget(Known& known) {
    for (Player& player : _players) {
        if (player.buffer == known.buffer) {
            alSourceStop(player.source);
            alSourcei(player.source, AL_BUFFER, 0);
            player.buffer = 0;
        }
    }
    alDeleteBuffers(1, &known.buffer);
    _kept -= std::exchange(known.size, 0);
    known.buffer = 0;
}

void Sounds::forget_unheard() {
    auto plays = [](const Player& player) {
        ALint state = AL_STOPPED;
        alGetSourcei(player.source, AL_SOURCE_STATE, &state);
        return state == AL_PLAYING || state == AL_PAUSED;
    };
    for (auto& [path, known] : _known) {
        auto heard = [&](const Player& player) { return player.buffer == known.buffer && plays(player); };
        if (known.size > 0 && std::ranges::none_of(_players, heard)) {
            forget(known);
        }
    }
}

void Sounds::start(Known& known, const SoundOptions& options) {
    ++_started;
    bool unheard = options.place && loudness(distance(*options.place, _ears.origin)) <= 0;
    if (unheard || is_silent()) {
        return;  // nor later, all at once
    }
    if (!known.player || known.player->buffer != known.buffer) {
        known.player = &_players[_next_player];
        _next_player = (_next_player + 1) % _players.size();
    }
    Player& player = *known.player;
    player.buffer = known.buffer;
    player.options = options;
    alSourceStop(player.source);
    alSourcei(player.source, AL_BUFFER, int(known.buffer));
    place(player.source, options.place);
    alSourcef(player.source, AL_PITCH, options.varies ? float(random_real(LOWER, HIGHER)) : 1);
    set_loudness(player);
    alSourcePlay(player.source);
}

void Sounds::play_music(const std::string& path, float volume) {
    if (path != _track) {
        restart_music(path, volume);
    } else if (_music) {
        _music->set_volume(volume);
    }
}

void Sounds::restart_music(const std::string& path, float volume) {
    if (!_resources.exists(path)) {
        // Asked for again and again until its pack arrives.
        if (std::exchange(_missing_track, path) != path) {
            log_warn("no music " + path);
        }
        return;
    }
    open();
    stop_music();
    _track = path;
    if (_context) {
        auto read = [path, &from = _resources] { return from.read_bytes(path); };
        _music = std::make_unique<MusicStream>(path, read, std::max(0.f, volume));
    }
}

void Sounds::stop_music() {
    if (_music) {
        _life.start(fade_out(std::move(_music)));
    }
    _track.clear();
}

Task<> Sounds::fade_out(std::unique_ptr<MusicStream> music) {
    constexpr double STEP = 0.02, LENGTH = 0.4;
    float volume = music->volume();
    for (double left = LENGTH; left > 0; left -= STEP) {
        music->set_volume(volume * float(left / LENGTH));
        co_await seconds(STEP);
    }
}

}  // namespace engine
