#include "launcher/pack_name.h"

#include <algorithm>

namespace velkor {

bool is_pack_name(std::string_view name) {
    // Leaves room for ".part" behind it, which downloads add.
    constexpr size_t LONGEST = 250;
    auto harmless = [](unsigned char c) { return c >= ' ' && c != 0x7F && c != '/' && c != '\\' && c != ':'; };
    return name.size() <= LONGEST && name.ends_with(".pck") && std::all_of(name.begin(), name.end(), harmless);
}

}  // namespace velkor
