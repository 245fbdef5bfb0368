// The space in and around a body, in little cubes. Each cube inside belongs to the bone that is nearest on the way
// through the body; then neighbours share what they have, which makes joints soft.
#include "assets/kit/blends.h"
#include "assets/kit/rig.h"
#include "assets/kit/workshop.h"

#include <queue>

namespace assets {
namespace {

float far_from_line(Vec3 p, Vec3 from, Vec3 to) {
    Vec3 way = to - from;
    // Held within the two ends, so beyond them the distance is that to the end itself. The lower
    // limit lets both ends coincide.
    float along = std::clamp(dot(p - from, way) / std::max(dot(way, way), 1e-9f), 0.f, 1.f);
    return distance(p, from + way * along);
}

// Smaller than all that it may be compared with.
void keep_strongest(BoneWeights& weights, uint8_t bone, float weight) {
    // Looks for the weakest of the four places and replaces it only with something stronger: with
    // 0.5, 0.3, 0.1 and 0.2, a new 0.15 takes the third place and a new 0.05 is dropped.
    size_t weakest = 0;
    for (size_t i = 1; i < 4; ++i) {
        weakest = weights.weights[i] < weights.weights[weakest] ? i : weakest;
    }
    if (weight > weights.weights[weakest]) {
        weights.weights[weakest] = weight;
        weights.binds[weakest] = bone;
    }
}

void normalize(BoneWeights& weights) {
    float sum = weights.weights[0] + weights.weights[1] + weights.weights[2] + weights.weights[3];
    for (float& weight : weights.weights) {
        // Cubes that no bone reaches have a sum of zero and keep zeros.
        weight = sum > 0 ? weight / sum : 0;
    }
}

}  // namespace

// A grid of cubes filled in four steps, each using the one before: which cubes lie inside, which
// bone owns each, how the weights blend between owners, and which cube of the body is nearest to
// every other. Afterwards at needs only the weights and the nearest cubes.
struct Flesh::Field {
    static constexpr int MARGIN = 3;  // cubes around the body

    Field(const Rig& rig, const Shape& body, const Options& options) {
        Vec3 size = body.box().size();
        // Without a given size, the longest side of the body gets 60 cubes.
        cell = options.cell > 0 ? options.cell : std::max({size.x, size.y, size.z}) / 60;
        low = body.box().low - Vec3{cell, cell, cell} * float(MARGIN);
        for (size_t i = 0; i < 3; ++i) {
            float along[] = {size.x, size.y, size.z};
            // One more than the gaps between middles: a side of 1 with cells of 0.25 gives 4 + 6 +
            // 1 = 11.
            count[i] = int(std::ceil(along[i] / cell)) + 2 * MARGIN + 1;
        }
        find_inside(body);
        find_owners(rig);
        share(rig, options);
        find_nearest();
    }

    // x runs fastest, then y, then z; place undoes this. find_inside relies on it when it treats
    // each run of count[0] cubes as a row.
    int number(int x, int y, int z) const { return (z * count[1] + y) * count[0] + x; }
    std::array<int, 3> place(int number) const {
        return {number % count[0], number / count[0] % count[1], number / count[0] / count[1]};
    }
    Vec3 middle(int number) const {
        auto [x, y, z] = place(number);
        // low is the middle of the first cube, not its outer corner.
        return low + Vec3{float(x), float(y), float(z)} * cell;
    }

    // Visits the cubes around one, without itself and without leaving the grid. With most_steps 1
    // these are the six that share a side, with 3 all 26 that touch it. Visitors also get the
    // distance between the middles in cubes: 1, about 1.41 or about 1.73.
    template <class Visit>
    void neighbours(int cube, int most_steps, Visit&& visit) const {
        auto [x, y, z] = place(cube);
        for (int i = 0; i < 27; ++i) {
            int dx = i % 3 - 1, dy = i / 3 % 3 - 1, dz = i / 9 - 1, steps = std::abs(dx) + std::abs(dy) + std::abs(dz);
            bool there = x + dx >= 0 && x + dx < count[0] && y + dy >= 0 && y + dy < count[1] && z + dz >= 0 &&
                         z + dz < count[2];
            if (there && steps > 0 && steps <= most_steps) {
                visit(number(x + dx, y + dy, z + dz), std::sqrt(float(steps)));
            }
        }
    }

    // Where a row of cubes goes into the body (1) or out of it (-1).
    struct Crossing {
        float x;
        int way;
    };
    using Rows = std::vector<std::vector<Crossing>>;

