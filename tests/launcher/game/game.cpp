// A game that only says who it is and what the launcher told it. It never gets as far as the sign-in page.
#include "launcher/interface.h"

#include <cstdio>

extern "C" __attribute__((visibility("default"))) int run_game(const LaunchInfo* info) {
    std::printf("%s, pack %s, %s", NAME, info->pack ? "yes" : "no", info->status);
    std::fflush(stdout);
    return 0;
}
