// All that players can look like, and how they move.
#include "assets/kit/workshop.h"
#include "assets/people/moves.h"
#include "assets/people/parts.h"
#include "assets/people/things.h"

using namespace assets;

// Gathers the jobs, 4 for things and 20 for each sex, 44 in all, and leaves the rest to the
// workshop, which also gets the words of the command line.
int main(int count, char** words) {
    std::vector<Job> jobs{{"hats", make_hats}, {"weapons", make_weapons}, {"wings", make_wings}, {"board", make_board}};
    for (Sex sex : {Sex::MAN, Sex::WOMAN}) {
        // Stands before the names of jobs; the files themselves are named with the letter of the
        // body.
        std::string letter = sex == Sex::MAN ? "m_" : "w_";
        auto add = [&](const std::string& name, void (*make)(const Folder&, const Body&)) {
            // Holds copies, since the variables of the loop are gone by the time the workshop gets
            // the jobs. The body is built when the job is called, not while the list is made.
            jobs.push_back({letter + name, [=](const Folder& folder) { make(folder, body(sex)); }});
        };
        add("host", make_host);
        add("face", make_faces);
        add("hair", make_hairs);
        add("placeholder", make_placeholder);
        add("bare", make_bare);
        add("school", make_school);
        add("guard", make_guard);
        add("trail", make_trail);
        add("mystic", make_mystic);
        add("shade", make_shade);
        add("festival", make_festival);
        auto add_moves = [&](const std::string& name, std::vector<Move> (*moves)()) {
            // The list of moves is a function here, so it too is put together when the job is
            // called.
            jobs.push_back({letter + name, [=](const Folder& folder) { make_clips(folder, body(sex), moves()); }});
        };
        add_moves("base", base_moves);
        add_moves("fists", fist_moves);
        add_moves("blade", blade_moves);
        add_moves("heavy", heavy_moves);
        add_moves("bow", bow_moves);
        add_moves("staff", staff_moves);
        add_moves("gun", gun_moves);
        add_moves("cast", cast_moves);
        add_moves("riding", riding_moves);
    }
    return workshop(count, words, jobs);
}
