#include "engine/os/heap.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace engine {

void keep_heap_small() {
#ifdef __GLIBC__
    // Left alone, the limit rises with every large block that is given back.
    constexpr int LARGE = 1 << 20;
    mallopt(M_MMAP_THRESHOLD, LARGE);
#endif
}

void return_free_memory() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}

double memory_held() {
#ifdef __GLIBC__
    constexpr double MIB = 1 << 20;
    struct mallinfo2 all = mallinfo2();
    return double(all.uordblks + all.hblkhd) / MIB;
#else
    return 0;
#endif
}

}  // namespace engine
