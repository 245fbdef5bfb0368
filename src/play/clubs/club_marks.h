// The marks of all clubs of which the player saw something. They come from the server one by one, when somebody first
// wants to show them.
//
//     marks.mark = game.part<ClubMarks>().mark_tex(club, version);      // none at first ...
//     club_marks.changed.connect(life, [this](uint32_t club) { ... });  // ... and here it is
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "play/clubs/mark_pixels.h"

#include <map>
#include <set>
#include <utility>

namespace velkor {

class ClubMarks {
public:
    explicit ClubMarks(GameHost& game);

    // An older one as long as this version is on its way; any will do for version 0.
    Picture mark_tex(int64_t id, int64_t version = 0);
    // Null when none has come.
    const MarkPixels* mark_image(int64_t id) const;
    // The club has a new one.
    void mark_forget(int64_t id);

    Event<uint32_t> changed;

private:
    struct Mark {
        int64_t version;
        MarkPixels pixels;
        Picture picture;
    };

    void take_mark(const Value& m);

    GameHost& _game;
    std::map<uint32_t, Mark> _marks;
    std::set<std::pair<uint32_t, int64_t>> _asked;  // with the version; each once
    Life _life;
};

}  // namespace velkor
