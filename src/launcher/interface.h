/* What the launcher and the game library say to each other. The launcher may be years older than the library that
 * it loads, so this is plain C, fields are only ever added at the end, and `size` tells how many there are. */
#pragma once

#include <stdint.h>

#ifdef __cplusplus
extern "C" {
#endif

#define GAME_INTERFACE 1

struct LaunchInfo {
    uint32_t size;      /* sizeof(struct LaunchInfo) as the launcher knows it */
    uint32_t interface; /* GAME_INTERFACE of the launcher */
    int argument_count; /* as main() got them */
    char** arguments;
    const char* folder; /* where the program and its packaged files lie */
    const char* pack;   /* the verified code pack of this start, for the game to mount; null without one */
    const char* status; /* what came of looking for a code pack; null when there is nothing to say */
};

/* The one function that the library must have: runs the game and returns the program's exit code. */
typedef int (*RunGame)(const struct LaunchInfo*);
#define RUN_GAME_NAME "run_game"

#ifdef __cplusplus
}
#endif
