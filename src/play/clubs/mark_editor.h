// Where the club's mark is drawn: a canvas for the finger, three tools, colours, and marks to begin with.
//
//     auto& editor = game.part<MarkEditor>();
//     editor.begin_anew();                                    // the management opens
//     editor.build(column);
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"
#include "play/clubs/mark_pixels.h"

#include <deque>

namespace velkor {

class MarkEditor {
public:
    explicit MarkEditor(GameHost& game);

    // Forgets what was drawn, unless it was sent and the server hasn't accepted it.
    void begin_anew();
    void build(Column& card);

    // ---- for the canvas
    const MarkPixels& pixels() const { return _mk.px; }
    bool picks() const { return _tool == Tool::PICK; }
    // A finger is on this pixel, -1 for none; `press` when it came down there.
    void mk_touch(int pixel, bool press);

    Event<> drawn;   // the pixels, or whether there is something to undo or to save
    Event<> chosen;  // another tool or colour

private:
    enum class Tool { PEN, FILL, PICK };
    struct Drawn {
        MarkPixels px, orig;
        std::deque<MarkPixels> undo;  // the oldest first
        bool dirty = false;
    };

    void load();
    void remember();
    void replace(const MarkPixels& pixels, bool dirty);
    void undo();
    void save();
    void take_answer(const Value& m);

    void add_tools(Column& to);
    void add_colors(Column& to);
    void add_presets(Column& to);
    void add_preview(Column& to);

    GameHost& _game;
    Drawn _mk;
    bool _loaded = false;
    Tool _tool = Tool::PEN;
    uint32_t _color = 0xffd34d;
    bool _not_accepted = false;  // it was sent, and refused or not answered yet
    Life _life;
};

}  // namespace velkor
