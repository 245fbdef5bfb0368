// Everything that grows around the village.
#include "assets/maps/plants.h"
#include "assets/maps/trees.h"
#include "assets/maps/village.h"

namespace maps {
namespace {

// All draws come from the one `_dice`, so one draw more or less in any step changes what the later
// steps get from it.
class Gardener {
public:
    Gardener(Scenery& village, const VillagePlan& plan) : _village(village), _plan(plan), _dice("gardener") {}

    // The kinds are made first because `plant_rim` already picks from `_round`, `_tall` and
    // `_bushes`. After that the order decides who gets the ground: trees and bushes block their
    // footing, and `is_free` turns down blocked places for whatever comes later. Meadows come last
    // and so grow around the trunks.
    void run() {
        _round = {_village.add_kind("round_1", round_tree(_dice)), _village.add_kind("round_2", round_tree(_dice))};
        _tall = {_village.add_kind("tall", tall_tree(_dice))};
        _bushes = {_village.add_kind("bush_1", bush(_dice)), _village.add_kind("hibiscus", hibiscus(_dice))};
        plant_rim();
        plant_village();
        plant_grove();
        plant_trees();
        plant_bushes();
        plant_meadows();
    }

private:
    // Paths and water count from their edges, the square from its middle: with a room of 14
    // nothing stands within 80 + 8 + 14 = 102 of it. The footing is asked about the point alone,
    // without `room`.
    bool is_free(Vec2 at, float room) const {
        return _plan.off_paths(at) > room && _plan.off_water(at) > room &&
               length(at) > VillagePlan::SQUARE + 8 + room && !_plan.is_taken(at, room + 8) &&
               !_village.footing.blocked(at);
    }

    // Leaves the footing alone, so a caller whose plant should stand in the way has to block it.
    void plant(int kind, Vec2 at, float small, float large) {
        _village.plant(kind, at, _dice.real(0, 360), _dice.real(small, large));
    }

    // Who walks to the north of a tree has it between the camera and himself, as long as nobody turns the camera.
    bool hides_a_path(Vec2 at) const {
        // Three samples stand for the whole strip behind the tree. A tree at (0, 120) is turned
        // down because 45 to the north lies (0, 75), within the square of 80.
        return std::ranges::any_of(std::array{16.f, 30.f, 45.f}, [&](float north) {
            Vec2 behind = at - Vec2{0, north};
            return _plan.off_paths(behind) < 5 || length(behind) < VillagePlan::SQUARE;
        });
    }

    // May plant nothing at all, so the loops that call it count tries, not trees.
    void plant_tree(const std::vector<int>& kinds, Vec2 at) {
        if (hides_a_path(at)) {
            return;
        }
        plant(_dice.pick(kinds), at, 0.8f, 1.25f);
        _village.footing.block(at, 4);
    }

