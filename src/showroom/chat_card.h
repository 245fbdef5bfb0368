// A chat: a log that follows its newest line, with links, and a line to write in.
#pragma once

#include "engine/ui/control.h"

namespace showroom {

void build_chat_card(engine::Control& into);

}  // namespace showroom
