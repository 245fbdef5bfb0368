#include "gateway/world/typed.h"

#include "engine/base/bytes.h"
#include "engine/base/text.h"

namespace gateway {

std::string typed(std::string_view hex) {
    return engine::replaced(engine::from_tis620(engine::from_hex(hex)), "|", " ");
}

}  // namespace gateway
