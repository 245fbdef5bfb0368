// What happens to somebody: levels, quests, lessons, crafts, surprises. Shown at the feet, and larger than any blow.
#include "assets/effects/effects.h"

namespace assets {
namespace {

// Light, sign and stars of news() share this height, so that they stay together.
constexpr float ABOVE_HEAD = 30;

// A sign above the head and the name, with light around it and stars that fall away.
Show news(const std::string& sign, const Tones& tones, float life = 1.4f) {
    Show show;
    // Light and stars last 0.6 of the sign's time, 0.84 seconds for the usual 1.4, so the sign
    // stays longest to be read.
    show.glow({.color = tones.bright, .size = 20, .life = life * 0.6f, .at = {0, ABOVE_HEAD, 0}, .opacity = 0.3f});
    // No colour is given, since the picture of a sign brings its own.
    show.sign({.color = {}, .size = 11, .life = life, .at = {0, ABOVE_HEAD, 0}, .picture = sign}, {0, 3, 0});
    show.sparks({.color = tones.bright, .size = 3, .life = life * 0.6f, .at = {0, ABOVE_HEAD, 0}, .picture = "star"},
                {.count = 7, .speed = 18, .fall = 16, .from = 4, .turn = 2});
    show.ground_ring({.color = tones.bright, .size = 26, .life = 0.6f});
    return show;
}

// Several layers start together: flower and stars last for LIFE, the column for 0.8 of it, and
// rings and chevrons come in three waves.
void level_up(const Folder& folder) {
    Show show;
    constexpr float LIFE = 1.7f;
    show.ground_sign({.color = GOLD.deep, .size = 34, .life = LIFE}, 60);
    show.column({.color = GOLD.bright, .size = 48, .life = LIFE * 0.8f, .opacity = 0.75f}, 17);
    for (int i = 0; i < 3; ++i) {
        // The waves begin at 0, 0.16 and 0.32 seconds, with chevrons at heights of 4, 8 and 12.
        // The last chevron is over at 0.32 + 0.9 = 1.22, well within LIFE.
        float begin = 0.16f * float(i);
        show.ground_ring({.color = GOLD.white, .size = 38, .life = 0.6f, .begin = begin});
        // Chevrons that climb.
        show.sign({.color = i == 2 ? GOLD.white : GOLD.bright,
                   .size = 9,
                   .life = 0.9f,
                   .begin = begin,
                   .at = {0, 4 + 4 * float(i), 0},
                   .picture = "rise"},
                  {0, 20, 0});
    }
    show.sparks({.color = GOLD.bright, .size = 3.4f, .life = LIFE, .at = {0, 3, 0}, .picture = "star"},
                {.count = 12, .speed = 6, .rise = 30, .fall = 8, .from = 8, .level = true, .turn = 2});
    show.save(folder, "level_up");
}

void surprises(const Folder& folder) {
    news("sign_book", GOLD).save(folder, "qi_expget");
    news("sign_heart", PINK).save(folder, "qi_heal");

    // Light, flash and ring are over after 0.4 seconds at most; the smoke, with a life of 1, is
    // what remains.
    Show bomb;
    bomb.glow({.color = FIRE.bright, .size = 34, .life = 0.4f, .at = {0, 9, 0}});
    bomb.flash({.color = FIRE.deep, .size = 24, .life = 0.35f, .at = {0, 9, 0}});
    bomb.ground_ring({.color = FIRE.white, .size = 42, .life = 0.4f});
    bomb.smoke({.color = "#6a5a66"_color, .size = 13, .life = 1, .at = {0, 8, 0}},
               {.count = 7, .speed = 20, .rise = 12, .from = 4});
    bomb.save(folder, "qi_bomb");
}

// Somebody or something comes into the world, or changes its shape, behind a puff.
void arrivals(const Folder& folder) {
    // One number fits the column and the sign on the ground to each other: 14 for "birth" goes to
    // the column as it is and makes a sign of 28.
    auto arrive = [&](const char* name, const Tones& tones, float size) {
        Show show;
        show.column({.color = tones.bright, .size = 40, .life = 0.7f, .opacity = 0.7f}, size);
        show.ground_sign({.color = tones.deep, .size = size * 2, .life = 1}, -90);
        show.smoke({.color = tones.white, .size = 7, .life = 0.7f, .at = {0, 3, 0}},
                   {.count = 7, .speed = 20, .rise = 4, .from = 4, .level = true});
        show.save(folder, name);
    };
    arrive("birth", BLUE, 14);
    arrive("mob_birth", POISON, 16);
    arrive("board", WIND, 15);
}

}  // namespace

// The first name is a picture that make_emblems() paints, the second the file that is written. One
// picture may serve several events in other tones: sign_done is green for a solved quest and gold
// for a success, which also stays for 2 seconds instead of 1.4.
void make_events(const Folder& folder) {
    level_up(folder);
    news("sign_quest", GOLD).save(folder, "quest_in");
    news("sign_done", GREEN).save(folder, "quest_solv");
    news("sign_done", GOLD, 2).save(folder, "success_eff110124");
    news("sign_book", BLUE).save(folder, "skill_learn");
    news("sign_book", GOLD).save(folder, "skill_up");
    news("sign_hammer", FIRE).save(folder, "grinding_success");
    surprises(folder);
    arrivals(folder);
}

}  // namespace assets