    // Crowns without trunks, as a wooded slope shows them from afar.
    void plant_rim() {
        // Collects the farthest crowns into a single shape, which is built once at the end.
        Shape wood;
        const Paint leaves[] = {{"#47784a"_color, "#a9c25e"_color},
                                {"#3d6b4b"_color, "#8fb45c"_color},
                                {"#5a7f48"_color, "#c3c766"_color},
                                {"#8f5a3c"_color, "#e2a45c"_color}};
        constexpr float APART = 32, SEEN_CLOSE = 1150;
        std::vector<int> edge{_village.add_kind("edge_1", edge_tree(_dice), false),
                              _village.add_kind("edge_2", edge_tree(_dice), false)};
        for (float y = -1270; y < 1270; y += APART) {
            for (float x = -1270; x < 1270; x += APART) {
                // The shift of at most 14.4 breaks up the grid but is less than half of `APART`,
                // so neighbours never fall together.
                Vec2 at = Vec2{x, y} + _dice.in_circle(APART * 0.45f);
                // The larger coordinate, so the bands below are squares around the middle, not
                // circles.
                float far = std::max(std::abs(at.x), std::abs(at.y));
                // `beyond` may answer roughly when the river is more than 60 away; that does no
                // harm, as only values below 4 matter here.
                if (_plan.rim(at) < 12 || far > 1225 || _plan.off_paths(at) < 30 || _plan.river.beyond(at, 60) < 4 ||
                    distance(at, VillagePlan::GATE) < 82) {
                    continue;
                }
                // Around the gate one walks right up to them.
                if (distance(at, VillagePlan::GATE) < 210) {
                    plant(_dice.pick(_dice.chance(0.6f) ? _round : _tall), at, 0.85f, 1.25f);
                    for (int i = 0; i < 2; ++i) {
                        plant(_dice.pick(_bushes), at + _dice.in_circle(APART * 0.7f), 1.1f, 1.9f);
                    }
                    continue;
                }
                // Three bands, by how close one gets: full trees near the gate, edge trees up to
                // 1150, and from there to 1225 nothing but crowns.
                if (far < SEEN_CLOSE) {
                    plant(_dice.pick(edge), at, 0.8f, 1.25f);
                    continue;
                }
                float size = _dice.real(20, 29);
                // Without a trunk the crown has to be lifted by itself: one of size 20 sits 11 to
                // 18 above the land.
                Shape crown =
                    bunch(_dice, size, size * 0.75f, 4).move(_plan.land.place(at, size * _dice.real(0.55f, 0.9f)));
                float tone = _dice.real(0.1f, 0.5f);
                for (Point& point : crown.points) {
                    // One shift for the whole crown, so that neighbours of the same paint still
                    // differ.
                    point.tone += tone;
                }
                // About one crown in forty gets the last, reddish paint; the others draw from
                // those before it.
                wood.add(crown.paint(leaves[_dice.chance(0.025f) ? 3 : _dice.integer(0, 2)]));
            }
        }
        _village.build_far(wood);
    }

    void plant_trees() {
        for (int i = 0; i < 900; ++i) {
            Vec2 at{_dice.real(-1060, 1060), _dice.real(-1060, 1060)};
            // They stand in groups, fewer on the meadow.
            float dense = smooth_step(-0.1f, 0.35f, noise(at / 190, 21)) * (at.x > 440 ? 0.22f : 0.8f);
            if (length(at) > 250 && _dice.chance(dense) && is_free(at, 14)) {
                // A second noise picks the kind, so that trees of a kind stand together instead of
                // mixing evenly.
                plant_tree(noise(at / 150, 22) > 0.1f ? _tall : _round, at);
            }
        }
    }

    // A light grove on the meadow, with stumps to sit on, and palms where people live.
    void plant_grove() {
        std::vector<int> fresh{_village.add_kind("grove_1", grove_tree(_dice)),
                               _village.add_kind("grove_2", grove_tree(_dice))};
        int old = _village.add_kind("stump", stump(_dice));
        for (int i = 0; i < 110; ++i) {
            Vec2 at = VillagePlan::GROVE + _dice.in_circle(135);
            // `is_free` asks `is_taken` with only 9 + 8 = 17, so the wider 22 needs a question of
            // its own.
            if (is_free(at, 9) && !_plan.is_taken(at, 22)) {
                // Every fourth try is a stump, at most 28 of the 110. Stumps go through
                // `plant_tree` too and block their footing.
                i % 4 ? plant_tree(fresh, at) : plant_tree({old}, at);
            }
        }
    }

    void plant_village() {
        std::vector<int> palms{_village.add_kind("palm_1", palm(_dice)), _village.add_kind("palm_2", palm(_dice))};
        std::vector<int> bananas{_village.add_kind("banana", banana(_dice))},
            canes{_village.add_kind("bamboo", bamboo(_dice))};
        // Behind the houses, where they don't stand between people and those who look at them.
        for (int i = 0; i < 150; ++i) {
            float angle = _dice.real(0, TAU), far = _dice.real(215, 400);
            Vec2 at = Vec2{std::sin(angle), std::cos(angle)} * far;
            // Since `is_free` looks at the footing of one point only, two more points, about 12.7
            // away on a diagonal, keep the plant from crowding something blocked beside it.
            if (noise(at / 60, 25) > -0.15f && is_free(at, 26) && is_free(at + Vec2{9, 9}, 1) &&
                is_free(at - Vec2{9, 9}, 1)) {
                int what = _dice.integer(0, 9);
                // 0 to 3 gives bananas, 4 to 7 palms, and the rest bamboo.
                plant_tree(what < 4 ? bananas : what < 8 ? palms : canes, at);
            }
        }
    }

