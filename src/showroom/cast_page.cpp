/*
 * Lines up figures in two rows and shows them together in one motion and one graphics tier. A
 * derived page reserves places with add_place() and hands over one model for each through
 * arrived(), which counts _waiting down to zero. The animation players gathered there follow later
 * calls of show(), and update() starts clips again that have ended. ClassesPage asks each frame
 * which looks are ready, while CreaturesPage starts one coroutine per creature.
 */
#include "showroom/cast_page.h"

#include "engine/base/text.h"
#include "engine/files/tables.h"
#include "engine/scene/label_node.h"
#include "engine/scene/stage.h"
#include "models/pc_model.h"
#include "showroom/outfits.h"

namespace showroom {
namespace {

constexpr int CLASSES = 20;

struct Motion {
    const char* title;
    const char* clip;
};
constexpr Motion MOTIONS[] = {{"ยืน", "stay"},    {"เดิน", "walk"},   {"วิ่ง", "run"},
                              {"โจมตี", "att01"}, {"โดนตี", "shock"}, {"ล้ม", "die"}};

// Hidden meshes don't count, so they can't push the name plate up. The result is 0 without visible
// meshes.
float height_of(const Node3D& model) {
    float height = 0;
    for (const MeshNode* mesh : model.all<MeshNode>()) {
        height = mesh->visible() ? std::max(height, mesh->box().high.y) : height;
    }
    return height;
}

// Remainders mix the looks so that neighbours differ. Index 13 gives cls 0x2000, hair 1, face 0 (6
// % 3), HAIR[3] and festival clothes.
Look look_of_class(int index) {
    constexpr int HAIR[] = {0, 0x2d49, 0x56a6, 0x7e8b, 0x1ce8};
    Look look{.cls = 1u << index, .hair = index % 4, .face = index / 2 % 3, .hc = HAIR[index % 5]};
    wear(look, index < CLASSES / 2 ? Clothes::TRAVEL : Clothes::FESTIVAL);
    look.puton[Slot::RIGHT_HAND] = weapon_for(look.cls);
    return look;
}

}  // namespace

// ---- both

CastPage::CastPage() {
    add_ground();
    for (const Motion& motion : MOTIONS) {
        add_view(motion.title, [this, clip = motion.clip] { show(2, clip); });
    }
    add_view("สวยสุด", [this] { show(3, "stay"); });
    show(2, "stay");
    set_updating(true);
}

Node3D& CastPage::add_place(Vec3 position) {
    auto& place = _world.add<Node3D>();
    place.set_position(position);
    _places.push_back(&place);
    ++_waiting;
    return place;
}

// Counts down for a null model too, so that a missing one can't keep the page from being complete.
// Its plate then hangs at height 3, above an empty place.
void CastPage::arrived(Node3D& place, Own<Node3D> model, std::string_view name) {
    --_waiting;
    auto& plate = place.add<LabelNode>(default_font(), std::string(name));
    plate.set_look({.size = 32, .unit = 0.045f, .color = "#fff3d2"_color, .outline = 8});
    plate.set_position({0, (model ? height_of(*model) : 0) + 3, 0});
    if (!model) {
        lacks(name);
        return;
    }
    if (auto* player = model->first<AnimationPlayer>()) {
        _players.push_back(player);
        play(*player);
        // So that they don't march.
        player->advance(double(_players.size()) * 0.37);
    }
    // Moving empties `model`, so its height and its player are taken before. light() comes last
    // because it has to find the model under the place.
    place.add(std::move(model));
    light(place);
}

void CastPage::light(Node3D& place) const {
    Gfx::lit_model(place, _tier == 3);
    Gfx::blob(place, 5, _tier == 3);
}

// Places that are still empty are lit as well; arrived() lights them again with the tier and clip
// kept here.
void CastPage::show(int tier, std::string_view clip) {
    _tier = tier;
    _clip = clip;
    set_tier(tier);
    std::ranges::for_each(_places, [this](Node3D* place) { light(*place); });
    std::ranges::for_each(_players, [this](AnimationPlayer* player) { play(*player); });
}

// The part after || runs only when the first play() gives false, so a figure that lacks the clip
// stands instead.
void CastPage::play(AnimationPlayer& player) const { player.play(_clip, 0.15) || player.play("stay", 0.15); }

void CastPage::update(double) {
    for (AnimationPlayer* player : _players) {
        if (!player->playing()) {
            play(*player);
        }
    }
}

std::string CastPage::report() const {
    return ScenePage::report() + " for " + std::to_string(_players.size()) + " figures on their ground";
}

// ---- players

ClassesPage::ClassesPage() {
    // Ten in a row, 12 apart, reach from x = -54 to 54. The second row is shifted by 6, into the
    // gaps of the first.
    constexpr int IN_ROW = CLASSES / 2;
    for (int i = 0; i < CLASSES; ++i) {
        float x = (float(i % IN_ROW) - float(IN_ROW - 1) / 2) * 12;
        _undressed.push_back(
            {&add_place({x + (i < IN_ROW ? 0.f : 6.f), 0, i < IN_ROW ? 0.f : -40.f}), look_of_class(i)});
    }
    look_at({{3, 6, -12}, 150, 0, 20, 25});
}

// Returning true drops the student from the list, so arrived() is called once for each place.
// build() waits until ready() agrees.
void ClassesPage::update(double seconds) {
    std::erase_if(_undressed, [this](const Student& student) {
        if (!pc_model().ready(student.look)) {
            return false;
        }
        int index = PcModel::class_index(student.look.cls);
        arrived(*student.place, pc_model().build(student.look), format("%d %s", index, PcModel::sex_of(index)));
        return true;
    });
    CastPage::update(seconds);
}

// ---- all others

CreaturesPage::CreaturesPage(std::string_view kind) {
    std::vector<const Value*> creatures;
    for (const auto& [key, creature] : tables().record("data/crows.json")) {
        if (text(creature, "t") == kind) {
            creatures.push_back(&creature);
        }
    }
    // Rounded up, so the front row gets the odd one: 7 creatures stand as 4 and 3. Without
    // creatures this is 0, but then the loop with its remainder never runs.
    size_t in_row = (creatures.size() + 1) / 2;
    for (size_t i = 0; i < creatures.size(); ++i) {
        bool behind = i >= in_row;
        float x = (float(i % in_row) - float(in_row - 1) / 2) * 19 + (behind ? 9.5f : 0.f);
        Node3D& place = add_place({x, 0, behind ? -42.f : 0.f});
        const Value& creature = *creatures[i];
        life.start(fetch(&place, std::string(text(creature, "g")), std::string(text(creature, "n"))));
    }
    // One of the monsters is a giant.
    look_at({{4, kind == "mob" ? 17.f : 8.f, -14}, float(in_row) * 10 + 110, 0, 20, 25});
}

// Takes the strings by value, because the coroutine may go on after the constructor's temporaries
// are gone.
Task<> CreaturesPage::fetch(Node3D* place, std::string file, std::string name) {
    std::shared_ptr<const Model> model = co_await load_model("data/crow/" + file);
    arrived(*place, model ? model->instantiate() : nullptr, name);
}

}  // namespace showroom
