// The pictures of the touch HUD. Sizes and places are in the units of the tables that cut them out.
#pragma once

#include "assets/icons/relief.h"

#include <filesystem>

namespace assets {

// A sheet that is drawn piece by piece, each in a cell of its own.
class PieceSheet {
public:
    // So many pixels for each unit.
    PieceSheet(Vec2 size, int pixels);

    // Nothing of it gets over the edge of its cell.
    void draw(Rect cell, const std::function<void(Relief&)>& piece);
    void save(const std::filesystem::path& file) const;

private:
    int _pixels;
    Image _image;
};

// Frames, bars and signs, cut out by ui/uicfg_app.json.
void make_frames(const std::filesystem::path& folder);
// Those of the players, eight in a row.
void make_faces(const std::filesystem::path& folder);
// Digits and words that fly up in a fight, cut out by ui/dmgtex.json.
void make_numbers(const std::filesystem::path& folder);
// The signs of the three schools, which stand before the names of their pupils.
void make_school_marks(const std::filesystem::path& folder);
// What was in a surprise box, cut out by ui/uicfg_app.json.
void make_surprises(const std::filesystem::path& folder);

}  // namespace assets
