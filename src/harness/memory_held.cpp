#include "harness/memory_held.h"

#ifdef __GLIBC__
#include <malloc.h>
#endif

namespace velkor {

double memory_held() {
#ifdef __GLIBC__
    constexpr double MIB = 1 << 20;
    struct mallinfo2 all = mallinfo2();
    return double(all.uordblks + all.hblkhd) / MIB;
#else
    return 0;
#endif
}

}  // namespace velkor
