// Fetches the code pack that the manifest offers, so that the next start can use it (see launcher/boot.h).
//
//     bool restart = co_await update_code(manifest, {}, tell) == CodeUpdate::NEEDS_RESTART;
//
// It is of no consequence for this start: whatever fails here leaves the code as it was.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/value.h"
#include "updates/fetch.h"

namespace velkor {

using namespace engine;

enum class CodeUpdate {
    NOTHING_NEW,
    NEEDS_RESTART,  // a new pack waits for the next start
    UNFINISHED,     // the network didn't bring it; the next attempt goes on from there
};
// `before_download` is called when there is one to fetch.
Task<CodeUpdate> update_code(Value manifest, Patience patience, std::function<void()> before_download = nullptr);

}  // namespace velkor
