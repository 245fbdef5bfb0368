// make_loading_art ASSETS FOLDER [NAME...]
//
// The pictures behind the loading screen: taken in the maps below ASSETS, and painted over.
#include "assets/kit/webp.h"
#include "assets/kit/workshop.h"
#include "engine/os/window.h"
#include "engine/render/graphics.h"
#include "loading_art/backdrops.h"

#include <algorithm>

using namespace loading_art;

namespace {

void make(const Backdrop& backdrop, const std::string& assets, const std::filesystem::path& folder) {
    Photo photo(assets, backdrop.spot);
    for (const Guest& guest : backdrop.guests) {
        photo.add(guest);
    }
    Relief scene{Painting(photo.take())};
    if (backdrop.add) {
        backdrop.add(scene, photo);
    }
    Painting painting = finish(scene.picture(), backdrop.hour);
    assets::save_webp(folder / "data/ldimg" / (std::string(backdrop.name) + ".webp"), painting.image(), 86);
}

}  // namespace

int main(int count, char** words) {
    if (count < 3) {
        std::fprintf(stderr, "make_loading_art ASSETS FOLDER [NAME...]\n");
        return 2;
    }
    auto window = Window::open({.title = "loading art", .size = SIZE, .headless = true});
    if (!window) {
        return 1;
    }
    start_graphics();
    for (const Backdrop& backdrop : backdrops()) {
        if (count == 3 || std::find(words + 3, words + count, backdrop.name) != words + count) {
            make(backdrop, words[1], words[2]);
        }
    }
    return 0;
}
