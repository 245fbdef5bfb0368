#include "engine/scene/bones.h"

namespace engine {

BoneList::BoneList(std::vector<Bone> bones) {
    _bones.reserve(bones.size());
    _parents.reserve(bones.size());
    for (Bone& bone : bones) {
        add(std::move(bone));
    }
}

int BoneList::find(std::string_view name) const {
    auto found = _numbers.find(name);
    return found == _numbers.end() ? -1 : found->second;
}

int BoneList::add(Bone bone) {
    int number = size();
    if (bone.parent < 0 || bone.parent >= number) {
        bone.parent = -1;
    }
    _numbers.try_emplace(bone.name, number);
    _parents.push_back(bone.parent);
    _bones.push_back(std::move(bone));
    return number;
}

void BoneList::rename(int bone, std::string name) {
    _bones[size_t(bone)].name = std::move(name);
    _numbers.clear();
    for (int i = 0; i < size(); ++i) {
        _numbers.try_emplace(_bones[size_t(i)].name, i);
    }
}

}  // namespace engine
