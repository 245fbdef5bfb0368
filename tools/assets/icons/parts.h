// Things that are part of several pictures.
#pragma once

#include "assets/icons/relief.h"

namespace assets {

// Long things lie across an icon, with their tip at the upper right. Until the next `pop`, (0, 0) is its middle and the
// tip is up there at y = -64, the end of the grip at 64.
Relief& slanted(Relief& icon, float degrees = 45);

// What skills are drawn on.
void draw_tile(Relief& icon, Color color);

// The middle of its paper, and half its height.
void draw_lantern(Relief& icon, Vec2 middle, float size, Color paper);
// Petals around their middle.
void draw_flower(Relief& icon, Vec2 middle, float size, Color petals, Color heart, int count = 5);
// From its stalk to its tip.
void draw_leaf(Relief& icon, Vec2 from, Vec2 to, float width, Color color);
// A kite with four fields, standing on its lower tip.
void draw_kite(Relief& icon, Vec2 middle, float size, Color first, Color second);

Form star(Vec2 middle, float radius, float inner, int tips, float degrees = 0);

}  // namespace assets
