#include "assets/kit/workshop.h"
#include "assets/maps/maps.h"

int main(int count, char** words) {
    return assets::workshop(count, words, {{"village", maps::make_village}, {"samples", maps::make_samples}});
}
