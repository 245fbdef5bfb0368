#include "engine/sound/sound_file.h"

#include <sndfile.h>

#include <cstring>

namespace engine {
namespace {

// The library knows some forty formats, most of them forgotten by everyone but those who look for holes.
bool is_known_format(std::string_view bytes) {
    bool bare_mp3 = bytes.size() > 2 && uint8_t(bytes[0]) == 0xFF && (uint8_t(bytes[1]) & 0xE0) == 0xE0;
    return bare_mp3 || bytes.starts_with("OggS") || bytes.starts_with("ID3") || bytes.starts_with("RIFF") ||
           bytes.starts_with("fLaC");
}

}  // namespace

struct SoundFile::Bytes {
    std::string all;
    sf_count_t at = 0;

    sf_count_t size() const { return sf_count_t(all.size()); }

    static SF_VIRTUAL_IO functions() {
        SF_VIRTUAL_IO io{};
        io.get_filelen = [](void* self) { return static_cast<Bytes*>(self)->size(); };
        io.tell = [](void* self) { return static_cast<Bytes*>(self)->at; };
        io.seek = [](sf_count_t by, int from, void* self) {
            auto* bytes = static_cast<Bytes*>(self);
            sf_count_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? bytes->at : bytes->size();
            return bytes->at = std::clamp(start + by, sf_count_t(0), bytes->size());
        };
        io.read = [](void* to, sf_count_t count, void* self) {
            auto* bytes = static_cast<Bytes*>(self);
            count = std::clamp(count, sf_count_t(0), bytes->size() - bytes->at);
            std::memcpy(to, bytes->all.data() + bytes->at, size_t(count));
            bytes->at += count;
            return count;
        };
        io.write = [](const void*, sf_count_t, void*) { return sf_count_t(0); };
        return io;
    }
};

std::unique_ptr<SoundFile> SoundFile::open(std::string bytes) {
    if (!is_known_format(bytes)) {
        return nullptr;
    }
    std::unique_ptr<SoundFile> file(new SoundFile);
    file->_bytes = std::make_unique<Bytes>(Bytes{std::move(bytes)});
    SF_VIRTUAL_IO io = Bytes::functions();
    SF_INFO info{};
    file->_file = sf_open_virtual(&io, SFM_READ, &info, file->_bytes.get());
    file->_channels = info.channels;
    file->_rate = info.samplerate;
    bool usable = file->_file && info.channels >= 1 && info.channels <= 2 && info.samplerate >= 1000 &&
                  info.samplerate <= 192'000;
    return usable ? std::move(file) : nullptr;
}

SoundFile::~SoundFile() {
    if (_file) {
        sf_close(static_cast<SNDFILE*>(_file));
    }
}

std::vector<int16_t> SoundFile::read(int frames) {
    // As reals, because decoded peaks go beyond the loudest whole number and would wrap around.
    std::vector<float> reals(size_t(frames) * size_t(_channels));
    sf_count_t got = sf_readf_float(static_cast<SNDFILE*>(_file), reals.data(), frames);
    std::vector<int16_t> values(size_t(std::max<sf_count_t>(got, 0)) * size_t(_channels));
    for (size_t i = 0; i < values.size(); ++i) {
        float value = std::isfinite(reals[i]) ? reals[i] : 0;
        values[i] = int16_t(std::clamp(value, -1.f, 1.f) * 32767);
    }
    return values;
}

void SoundFile::rewind() { sf_seek(static_cast<SNDFILE*>(_file), 0, SEEK_SET); }

std::optional<Samples> decode_samples(std::string bytes) {
    constexpr int longest = 30;  // seconds; what is longer is music
    std::unique_ptr<SoundFile> file = SoundFile::open(std::move(bytes));
    if (!file) {
        return {};
    }
    Samples samples{{}, file->rate()};
    for (int second = 0; second < longest; ++second) {
        std::vector<int16_t> part = file->read(file->rate());
        if (part.empty()) {
            break;
        }
        if (file->channels() == 1) {
            samples.values.insert(samples.values.end(), part.begin(), part.end());
            continue;
        }
        for (size_t i = 0; i + 1 < part.size(); i += 2) {
            samples.values.push_back(int16_t((part[i] + part[i + 1]) / 2));
        }
    }
    return samples.values.empty() ? std::nullopt : std::optional(std::move(samples));
}

}  // namespace engine
