// Sounds come out of downloaded packs.
#include "engine/sound/sound_file.h"

// The library that decodes OGG forgets some kilobytes for each damaged file.
extern "C" const char* __lsan_default_suppressions() { return "leak:vorbis_info_init"; }

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    engine::decode_samples(std::string(reinterpret_cast<const char*>(data), size));
    return 0;
}
