#include "updates/store_rules.h"

#include "engine/base/bytes.h"
#include "engine/base/text.h"
#include "engine/os/device.h"

namespace velkor {

using namespace engine;

bool pay_text(std::string_view text) {
    return contains_letters(text, {"topup", "top-up", "top_up", "payment", "/pay", "donate", "truemoney", "promptpay",
                                   "เติมเงิน", "เติมพอยท์", "เติม point", "เติมแคช", "cash", "แคช"});
}

bool link_ok(std::string_view url) { return !is_play() || !pay_text(percent_decoded(url)); }

void open_url(const std::string& url) {
    if (link_ok(url)) {
        Device::main().open_address(url);
    }
}

}  // namespace velkor
