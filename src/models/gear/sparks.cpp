/*
 * Keeps lists of short-lived sparks, gives birth to them at a steady rate, and writes one textured
 * quad for each into a batch. The factories at the end look up bones by the names in a table entry
 * and build either one emitter that moves sparks through a row of points or one flame emitter for
 * each picture. Each draw reads the bones afresh, then lets new sparks be born, then ages the
 * list, and only then makes quads. The base class holds the rate, the capacity and the choice of
 * the picture's frame.
 */
#include "models/gear/sparks.h"

#include <array>

namespace velkor {
namespace {

Vec3 vector_of(const Value& numbers) {
    auto number = [&](size_t i) { return float(as_real(at(numbers, i))); };
    return {number(0), number(1), number(2)};
}

// A missing fourth number counts as 1, so a colour given as three numbers is opaque.
Color color_of_numbers(const Value& numbers) {
    Vec3 c = vector_of(numbers);
    return {c.x, c.y, c.z, float(as_real(at(numbers, 3), 1))};
}

// As many as there can be at once, and a few more.
int most_alive(const Value& entry, float longest, int limit) {
    // The limit holds before the 4 is added, so the result may exceed it by 4. With 10 a second
    // and a longest life of 1.25, 16.25 is rounded up to 17 and gives 21.
    return std::min(limit, int(std::ceil(real(entry, "pec") * double(longest) * 1.3)) + 4);
}

// Comes and goes: fully there from one part of the life to the other.
float fade(float part, float there, float leaves) {
    // With `there` 0.2 and `leaves` 0.8, part 0.1 gives 0.5, part 0.5 gives 1 and part 0.9 gives
    // 0.5 again.
    return part < there ? part / there : part > leaves ? 1 - (part - leaves) / (1 - leaves) : 1;
}

// Corners around a middle: top left, top right, bottom left, bottom right.
void put(FxBatch& to, const std::array<Vec3, 4>& corners, const FxCorners& uv, Color color) {
    // The loop goes by the room that the batch returns, so nothing is written where it returns
    // none.
    std::span<Quads::Corner> room = to.add(1);
    uint32_t bits = Quads::bytes_of(color);
    for (size_t i = 0; i < room.size(); ++i) {
        room[i] = {corners[i], uv[i], bits};
    }
}

// ---- from point to point

class Chain final : public PartSparks {
public:
    struct Point {
        PartBone bone;
        Vec3 offset;
        float at;  // the part of its life at which a spark passes here
    };

    Chain(const Value& entry, std::vector<Point> points);

    void draw(const View& view, FxBatch& to) override;
    size_t count() const override { return _sparks.size(); }
    void clear() override { _sparks.clear(); }

private:
    // A spark doesn't store its place: that follows from its age and from where the bones are now,
    // so living sparks bend with the moving model. Only the offset is fixed at birth.
    struct Spark {
        float age, life, size, turn, spin;
        Vec3 offset;
    };

    Spark born() const;
    Vec3 along(const std::vector<Vec3>& places, float part) const;

