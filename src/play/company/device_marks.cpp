#include "play/company/device_marks.h"

#include "core/current_world.h"
#include "core/settings.h"
#include "engine/base/text.h"
#include "engine/base/time.h"
#include "engine/net/dispatcher.h"
#include "engine/render/svg_texture.h"
#include "models/plate_marks.h"
#include "service/net.h"
#include "world/actors.h"
#include "world/looks.h"
#include "world/world.h"

#include <map>

namespace velkor {
namespace {

const GamePart<DeviceMarks> MARKS;

constexpr std::string_view PHONE = "m", BROWSER = "w", DESKTOP = "p", HIDDEN = "h";

// ---- the signs

struct Sign {
    const char *light, *dark, *glyph;
};

constexpr Sign PHONE_SIGN{"#7af0a6", "#1f8f4b",
                          "<rect x='12.2' y='11' width='7.6' height='10' rx='1.6' fill='none' stroke='#fff' "
                          "stroke-width='1.2'/><circle cx='16' cy='18.9' r='.8' fill='#fff'/>"};
constexpr Sign BROWSER_SIGN{"#8ccaff", "#1f62c9",
                            "<g fill='none' stroke='#fff' stroke-width='1.2' stroke-linecap='round'>"
                            "<rect x='10.7' y='11' width='10.6' height='6.8' rx='1'/>"
                            "<path d='M16 17.8v3M13.4 20.8h5.2'/></g>"};
constexpr Sign DESKTOP_SIGN{"#ffe08a", "#c98a10",
                            "<path d='M12 12.4h8c2.6 0 3.8 2.4 3.8 5.2 0 2.6-2.4 3.2-3.7 1.4l-1-1.4h-6.2l-1 1.4"
                            "c-1.3 1.8-3.7 1.2-3.7-1.4 0-2.8 1.2-5.2 3.8-5.2z' fill='#fff'/>"
                            "<path d='M12.4 13.7v3M10.9 15.2h3' stroke='#a46d0a' stroke-width='1.1'/>"
                            "<circle cx='18.6' cy='15.9' r='.8' fill='#a46d0a'/>"
                            "<circle cx='20.4' cy='14.4' r='.8' fill='#a46d0a'/>"};

Picture draw_sign(const Sign& sign) {
    constexpr int SIDE = 64;
    std::string svg = format(
        "<svg xmlns='http://www.w3.org/2000/svg' width='64' height='64' viewBox='0 0 32 32'><defs>"
        "<radialGradient id='g' cx='35%%' cy='30%%' r='75%%'><stop offset='0' stop-color='%s'/>"
        "<stop offset='1' stop-color='%s'/></radialGradient></defs>"
        "<circle cx='16' cy='16' r='15' fill='url(#g)' stroke='#000' stroke-opacity='.35'/>%s</svg>",
        sign.light, sign.dark, sign.glyph);
    return {svg_texture(std::move(svg), SIDE, SIDE)};
}

Picture sign_of(std::string_view kind) {
    if (kind.empty()) {
        return {};
    }
    static std::map<std::string_view, Picture> drawn;
    const Sign& sign = kind == PHONE ? PHONE_SIGN : kind == BROWSER ? BROWSER_SIGN : DESKTOP_SIGN;
    auto found = drawn.find(sign.light);
    return found != drawn.end() ? found->second : drawn.emplace(sign.light, draw_sign(sign)).first->second;
}

}  // namespace

DeviceMarks::DeviceMarks(GameHost& game) : _game(game), _shown(shows()), _hidden(hides()) {
    game.dispatcher.on(_life, "devs", this, &DeviceMarks::take);
    game.now.entered.connect(_life, [this](double) { _life.start(report_soon()); });
    game.settings.applied.connect(_life, [this] { follow_settings(); });
    game.now.created.connect(_life, [this](World& world) { follow(world); });
}

bool DeviceMarks::shows() const { return truth(_game.settings.stg, "devv", true); }
bool DeviceMarks::hides() const { return truth(_game.settings.stg, "devhide"); }

std::string_view DeviceMarks::dev_of(int64_t character) const {
    if (!_told || !_shown || character <= 0) {
        return "";
    }
    auto found = _kinds.find(character);
    std::string_view kind = found == _kinds.end() ? DESKTOP : found->second;
    return kind == HIDDEN ? "" : kind;
}

// ---- with the server

void DeviceMarks::take(const Value& m) {
    _kinds.clear();
    for (const Value& row : list(m, "list")) {
        if (as_list(row).size() >= 2) {
            _kinds[as_integer(at(row, size_t(0)))] = as_text(at(row, 1));
        }
    }
    _told = true;
    redraw();
}

void DeviceMarks::report() const { net().send({{"c", "dev"}, {"k", PHONE}, {"hide", _hidden}}); }

Task<> DeviceMarks::report_soon() {
    constexpr double DELAY = 1.2;
    co_await seconds(DELAY);
    report();
}

void DeviceMarks::follow_settings() {
    bool was_shown = std::exchange(_shown, shows()), was_hidden = std::exchange(_hidden, hides());
    if (was_hidden != _hidden) {
        report();
    }
    if (was_shown != _shown || was_hidden != _hidden) {
        redraw();
    }
}

// ---- at the names

// Whoever comes into sight is dressed first.
void DeviceMarks::follow(World& world) {
    world.looks.remodelled.connect(_life, [this](Actor& actor) { mark(actor); });
}

void DeviceMarks::redraw() {
    World* world = _game.now.world.get();
    if (!world) {
        return;
    }
    for (Actor* other : world->actors.pcs.all()) {
        mark(*other);
    }
    if (world->actors.player) {
        mark(*world->actors.player);
    }
}

void DeviceMarks::mark(Actor& actor) const {
    if (actor.kind != Actor::PC || !_told) {
        return;
    }
    std::string_view own = _shown && !_hidden ? PHONE : "";
    actor.attached<PlateMarks>().device = sign_of(actor.own ? own : dev_of(integer(actor.info, "id")));
}

}  // namespace velkor
