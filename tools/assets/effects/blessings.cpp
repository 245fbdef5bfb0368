// What strengthens somebody: a flower on the ground, light that rises, and a sign above the name that says what it is.
#include "assets/effects/effects.h"

namespace assets {
namespace {

struct Blessing {
    const char* name;
    Tones tones;
    bool for_all = false;  // of a party: a wider flower
};

Show blessing(const Blessing& its) {
    Show show;
    show.ground_sign({.color = its.tones.deep, .size = its.for_all ? 26.f : 19.f, .life = 0.95f}, 80);
    show.ground_ring({.color = its.tones.bright, .size = its.for_all ? 32.f : 22.f, .life = 0.5f});
    show.column({.color = its.tones.bright, .size = 26, .life = 0.7f, .opacity = 0.55f}, 11);
    show.sparks({.color = its.tones.bright, .size = 2.6f, .life = 0.9f, .at = {0, 3, 0}, .picture = "star"},
                {.count = 7, .speed = 3, .rise = 20, .from = 6, .level = true, .turn = 2});
    show.sign({.color = {}, .size = 9, .life = 0.95f, .at = {0, 29, 0}, .picture = std::string("up_") + its.name},
              {0, 3, 0});
    return show;
}

}  // namespace

void make_blessings(const Folder& folder) {
    const Blessing ALL[]{{"shield", GOLD},     {"peak", STONE},     {"eye", GREEN},       {"flame", FIRE},
                         {"aim", BLUE},        {"feather", WIND},   {"hat", ELECTRIC},    {"roar", RED, true},
                         {"flag", GOLD, true}, {"dew", BLUE, true}, {"lotus", PINK, true}};
    for (const Blessing& its : ALL) {
        blessing(its).save(folder, std::string("up_") + its.name);
    }
}

}  // namespace assets
