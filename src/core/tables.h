// The tables that many read: maps, monsters, skills, gates. They are read at the start and never change after.
//
//     const Value& map = tables.map_for(Id::from(at(me, "map")));
//     const Value& monster = at(tables.crow_tab(), "0,4");
#pragma once

#include "engine/files/tables.h"
#include "items/id.h"

#include <string>
#include <string_view>

namespace velkor {

using namespace engine;

class Tables {
public:
    // Reads everything anew, the items too. False when there is no map to go to.
    bool load_tables();

    // As in their files; a missing table is empty. The keys are ids: "main,sub".
    const List& maps() const { return list(table("maps"), "maps"); }
    const Record& crow_tab() const { return table("crows"); }
    const Record& combat() const { return table("combat"); }
    const Record& crow_hp() const { return table("crowhp"); }
    const Record& skill_tab() const { return table("skills"); }
    const Record& gates_tab() const { return table("gates"); }
    const Record& exp_tab() const { return table("exptable"); }

    // Null for a map that isn't in the table.
    const Value& map_for(Id map) const;
    // "main-sub" for an unknown one.
    std::string map_name(Id map) const;
    // Of a kind of monster or villager.
    static std::string crow_name(Id kind, std::string_view otherwise = {});

private:
    static const Record& table(std::string_view name);
};

}  // namespace velkor
