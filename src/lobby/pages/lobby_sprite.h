// A picture on a page of the lobby. What ends in ".svg" is drawn at exactly the size that it has on the screen, in the
// colours of the theme; a name without a file ending is a painted shape, see lobby_paint.h.
//
//     page.add<LobbySprite>("class/archer.svg");
//     page.add<LobbySprite>("card");
#pragma once

#include "engine/ui/control.h"

#include <string>

namespace velkor {

using namespace engine;

class LobbySprite : public Control {
public:
    // With a part of the picture, in its pixels, or all of it.
    explicit LobbySprite(std::string name, Rect region = {});

    // A button that it belongs to is held down.
    void set_held(bool held);

protected:
    void draw(Canvas& canvas) override;
    void update(double seconds) override;

private:
    std::string _name;
    Rect _region;
};

}  // namespace velkor