    std::vector<Point> _points;
    float _grow, _factor, _spread;
    bool _spins;
    FromTo _spin;
    std::vector<Spark> _sparks;
};

// Reads the third number of "size" as the growth over a life, 1 if missing. Entries whose "k" is
// not "p" always spin and spread; plain ones do so only if their flags say so.
Chain::Chain(const Value& entry, std::vector<Point> points)
    : PartSparks(entry, text(entry, "tx")),
      _points(std::move(points)),
      _grow(float(as_real(at(at(entry, "size"), 2), 1))),
      _spread(float(real(entry, "cl"))),
      _spin(FromTo::of(at(entry, "rot"))) {
    constexpr int64_t SPREADS = 4, SPINS = 16;
    constexpr int MOST = 300;
    constexpr float DIAGONAL = 0.70710678f;
    int64_t flags = integer(entry, "fl");
    bool plain = text(entry, "k") == "p";
    _spins = !plain || flags & SPINS;
    // The factor turns the size into half a side of the quad. For size 10, 0.5 gives a side of 10,
    // the diagonal puts the corners 10 from the middle at any angle, and 1 gives a side of 20.
    _factor = !plain ? 0.5f : _spins ? DIAGONAL : 1;
    _spread += !plain || flags & SPREADS ? float(real(entry, "rr")) : 0;
    // The life has the same lower bound here as in `any_life`, so that the capacity fits the lives
    // that are really given out.
    _capacity = most_alive(entry, std::max(_life.to, LEAST_LIFE), MOST);
    // `along` looks for neighbours that enclose a part of the life, which needs points in
    // ascending order.
    std::ranges::sort(_points, {}, &Point::at);
}

Chain::Spark Chain::born() const {
    Spark spark{.age = 0, .life = any_life(), .size = _size.any(), .turn = 0, .spin = 0, .offset = {rr(), rr(), rr()}};
    spark.offset *= _spread;
    if (_spins) {
        spark.turn = random_part() * _spin.to;
        spark.spin = _spin.any();
    }
    return spark;
}

// Needs `places` in the order of `_points` and at least one of them. With points at 0, 0.5 and 1,
// part 0.25 lies halfway between the first two. Two points with the same `at` enclose nothing, so
// there is no division by zero. Outside all stretches, or with a single point, the last place is
// the answer.
Vec3 Chain::along(const std::vector<Vec3>& places, float part) const {
    for (size_t i = 1; i < places.size(); ++i) {
        float from = _points[i - 1].at, to = _points[i].at;
        if (part >= from && part < to) {
            return places[i - 1] + (places[i] - places[i - 1]) * ((part - from) / (to - from));
        }
    }
    return places.back();
}

void Chain::draw(const View& view, FxBatch& to) {
    constexpr float LEAST_OPACITY = 0.35f, COMES = 0.2f, LEAVES = 0.8f;
    std::vector<Vec3> places;
    for (const Point& point : _points) {
        // Without one of its bones the path is incomplete: nothing is drawn, born or aged in this
        // call.
        if (!point.bone) {
            return;
        }
        places.push_back(point.bone.place(point.offset));
    }
    for (int i = births(view.dt, _sparks.size()); i > 0; --i) {
        _sparks.push_back(born());
    }
    // Must come before the loop below: it drops sparks that reached their life, which keeps `part`
    // below 1.
    age(_sparks, view.dt);
    for (Spark& spark : _sparks) {
        float part = spark.age / spark.life;
        // With a growth of 3, a spark is twice its first size at half its life.
        float size = spark.size * (1 + (_grow - 1) * part) * _factor;
        spark.turn += spark.spin * view.dt;
        float c = std::cos(spark.turn) * size, s = std::sin(spark.turn) * size;
        // Turns the camera's own right and up, so the quad spins but keeps facing the viewer.
        Vec3 x = view.right * c + view.up * s, y = view.up * c - view.right * s;
        Vec3 middle = along(places, part) + spark.offset;
        Color color = _color;
        // The lower bound comes before the fade, so faint colours stay visible in mid-life and
        // still vanish at both ends.
        color.a = std::max(LEAST_OPACITY, color.a) * fade(part, COMES, LEAVES);
        put(to, {middle - x + y, middle + x + y, middle - x - y, middle + x - y}, frame(part), color);
    }
}

// ---- along lines

class Flames final : public PartSparks {
public:
    using Line = std::array<PartBone, 2>;

    Flames(const Value& entry, std::string_view texture, size_t textures, std::vector<Line> lines);

    void draw(const View& view, FxBatch& to) override;
    size_t count() const override { return _flames.size(); }
    void clear() override { _flames.clear(); }

private:
    struct Flame {
        float age, life, size;
        Vec3 offset;  // from where the model stands
        Vec3 direction;
    };
    struct Stretch {
        Vec3 from, to;
    };

    Flame born(const std::vector<Stretch>& lines, Vec3 middle) const;
    static Vec3 anywhere(const std::vector<Stretch>& lines);

