// All motions of people, each a clip file of its own.
#pragma once

#include "assets/people/actor.h"

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

namespace assets {

struct Move {
    std::string name;  // without the letter of the body
    float length = 1;  // in seconds
    bool loops = false;
    float speed = 0;    // for which it is made, in units a second
    bool half = false;  // asked for the first half only, the second is the same with left and right changed
    std::function<void(Actor& they, float t)> pose;
};

std::vector<Move> base_moves();

ClipPtr make_clip(const Body& body, const Move& move);
// One file each.
void make_clips(const std::filesystem::path& folder, const Body& body, const std::vector<Move>& moves);

}  // namespace assets
