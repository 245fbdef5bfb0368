// Another player's clothes, his figure and how strong he is, if he lets others see it.
//
//     game.part<EquipmentView>().refer(name, gaea);           // 0 for somebody who isn't near
#pragma once

#include "core/game_host.h"
#include "engine/base/event.h"
#include "engine/base/ref.h"
#include "engine/base/value.h"
#include "engine/ui/containers.h"
#include "items/item_grid.h"
#include "items/worn.h"

#include <map>
#include <set>
#include <string>

namespace velkor {

class Dialog;

class EquipmentView {
public:
    explicit EquipmentView(GameHost& game);
    EquipmentView(const EquipmentView&) = delete;
    EquipmentView& operator=(const EquipmentView&) = delete;

    void refer(const std::string& name, int64_t gaea = 0);

private:
    enum class Refusal { NONE = -1, OFFLINE = 1, HIDDEN = 2 };

    // Also a late answer about somebody who was asked for before isn't for the one who shows.
    bool is_for_it(const Value& m) const;
    void take_refusal(const Value& m);
    void take_items(const Value& m);
    void take_info(const Value& m);
    void redraw();
    void build(Column& body);
    void add_strength(Column& to);
    void add_items(Column& to);
    Value look() const;

    GameHost& _game;
    std::string _name;
    std::set<std::string> _before;       // others who were asked for
    std::map<int64_t, ItemCell> _items;  // by slot
    Value _info;
    Refusal _refusal = Refusal::NONE;
    double _asked = 0;
    Ref<Dialog> _dialog;
    Life _life;
};

}  // namespace velkor
