#include "hud/steering_keys.h"

namespace velkor {

SteeringKeys::SteeringKeys() {
    Ui::main().hook(_life, [this](const InputEvent& event) {
        if (const KeyPress* key = event.as<KeyPress>()) {
            _held[size_t(key->key)] = key->pressed && !key->control && !key->alt;
        }
        return false;
    });
}

Vec2 SteeringKeys::direction() const {
    if (Ui::main().typing()) {
        return {};
    }
    return {held(Key::D, Key::RIGHT) - held(Key::A, Key::LEFT), held(Key::S, Key::DOWN) - held(Key::W, Key::UP)};
}

}  // namespace velkor
