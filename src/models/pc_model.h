// Dresses players' characters: a body with bones, a part for every piece that shows, hair and face, and the clips that
// suit the class and its weapon.
//
//     PcModel& models = pc_model();
//     if (!models.ready(look)) {
//         return;                                            // asked for in the background; show what was there before
//     }
//     if (Own<Node3D> model = models.build(look)) {          // null when there is no body for it
//         model->first<AnimationPlayer>()->play("stay");
//         actor.add(std::move(model));
//     }
//
// Nothing here reads a file within a frame. What isn't there yet is asked for, and the answer is "nothing" meanwhile.
//
// All meshes of a model hang directly below its skeleton, with these tags: "part" is the part that they come from, in
// lower case, "slot" the number of the slot in which it is worn, -1 for hair and face. Parts that move by themselves,
// wings for example, bring bones of their own: "att" is true on their meshes, and "att_pre" is what the names of these
// bones begin with on this model.
#pragma once

#include "engine/scene/animation_player.h"
#include "engine/scene/mesh_node.h"
#include "engine/scene/model.h"
#include "engine/scene/skeleton.h"
#include "models/character_look.h"
#include "models/model_shelf.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

namespace velkor {

class PcModel {
public:
    // Whether there are bodies at all; without them players are shown by something simpler. Also reads the tables, so
    // ask once before the game begins.
    static bool available();

    // From 0: the place of the highest bit.
    static int class_index(uint32_t cls);
    // "m" or "w".
    static std::string_view sex_of(int class_index);

    // ---- whole characters
    // Whether all that the look needs is in memory. The first question starts loading it; ask again until it is.
    bool ready(const Look& look);
    // Null before it is ready, and for classes without a body.
    Own<Node3D> build(const Look& look);
    // Parts that the last one still lacks, because their pack has not arrived. Build it again when one was mounted.
    const std::vector<std::string>& last_pending() const { return _last_pending; }

    struct Part {
        std::string name;
        Slot slot = Slot::NONE;
        bool extra = false;  // beside the slot's main part
        bool face = false;

        bool operator==(const Part&) const = default;
    };
    static std::vector<Part> part_list(const Look& look);
    static Color hair_color(int hc);

    // ---- more parts: boards, what belongs to a vehicle or a pet
    // By the name of the item: what it is on a character, by class index.
    static const Record& wear();
    // What was added; nothing while the part is not there.
    std::vector<MeshNode*> add_part(Node3D& root, std::string_view name, Slot slot);
    // Null while the part is not there.
    ModelPtr scene(std::string_view name);
    // Whether it is about to be there.
    bool loading(std::string_view name);
    // Adds the bones that the skeleton lacks, as they stand in the part. Its own bones stay as they are.
    static void merge_bones(Skeleton& skeleton, const Skeleton& part);
    // Called with the pack that brings a missing part, whenever somebody wants that part.
    std::function<void(std::string_view pack)> want;

    // ---- clips
    // Which weapon its clips are made for; 0 is none.
    static int sub_type(int class_index, const Worn& puton);
    // The names of the clips for a motion, in lists of the class.
    static std::vector<std::string_view> clips(int class_index, int motion, int sub_type);
    // A clip file by its name; null while it is not there.
    ClipPtr clip(std::string_view name);
    // "stay", "walk", "run", "att01"..., "shock" and "die", shared by all characters of this kind. Null while loading.
    ClipLibraryPtr lib_for(int class_index, int sub_type);
    // The name under which the player can play a skill's clip, `an` being its motion and sub-type; empty without one.
    // The first question starts loading it, so ask for the skills of the own character before they are used.
    std::string skill_clip(AnimationPlayer* player, uint32_t cls, const Value& an);
    // It is about to be there.
    bool skill_clip_loads(uint32_t cls, const Value& an);

private:
    // What a look needs, as far as it is there.
    struct Needs {
        ModelPtr body;
        std::vector<std::pair<Part, ModelPtr>> parts;
        ClipLibraryPtr clips;
        std::vector<std::string> pending;
        bool loading = false;
    };
    Needs gather(const Look& look);
    ModelPtr find(const std::string& path, Needs& needs);
    // False when no pack brings it.
    bool ask_for_pack(std::string_view part) const;
    void tint_hair(const std::vector<MeshNode*>& meshes, int hc);

    ModelShelf _shelf;
    std::vector<std::string> _last_pending;
    std::unordered_map<std::string, ClipPtr> _clips;
    std::map<std::pair<int, int>, ClipLibraryPtr> _libraries;    // by class index and kind of weapon
    std::map<std::pair<MaterialPtr, int>, MaterialPtr> _tinted;  // by the hair's own material and the colour
};

PcModel& pc_model();

}  // namespace velkor
