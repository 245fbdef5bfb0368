/*
 * Writes sound values to compressed files through libsndfile, in Ogg Vorbis with two channels or
 * MP3 with one. Both ways share one routine that encodes and checks for errors. Ogg files are then
 * read back and changed page by page, so that the same values give the same bytes in each build.
 */
#include "assets/kit/sound_file.h"

#include "assets/kit/workshop.h"

#include <sndfile.h>

#include <fstream>

namespace assets {
namespace {

void save(const std::filesystem::path& path, int format, double quality, int channels,
          const std::vector<float>& values) {
    std::filesystem::create_directories(path.parent_path());
    SF_INFO info{.samplerate = 44100, .channels = channels, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    if (!file) {
        fail("can't write " + path.string() + ": " + sf_strerror(nullptr));
    }
    // Must come before the first values are written, as the encoder is set up by then.
    sf_command(file, SFC_SET_VBR_ENCODING_QUALITY, &quality, sizeof(quality));
    // A little at a time: the encoder keeps all that it gets at once on its stack.
    constexpr size_t MOST = 8192;
    bool written = true;
    // Counts single values, not pairs. MOST is even, so a piece never splits left from right.
    // After a failure nothing more is written, but the file is still closed below.
    for (size_t at = 0; at < values.size(); at += MOST) {
        auto count = sf_count_t(std::min(MOST, values.size() - at));
        written = written && sf_write_float(file, &values[at], count) == count;
    }
    if (sf_close(file) != 0 || !written) {
        fail("can't write " + path.string());
    }
}

// The checksum of Ogg pages: highest bit first, starting from 0, and nothing turned round at the
// end.
uint32_t checksum(std::string_view page) {
    uint32_t sum = 0;
    for (char c : page) {
        sum ^= uint32_t(uint8_t(c)) << 24;
        for (int bit = 0; bit < 8; ++bit) {
            sum = sum << 1 ^ (sum >> 31) * 0x04c11db7;
        }
    }
    return sum;
}

void put(std::string& bytes, size_t at, uint32_t number) {
    for (int i = 0; i < 4; ++i) {
        // Lowest byte first, as Ogg wants it.
        bytes[at + size_t(i)] = char(number >> 8 * i);
    }
}

// The library numbers each stream by the clock, and every build would come out different.
void forget_the_clock(const std::filesystem::path& path) {
    constexpr size_t STREAM = 14, CHECKSUM = 22, PIECES = 26, HEAD = 27;
    std::ifstream in(path, std::ios::binary);
    std::string bytes{std::istreambuf_iterator<char>(in), {}};
    for (size_t page = 0; page + HEAD <= bytes.size();) {
        auto pieces = size_t(uint8_t(bytes[page + PIECES]));
        // A page is its head, a table of piece lengths, and the pieces. Two pieces of 255 and 10
        // bytes make 27 + 2 + 265 = 294.
        size_t length = HEAD + pieces;
        for (size_t i = 0; i < pieces; ++i) {
            length += uint8_t(bytes[page + HEAD + i]);
        }
        put(bytes, page + STREAM, 1);
        // The sum covers its own four bytes as zeros, so they are cleared first, and the stream
        // number must already be in place.
        put(bytes, page + CHECKSUM, 0);
        put(bytes, page + CHECKSUM, checksum(std::string_view(bytes).substr(page, length)));
        page += length;
    }
    std::ofstream(path, std::ios::binary) << bytes;
}

}  // namespace

// Left and right take turns in the file. The right side must be at least as long as the left,
// whose length counts.
void save_ogg(const std::filesystem::path& file, const std::vector<float>& left, const std::vector<float>& right) {
    std::vector<float> both;
    both.reserve(left.size() * 2);
    for (size_t i = 0; i < left.size(); ++i) {
        both.push_back(left[i]);
        both.push_back(right[i]);
    }
    save(file, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 0.4, 2, both);
    forget_the_clock(file);
}

void save_mp3(const std::filesystem::path& file, const std::vector<float>& values) {
    save(file, SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III, 0.5, 1, values);
}

}  // namespace assets
