// A piece of music that plays in a loop, decoded a quarter of a second at a time. It has a thread of its own: loading
// a map may keep the frames and the workers busy for seconds, and the music must not stutter.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace engine {

class SoundFile;

class MusicStream {
public:
    using Read = std::function<std::optional<std::string>()>;

    // `read` is called on that thread. The name is for the log.
    MusicStream(std::string name, Read read, float volume);
    MusicStream(const MusicStream&) = delete;
    MusicStream& operator=(const MusicStream&) = delete;
    ~MusicStream();

    void set_volume(float volume);
    float volume() const { return _volume; }

private:
    void run(const std::string& name, const Read& read);
    void play(SoundFile& file);
    bool fill(SoundFile& file, unsigned buffer);
    void fade_in(std::vector<int16_t>& values, int channels, int rate);
    bool wait();

    unsigned _source = 0;
    float _volume = 0;
    int _heard = 0;  // frames so far, until it has faded in
    std::mutex _mutex;
    std::condition_variable _leave;
    bool _leaving = false;
    std::thread _thread;
};

}  // namespace engine
