/*
 * Finds effects that can be read but would play wrongly, and those that would go on for ever.
 * all_that_must_end() gathers the names that the tables start, and check_effects() adds those that
 * other effects bring forth. Only when every file has been searched for such names does the second
 * pass check the files, because a late file may start an early one. Names are matched in the form
 * that effect_key() gives, so files must be named that way.
 */
#include "check_tables/effects.h"

#include "engine/base/text.h"
#include "engine/files/resources.h"
#include "engine/files/tables.h"
#include "models/effects/file/effect_file.h"

#include <set>

namespace tables_check {
namespace {

using namespace velkor;

// Colours of three numbers are read as none.
bool has_short_color(std::string_view json) {
    // Searches the text itself, as the effect that was read no longer tells a short colour from
    // none. Four numbers have three commas: [1,1,1,1] passes, [1,1,1] is reported.
    constexpr std::string_view START = "\"cS\":[";
    for (size_t at = json.find(START); at != json.npos; at = json.find(START, at + 1)) {
        std::string_view numbers = json.substr(at, json.find(']', at) - at);
        if (std::ranges::count(numbers, ',') != 3) {
            return true;
        }
    }
    return false;
}

void check_part(const EffectPart& part, const EffectFile& effect, const std::string& where, Problems& problems) {
    // Parts that begin at once have no wait, so neither rule below concerns them.
    if (part.begin <= 0) {
        return;
    }
    if (effect.flags & EffectFile::NEVERDIE) {
        problems.add(where, "has no end, so all of its parts must begin at once");
    }
    if (const auto* sprite = std::get_if<SpriteDef>(&part.what)) {
        const Curve& opacity = sprite->opacity;
        // A curve that is level after its second middle does no harm. With at2 at 80, going from 1
        // to 0 is reported, while staying at 1 passes.
        if (opacity.at2 != 100 && opacity.end != opacity.middle2) {
            problems.add(where,
                         "a sprite fades while it waits for its begin: its second middle must be at 100 percent");
        }
    }
}

// ---- who is never stopped

using Names = std::set<std::string>;

// Takes a single name as well as lists within lists, since the tables write both.
void add_names(const Value& from, Names& names) {
    if (from.is_string()) {
        names.insert(effect_key(as_text(from)));
    }
    for (const Value& one : as_list(from)) {
        add_names(one, names);
    }
}

Names all_that_must_end() {
    Names names{"sk_normal", "sk_fire",  "sk_ice",        "sk_electric", "sk_poison",
                "sk_stone",  "gd_blood", "power_shock08", "level_up"};
    for (const auto& [key, skill] : tables().record("data/skills.json")) {
        for (const auto& [moment, effect] : record(skill, "x")) {
            add_names(effect, names);
        }
    }
    for (const auto& [key, skill] : tables().record("data/skelmt.json")) {
        for (const auto& [moment, effects] : as_record(skill)) {
            add_names(effects, names);
        }
    }
    for (const auto& [item, effect] : record(tables().record("data/fx/itembe.json"), "te")) {
        add_names(effect, names);
    }
    return names;
}

// Those that come out of others.
void add_followers(const EffectFile& effect, Names& names) {
    // Looks only at direct followers, yet whole chains are covered, because this runs for each
    // file. A follower has to end even if its parent is stopped by someone.
    for (const EffectPart& part : effect.parts) {
        if (const auto* arrival = std::get_if<ArrivalDef>(&part.what)) {
            names.insert(effect_key(arrival->effect));
        }
        if (const auto* emitter = std::get_if<EmitterDef>(&part.what)) {
            names.insert(effect_key(emitter->effect));
        }
    }
}

}  // namespace

void check_effect(const std::string& where, std::string_view json, bool ends, Problems& problems) {
    std::optional<EffectFile> effect = read_effect(json);
    if (!effect) {
        problems.add(where, "is no effect");
        return;
    }
    if (has_short_color(json)) {
        problems.add(where, "a colour (\"cS\") needs four numbers");
    }
    // One moving part is enough to tell when the flight takes place.
    bool moves = std::ranges::any_of(effect->parts, &EffectPart::moving);
    if (effect->flags & EffectFile::TARGETPOS && !moves) {
        problems.add(where, "flies to its target, but no part says when");
    }
    if (ends && effect->flags & EffectFile::NEVERDIE) {
        problems.add(where, "has no end, and nobody stops it");
    }
    for (const EffectPart& part : effect->parts) {
        check_part(part, *effect, where, problems);
    }
}

void check_effects(Problems& problems) {
    constexpr std::string_view FOLDER = "data/fx/eff/";
    std::map<std::string, std::string> files;
    Names must_end = all_that_must_end();
    for (const std::string& file : resources().list("data/fx/eff")) {
        if (file.ends_with(".json") && !contains(file, "effskin")) {
            std::string json = resources().read_text(std::string(FOLDER) + file).value_or("");
            // A file that can't be read adds no names here; the second pass reports it, as its
            // text is kept all the same.
            add_followers(read_effect(json).value_or(EffectFile()), must_end);
            files[without_extension(file)] = std::move(json);
        }
    }
    for (const auto& [name, json] : files) {
        check_effect(std::string(FOLDER) + name + ".json", json, must_end.contains(name), problems);
    }
}

}  // namespace tables_check
