// Small models that show what the kit can do.
#include "assets/examples/examples.h"
#include "assets/kit/workshop.h"

int main(int count, char** words) {
    return assets::workshop(
        count, words,
        {{"garden", assets::make_garden}, {"lantern", assets::make_lantern}, {"puff", assets::make_puff}});
}
