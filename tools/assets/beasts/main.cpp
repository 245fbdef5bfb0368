#include "assets/beasts/beasts.h"

#include "assets/kit/workshop.h"

int main(int count, char** words) {
    return assets::workshop(count, words,
                            {{"beetle", beasts::make_beetle},
                             {"chang", beasts::make_chang},
                             {"fox", beasts::make_fox},
                             {"frog", beasts::make_frog},
                             {"lantern", beasts::make_lantern},
                             {"mushroom", beasts::make_mushroom},
                             {"puff", beasts::make_puff},
                             {"rooster", beasts::make_rooster},
                             {"stump", beasts::make_stump}});
}
