/*
 * Collects what blocks the way and what can be walked on, and turns it into one mesh of the ground
 * that can be reached from a start. make() draws the borders into a net of triangles, lets the net
 * follow the heights, then spreads from the start over triangles whose centre blocked() lets pass.
 * As one point decides for a whole triangle, the borders have to be in the net before that.
 */
#include "assets/maps/footing.h"

#include "assets/kit/edges.h"
#include "assets/kit/outline.h"
#include "assets/kit/workshop.h"

namespace maps {
namespace {

constexpr float STEEPEST = 40;
constexpr float STEP_WIDTH = 0.8f;  // of the small slope around a floor

// Moves each corner straight away from the average of the corners, so a side moves less than `by`:
// around a square, 0.8 at the corners is about 0.57 at the sides.
std::vector<Vec2> grown(const std::vector<Vec2>& outline, float by) {
    std::vector<Vec2> result;
    result.reserve(outline.size());
    Vec2 middle;
    for (Vec2 p : outline) {
        middle += p / float(outline.size());
    }
    for (Vec2 p : outline) {
        result.push_back(p + normalized(p - middle) * by);
    }
    return result;
}

std::vector<Vec2> circle(Vec2 middle, float radius) {
    // The corners lie on the circle and the sides cut inside it: a radius of 7 gets 6 corners and
    // reaches only 6.06 at the middle of a side.
    int corners = radius > 40 ? 32 : radius > 12 ? 12 : 6;
    std::vector<Vec2> outline;
    for (int i = 0; i < corners; ++i) {
        float angle = TAU * float(i) / float(corners);
        outline.push_back(middle + Vec2{std::sin(angle), std::cos(angle)} * radius);
    }
    return outline;
}

}  // namespace

// The box is a cheap first test and needs the same margin as the outline. The distance counts as
// negative inside, so a margin of 0 leaves out the outline itself.
bool Footing::Area::contains(Vec2 at, float margin) const {
    return at.x > low.x - margin && at.y > low.y - margin && at.x < high.x + margin && at.y < high.y + margin &&
           outline_distance(outline, at) < margin;
}

Footing::Area Footing::area(std::vector<Vec2> outline, std::function<float(Vec2)> height) {
    // The box starts inside out, so the first corner sets both ends, and an empty outline contains
    // nothing.
    Area area{std::move(outline), {1e9f, 1e9f}, {-1e9f, -1e9f}, std::move(height)};
    for (Vec2 p : area.outline) {
        area.low = {std::min(area.low.x, p.x), std::min(area.low.y, p.y)};
        area.high = {std::max(area.high.x, p.x), std::max(area.high.y, p.y)};
    }
    return area;
}

void Footing::block(std::vector<Vec2> outline) { _blocked.push_back(area(std::move(outline))); }

void Footing::block(Vec2 middle, float radius) { block(circle(middle, radius)); }

void Footing::floor(std::vector<Vec2> outline, std::function<float(Vec2)> height) {
    _floors.push_back(area(std::move(outline), std::move(height)));
}

void Footing::floor(Vec2 middle, float radius, float height) {
    floor(circle(middle, radius), [height](Vec2) { return height; });
}

// Where floors overlap, the one added first wins. The margin lets points right on the outline take
// the floor's height. The pointer is good until another floor is added.
const Footing::Area* Footing::floor_at(Vec2 at) const {
    constexpr float MARGIN = 0.3f;
    for (const Area& area : _floors) {
        if (area.contains(at, MARGIN)) {
            return &area;
        }
    }
    return nullptr;
}

float Footing::height(Vec2 at) const {
    const Area* floor = floor_at(at);
    return floor ? floor->height(at) : _land.height(at);
}

float Footing::room(Vec2 at) const {
    // Turns degrees into something like a distance: a slope of 30 gives 3, one of 50 gives -3. The
    // tightest limit decides.
    float room = (STEEPEST - _land.steepness(at)) * 0.3f;
    for (const auto& within : _rooms) {
        room = std::min(room, within(at));
    }
    return room;
}

// A blocked outline counts on a floor too, but slope and stay_within() don't, so a bridge can
// cross what the land forbids.
bool Footing::blocked(Vec2 at) const {
    auto holds = [&](const Area& area) { return area.contains(at, 0); };
    return std::any_of(_blocked.begin(), _blocked.end(), holds) || (!floor_at(at) && room(at) < 0);
}

// ---- the mesh

void Footing::draw(Net& net, const std::vector<Vec2>& outline) const {
    std::vector<int> points;
    points.reserve(outline.size());
    for (Vec2 p : outline) {
        points.push_back(net.add(on_net(p, _land.reach())));
    }
    for (size_t i = 0; i < points.size(); ++i) {
        net.draw(points[i], points[(i + 1) % points.size()]);
    }
}

// Points where the room ends; triangles follow them by themselves.
void Footing::draw_borders(Net& net) const {
    constexpr float GRID = 12;
    float reach = _land.reach();
    // The last column and row lie on the border, so that nobody gets around along it.
    int side = int(std::ceil(2 * reach / GRID));
    float step = 2 * reach / float(side);
    auto place = [&](int x, int y) { return Vec2{float(x), float(y)} * step - Vec2{reach, reach}; };
    size_t row = size_t(side) + 1;
    std::vector<float> rooms;
    rooms.reserve(row * row);
    for (int i = 0; i < (side + 1) * (side + 1); ++i) {
        rooms.push_back(room(place(i % (side + 1), i / (side + 1))));
    }
    for (int y = 0; y <= side; ++y) {
        for (int x = 0; x <= side; ++x) {
            float here = rooms[size_t(y) * row + size_t(x)];
            float right = x < side ? rooms[size_t(y) * row + size_t(x) + 1] : here;
            float below = y < side ? rooms[size_t(y + 1) * row + size_t(x)] : here;
            // The signs differ, so the divisor isn't 0. With 3 here and -1 to the right, the point
            // lies 3/4 of a step along.
            if ((here < 0) != (right < 0)) {
                net.add(on_net(place(x, y) + Vec2{step * here / (here - right), 0}, reach));
            }
            if ((here < 0) != (below < 0)) {
                net.add(on_net(place(x, y) + Vec2{0, step * here / (here - below)}, reach));
            }
        }
    }
}

std::vector<std::array<int, 3>> Footing::reached(const Net& net, Vec2 start) const {
    std::vector<char> open;
    int first = -1;
    for (const Net::Triangle& t : net.triangles) {
        auto corner = [&](size_t i) { return from_net(net.points[size_t(t.points[i])], _land.reach()); };
        Vec2 a = corner(0), b = corner(1), c = corner(2);
        open.push_back(!blocked((a + b + c) / 3));
        // All three hold inside a triangle whose corners run counterclockwise. If the start lies
        // on a shared edge, the last such triangle is taken.
        if (cross(b - a, start - a) >= 0 && cross(c - b, start - b) >= 0 && cross(a - c, start - c) >= 0) {
            first = int(open.size()) - 1;
        }
    }
    if (first < 0 || !open[size_t(first)]) {
        fail("nobody can stand where the walk mesh begins");
    }
    std::vector<std::array<int, 3>> result;
    std::vector<int> waiting{first};
    open[size_t(first)] = 0;
    while (!waiting.empty()) {
        const Net::Triangle& t = net.triangles[size_t(waiting.back())];
        waiting.pop_back();
        // The net's y becomes the scene's z, which turns the triangles over; swapping two corners
        // makes them face up again.
        result.push_back({t.points[0], t.points[2], t.points[1]});
        for (int beside : t.beside) {
            if (beside >= 0 && open[size_t(beside)]) {
                open[size_t(beside)] = 0;
                waiting.push_back(beside);
            }
        }
    }
    return result;
}

ModelParts Footing::make(Vec2 start) const {
    Net net(int(2 * _land.reach() * NET_SCALE));
    draw_borders(net);
    for (const Area& area : _blocked) {
        draw(net, area.outline);
    }
    for (const Area& area : _floors) {
        draw(net, area.outline);
        draw(net, grown(area.outline, STEP_WIDTH));
    }
    ReliefOptions options;
    options.error = [&](Vec2 at) { return blocked(at) ? 1e9f : 0.5f; };
    options.grain = 10;
    follow(net, _land.reach(), [&](Vec2 at) { return height(at); }, options);

    MeshArrays arrays;
    // Place of each net point in the mesh, -1 until a reached triangle uses it. Triangles share
    // points, and unreached points stay out.
    std::vector<int> numbers(net.points.size(), -1);
    for (const auto& triangle : reached(net, start)) {
        for (int point : triangle) {
            int& number = numbers[size_t(point)];
            if (number < 0) {
                number = int(arrays.positions.size());
                Vec2 at = from_net(net.points[size_t(point)], _land.reach());
                arrays.positions.push_back({at.x, height(at), at.y});
            }
            arrays.indices.push_back(uint32_t(number));
        }
    }
    ModelParts parts;
    parts.add(ModelNode{.name = "ground", .mesh = parts.add(ModelMesh{make_mesh(arrays), {-1}})});
    return parts;
}

}  // namespace maps
