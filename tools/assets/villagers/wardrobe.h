// Clothes of everyday life, bound and in their light. They go with the hands, shoes and hair of people/.
#pragma once

#include "assets/people/body.h"

namespace villagers {

using namespace assets;

struct Top {
    Paint paint;
    float sleeves = 1;  // 0 ends at the shoulder, 1 at the wrist
    float hem = 7.5f;   // its height; the waist is at 9
    float wide = 0.24f;
    Paint border = paint;  // of sleeves and hem
};
// With the skin that it leaves free.
Shape top(const Body& body, const Top& look);

struct Trousers {
    Paint paint;
    float until = 1.6f;  // the height at which they end; the knee is at 4.2
    float wide = 0.3f;
    bool in_boots = false;
};
Shape trousers(const Body& body, const Trousers& look);

struct Skirt {
    Paint paint, border;
    float until = 2.2f;
    float wide = 1;
    bool over_trousers = false;
    std::optional<Paint> apron = {};  // in front
};
// A cloth around the hips.
Shape skirt(const Body& body, const Skirt& look);

// Hangs from the neck, down over trousers; ties at the back. Over a skirt it ends at the waist, see Skirt.
Shape apron(const Body& body, const Paint& paint, float from, float until);
// Around the waist, at this height.
Shape belt(const Body& body, const Paint& paint, float height = 8.6f, float width = 0.6f);
Shape buttons(const Body& body, const Paint& paint, float lift);

}  // namespace villagers
