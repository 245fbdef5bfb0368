#include "assets/kit/workshop.h"
#include "assets/maps/maps.h"

#include <string_view>

// `make_maps FOLDER samples` shows all that stands in the maps side by side, for those who change it.
int main(int count, char** words) {
    std::vector<assets::Job> jobs{
        {"village", maps::make_village}, {"forest", maps::make_forest}, {"power_plant", maps::make_power_plant}};
    if (count == 3 && words[2] == std::string_view("samples")) {
        jobs = {{"samples", maps::make_samples}};
    }
    return assets::workshop(count, words, jobs);
}
