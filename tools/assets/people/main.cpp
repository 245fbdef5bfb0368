// All that players can look like, and how they move.
#include "assets/kit/workshop.h"
#include "assets/people/moves.h"
#include "assets/people/parts.h"
#include "assets/people/things.h"

using namespace assets;

int main(int count, char** words) {
    std::vector<Job> jobs{{"hats", make_hats}};
    for (Sex sex : {Sex::MAN, Sex::WOMAN}) {
        std::string letter = sex == Sex::MAN ? "m_" : "w_";
        auto add = [&](const std::string& name, void (*make)(const Folder&, const Body&)) {
            jobs.push_back({letter + name, [=](const Folder& folder) { make(folder, body(sex)); }});
        };
        add("host", make_host);
        add("face", make_faces);
        add("hair", make_hairs);
        add("bare", make_bare);
        add("school", make_school);
        add("guard", make_guard);
        add("trail", make_trail);
        add("mystic", make_mystic);
        add("shade", make_shade);
        auto add_moves = [&](const std::string& name, std::vector<Move> (*moves)()) {
            jobs.push_back({letter + name, [=](const Folder& folder) { make_clips(folder, body(sex), moves()); }});
        };
        add_moves("base", base_moves);
    }
    return workshop(count, words, jobs);
}
