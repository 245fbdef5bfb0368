/*
 * Finds a named bone for a part, first in the skeleton of the part's own mesh and then in the
 * others of the model.
 */
#include "models/gear/part_bones.h"

#include "engine/base/text.h"

namespace velkor {

std::vector<Skeleton*> skeletons_for(const Node3D& model, const MeshNode& mesh) {
    std::vector<Skeleton*> skeletons = model.all<Skeleton>();
    if (Skeleton* own = mesh.skeleton()) {
        std::erase(skeletons, own);
        skeletons.insert(skeletons.begin(), own);
    }
    return skeletons;
}

PartBone find_part_bone(const Node3D& model, const MeshNode& mesh, std::string_view bone) {
    // With the tag "w1_" the bone "Tip" is found as "tip" or "w1_tip", whichever comes first in
    // the skeleton.
    std::string plain = lower_case(bone), prefixed = lower_case(as_text(mesh.tag("att_pre"))) + plain;
    for (Skeleton* skeleton : skeletons_for(model, mesh)) {
        for (int i = 0; i < skeleton->bone_count(); ++i) {
            std::string name = lower_case(skeleton->bone(i).name);
            if (name == plain || name == prefixed) {
                return {skeleton, i};
            }
        }
    }
    return {};
}

}  // namespace velkor
