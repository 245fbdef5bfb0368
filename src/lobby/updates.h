// The page on which the app brings itself up to date before anyone signs in, and what it asks the player meanwhile.
//
//     updates.build();
//     updates.ready.connect(life, [this](const std::string& message) { show_sign_in(message); });
//     updates.run();
//     updates.updater.queue.want("outfit_7");            // serves the game for the rest of the run
#pragma once

#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "updates/updater.h"

#include <string>

namespace engine {
class Button;
class Centre;
class Control;
class Label;
class ProgressBar;
}  // namespace engine

namespace velkor {

class Screens;
class Tables;
struct UpdateQuestion;

class Updates {
public:
    Updates(Screens& screens, Tables& tables) : _screens(screens), _tables(tables) {}

    // After the screens.
    void build();
    // The page stays until the app can be played.
    void run();
    // The page alone.
    void show();

    // The tables are loaded; the message says how new they are.
    Event<const std::string&> ready;

    Updater updater;

private:
    void fill(Centre& centre);
    void follow_updater();
    void ended(bool ok, const std::string& message);
    void offer_retry(const std::string& reason);
    Task<> retry_by_itself();
    Task<> forgive_the_network();
    void offer_newer_app(bool must);
    void offer_restart();
    void ask(const UpdateQuestion& question);

    Screens& _screens;
    Tables& _tables;
    Control* _page = nullptr;
    Label* _text = nullptr;
    ProgressBar* _bar = nullptr;
    Button* _download = nullptr;
    Button* _retry = nullptr;
    Ref<Control> _question;
    Life _retrying, _patience;
    Life _life;
};

}  // namespace velkor
