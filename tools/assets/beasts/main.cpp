/*
 * Hands the command line and a table of named makers to assets::workshop, and its result becomes
 * the exit code. Makers such as make_lantern build a creature, add its clips and save it below the
 * folder they are given.
 */
#include "assets/beasts/beasts.h"

#include "assets/kit/workshop.h"

int main(int count, char** words) {
    using namespace beasts;
    // The keys differ from the saved names: "lantern" makes mob_lantern.
    return assets::workshop(count, words,
                            {{"stump", make_stump},
                             {"base_stone", make_base_stone},
                             {"beetle", make_beetle},
                             {"certifier", make_certifier},
                             {"chang", make_chang},
                             {"coins", make_coins},
                             {"drops", make_drops},
                             {"fox", make_fox},
                             {"frog", make_frog},
                             {"lantern", make_lantern},
                             {"mailbox", make_mailbox},
                             {"mushroom", make_mushroom},
                             {"puff", make_puff},
                             {"rooster", make_rooster},
                             {"scooter", make_scooter},
                             {"spirit", make_spirit}});
}
