// The game: it owns everything that lives for the whole run, and says in which order things are built, start, and have
// their turn in a frame. Each member does one thing, in a pair of files named like it.
//
//     app.screens.show(Screen::LOGIN);
//     app.session.do_leave();
//
// What they tell each other is in `wire`, which reads like a table.
#pragma once

#include "core/game_host.h"
#include "engine/tree/node.h"

#include <memory>
#include <string>

namespace engine {
class App;
}

namespace velkor {

class World;

class App final : public Node, public GameHost {
    struct Members;
    std::unique_ptr<Members> _members;
    App(engine::App& program, std::unique_ptr<Members> members);

public:
    explicit App(engine::App& program);

    engine::App& program;

    // Builds everything and shows the sign-in page.
    void start();
    // The same, but brings the app up to date before.
    void start_up_to_date();

private:
    ~App() override;
    void leaving() override;
    void update(double seconds) override;

    void build();
    void build_ui();
    void wire();
    // Each new world: what it tells the rest of the game, and what it asks.
    void wire(World& world);
    void host(World& world);
    void forget_character();
    void show_sign_in(const std::string& message);
    bool go_back();
};

}  // namespace velkor
