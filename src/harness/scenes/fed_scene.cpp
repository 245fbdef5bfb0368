#include "harness/scenes/fed_scene.h"

#include "core/current_world.h"
#include "core/own_character.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/net/dispatcher.h"
#include "engine/ui/ui.h"
#include "harness/fresh_hand.h"
#include "harness/snap.h"
#include "hud/hud_actions.h"
#include "items/item_grid.h"
#include "play/events/relayed.h"
#include "windows/win_layer.h"
#include "world/actors.h"
#include "world/skills.h"
#include "world/world.h"
#include "world/world_map.h"

#include <algorithm>

namespace velkor {

std::string answers_to(const Skills& skills) {
    const Skills::Stat& stat = skills.sk_stat();
    return format("sent %d ok %d fail %d noans %d", stat.sent, stat.ok, stat.fail, stat.noans);
}

FedScene::FedScene(App& a, std::string prefix) : app(a), _prefix(std::move(prefix)) {
    own("id", SELF);
    own("school", 0);
}

// ---- what the server says

void FedScene::feed(const Value& message) { app.dispatcher.take(message); }

void FedScene::feed(std::string_view type, std::string_view kind, Record message) {
    set(message, "t", Value(type));
    set(message, "k", Value(kind));
    feed(Value(std::move(message)));
}

void FedScene::packet(std::string_view name, const ByteRecord& bytes) {
    _packets.emplace(name);
    feed({{"t", "sys"}, {"name", name}, {"hex", to_hex(bytes.bytes())}});
}

void FedScene::packet(std::string_view name, List values) {
    _packets.emplace(name);
    feed({{"t", "sys"}, {"name", name}, {"hex", ""}, {"mp", std::move(values)}});
}

void FedScene::meet(int64_t number, std::string_view name, Vec3 away, const Record& more) {
    feed(with({{"t", "pc"},
               {"gaea", number},
               {"id", number},
               {"name", name},
               {"cls", 2},
               {"level", 80},
               {"hp", {10, 10}},
               {"pos", beside(away)}},
              more));
}

void FedScene::call_pet(int64_t number, Vec3 away, const Record& more) {
    feed(with({{"t", "petMe"},
               {"guid", number},
               {"petId", {64, 2}},
               {"type", 0},
               {"name", "ช้างน้อยใบบัว"},
               {"owner", gaea()},
               {"pos", beside(away)}},
              more));
}

size_t FedScene::heard() const {
    const auto& names = app.part<Relayed>().names();
    return size_t(std::ranges::count_if(_packets, [&names](const std::string& name) { return names.contains(name); }));
}

// ---- what the player does

Task<> FedScene::picture(std::string name, int after_frames) const {
    return snap(app.program, _prefix + std::move(name), after_frames);
}

Task<> FedScene::show(std::string_view entry, std::string name, int after_frames) {
    if (!HudActions::can_open(entry)) {
        complain(entry);
        co_return;
    }
    app.hud_actions.open(entry);
    co_await picture(std::move(name), after_frames);
    app.winl.close();
}

Task<> FedScene::press(std::string what) {
    FreshHand hand(app);
    co_await hand.press(what);
    if (hand.has_failed()) {
        complain(what);
    }
}

Task<> FedScene::type(std::string field, std::string words) {
    FreshHand hand(app);
    co_await hand.type(field, std::move(words));
    if (hand.has_failed()) {
        complain(field);
    }
}

Task<> FedScene::choose(int cell) const {
    co_await frames(1);
    std::vector<ItemGrid*> grids = Ui::main().root().all<ItemGrid>();
    if (!grids.empty() && cell < int(grids.front()->cells().size())) {
        grids.front()->tapped(cell);
    }
}

void FedScene::complain(std::string_view what) const { log_warn(format("%s nothing to press: %s", _prefix, what)); }

// ---- where and who he is

World& FedScene::world() const { return *app.now.world; }

List FedScene::beside(Vec3 away) const { return world().map.v2g(world().actors.player->position() + away); }

void FedScene::own(std::string_view what, Value value) const { app.own_character.write({{what, std::move(value)}}); }

int64_t FedScene::gaea() const { return app.own_character.gaea(); }

std::string FedScene::words_in(const Control& control) {
    std::vector<std::string> words;
    for (const Control* part : control.all<Control>()) {
        if (!part->shown_text().empty()) {
            words.emplace_back(part->shown_text());
        }
    }
    return join(words, " | ");
}

}  // namespace velkor