    // Runs a line along x through each row and notes where it meets the surface. A cube is inside
    // if more ways in than out lie before it, so the parts of a body may overlap: with ways in at
    // 2 and 4 and ways out at 6 and 9, a cube at 7 still has a depth of 1.
    void find_inside(const Shape& body) {
        Rows rows(size_t(count[1]) * size_t(count[2]));
        for (const Face& face : body.faces) {
            for (int i = 1; i + 1 < face.size(); ++i) {
                cross_rows(rows, corner(body, face, 0), corner(body, face, i), corner(body, face, i + 1));
            }
        }
        inside.resize(rows.size() * size_t(count[0]));
        for (size_t row = 0; row < rows.size(); ++row) {
            for (int x = 0; x < count[0]; ++x) {
                int depth = 0;
                for (const Crossing& crossing : rows[row]) {
                    depth += crossing.x < float(x) ? crossing.way : 0;
                }
                inside[row * size_t(count[0]) + size_t(x)] = depth > 0;
            }
        }
    }

    void cross_rows(Rows& rows, Vec3 a, Vec3 b, Vec3 c) const {
        Vec3 normal = cross(b - a, c - a), from = lower(a, lower(b, c)), to = upper(a, upper(b, c));
        auto side = [](Vec3 s, Vec3 t, Vec2 p) { return cross(Vec2{t.y, t.z} - Vec2{s.y, s.z}, p - Vec2{s.y, s.z}); };
        // The upper end needs no limit, as the grid reaches MARGIN cubes beyond the body's box.
        for (int z = std::max(0, int(std::ceil(from.z))); z <= int(to.z); ++z) {
            for (int y = std::max(0, int(std::ceil(from.y))); y <= int(to.y); ++y) {
                Vec2 p{float(y), float(z)};
                float u = side(a, b, p), v = side(b, c, p), w = side(c, a, p);
                // Seen along x, the row hits the triangle if it lies on the same side of all three
                // edges. Either sign will do, since the triangle may face both ways.
                if ((u > 0 && v > 0 && w > 0) || (u < 0 && v < 0 && w < 0)) {
                    // Solves the plane of the triangle for x. A triangle seen edge-on would have a
                    // normal.x of zero, but it has no area here and fails the test above.
                    float x = a.x - ((p.x - a.y) * normal.y + (p.y - a.z) * normal.z) / normal.x;
                    // A surface that faces towards lower x is where the row enters, so the faces
                    // of the body must look outwards.
                    rows[size_t(z * count[1] + y)].push_back({x, normal.x < 0 ? 1 : -1});
                }
            }
        }
    }

    // In cubes. A hair beside the whole numbers, so that no row runs exactly along an edge.
    Vec3 corner(const Shape& body, const Face& face, int i) const {
        return (body.points[size_t(face.point(i))].at - low) / cell + Vec3{0, 0.00137f, 0.00273f};
    }

    // Spreads from all bones at once through the cubes inside, always going on from the shortest
    // way so far. Distance thus counts through the body: a hand that rests beside a thigh does not
    // take cubes from it across the gap, provided an empty cube lies between them.
    void find_owners(const Rig& rig) {
        owner.assign(inside.size(), -1);
        std::vector<float> way(inside.size(), 1e9f);
        using Step = std::tuple<float, int, int>;  // how far, cube, bone
        std::priority_queue<Step, std::vector<Step>, std::greater<>> waiting;
        for (size_t bone = 0; bone < rig.joints.size(); ++bone) {
            const Joint& joint = rig.joints[bone];
            // Joints that do not bend own no cubes and are passed over as children too.
            if (!joint.bends) {
                continue;
            }
            bool alone = true;
            for (const Joint& child : rig.joints) {
                if (child.parent == int(bone) && child.bends) {
                    // A joint with several bending children has a bone to each of them, all under
                    // its own number.
                    start(joint.at, child.at, int(bone), waiting);
                    alone = false;
                }
            }
            if (alone) {
                start(joint.at, joint.tip, int(bone), waiting);
            }
        }
        while (!waiting.empty()) {
            auto [far, cube, bone] = waiting.top();
            waiting.pop();
            // A cube may wait in the queue several times. The shortest way comes out first, and
            // the later ones end here.
            if (far >= way[size_t(cube)]) {
                continue;
            }
            way[size_t(cube)] = far;
            owner[size_t(cube)] = bone;
            neighbours(cube, 3, [&](int next, float step) {
                if (inside[size_t(next)] && far + step < way[size_t(next)]) {
                    waiting.emplace(far + step, next, bone);
                }
            });
        }
    }

