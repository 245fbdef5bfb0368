// A window hides the own life. While somebody takes of it, it shows along the upper edge of the screen, where no window
// and no dialog reaches.
#include "core/game_host.h"
#include "core/own_character.h"
#include "core/revive.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "hud/phone.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/win_layer.h"

#include <algorithm>

namespace velkor {
namespace {

class LifeAboveWindows final : public Control {
public:
    explicit LifeAboveWindows(GameHost& game) : _game(game) {
        name = "life above windows";
        set_pointer_mode(PointerMode::IGNORE);
        set_pivot({0, 0});
        set_updating(true);
        hide();
        game.own_character.changed.connect(life, [this](OwnCharacter::What what) {
            if (what == OwnCharacter::What::STATUS) {
                follow();
            }
        });
    }

    std::string_view shown_text() const override { return _text; }

private:
    static constexpr double STAYS = 5;

    // Better clothes that are taken off take life with them, and nobody is hurt.
    void follow() {
        const List& gauge = list(_game.own_character.me, "hp");
        int64_t left = as_integer(at(gauge, 0)), most = as_integer(at(gauge, 1));
        if (left < _left && most == _most) {
            _hurt_at = now();
        }
        _left = left;
        _most = most;
        _text = format("HP %s / %s", with_commas(left), with_commas(most));
    }

    void update(double) override {
        constexpr float BESIDE = 7, ABOVE = 1, HEIGHT = 19;
        constexpr double FADES = 0.5;
        double stays = _hurt_at + STAYS - now();
        set_visible(stays > 0 && _game.winl.cur() && !_game.revive.shown());
        if (!visible()) {
            return;
        }
        const Phone& phone = *_game.phone;
        float left = _game.winl.left_edge() / phone.k;
        set_scale(phone.k);
        set_rect({left * phone.k, ABOVE * phone.k, phone.room().right() - BESIDE - left, HEIGHT});
        set_opacity(float(std::min(stays / FADES, 1.0)));
        redraw();
    }

    void draw(Canvas& canvas) override {
        constexpr float BAR = 5, TAG = 96, ROUND = BAR / 2;
        constexpr Color DARK = "#1a0809"_color, RED = "#e0303c"_color;
        constexpr double FLASHES = 0.6;
        auto flash = float(std::clamp(1 - (now() - _hurt_at) / FLASHES, 0.0, 1.0));
        FlatBox back{.fill = DARK, .radius = ROUND, .shadow = RED.with_alpha(0.35f + 0.65f * flash)};
        back.shadow_size = 3 + 6 * flash;
        canvas.box(back, {0, 0, size().x, BAR});
        canvas.box({.fill = DARK, .radius = Sizes::SHARP}, {0, 0, TAG, size().y});
        float part = _most > 0 ? std::clamp(float(_left) / float(_most), 0.f, 1.f) : 0;
        canvas.box({.fill = mix(RED, Color{1, 1, 1}, 0.5f * flash), .radius = ROUND}, {0, 0, part * size().x, BAR});
        if (default_font()) {
            canvas.text(*default_font(), Sizes::LEAST, _text, {0, size().y - 3},
                        {.color = "#ffb4b4"_color, .bold = true}, TextAlign::CENTRE, TAG);
        }
    }

    GameHost& _game;
    int64_t _left = 0, _most = 0;
    double _hurt_at = -1000;
    std::string _text;
};

struct AddsLifeAboveWindows {
    explicit AddsLifeAboveWindows(GameHost& game) {
        game.phone->parent()->child("windows")->add_above(make<LifeAboveWindows>(game));
    }
};

const GamePart<AddsLifeAboveWindows> MADE;

}  // namespace
}  // namespace velkor
