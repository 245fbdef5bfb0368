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
std::vector<Move> fist_moves();
std::vector<Move> blade_moves();
std::vector<Move> heavy_moves();
std::vector<Move> bow_moves();
std::vector<Move> staff_moves();
std::vector<Move> gun_moves();
std::vector<Move> cast_moves();
std::vector<Move> riding_moves();

ClipPtr make_clip(const Body& body, const Move& move);
// One file each.
void make_clips(const std::filesystem::path& folder, const Body& body, const std::vector<Move>& moves);

}  // namespace assets