    void plant_bushes() {
        for (int i = 0; i < 700; ++i) {
            Vec2 at{_dice.real(-1040, 1040), _dice.real(-1040, 1040)};
            if (length(at) > 210 && _dice.chance(smooth_step(-0.2f, 0.4f, noise(at / 110, 23))) && is_free(at, 7)) {
                // Planted without asking `hides_a_path`, unlike trees, so bushes may stand south
                // of a path.
                plant(_dice.pick(_bushes), at, 0.6f, 1.2f);
                _village.footing.block(at, 5);
            }
        }
    }

    // Where one of these numbers says so, one plant on each piece of land of this size.
    void sow(int kind, float apart, float small, float large, const std::function<float(Vec2)>& likely) {
        // `likely` may leave the range from 0 to 1; below 0 means never, above 1 always. The shift
        // of 0.6 of a step lets neighbours cross, which hides the grid. Halving `apart` makes four
        // times as many tries.
        for (float y = -1050; y < 1050; y += apart) {
            for (float x = -1050; x < 1050; x += apart) {
                Vec2 at = Vec2{x, y} + _dice.in_circle(apart * 0.6f);
                if (_dice.chance(likely(at)) && is_free(at, 2)) {
                    plant(kind, at, small, large);
                }
            }
        }
    }

    void plant_meadows() {
        constexpr float PATCH = 5.5f;
        // The 0.2 keeps thin grass where the noise is low, and there a `bare` of 0.2 is enough to
        // remove it.
        sow(_village.add_meadow("grass", tuft(_dice)), 15, 0.8f, 1.5f,
            [&](Vec2 at) { return 0.2f + smooth_step(-0.2f, 0.3f, noise(at / 60, 24)) - _plan.bare(at); });
        // Counted twice, a `bare` of 0.5 already rules out tall grass in the middle of a drift.
        sow(_village.add_meadow("tall_grass", tall_grass(_dice, PATCH)), 8, 0.8f, 1.25f,
            [&](Vec2 at) { return _plan.drift(at) - 2 * _plan.bare(at); });
        sow(_village.add_meadow("clover", clover(_dice, PATCH)), 9, 0.9f, 1.3f,
            [&](Vec2 at) { return _plan.clover(at) - 2 * _plan.bare(at); });
        const Paint heart{"#d9902f"_color, "#ffd75e"_color};
        const Paint petals[] = {
            {"#e8dcc4"_color, "#fffaf0"_color}, {"#e07a3c"_color, "#ffc06a"_color}, {"#b67fc4"_color, "#ecc8f0"_color}};
        for (uint32_t color = 0; color < 3; ++color) {
            int kind = _village.add_meadow("flowers", flowers(_dice, petals[color], heart));
            for (int i = 0; i < 1500; ++i) {
                Vec2 at{_dice.real(-1000, 1000), _dice.real(-1000, 1000)};
                // Each colour has its own noise, so the patches of the three lie in different
                // places and may overlap.
                if (noise(at / 75, 30 + color) > 0.28f && is_free(at, 3)) {
                    plant(kind, at, 0.8f, 1.3f);
                }
            }
        }
    }

    Scenery& _village;
    const VillagePlan& _plan;
    Dice _dice;
    std::vector<int> _round, _tall, _bushes;
};

}  // namespace

// Whatever trees must keep clear of has to block its footing in `village` before this call.
void add_trees(Scenery& village, const VillagePlan& plan) { Gardener(village, plan).run(); }

}  // namespace maps