    std::vector<Line> _lines;
    Color _end;
    FromTo _width, _top;
    float _bottom;
    std::vector<Flame> _flames;
};

// Several emitters share one entry, one for each texture, so each takes its share of capacity and
// rate. With 43 flames and 3 textures, each has room for 15 and 2 to spare. `textures` must not be
// 0.
Flames::Flames(const Value& entry, std::string_view texture, size_t textures, std::vector<Line> lines)
    : PartSparks(entry, texture),
      _lines(std::move(lines)),
      _end(integer(entry, "oc") == 2 ? color_of_numbers(at(entry, "col2")) : _color),
      _width(FromTo::of(at(entry, "sx"))),
      _top(FromTo::of(at(entry, "sy"))),
      _bottom(float(as_real(at(at(entry, "sy"), 2)))) {
    constexpr int MOST = 400;
    int all = most_alive(entry, std::max(_life.to, LEAST_LIFE), MOST);
    _capacity = int((size_t(all) + textures - 1) / textures) + 2;
    _rate /= float(textures);
}

// Each point of all lines is equally likely.
Vec3 Flames::anywhere(const std::vector<Stretch>& lines) {
    float all = 0;
    for (const Stretch& line : lines) {
        all += distance(line.from, line.to);
    }
    float left = random_part() * all;
    for (const Stretch& line : lines) {
        float long_ = distance(line.from, line.to);
        if (left <= long_) {
            return line.from + (line.to - line.from) * (long_ > 0 ? left / long_ : 0);
        }
        left -= long_;
    }
    return lines.back().to;
}

// The upward part is at least 0.1, so the direction can be normalized. The place is stored
// relative to the model's middle: once born, a flame follows the model and no longer the bones.
Flames::Flame Flames::born(const std::vector<Stretch>& lines, Vec3 middle) const {
    constexpr float ASIDE = 0.1f;
    Vec3 direction{rr() * ASIDE, float(random_real(0.1, 1)), rr() * ASIDE};
    return {0, any_life(), _size.any(), anywhere(lines) - middle, normalized(direction)};
}

void Flames::draw(const View& view, FxBatch& to) {
    constexpr float COMES = 0.3f, LEAVES = 0.4f, BRIGHT = 2.2f;
    std::vector<Stretch> lines;
    for (const auto& [from, end] : _lines) {
        if (!from || !end) {
            return;
        }
        lines.push_back({from.place(), end.place()});
    }
    for (int i = births(view.dt, _flames.size()); i > 0; --i) {
        _flames.push_back(born(lines, view.middle));
    }
    age(_flames, view.dt);
    for (const Flame& flame : _flames) {
        float part = flame.age / flame.life;
        Vec3 middle = view.middle + flame.offset;
        // Always upwards on the screen.
        float x = dot(view.right, flame.direction), y = std::abs(dot(view.up, flame.direction)) + 0.1f;
        // The 0.1 added to `y` keeps this vector from having no length when the camera looks along
        // the flame.
        Vec3 up = normalized(view.right * x + view.up * y);
        Vec3 left = normalized(cross(view.back, up)) * (flame.size * _width.at_part(part) / 2);
        // The top moves between two heights during the life, while the bottom keeps the third
        // number of "sy".
        Vec3 top = middle + up * (flame.size * _top.at_part(part)), bottom = middle + up * (flame.size * _bottom);
        Color color = mix(_color, _end, part);
        // Opacity comes from the first colour alone, not from the mix. It is raised 2.2 times and
        // capped: 0.5 becomes 1 in mid-life, and 0.2 becomes 0.44.
        color.a = std::min(1.f, _color.a * fade(part, COMES, LEAVES) * BRIGHT);
        put(to, {top - left, top + left, bottom - left, bottom + left}, frame(part), color);
    }
}

}  // namespace

// ---- what both have in common

PartSparks::PartSparks(const Value& entry, std::string_view texture)
    : _life(FromTo::of(at(entry, "life"))),
      _size(FromTo::of(at(entry, "size"))),
      _color(color_of_numbers(at(entry, "col"))),
      _rate(std::max(1.f, float(real(entry, "pec")))),
      _picture("data/fx/efftex/" + std::string(texture) + ".webp"),
      _due(random_part()) {
    // With fewer than two numbers the sheet keeps its defaults; columns and rows are never below
    // 1.
    if (const List& sheet = list(entry, "seq"); sheet.size() >= 2) {
        _sheet.columns = std::max(1, int(as_integer(sheet[0])));
        _sheet.rows = std::max(1, int(as_integer(sheet[1])));
    }
}

// Carries fractions of a spark from call to call. With 0.5 due, a rate of 20 and a `dt` of 0.08,
// 2.1 are due: two are born and 0.1 stays.
int PartSparks::births(float dt, size_t alive) {
    int born = 0;
    _due += _rate * dt;
    for (; _due >= 1 && int(alive) + born < _capacity; --_due) {
        ++born;
    }
    // While the emitter is full no more than one spark is saved up, so no burst follows when room
    // appears.
    _due = std::min(_due, 1.f);
    return born;
}

// With 8 frames, part 0.5 shows frame 4. The upper bound keeps a part of 1 on the last frame.
FxCorners PartSparks::frame(float part) const {
    int frames = frames_of(_sheet);
    return frames > 1 ? co(_sheet, std::min(frames - 1, int(part * float(frames)))) : OC;
}

// Points whose bone isn't found are left out and the path joins the others; null if none is left.
std::unique_ptr<PartSparks> PartSparks::chain(const Value& entry, const Node3D& model, const MeshNode& mesh) {
    std::vector<Chain::Point> points;
    for (const Value& point : list(entry, "pts")) {
        if (PartBone bone = find_part_bone(model, mesh, as_text(at(point, size_t(0))))) {
            points.push_back({std::move(bone), vector_of(at(point, 1)), float(as_real(at(point, 2)))});
        }
    }
    return points.empty() ? nullptr : std::make_unique<Chain>(entry, std::move(points));
}

// A line counts only if both of its bones are found. An emitter has one picture, so each texture
// gets its own with a copy of all lines.
std::vector<std::unique_ptr<PartSparks>> PartSparks::lines(const Value& entry, const Node3D& model,
                                                           const MeshNode& mesh) {
    std::vector<Flames::Line> lines;
    for (const Value& ends : list(entry, "lines")) {
        Flames::Line line{find_part_bone(model, mesh, as_text(at(ends, size_t(0)))),
                          find_part_bone(model, mesh, as_text(at(ends, 1)))};
        if (line[0] && line[1]) {
            lines.push_back(std::move(line));
        }
    }
    std::vector<std::unique_ptr<PartSparks>> made;
    const List& textures = list(entry, "tx");
    for (const Value& texture : lines.empty() ? as_list(nullptr) : textures) {
        made.push_back(std::make_unique<Flames>(entry, as_text(texture), textures.size(), lines));
    }
    return made;
}

}  // namespace velkor
