// Simple signs, cream and dark, that tell from afar what a card or a badge is for. Each is drawn around (0, 0) and some
// 56 wide and high.
//
//     icon.push({50, 50});
//     sign_crown(icon);
//     icon.pop();
#pragma once

#include "assets/icons/relief.h"

namespace assets {

using Sign = void (*)(Relief& icon);

// ---- oneself
void sign_person(Relief& icon);
void sign_name(Relief& icon);
void sign_wig(Relief& icon);
void sign_scissors(Relief& icon);
void sign_hair_paint(Relief& icon);
void sign_face(Relief& icon);
void sign_mirror(Relief& icon);
void sign_both_sexes(Relief& icon);
void sign_friends(Relief& icon);

// ---- what one has
void sign_bag(Relief& icon);
void sign_locker(Relief& icon);
void sign_locker_key(Relief& icon);
void sign_crown(Relief& icon);
void sign_stall(Relief& icon);
void sign_lens(Relief& icon);
void sign_bin(Relief& icon);
void sign_letter(Relief& icon);
void sign_coin(Relief& icon);
void sign_medal(Relief& icon);
void sign_rising_star(Relief& icon);

// ---- clothes and their powers
void sign_shirt_up(Relief& icon);
void sign_shirt_off(Relief& icon);
void sign_turning(Relief& icon);
void sign_two_locks(Relief& icon);

// ---- journeys
void sign_taxi(Relief& icon);
void sign_place(Relief& icon);

// ---- pets
void sign_paw(Relief& icon);
void sign_paw_name(Relief& icon);
void sign_paw_paint(Relief& icon);
void sign_paw_pattern(Relief& icon);
void sign_paw_star(Relief& icon);
void sign_paw_mask(Relief& icon);
void sign_two_paws(Relief& icon);

// ---- schools
void sign_wind(Relief& icon);
void sign_sun(Relief& icon);
void sign_moon(Relief& icon);

}  // namespace assets
