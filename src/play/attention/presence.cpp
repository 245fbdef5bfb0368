#include "play/attention/presence.h"

#include "engine/base/time.h"
#include "engine/ui/ui.h"

namespace velkor {
namespace {

const GamePart<Presence> MADE;

}  // namespace

Presence::Presence(GameHost&) {
    Ui::main().hook(_life, [this](const InputEvent& event) {
        if (!event.as<Resized>() && !event.as<Signal>()) {
            _seen_at = now();
        }
        return false;
    });
}

}  // namespace velkor
