// Which clips a character plays: by its class and by the weapon in its hands.
#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "items/item_db.h"
#include "models/pc_model.h"

namespace velkor {
namespace {

// What every character can do, and the numbers of these motions in the lists of the classes.
struct Motion {
    std::string_view name;
    int number;
};
constexpr int ATTACK = 4;  // has a clip for each blow, "att01" and so on
constexpr Motion MOTIONS[] = {{"stay", 0}, {"walk", 2}, {"run", 3}, {"", ATTACK}, {"shock", 5}, {"die", 6}};

std::string clip_path(std::string_view name) { return "data/pc/anim/" + lower_case(name) + ".glb"; }

// ---- clips for each kind of weapon (Item::att)

// Swords and heavy arms also differ by how they are held: in the right hand beside something else, alone, beside a
// shield, in both hands.
constexpr int SWORD = -1, HEAVY = -2;
constexpr int BY_GRIP[2][4] = {{1, 2, 3, 9}, {11, 12, 14, 13}};

constexpr int BY_KIND[] = {0, SWORD, HEAVY, 4, 5, 10, 15, 6, 7, 18, 19, 19, 20, 21, 22, 23, 24, 25, 26, 28, 27, 29};

// The next three kinds are what the wearer's class makes of them; two classes share a row.
constexpr int BY_CLASS[][3] = {
    {15, 15, 15}, {HEAVY, SWORD, SWORD}, {6, 6, 6}, {5, 5, 5}, {23, 23, 23}, {19, 18, 19}, {20, 21, 22}, {26, 25, 24},
};

int row_for(int class_index) {
    constexpr int ROWS[] = {0, 1, 2, 3, 4, 4, 0, 1, 2, 3, 5, 5, 6, 6, 7, 7};
    return class_index < int(std::size(ROWS)) ? ROWS[class_index] : -1;
}

int set_for(int kind, int class_index) {
    constexpr int KINDS = int(std::size(BY_KIND));
    if (kind < 0 || kind >= KINDS + 3) {
        return 0;
    }
    if (kind < KINDS) {
        return BY_KIND[kind];
    }
    int row = row_for(class_index);
    return row < 0 ? 0 : BY_CLASS[row][kind - KINDS];
}

int grip_of(const Item& right, const Item& left) {
    constexpr int SHIELD = 1;
    if (right.hand & 1) {
        return right.hand & 2 ? 3 : 1;
    }
    return left.att == SHIELD ? 2 : 0;
}

}  // namespace

int PcModel::sub_type(int class_index, const Worn& puton) {
    const Item& right = item_db().get_def(puton[Slot::RIGHT_HAND]);
    if (!right) {
        return 0;
    }
    int set = set_for(right.att, class_index);
    return set >= 0 ? set : BY_GRIP[-set - 1][grip_of(right, item_db().get_def(puton[Slot::LEFT_HAND]))];
}

std::vector<std::string_view> PcModel::clips(int class_index, int motion, int sub_type) {
    const Value& row = at(tables().record("data/pc/classanim.json"), std::to_string(class_index));
    const Value* names = &at(at(row, "a"), std::to_string(motion) + "," + std::to_string(sub_type));
    if (!names->is_array()) {
        names = &at(at(row, "a"), std::to_string(motion) + ",0");
    }
    std::vector<std::string_view> out;
    for (const Value& name : as_list(*names)) {
        out.push_back(as_text(name));
    }
    return out;
}

ClipPtr PcModel::clip(std::string_view name) {
    ClipPtr& known = _clips[lower_case(name)];
    ModelPtr file = known ? nullptr : _shelf.get(clip_path(name));
    if (ClipPtr first = file ? file->first_clip() : nullptr) {
        known = std::make_shared<Clip>(*first);
        known->name = lower_case(name);
    }
    return known;
}

ClipLibraryPtr PcModel::lib_for(int class_index, int sub_type) {
    ClipLibraryPtr& known = _libraries[{class_index, sub_type}];
    if (known) {
        return known;
    }
    auto library = std::make_shared<ClipLibrary>();
    bool loading = false;
    for (const Motion& motion : MOTIONS) {
        std::vector<std::string_view> names = clips(class_index, motion.number, sub_type);
        size_t count = motion.number == ATTACK ? names.size() : std::min<size_t>(names.size(), 1);
        for (size_t i = 0; i < count; ++i) {
            loading |= _shelf.ask(clip_path(names[i])) == ModelShelf::LOADING;
            if (ClipPtr found = clip(names[i])) {
                library->add(motion.number == ATTACK ? format("att%02d", i + 1) : std::string(motion.name), found);
            }
        }
    }
    if (loading) {
        return nullptr;
    }
    known = std::move(library);
    return known;
}

bool PcModel::skill_clip_loads(uint32_t cls, const Value& an) {
    auto number = [&an](size_t i) { return int(as_integer(at(an, i))); };
    std::vector<std::string_view> names = clips(class_index(cls), number(0), number(1));
    return !names.empty() && _shelf.ask(clip_path(names.front())) == ModelShelf::LOADING;
}

std::string PcModel::skill_clip(AnimationPlayer* player, uint32_t cls, const Value& an) {
    if (!player || as_list(an).size() < 2) {
        return {};
    }
    int motion = int(as_integer(at(an, size_t(0)))), sub = int(as_integer(at(an, 1)));
    std::vector<std::string_view> names = clips(class_index(cls), motion, sub);
    if (names.empty()) {
        return {};
    }
    std::string name = format("sk_%d_%d", motion, sub);
    if (player->has(name)) {
        return name;
    }
    ClipPtr found = clip(names.front());
    ClipLibraryPtr library = player->library();
    if (!found || !library) {
        return {};
    }
    library->add(name, found);
    return name;
}

}  // namespace velkor
