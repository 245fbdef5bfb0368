#include "play/events/on_this_map.h"

namespace velkor {
namespace {

// It has to see the player come, whoever asks later.
const GamePart<OnThisMap> MADE;

}  // namespace
}  // namespace velkor
