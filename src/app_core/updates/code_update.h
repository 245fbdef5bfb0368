// Fetches the code pack that the manifest offers, so that the next start can use it (see app_core/boot/boot.h).
//
//     bool restart = co_await update_code(manifest, [this] { progress(0, "กำลังอัปเดตตัวเกม…"); });
//
// It is of no consequence for this start: whatever fails here leaves the code as it was.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/value.h"

#include <functional>

namespace velkor {

using namespace engine;

// True when a new pack waits for the next start. `before_download` is called when there is one to fetch.
Task<bool> update_code(Value manifest, std::function<void()> before_download);

}  // namespace velkor
