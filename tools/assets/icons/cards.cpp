/*
 * Makes cards as closures: a colour and a sign go in, and out comes a function that paints the
 * finished card. The closure moves the origin to the middle of the field, lays a paper edge and a
 * coloured panel, and lets the sign paint over them. The lists hold two rows of fourteen and one
 * of seven.
 */
#include "assets/icons/icons.h"
#include "assets/icons/palette.h"
#include "assets/icons/signs.h"

namespace assets {
namespace {

// All cards look alike but for their colour, which tells what they are about, and for their sign.
constexpr Color LOOKS = "#b0508f"_color, BAG = "#9a5f35"_color, TRADE = "#3c7a4a"_color, POWER = "#7b4bb0"_color;
constexpr Color JOURNEY = "#2f72b5"_color, PET = "#2f8f86"_color, HONOUR = "#a83a40"_color;

// Colour and sign are captured by value, because the returned function runs long after these
// parameters are gone.
Draw card(Color color, Sign sign) {
    return [color, sign](Relief& icon) {
        icon.push({50, 50});
        icon.add(Form::box({-37, -46, 74, 92}, 9), {.color = PAPER, .low = "#e2c894"_color, .round = 5});
        // The panel is 6 smaller than the paper on each side, which leaves an even edge.
        icon.add(Form::box({-31, -40, 62, 80}, 5),
                 {.color = color.lightened(0.16f), .low = color.darkened(0.16f), .round = 4, .rim = 1.6f});
        // Called before the pop, so a sign draws around (0, 0) and not around (50, 50).
        sign(icon);
        icon.pop();
    };
}

}  // namespace

// Order here is order in the picture. The last three cards bring their own colours instead of a
// shared one.
std::vector<Row> cards() {
    return {{
                card(LOOKS, sign_wig),
                card(LOOKS, sign_face),
                card(LOOKS, sign_name),
                card(LOOKS, sign_scissors),
                card(LOOKS, sign_hair_paint),
                card(LOOKS, sign_both_sexes),
                card(LOOKS, sign_mirror),
                card(BAG, sign_person),
                card(BAG, sign_bag),
                card(BAG, sign_locker),
                card(BAG, sign_locker_key),
                card(BAG, sign_bin),
                card(HONOUR, sign_crown),
                card(HONOUR, sign_letter),
            },
            {
                card(PET, sign_paw_name),
                card(PET, sign_paw_paint),
                card(PET, sign_paw_pattern),
                card(PET, sign_paw_star),
                card(PET, sign_paw_mask),
                card(PET, sign_two_paws),
                card(TRADE, sign_stall),
                card(TRADE, sign_lens),
                card(TRADE, sign_coin),
                card(TRADE, sign_medal),
                card(JOURNEY, sign_taxi),
                card(JOURNEY, sign_friends),
                card(JOURNEY, sign_place),
                card(POWER, sign_rising_star),
            },
            {
                card(POWER, sign_turning),
                card(POWER, sign_two_locks),
                card(POWER, sign_shirt_up),
                card(POWER, sign_shirt_off),
                card("#c8433a"_color, sign_wind),
                card("#3a78c8"_color, sign_sun),
                card("#3a9455"_color, sign_moon),
            }};
}

}  // namespace assets
