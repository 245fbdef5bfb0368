// Pictures, models and files of the effects.
#include "assets/effects/effects.h"
#include "assets/kit/workshop.h"

int main(int count, char** words) {
    using namespace assets;
    // The entries match the functions that effects.h declares, and one table can hold them because
    // they all take just a Folder. A new step must be entered here too, or workshop() is not told
    // of it.
    return workshop(count, words,
                    {{"shapes", make_shapes},
                     {"sheets", make_sheets},
                     {"emblems", make_emblems},
                     {"flyers", make_flyers},
                     {"hits", make_hits},
                     {"strikes", make_strikes},
                     {"shots", make_shots},
                     {"blessings", make_blessings},
                     {"events", make_events},
                     {"marks", make_marks}});
}
