// For flows that ask by a dialog of their own:
//
//     Ref<Dialog> question = &winl.dialog({...});
//     co_await until_gone(question);                 // answered, left, replaced, or its window closed
//
// Should the flow end before, the dialog goes with it: nobody would hear the answer.
#pragma once

#include "engine/base/flow.h"
#include "engine/base/ref.h"

namespace velkor {

using namespace engine;

class Dialog;

Task<> until_gone(Ref<Dialog> dialog);

}  // namespace velkor
