// Each command as it leaves, for whoever looks after its answer.
#pragma once

#include "engine/base/event.h"

namespace velkor {

engine::Event<const engine::Value&>& sent_command();

}  // namespace velkor
