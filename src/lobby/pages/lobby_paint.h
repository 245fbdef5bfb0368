// The painted shapes of the lobby: cards of dark glass, gold buttons, and the drawings that go with them.
//
//     paint_lobby(canvas, rect, "card");
//     Picture lantern = lobby_svg("lantern.svg", {48, 48});
#pragma once

#include "engine/render/canvas.h"
#include "engine/ui/button.h"
#include "engine/ui/field_look.h"

#include <string_view>

namespace velkor {

using namespace engine;

// Unknown names paint nothing. Some shapes are alive: they look different from moment to moment.
void paint_lobby(Canvas& canvas, Rect rect, std::string_view shape, double time = 0);
bool lobby_shape_moves(std::string_view shape);

// "acc", "ink" and "dim" as the theme has them, "on" for texts on a main button, or "#f0c850" as it is in the classic
// theme.
Color lobby_color(std::string_view name);

// From `ui/lobby/`, so many pixels large. In the file "{acc}" and other names of the theme's colours stand for them.
Picture lobby_svg(std::string_view name, Vec2 pixels);

// Fields to write in.
const SharedLook<FieldLook>& lobby_field();

// A card that holds something.
class LobbyCard : public Container {
public:
    explicit LobbyCard(float margin = 18) { set_margins(Margins::all(margin)); }

protected:
    void draw(Canvas& canvas) override { paint_lobby(canvas, {0, 0, size().x, size().y}, "card"); }
};

// A button in the lobby's own shapes: "main", "plain" or "danger".
class LobbyButton : public Button {
public:
    LobbyButton(std::string text, std::string shape, float font_size = 13);

protected:
    void draw(Canvas& canvas) override;
    void state_changed() override;

private:
    std::string _shape;
};

}  // namespace velkor
