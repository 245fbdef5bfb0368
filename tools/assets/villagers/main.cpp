/*
 * Pairs the name of each villager with the function that builds the figure, hands this table and
 * the command line to the workshop, and returns its result.
 */
#include "assets/kit/workshop.h"
#include "assets/villagers/villagers.h"

int main(int count, char** words) {
    using namespace villagers;
    // A new villager needs an entry here and a function that takes the folder.
    return assets::workshop(count, words,
                            {{"cook", make_cook},
                             {"fisher", make_fisher},
                             {"guard", make_guard},
                             {"headman", make_headman},
                             {"herbalist", make_herbalist},
                             {"hermit", make_hermit},
                             {"keeper", make_keeper},
                             {"kite_girl", make_kite_girl},
                             {"pet_keeper", make_pet_keeper},
                             {"smith", make_smith},
                             {"tailor", make_tailor},
                             {"teacher", make_teacher}});
}
