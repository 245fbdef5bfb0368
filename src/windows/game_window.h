// A full-size window of the game: a function from the state to controls. It keeps no controls: all of them are made
// anew whenever the server has said something, and when the player has changed what it shows. So `build` may run at any
// time, and only reads: it sends and forgets nothing, and what its buttons capture are keys and not places in a list.
//
//     class RankWindow final : public GameWindow {
//     public:
//         explicit RankWindow(GameHost& game);
//         std::string_view name() const override { return "rank"; }
//         Heading heading() const override { return {"อันดับผู้เล่น"}; }
//         void build(Column& body) override {
//             Column& rows = add_scroll_body(body);
//             for (const Row& row : _rows) rows.add(UiKit::label(row.player));
//         }
//     };
//     const WindowEntry<RankWindow> RANK{"RANK"};              // it opens from the menu, see menu_entry.h
//     _game.winl.soon(*this);                                  // another row was chosen
#pragma once

#include "engine/base/ref.h"
#include "engine/ui/containers.h"
#include "windows/deeds.h"

#include <optional>
#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class GameWindow : public Tracked {
public:
    struct Heading {
        std::string title;
        std::string count;             // beside the title: how many there are, or whose it is
        std::optional<int64_t> money;  // windows in which one pays say what the player has
        std::optional<Color> count_color = {};
    };

    // No other window has it.
    virtual std::string_view name() const = 0;
    virtual Heading heading() const = 0;
    virtual void build(Column& body) = 0;
    virtual float most_width() const { return 820; }

    // Before it is built for the first time: what it shows may be asked for here.
    virtual void opened() {}
    // The player has left it, and not for another window. Whatever the server still waits for is sent here.
    virtual void closed() {}
    // Another window took its place.
    virtual void left_for(GameWindow& /*other*/) {}

protected:
    // What the player set going in it, one of a key at a time.
    Deeds deeds;
};

}  // namespace velkor
