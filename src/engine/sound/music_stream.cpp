#include "engine/sound/music_stream.h"

#include "engine/base/log.h"
#include "engine/sound/sound_file.h"

#include <AL/al.h>

namespace engine {

MusicStream::MusicStream(std::string name, Read read, float volume) {
    alGenSources(1, &_source);
    alSourcei(_source, AL_SOURCE_RELATIVE, AL_TRUE);
    set_volume(volume);
    _thread = std::thread([this, name = std::move(name), read = std::move(read)] { run(name, read); });
}

MusicStream::~MusicStream() {
    {
        std::lock_guard lock(_mutex);
        _leaving = true;
    }
    _leave.notify_one();
    _thread.join();
    alDeleteSources(1, &_source);
}

void MusicStream::set_volume(float volume) {
    _volume = volume;
    alSourcef(_source, AL_GAIN, volume);
}

void MusicStream::run(const std::string& name, const Read& read) {
    std::optional<std::string> bytes = read();
    std::unique_ptr<SoundFile> file = bytes ? SoundFile::open(std::move(*bytes)) : nullptr;
    if (!file) {
        log_warn("can't play " + name);
        return;
    }
    play(*file);
}

void MusicStream::play(SoundFile& file) {
    unsigned buffers[4] = {};
    alGenBuffers(4, buffers);
    bool more = true;
    for (unsigned buffer : buffers) {
        more = more && fill(file, buffer);
    }
    alSourcePlay(_source);
    while (more && wait()) {
        int played = 0, state = AL_PLAYING;
        alGetSourcei(_source, AL_BUFFERS_PROCESSED, &played);
        for (; played > 0 && more; --played) {
            unsigned buffer = 0;
            alSourceUnqueueBuffers(_source, 1, &buffer);
            more = fill(file, buffer);
        }
        alGetSourcei(_source, AL_SOURCE_STATE, &state);
        if (state == AL_STOPPED) {
            alSourcePlay(_source);  // the machine was too busy even for this thread
        }
    }
    alSourceStop(_source);
    alSourcei(_source, AL_BUFFER, 0);
    alDeleteBuffers(4, buffers);
}

bool MusicStream::fill(SoundFile& file, unsigned buffer) {
    int frames = file.rate() / 4;
    std::vector<int16_t> values = file.read(frames);
    if (values.empty()) {
        file.rewind();
        values = file.read(frames);
    }
    fade_in(values, file.channels(), file.rate());
    int format = file.channels() == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16;
    alBufferData(buffer, format, values.data(), int(values.size() * sizeof(int16_t)), file.rate());
    alSourceQueueBuffers(_source, 1, &buffer);
    return !values.empty();
}

// At its beginning a loop rings on from its end, which would be a click for who hears it for the first time.
void MusicStream::fade_in(std::vector<int16_t>& values, int channels, int rate) {
    int length = rate / 5;
    for (size_t i = 0; i < values.size() && _heard < length; i += size_t(channels), ++_heard) {
        for (size_t k = i; k < i + size_t(channels) && k < values.size(); ++k) {
            values[k] = int16_t(values[k] * _heard / length);
        }
    }
}

// False when the music is to end.
bool MusicStream::wait() {
    std::unique_lock lock(_mutex);
    return !_leave.wait_for(lock, std::chrono::milliseconds(100), [this] { return _leaving; });
}

}  // namespace engine
