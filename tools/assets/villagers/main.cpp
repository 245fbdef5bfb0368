#include "assets/kit/workshop.h"
#include "assets/villagers/villagers.h"

int main(int count, char** words) {
    using namespace villagers;
    return assets::workshop(count, words, {{"headman", make_headman}});
}
