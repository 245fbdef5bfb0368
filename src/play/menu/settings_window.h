// What the player can set. Every change is kept and holds at once.
#pragma once

#include "core/game_host.h"
#include "style/sizes.h"
#include "windows/game_window.h"

namespace velkor {

class SettingsWindow final : public GameWindow {
public:
    explicit SettingsWindow(GameHost& game) : _game(game) {}

    std::string_view name() const override { return "settings"; }
    Heading heading() const override { return {"ตั้งค่า"}; }
    void build(Column& body) override;
    float most_width() const override { return Sizes::LIST_WIDTH; }

private:
    struct Option {
        std::string label;
        Value value;
    };

    void add_graphics(Column& card);
    void add_sound(Column& card);
    void add_display(Column& card);
    // The tier that suits the device, and whether less is in force at the moment.
    std::string recommendation() const;

    void apply(std::string_view key, const Value& value);
    void add_options(Control& to, std::string text, std::string_view key, std::vector<Option> options);
    void add_toggle(Control& to, std::string text, std::string_view key, std::string about = {});
    void add_volume(Control& to, std::string text, std::string_view key, bool has_off);

    GameHost& _game;
};

}  // namespace velkor
