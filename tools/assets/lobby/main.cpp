/*
 * Turns each hour into a job that paints its picture, and lets the workshop run those that the
 * words ask for.
 */
#include "assets/kit/workshop.h"
#include "assets/lobby/keyart.h"

int main(int count, char** words) {
    std::vector<assets::Job> jobs;
    for (const lobby::Hour& hour : lobby::hours()) {
        jobs.push_back({"keyart_" + std::string(hour.theme),
                        [&hour](const std::filesystem::path& folder) { lobby::make_keyart(folder, hour); }});
    }
    return assets::workshop(count, words, jobs);
}
