// The bones of a skeleton as a list: parents come before their children.
#pragma once

#include "engine/base/math.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace engine {

struct Bone {
    std::string name;
    int parent = -1;  // comes before it; -1 is none
    Placement rest;   // seen from the parent

    bool operator==(const Bone&) const = default;
};

// Skeletons made from the same model share one until they change it.
class BoneList {
public:
    BoneList() = default;
    // Bones whose parent does not come before them have none.
    explicit BoneList(std::vector<Bone> bones);

    int size() const { return int(_bones.size()); }
    const Bone& operator[](int bone) const { return _bones[size_t(bone)]; }
    // Exactly this name; -1 when there is none. Of several the first.
    int find(std::string_view name) const;

    std::span<const int> parents() const { return _parents; }

    int add(Bone bone);
    void rename(int bone, std::string name);
    void set_rest(int bone, const Placement& rest) { _bones[size_t(bone)].rest = rest; }

private:
    struct Hash {
        using is_transparent = void;
        size_t operator()(std::string_view s) const { return std::hash<std::string_view>()(s); }
    };

    std::vector<Bone> _bones;
    std::vector<int> _parents;  // again, side by side
    std::unordered_map<std::string, int, Hash, std::equal_to<>> _numbers;
};
using BoneListPtr = std::shared_ptr<const BoneList>;

}  // namespace engine
