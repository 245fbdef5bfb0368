// Lays what looks different now beside what it was: beside BEFORE AFTER OUTPUT, three folders. Of each two pictures of
// one name that differ by more than noise, one with both is written, and the names are printed.
#include "engine/files/folder.h"
#include "engine/render/image.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

using namespace engine;
namespace fs = std::filesystem;

namespace {

Image read(const fs::path& folder, const fs::path& name) {
    std::optional<Image> image = decode_image(Folder(folder).read(name.string()).value_or(""));
    if (!image) {
        std::fprintf(stderr, "%s isn't a picture\n", (folder / name).c_str());
        std::exit(1);
    }
    return std::move(*image);
}

// The part of the pixels that one would call another colour. Clouds and leaves move in any two pictures.
double difference(const Image& a, const Image& b) {
    constexpr int NOISE = 24;
    if (a.width != b.width || a.height != b.height) {
        return 1;
    }
    size_t other = 0;
    for (size_t i = 0; i < a.pixels.size(); i += 4) {
        int most = 0;
        for (size_t channel = 0; channel < 3; ++channel) {
            most = std::max(most, std::abs(a.pixels[i + channel] - b.pixels[i + channel]));
        }
        other += most > NOISE;
    }
    return double(other) * 4 / double(std::max<size_t>(a.pixels.size(), 1));
}

Image both(const Image& a, const Image& b) {
    constexpr int GAP = 12;
    Image out(a.width + GAP + b.width, std::max(a.height, b.height));
    auto paste = [&out](const Image& from, int x) {
        for (int y = 0; y < from.height; ++y) {
            std::copy_n(from.at(0, y), size_t(from.width) * 4, out.at(x, y));
        }
    };
    paste(a, 0);
    paste(b, a.width + GAP);
    return out;
}

}  // namespace

int main(int count, char** arguments) {
    constexpr double SAME = 0.01;
    if (count != 4) {
        std::puts("beside BEFORE AFTER OUTPUT");
        return 2;
    }
    fs::path before = arguments[1], after = arguments[2], output = arguments[3];
    for (const fs::path& folder : {before, after}) {
        if (!fs::is_directory(folder)) {
            std::fprintf(stderr, "there is no folder %s\n", folder.c_str());
            return 1;
        }
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(after)) {
        fs::path name = entry.path().filename();
        if (name.extension() != ".png" || !fs::exists(before / name)) {
            continue;
        }
        Image old = read(before, name), now = read(after, name);
        if (difference(old, now) > SAME) {
            if (!Folder(output).write(name.string(), encode_png(both(old, now)))) {
                return 1;
            }
            std::puts((output / name).c_str());
        }
    }
    return 0;
}