    // From all cubes around a bone. Those outside count too when the bone leaves the body, but lead nowhere.
    template <class Queue>
    void start(Vec3 from, Vec3 to, int bone, Queue& waiting) const {
        Box box;
        box.add(from);
        box.add(to);
        Vec3 first = (box.low - low) / cell, last = (box.high - low) / cell;
        // A bone may reach beyond the grid, but the cubes looked at may not.
        auto clamp = [&](float at, size_t axis) { return std::clamp(int(at), 0, count[axis] - 1); };
        for (int z = clamp(first.z - 2, 2); z <= clamp(last.z + 2, 2); ++z) {
            for (int y = clamp(first.y - 2, 1); y <= clamp(last.y + 2, 1); ++y) {
                for (int x = clamp(first.x - 2, 0); x <= clamp(last.x + 2, 0); ++x) {
                    int cube = number(x, y, z);
                    // Starts with the distance from the bone instead of zero, so that between two
                    // close bones the nearer one wins.
                    float far = far_from_line(middle(cube), from, to) / cell;
                    if (inside[size_t(cube)] && far < 2) {
                        waiting.emplace(far, cube, bone);
                    }
                }
            }
        }
    }

    // What a cube of the body gives to and takes from those that touch it.
    struct Exchange {
        int cube = 0;
        // Six are enough, because exchanges asks only for neighbours that share a side.
        std::array<int, 6> with{};  // numbers in the list of exchanges
        int count = 0;
        float strength = 1;
    };

    std::vector<Exchange> exchanges(const Options& options) const {
        std::vector<Exchange> result;
        std::vector<int> numbers(inside.size(), -1);
        for (int cube = 0; cube < int(inside.size()); ++cube) {
            if (owner[size_t(cube)] >= 0) {
                numbers[size_t(cube)] = int(result.size());
                float softer = options.softer ? options.softer(middle(cube)) : 1;
                // The width of a blend grows with the root of the strength, hence the square: a
                // softer of 0.5 gives 0.25 and half the width. Above 1 nothing gets softer.
                result.push_back({.cube = cube, .strength = std::clamp(softer * softer, 0.f, 1.f)});
            }
        }
        // A second loop, since a neighbour's number is known only after all cubes have been
        // listed.
        for (Exchange& exchange : result) {
            neighbours(exchange.cube, 1, [&](int next, float) {
                if (numbers[size_t(next)] >= 0) {
                    exchange.with[size_t(exchange.count++)] = numbers[size_t(next)];
                }
            });
        }
        return result;
    }

    void share(const Rig& rig, const Options& options) {
        std::vector<Exchange> body = exchanges(options);
        if (body.empty()) {
            fail("no bone lies in the body");
        }
        // Each pass spreads a border by this much more.
        constexpr float SPREAD = 2.f / 7;
        // Half the softness, in cubes. Spreads add up as squares, so the number of passes grows
        // with the square of the width: a softness of 0.3 with cells of 0.05 gives 3, and 9 / (2 /
        // 7) makes 31 passes.
        float wide = options.softness * 0.5f / cell;
        int passes = std::max(1, int(wide * wide / SPREAD));
        weights.resize(inside.size());
        for (size_t bone = 0; bone < rig.joints.size(); ++bone) {
            // Bones without a single cube would only spread zeros.
            if (std::find(owner.begin(), owner.end(), int(bone)) != owner.end()) {
                share(int(bone), body, passes);
            }
        }
        for (BoneWeights& all : weights) {
            // Only the four strongest bones were kept, so the weights may add up to less than 1
            // until now.
            normalize(all);
        }
    }

    void share(int bone, const std::vector<Exchange>& body, int passes) {
        std::vector<float> now, next(body.size());
        for (const Exchange& exchange : body) {
            // Each bone starts with all of its own cubes and nothing elsewhere.
            now.push_back(owner[size_t(exchange.cube)] == bone ? 1 : 0);
        }
        for (int pass = 0; pass < passes; ++pass) {
            for (size_t i = 0; i < body.size(); ++i) {
                float sum = now[i];
                for (int k = 0; k < body[i].count; ++k) {
                    sum += now[size_t(body[i].with[size_t(k)])];
                }
                // The average of the cube and its neighbours in the body. Those outside are not
                // counted, so no weight leaks out at the skin.
                next[i] = mix(now[i], sum / float(body[i].count + 1), body[i].strength);
            }
            // Each pass reads one list and writes the other, so the order of the cubes does not
            // matter.
            now.swap(next);
        }
        for (size_t i = 0; i < body.size(); ++i) {
            // Stored in a byte, so bone numbers must stay below 256.
            keep_strongest(weights[size_t(body[i].cube)], uint8_t(bone), now[i]);
        }
    }

