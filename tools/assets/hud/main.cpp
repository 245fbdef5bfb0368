#include "assets/hud/hud.h"
#include "assets/kit/workshop.h"

int main(int count, char** words) {
    using namespace assets;
    return workshop(count, words,
                    {{"frames", make_frames},
                     {"faces", make_faces},
                     {"numbers", make_numbers},
                     {"schools", make_school_marks},
                     {"surprises", make_surprises}});
}
