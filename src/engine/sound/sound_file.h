// Decodes OGG, MP3, WAV and FLAC out of memory, as much at a time as one asks for.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace engine {

class SoundFile {
public:
    // None when it is none of these, damaged, or has more than two channels.
    static std::unique_ptr<SoundFile> open(std::string bytes);
    ~SoundFile();

    int channels() const { return _channels; }
    int rate() const { return _rate; }
    // The next frames, with the channels side by side; fewer at the end, none after it.
    std::vector<int16_t> read(int frames);
    void rewind();

private:
    struct Bytes;

    SoundFile() = default;

    std::unique_ptr<Bytes> _bytes;
    void* _file = nullptr;
    int _channels = 0, _rate = 0;
};

// A short sound, whole and in one channel, as a place in the world needs it.
struct Samples {
    std::vector<int16_t> values;
    int rate = 0;
};

std::optional<Samples> decode_samples(std::string bytes);

}  // namespace engine
