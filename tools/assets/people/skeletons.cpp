/*
 * Builds the skeletons of the figures and ties loose cloth to the bones that swing. The table in
 * lines() is the source of those bones: add_cloth() makes joints from it, chains() passes on their
 * names, and hang() weighs the points of a shape against them. The weights that hang() writes are
 * joint numbers in moving_rig(), where the joints of the body come first. only_needed() then drops
 * the extra joints that carry nothing and renumbers the weights, so it has to come after all
 * binding.
 */
#include "assets/people/skeletons.h"

#include "assets/people/face.h"

namespace assets {
namespace {

// A line of joints, each of which is the end of the bone before it.
struct Line {
    Cloth cloth;
    std::string_view parent;
    std::vector<std::string> bones;
    std::vector<Vec3> at;  // one more
};

// Eight folds around the hips, down to the calves.
std::vector<Line> skirt() {
    // Degrees count from the front towards the left side, which has positive x.
    constexpr std::pair<const char*, float> FOLDS[] = {
        {"skirt_front", 0},  {"skirt_L_front", 45}, {"skirt_L_side", 90},  {"skirt_L_back", 135},
        {"skirt_back", 180}, {"skirt_R_back", 225}, {"skirt_R_side", 270}, {"skirt_R_front", 315}};
    std::vector<Line> lines;
    for (auto [name, degrees] : FOLDS) {
        Vec3 out{std::sin(radians(degrees)), 0, std::cos(radians(degrees))};
        // The folds stand on an ellipse, wider than deep: at height 5.2 the left one is at x = 2.1
        // and the front one at z = 1.75. Three heights make two bones.
        auto at = [&](float height, float wide, float deep) { return Vec3{out.x * wide, height, out.z * deep}; };
        lines.push_back({Cloth::SKIRT,
                         "Bip01_Pelvis",
                         {name, std::string(name) + "_low"},
                         {at(8, 1.5f, 1.1f), at(5.2f, 2.1f, 1.75f), at(2.4f, 2.5f, 2.2f)}});
    }
    return lines;
}

// Made once and kept for the whole run, so references and names taken from it stay valid. The
// order of the lines sets the order of the cloth joints in moving_rig().
const std::vector<Line>& lines() {
    static const std::vector<Line> all = [] {
        std::vector<Line> lines = skirt();
        std::vector<Line> others{{Cloth::CAPE, "Bip01_Spine2", {"cape_L"}, {{1.3f, 11.4f, -0.9f}, {2, 8, -1.7f}}},
                                 {Cloth::CAPE, "Bip01_Spine2", {"cape_back"}, {{0, 11.5f, -1.1f}, {0, 7.9f, -2}}},
                                 {Cloth::CAPE, "Bip01_Spine2", {"cape_R"}, {{-1.3f, 11.4f, -0.9f}, {-2, 8, -1.7f}}},
                                 {Cloth::SCARF,
                                  "Bip01_Spine2",
                                  {"scarf_L_1", "scarf_L_2", "scarf_L_3"},
                                  {{0.45f, 11.7f, -1.1f}, {0.7f, 9.9f, -1.8f}, {0.8f, 8, -2}, {0.8f, 6.1f, -2}}},
                                 {Cloth::SCARF,
                                  "Bip01_Spine2",
                                  {"scarf_R_1", "scarf_R_2"},
                                  {{-0.35f, 11.7f, -1.1f}, {-0.5f, 10, -1.8f}, {-0.6f, 8.2f, -2}}},
                                 {Cloth::SASH,
                                  "Bip01_Pelvis",
                                  {"sash_1", "sash_2"},
                                  {{1.3f, 8.3f, 1.1f}, {1.45f, 6.7f, 1.35f}, {1.5f, 5.1f, 1.4f}}},
                                 {Cloth::CHARM, "Bip01_Pelvis", {"charm"}, {{-1, 8.2f, 1.4f}, {-1.05f, 6.4f, 1.7f}}},
                                 {Cloth::PONYTAIL,
                                  "Bip01_Head",
                                  {"tail_1", "tail_2", "tail_3"},
                                  {{0, 15.3f, -2.2f}, {0, 14, -3.2f}, {0, 12.2f, -3.3f}, {0, 10.4f, -3}}},
                                 {Cloth::PIGTAILS,
                                  "Bip01_Head",
                                  {"tail_L_1", "tail_L_2"},
                                  {{2.2f, 14, -0.8f}, {2.9f, 12.3f, -0.8f}, {2.9f, 10.4f, -0.6f}}},
                                 {Cloth::PIGTAILS,
                                  "Bip01_Head",
                                  {"tail_R_1", "tail_R_2"},
                                  {{-2.2f, 14, -0.8f}, {-2.9f, 12.3f, -0.8f}, {-2.9f, 10.4f, -0.6f}}}};
        lines.insert(lines.end(), others.begin(), others.end());
        return lines;
    }();
    return all;
}

void add_slots(Rig& rig, const Body& body) {
    // In the middle of what a closed hand holds.
    rig.add_holder("slot_lhand", "Bip01_L_Hand", body.hand * Vec3{0.78f, -0.52f, 0});
    // Reads the joint that was just added, so nothing may be added between these lines. The right
    // hand then gets the same place with x reversed.
    Vec3 left = rig.joints.back().at;
    rig.add_holder("slot_rhand", "Bip01_R_Hand", {-left.x, left.y, left.z});
    rig.add_holder("board_slot", "root", {});
}

// Where things are put away, and where they and their edges point then.
void add_sheaths(Rig& rig) {
    auto add = [&](std::string name, std::string_view parent, Vec3 at, Vec3 ahead, Vec3 edge) {
        rig.add_sheath(std::move(name), parent, at, facing(ahead, edge));
    };
    // Clear of capes and hoods.
    constexpr float BACK = -2.3f;
    add("whal_slot", "Bip01_Spine2", {0, 10.4f, BACK}, {0.5f, 1, 0}, {0, 0, -1});
    add("stick_rslot", "Bip01_Spine2", {0.1f, 9.8f, BACK}, {-0.5f, 1, 0}, {0, 0, -1});
    add("r_gun_slot", "Bip01_R_Thigh", {-2.15f, 6.9f, 0.1f}, {-0.1f, -1, 0.15f}, {0, 0, -1});
    add("l_gun_slot", "Bip01_L_Thigh", {2.15f, 6.9f, 0.1f}, {0.1f, -1, 0.15f}, {0, 0, -1});
    add("gun_slot", "Bip01_Spine2", {0, 10, BACK}, {-0.6f, -1, 0}, {-1, 0.6f, 0});
    add("r_spear_slot", "Bip01_Spine2", {-0.9f, 9.6f, BACK}, {0.2f, 1, 0}, {0, 0, -1});
    add("l_spear_slot", "Bip01_Spine2", {0.9f, 9.6f, BACK}, {-0.2f, 1, 0}, {0, 0, -1});
    add("side_slot", "Bip01_Pelvis", {2.2f, 8.6f, 1.1f}, {0.12f, -0.55f, -1}, {0, -1, 0.55f});
    add("kunai_slot", "Bip01_Pelvis", {1, 8.7f, -1.95f}, {-1, -0.3f, 0}, {0.3f, -1, 0});
    add("whip_slot", "Bip01_Pelvis", {-2.1f, 8.2f, 0}, {0, -1, 0}, {0, 0, -1});
    add("box_slot", "Bip01_Spine2", {0, 9.8f, BACK}, {0, 1, 0}, {0, 0, -1});
    // Lies 0.2 further back than the other things at BACK.
    add("hammer_slot", "Bip01_Spine2", {0.4f, 8.9f, BACK - 0.2f}, {-1, 0.62f, 0}, {0.62f, 1, 0});
    add("shield_slot", "Bip01_Spine2", {-0.6f, 9.6f, BACK}, {0.4f, 1, 0}, {-1, 0.4f, 0});
    add("umbrella_slot", "Bip01_Spine2", {0.5f, 9.6f, BACK}, {0, 1, 0}, {0, 0, -1});
    add("tc_stick_slot", "Bip01_Pelvis", {2.5f, 6.8f, -1.5f}, {0.1f, -1, -0.35f}, {0, -0.35f, 1});
}

void add_eyes(Rig& rig) {
    rig.add("eye_L", "Bip01_Head", {EYE.x, EYE.y, 1.8f});
    rig.add("eye_R", "Bip01_Head", {-EYE.x, EYE.y, 1.8f});
}

void add_cloth(Rig& rig) {
    for (const Line& line : lines()) {
        // The first bone hangs from the body and each later one from the bone before it, so a line
        // has to list them from the top down.
        std::string_view parent = line.parent;
        for (size_t i = 0; i < line.bones.size(); ++i) {
            rig.add(line.bones[i], parent, line.at[i], line.at[i + 1]);
            parent = line.bones[i];
        }
    }
}

// The body comes first, so its joints keep their numbers here. Slots follow before the weapon,
// because wpn_lhand is placed at slot_lhand; the string hangs from wpn_lhand and moves along with
// it.
Rig make_moving_rig(const Body& body) {
    Rig rig = body.bones;
    add_slots(rig, body);
    rig.add_sheath("wpn_lhand", "slot_lhand", rig.place("slot_lhand"), {});
    rig.add_holder("wpn_string", "wpn_lhand", rig.place("slot_lhand") + Vec3{0, BOW_STRING, 0});
    add_eyes(rig);
    add_cloth(rig);
    return rig;
}

// Distance to the nearest point of a stretch, not of the endless line. With a stretch from (0, 0,
// 0) to (0, 2, 0), the point (1, 3, 0) gives 1.5, clamped to 1, so it measures to the end: about
// 1.41. The two ends must differ, as their squared length is the divisor.
float far_from(Vec3 p, Vec3 from, Vec3 to) {
    Vec3 way = to - from;
    return distance(p, from + way * std::clamp(dot(p - from, way) / dot(way, way), 0.f, 1.f));
}

}  // namespace

// At rest a thing points along z with its edge along -y. The first turn brings z to ahead, the
// second rolls around ahead until the edge fits. For ahead (0, 0, 1) and edge (1, 0, 0) the first
// does nothing and the second rolls by 90 degrees. Neither vector may be zero, and they may not be
// parallel, or nothing is left of the edge to normalize.
Quat facing(Vec3 ahead, Vec3 edge) {
    ahead = normalized(ahead);
    Quat first = Quat::between({0, 0, 1}, ahead);
    Vec3 now = Placement::turned(first).direction({0, -1, 0});
    // Drops the part of the edge that lies along ahead, as rolling can't change it. The rest is as
    // near to the wish as possible.
    edge = normalized(edge - ahead * dot(edge, ahead));
    return Quat::around(ahead, std::atan2(dot(cross(now, edge), ahead), dot(now, edge))) * first;
}

const std::vector<Chain>& chains() {
    static const std::vector<Chain> all = [] {
        std::vector<Chain> chains;
        for (const Line& line : lines()) {
            chains.push_back({line.cloth, line.bones});
        }
        return chains;
    }();
    return all;
}

// Has neither eyes nor cloth nor the joints of the weapon, but alone gets the sheaths.
Rig host_rig(const Body& body) {
    Rig rig = body.bones;
    add_slots(rig, body);
    add_sheaths(rig);
    return rig;
}

// One rig for women and one for men, each made from the first such body that asks. Later bodies
// get the same one, so all of a kind have to share their skeleton.
const Rig& moving_rig(const Body& body) {
    if (body.woman()) {
        static const Rig woman = make_moving_rig(body);
        return woman;
    }
    static const Rig man = make_moving_rig(body);
    return man;
}

Rig only_needed(const Body& body, Shape& shape) {
    const Rig& all = moving_rig(body);
    size_t own = body.bones.joints.size();
    std::vector<bool> needed(all.joints.size());
    for (const Point& point : shape.points) {
        for (size_t i = 0; i < 4; ++i) {
            // Climbs from each bone that carries weight to the body, marking all on the way: a
            // point on skirt_front_low also needs skirt_front. Binds without weight are passed
            // over.
            for (int bone = point.weights.binds[i]; point.weights.weights[i] > 0 && bone >= int(own);) {
                needed[size_t(bone)] = true;
                bone = all.joints[size_t(bone)].parent;
            }
        }
    }
    Rig rig = body.bones;
    std::vector<uint8_t> numbers(all.joints.size());
    for (size_t i = 0; i < all.joints.size(); ++i) {
        // Body joints keep their numbers. The others get the next free one if needed, or else 0,
        // which only binds without weight can refer to.
        numbers[i] = uint8_t(i < own ? i : 0);
        if (needed[i]) {
            Joint joint = all.joints[i];
            // Works because parents stand before their children, so the new number of the parent
            // is known by now. With 30 body joints, needed joints 40 and 41 become 30 and 31.
            joint.parent = numbers[size_t(joint.parent)];
            numbers[i] = uint8_t(rig.joints.size());
            rig.joints.push_back(joint);
        }
    }
    for (Point& point : shape.points) {
        // From here on the weights fit the returned rig and no longer moving_rig(), so a second
        // call on the same shape would misread them.
        for (uint8_t& bind : point.weights.binds) {
            bind = numbers[bind];
        }
    }
    return rig;
}

void hang(Shape& shape, const Body& body, Cloth cloth) {
    struct Pull {
        uint8_t bone;
        Vec3 from, to;
    };
    std::vector<Pull> pulls;
    const Rig& rig = moving_rig(body);
    for (const Line& line : lines()) {
        if (line.cloth == cloth) {
            // The body holds what lies above.
            pulls.push_back({uint8_t(rig.at(line.parent)), line.at[0] * 1.6f - line.at[1] * 0.6f, line.at[0]});
            for (size_t i = 0; i < line.bones.size(); ++i) {
                // The first bone pulls only from a fifth of its length on, at 7.44 for the skirt,
                // which leaves a soft passage from body to cloth.
                Vec3 from = i == 0 ? mix(line.at[0], line.at[1], 0.2f) : line.at[i];
                pulls.push_back({uint8_t(rig.at(line.bones[i])), from, line.at[i + 1]});
            }
        }
    }
    for (Point& point : shape.points) {
        std::vector<std::pair<float, uint8_t>> shares;
        for (const Pull& pull : pulls) {
            // The added 0.15 keeps the share finite for a point right on a bone. The fourth power
            // makes near bones win clearly: at twice this sum the share is a sixteenth.
            float far = far_from(point.at, pull.from, pull.to) + 0.15f;
            shares.emplace_back(1 / (far * far * far * far), pull.bone);
        }
        // A point has room for four binds, so only the strongest stay. The same body bone can be
        // among them more than once, since each line brings its own pull; its shares then simply
        // add up.
        std::partial_sort(shares.begin(), shares.begin() + std::min<long>(4, long(shares.size())), shares.end(),
                          std::greater<>());
        shares.resize(std::min<size_t>(4, shares.size()));
        float sum = 0;
        for (auto [share, bone] : shares) {
            sum += share;
        }
        // Throws away earlier weights, so anything bound otherwise has to be added to the shape
        // afterwards. Dividing by the sum of the kept shares makes the new ones total 1.
        point.weights = {};
        for (size_t i = 0; i < shares.size(); ++i) {
            point.weights.binds[i] = shares[i].second;
            point.weights.weights[i] = shares[i].first / sum;
        }
    }
}

}  // namespace assets
