// Opens whatever bytes as a pack and reads every entry. Start it with tests/data/files/packs as the first inputs.
#include "engine/files/folder.h"
#include "engine/files/pack.h"

#include <sys/mman.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>

extern "C" int LLVMFuzzerInitialize(int*, char***) {
    return std::freopen("/dev/null", "w", stdout) ? 0 : 1;  // the log
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    static const int file = memfd_create("pack", MFD_CLOEXEC);
    static const std::string path = "/proc/self/fd/" + std::to_string(file);
    if (ftruncate(file, 0) != 0 || pwrite(file, data, size, 0) != ssize_t(size)) {
        std::abort();
    }
    std::unique_ptr<const engine::Pack> pack = engine::Pack::open(path);
    if (!pack) {
        return 0;
    }
    for (const engine::Pack::Entry& entry : pack->entries()) {
        std::optional<std::string> bytes = pack->read(entry);
        if (!engine::stays_inside(entry.path) || (bytes && bytes->size() != entry.size)) {
            std::abort();
        }
    }
    return 0;
}
