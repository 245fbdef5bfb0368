#include "core/sys_info.h"

#include "engine/base/time.h"
#include "service/net.h"

namespace velkor {

SysInfo::SysInfo(Dispatcher& dispatcher) {
    dispatcher.on(_life, "sysInfo", [this](const Value& m) {
        std::string key(text(m, "k"));
        set(_answers, key, keep(m));
        changed(key);
    });
}

void SysInfo::ask(const std::string& key) {
    auto [asked, is_first] = _asked.try_emplace(key, frame_number());
    if (is_first || std::exchange(asked->second, frame_number()) != frame_number()) {
        net().send({{"c", "sysInfo"}, {"k", key}});
    }
}

void SysInfo::forget() { _answers.clear(); }

}  // namespace velkor
