// Chooses a piece of equipment and throws its random options anew: see rebuild.h. It gives way to the bag, where a
// piece can be chosen too, and comes back from there.
#pragma once

#include "play/crafting/rebuild.h"
#include "windows/game_window.h"

namespace velkor {

class RebuildWindow final : public GameWindow {
public:
    explicit RebuildWindow(GameHost& game);

    std::string_view name() const override { return "rb"; }
    Heading heading() const override;
    float most_width() const override;
    void build(Column& body) override;
    void closed() override { _rebuild.close(); }
    void left_for(GameWindow& other) override;

private:
    void add_pieces(Column& list);
    void add_stamp(Column& list);
    void add_options(Column& list);
    void add_option(Column& to, const OwnedItem::Random& option, bool can_lock);
    void add_foot(Column& body);
    Task<> go_back();
    Task<> end_with_the_bag();

    GameHost& _game;
    Rebuild& _rebuild;
    Life _life;
};

}  // namespace velkor