    // For what lies around the body: the nearest cube of it, handed on from neighbour to neighbour, to and fro.
    void find_nearest() {
        nearest.resize(inside.size());
        std::vector<float> way(inside.size(), 1e9f);
        for (size_t i = 0; i < inside.size(); ++i) {
            nearest[i] = owner[i] >= 0 ? int(i) : -1;
            way[i] = owner[i] >= 0 ? 0 : way[i];
        }
        auto ask_neighbours = [&](int cube) {
            float& best = way[size_t(cube)];
            // Cubes with an owner are their own nearest.
            if (best == 0) {
                return;
            }
            Vec3 here = middle(cube);
            neighbours(cube, 3, [&](int next, float) {
                int from = nearest[size_t(next)];
                // Measured straight to the cube handed on, not added up step by step. A neighbour
                // that knows of none yet changes nothing.
                float far = from < 0 ? best : distance(here, middle(from));
                if (far < best) {
                    best = far;
                    nearest[size_t(cube)] = from;
                }
            });
        };
        for (int pass = 0; pass < 2; ++pass) {
            // Going up carries answers towards higher numbers, going down towards lower ones; the
            // second round improves what the first could not reach.
            for (int cube = 0; cube < int(inside.size()); ++cube) {
                ask_neighbours(cube);
            }
            for (int cube = int(inside.size()) - 1; cube >= 0; --cube) {
                ask_neighbours(cube);
            }
        }
    }

    // Blends the eight cubes around a place by how close it is to each. Every one of them stands
    // for the nearest cube of the body, so places outside the skin get weights as well.
    BoneWeights at(Vec3 p) const {
        Vec3 in = (p - low) / cell;
        std::array<float, 3> along{in.x, in.y, in.z};
        std::array<int, 3> cube;
        for (size_t i = 0; i < 3; ++i) {
            // A little below the last cube, so that cube + 1 still exists: with 11 cubes at most
            // 9.999, between 9 and 10. Places beyond the grid take what its rim has.
            along[i] = std::clamp(along[i], 0.f, float(count[i]) - 1.001f);
            cube[i] = int(along[i]);
            along[i] -= float(cube[i]);
        }
        BoneWeights sum;
        float total = 0;
        for (int i = 0; i < 8; ++i) {
            int x = i & 1, y = i >> 1 & 1, z = i >> 2 & 1;
            float share = (x ? along[0] : 1 - along[0]) * (y ? along[1] : 1 - along[1]) * (z ? along[2] : 1 - along[2]);
            // A share of zero adds nothing, and as the first one it would divide zero by zero.
            if (share > 0) {
                total += share;
                int from = nearest[size_t(number(cube[0] + x, cube[1] + y, cube[2] + z))];
                // A running average: shares of 0.5, 0.25 and 0.25 are mixed in with 1, 1/3 and
                // 1/4, which leaves each with its own share.
                sum = mix(sum, weights[size_t(from)], share / total);
            }
        }
        return sum;
    }

    float cell = 1;
    Vec3 low;
    std::array<int, 3> count{};
    std::vector<bool> inside;
    std::vector<int> owner;  // bones; -1 outside
    std::vector<BoneWeights> weights;
    std::vector<int> nearest;
};

// All the work is done here. The field keeps no reference to the rig or the body, so later changes
// to them have no effect.
Flesh::Flesh(const Rig& rig, const Shape& body, const Options& options)
    : _field(std::make_unique<Field>(rig, body, options)) {}
// Stands here because Field is complete only in this place, and deleting it needs that.
Flesh::~Flesh() = default;

BoneWeights Flesh::at(Vec3 place) const { return _field->at(place); }

void Flesh::bind(Shape& shape) const {
    // Replaces the weights that the points had. The shape need not be the body itself: clothes
    // around it work too.
    for (Point& point : shape.points) {
        point.weights = at(point.at);
    }
}

}  // namespace assets
