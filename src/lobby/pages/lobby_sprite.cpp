/*
 * Shows one picture or painted shape of a lobby page, choosing by the name alone how draw() makes
 * it.
 */
#include "lobby/pages/lobby_sprite.h"

#include "engine/base/time.h"
#include "engine/files/resources.h"
#include "engine/render/texture.h"
#include "lobby/pages/lobby_paint.h"

namespace velkor {
namespace {

// The first folder wins when both hold the name. Null when neither does.
TexturePtr load_sprite(const std::string& name) {
    for (const char* folder : {"ui/lobby/", "ui/tex/"}) {
        if (resources().exists(folder + name)) {
            return load_texture(folder + name);
        }
    }
    return nullptr;
}

}  // namespace

LobbySprite::LobbySprite(std::string name, Rect region) : _name(std::move(name)), _region(region) {
    set_pointer_mode(PointerMode::IGNORE);
    // Only shapes that move need updates, since update() does nothing but ask for a redraw.
    set_updating(lobby_shape_moves(_name));
}

void LobbySprite::set_held(bool held) {
    float light = held ? 0.78f : 1;
    set_own_tint({light, light, light, 1});
}

void LobbySprite::draw(Canvas& canvas) {
    Rect rect{0, 0, size().x, size().y};
    if (_name.ends_with(".svg")) {
        // Asked for in screen pixels: 20 units at a canvas scale of 2 give a picture of 40.
        canvas.picture(lobby_svg(_name, size() * canvas.scale()), rect);
    } else if (_name.find('.') != _name.npos) {
        canvas.picture({load_sprite(_name), _region}, rect);
    } else {
        paint_lobby(canvas, rect, _name, now());
    }
}

void LobbySprite::update(double) {
    if (visible_in_tree()) {
        redraw();
    }
}

}  // namespace velkor
