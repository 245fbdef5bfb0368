// check_tables TABLES [ASSETS [--complete]]
//
// Checks the hand-written tables below a folder (data/ and ui/) against each other, and against the built files in
// another one: an item without an icon, a monster without a model, a gate to nowhere. Folders in which nothing was
// built yet are only mentioned, unless the assets shall be complete.
//
// shapes.json says what each table may hold; it also names files that are always needed, and folders that are empty
// until the parts of the program that need them are there.
#include "check_tables/assets.h"
#include "check_tables/effects.h"
#include "check_tables/rules.h"
#include "check_tables/shapes.h"
#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"
#include "items/item_db.h"

#include <cstdio>

namespace tables_check {
namespace {

// Files that the tables don't name, but that the program can't do without.
void add_files_always_needed(Shapes& shapes, const List& always) {
    for (const Value& path : always) {
        shapes.need_file(std::string(as_text(path)), "always needed");
    }
    for (const Value& map : list(tables().record("data/maps.json"), "maps")) {
        std::string folder = "data/maps/" + std::string(text(map, "id"));
        shapes.need_file(folder + "/nav.glb", "data/maps.json");
        shapes.need_file(folder + "/minimap.webp", "data/maps.json");
    }
}

void check_files(const Shapes& shapes, const Folder& assets, const List& later, bool complete, Problems& problems) {
    std::set<std::string> not_built;
    for (const auto& [path, where] : shapes.files()) {
        if (resources().exists(path)) {
            continue;
        }
        std::string folder = file_folder(path);
        bool comes_later = std::ranges::find(later, Value(folder)) != later.end();
        if (comes_later || (!complete && assets.list(folder).empty())) {
            not_built.insert(folder);
        } else {
            problems.add(where, "there is no " + path);
        }
    }
    for (const std::string& folder : not_built) {
        std::printf("not built yet: %s\n", folder.c_str());
    }
}

int check(int count, char** words) {
    if (count < 2) {
        std::fprintf(stderr, "check_tables TABLES [ASSETS [--complete]]\n");
        return 2;
    }
    resources().add_packaged(std::make_unique<PackagedFolder>(words[1]));
    Problems problems;
    Value known = parse_json(Folder(SHAPES).read("shapes.json").value_or("")).value_or(Value());
    Shapes shapes(as_record(known));
    int checked = 0;
    for (std::string_view folder : {"data", "ui"}) {
        for (const std::string& path : resources().walk(folder)) {
            if (path.ends_with(".json")) {
                shapes.check(path, problems);
                ++checked;
            }
        }
    }
    velkor::item_db().load_all();
    check_items(problems);
    check_maps(problems);
    check_talks(problems);
    check_services(problems);
    check_quests(problems);
    check_skills(problems);

    if (count > 2) {
        resources().add_packaged(std::make_unique<PackagedFolder>(words[2]));
        add_files_always_needed(shapes, list(known, "always"));
        check_files(shapes, Folder(words[2]), list(known, "later"), count > 3, problems);
        check_readable(shapes.files(), problems);
        check_icons(problems);
        check_creatures(problems);
        check_clothes(problems);
        check_vehicles(problems);
        check_ground(problems);
        check_effects(problems);
    }
    for (const std::string& line : problems.lines()) {
        std::printf("%s\n", line.c_str());
    }
    std::printf("%d tables checked, %zu mistakes\n", checked, problems.lines().size());
    return problems.lines().empty() ? 0 : 1;
}

}  // namespace
}  // namespace tables_check

int main(int count, char** words) { return tables_check::check(count, words); }
