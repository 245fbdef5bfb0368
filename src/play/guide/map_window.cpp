#include "play/guide/map_window.h"

#include "core/current_world.h"
#include "core/notices.h"
#include "core/tables.h"
#include "engine/base/text.h"
#include "hud/phone.h"
#include "play/guide/big_map.h"
#include "play/villagers/talk_table.h"
#include "style/sizes.h"
#include "style/ui_kit.h"
#include "windows/form.h"
#include "windows/list_row.h"
#include "windows/menu_entry.h"
#include "world/actors.h"
#include "world/gates.h"
#include "world/movement.h"
#include "world/npc_talk.h"
#include "world/world.h"
#include "world/world_map.h"

#include <cmath>
#include <set>

namespace velkor {
namespace {

const GamePart<MapWindow> MADE;
const MenuEntry MAP{"MENU_LARGEMAP_BUTTON", [](GameHost& game) {
                        if (game.now.shown()) {
                            game.winl.open(game.part<MapWindow>());
                        }
                    }};

}  // namespace

GameWindow::Heading MapWindow::heading() const {
    const World* world = _game.now.shown();
    return {"แผนที่", world ? std::string(text(world->tables.map_info, "name")) : "", {}};
}

void MapWindow::build(Column& body) {
    constexpr float SHARE = 1.6f;
    auto& row = body.add<Row>();
    row.set_share(1);
    auto& map = row.add<BigMap>(_game.phone->minimap.view());
    map.set_share(SHARE);
    map.tapped.connect([this](Vec2 ground) { go_to(ground); });
    add_line(row);
    auto& side = row.add<Column>();
    side.name = "people";
    side.set_share(1);
    Column& places = add_scroll_body(side);
    add_people(places);
    add_gates(places);
}

void MapWindow::add_people(Column& to) {
    add_text(to, "NPC และจุดสำคัญ (แตะเพื่อเดินไป)", Sizes::NOTE, UiKit::GOLD);
    std::set<std::string_view> listed;
    const World* world = _game.now.shown();
    for (Actor* crow : world ? world->actors.crows.all() : std::vector<Actor*>()) {
        std::string_view name = text(at(_game.tables.crow_tab(), crow->cid), "n");
        if (crow->kind != Actor::NPC || name.empty() || !listed.insert(name).second) {
            continue;
        }
        bool talks = !talk_set(Id::from_key(crow->cid)).empty();
        add_list_row(to, "visit " + std::string(name),
                     {.title = (talks ? "💬 " : "") + std::string(name), .tapped = [this, villager = Ref<Actor>(crow)] {
                          if (villager) {
                              visit(*villager);
                          }
                      }});
    }
    if (listed.empty()) {
        add_nothing(to, "ไม่มี NPC ในระยะมองเห็น");
    }
}

// By where they lead.
void MapWindow::add_gates(Column& to) {
    const World* world = _game.now.shown();
    for (const Value& gate : world ? as_list(world->tables.gates) : List()) {
        if (!Gates::usable(gate)) {
            continue;
        }
        std::vector<std::string> names;
        for (const Value& map : list(gate, "dests")) {
            names.push_back(_game.tables.map_name(Id::of_map(map)));
        }
        Vec3 middle = (WorldMap::g2v(at(gate, "min")) + WorldMap::g2v(at(gate, "max"))) * 0.5f;
        auto walk = [this, middle] {
            _game.winl.close();
            if (World* here = _game.now.shown()) {
                here->movement.send_to({middle.x, here->map.ground_y(middle.x, middle.z, 0).value_or(0), middle.z});
            }
        };
        add_list_row(to, "gate " + std::to_string(integer(gate, "id")),
                     {.title = "🚪 " + join(names, " · "), .tapped = std::move(walk)});
    }
}

void MapWindow::visit(Actor& villager) {
    _game.winl.close();
    World* world = _game.now.shown();
    if (!world) {
        return;
    }
    if (NpcTalk::has_window(villager) || !talk_set(Id::from_key(villager.cid)).empty()) {
        world->talk.talk_npc(villager);
    } else {
        world->movement.send_to(villager.position());  // a flag has nothing to say
    }
}

void MapWindow::go_to(Vec2 ground) {
    constexpr float CELL = 50;
    MapTap tap{ground.x, ground.y};
    tapped(tap);
    World* world = _game.now.shown();
    if (tap.taken || !world || !world->actors.player ||
        !world->movement.send_to({ground.x, world->actors.player->position().y, -ground.y})) {
        return;
    }
    Vec2 cell = (ground - _game.phone->minimap.view().origin) / CELL;
    _game.notices.say_sys(format("เดินไปยัง %d/%d", int(std::floor(cell.x)), int(std::floor(cell.y))));
}

}  // namespace velkor
