/*
 * Turns short descriptions of pieces into the parts of an effect file and writes that file as
 * JSON. The method for a kind of piece chooses its look and motion, then `add` puts in when it
 * begins, how long it lives, where it is and which frame carries it. All of them share `file`,
 * whose parts know their frame by its number, so `frame` or `flyer` has to be called before
 * whatever hangs in it. Whether the show is endless changes some curves at the moment a piece is
 * added, so that must be settled first. `save` comes last and writes what has been gathered.
 */
#include "assets/effects/show.h"

#include "assets/kit/workshop.h"

#include <fstream>

namespace assets {

using namespace velkor;

namespace {

// ---- values over a life. What waits for its begin must not fade meanwhile, so all of these end at 100 percent.
Curve fading(float top, float from_percent) { return {top, top, 0, 0, from_percent, 100}; }
// Rises from 0 to `top` at the given percent, then sinks back to 0 at the end.
Curve swelling(float top, float at_percent) { return {0, top, 0, 0, at_percent, 100}; }
// Quick at first, then slow.
Curve opening(float from, float to) { return {from, mix(from, to, 0.75f), to, to, 30, 100}; }
// Changes the values and leaves the percents alone, so a curve can be written in parts of the full
// size: {0.3, 1, ...} starts at three tenths.
Curve times(float by, const Curve& c) {
    return {c.start * by, c.middle1 * by, c.middle2 * by, c.end * by, c.at1, c.at2};
}

// Most stand in the middle of a body, which would hide them.
constexpr float IN_FRONT = 7;
// Sprites are half as large as they say, and those that turn stand on a corner.
constexpr float SEEN = 2, SEEN_TURNING = 1.41421356f;

// What all sprites begin with: they keep their size and fade after 40 percent. Callers replace
// what differs, and `usual` is taken only if the piece names no picture.
SpriteDef sprite(const Piece& piece, const std::string& usual, SpriteBlend blend) {
    return {.texture = piece.picture.empty() ? usual : piece.picture,
            .blend = blend,
            .color = piece.color,
            .size = Curve::steady(piece.size * SEEN),
            .opacity = fading(piece.opacity, 40),
            .towards_camera = IN_FRONT};
}

}  // namespace

// Without end: up and down again, never gone.
Curve Show::lasting(const Curve& opacity) const {
    // `fading` has its top at the start, `swelling` in the middle, so the larger one is right for
    // both.
    float top = std::max(opacity.start, opacity.middle1);
    // Ends where it begins, so that it repeats without a jump: a top of 0.5 goes 0.3, 0.5, 0.3.
    return endless() ? Curve{top * 0.6f, top, top * 0.6f, 0, 50, 100} : opacity;
}

// The third value is where the curves given here have finished growing. An endless piece has that
// size at once, or it would grow anew in every round.
Curve Show::standing(const Curve& size) const { return endless() ? Curve::steady(size.middle2) : size; }

Show& Show::add(EffectPart part, const Piece& piece) {
    part.begin = piece.begin;
    part.life = piece.life;
    // Added to what the part already has, so a turn such as the one from `arc` is kept.
    part.local.origin += piece.at;
    file.add(std::move(part), piece.in);
    return *this;
}

// ---- light and shapes

Show& Show::glow(const Piece& piece) {
    SpriteDef light = sprite(piece, "dot", SpriteBlend::ADD);
    // Size 10 opens from 12 to 20 in the sprite's own measure, which is seen as 6 to 10.
    light.size = standing(opening(piece.size * SEEN * 0.6f, piece.size * SEEN));
    light.opacity = lasting(light.opacity);
    return add({.what = light}, piece);
}

Show& Show::flash(const Piece& piece) {
    SpriteDef shape = sprite(piece, "burst", SpriteBlend::MIX);
    shape.size = times(piece.size * SEEN, {0.45f, 1, 0.85f, 0.85f, 25, 100});
    add({.what = shape}, piece);
    // The same shape again as a lighter heart, 0.58 as large and gone after 70 percent of the
    // time. The first part took its own copy, so `shape` can be changed now.
    Piece heart = piece;
    heart.life *= 0.7f;
    shape.color = piece.color.lightened(0.85f);
    shape.size = times(0.58f, shape.size);
    return add({.what = shape}, heart);
}

Show& Show::star(const Piece& piece) {
    SpriteDef rays = sprite(piece, "star", SpriteBlend::ADD);
    rays.flags = SpriteDef::TURNING;
    rays.turn = 2.5f;
    rays.size = times(piece.size * SEEN_TURNING, {0.3f, 1, 0.2f, 0.2f, 35, 100});
    return add({.what = rays}, piece);
}

Show& Show::ring(const Piece& piece) {
    SpriteDef edge = sprite(piece, "ring", SpriteBlend::ADD);
    edge.size = opening(piece.size * SEEN * 0.3f, piece.size * SEEN);
    edge.opacity = fading(piece.opacity, 15);
    return add({.what = edge}, piece);
}

Show& Show::cut(const Piece& piece, bool from_left) {
    SpriteDef wound = sprite(piece, "cut", SpriteBlend::ADD_2);
    // Without turning these stand on a corner, which is what makes them slanted.
    wound.flags = SpriteDef::TURNING;
    // A negative width mirrors the picture, so that the cut leans the other way.
    wound.width = from_left ? -1.f : 1.f;
    wound.size = times(piece.size * SEEN_TURNING, {0.5f, 1, 1.1f, 1.1f, 25, 100});
    wound.opacity = fading(piece.opacity, 30);
    return add({.what = wound}, piece);
}

Show& Show::film(const Piece& piece, int side) {
    SpriteDef picture = sprite(piece, "smoke", SpriteBlend::ADD_2);
    picture.flags = SpriteDef::SHEET;
    // Columns, rows and seconds for each frame, so that the film runs just once: a life of 0.8
    // with 4 by 4 frames gives 0.05. `side` must be the one the sheet was painted with.
    picture.sheet = {side, side, piece.life / float(side * side)};
    return add({.what = picture}, piece);
}

Show& Show::sign(const Piece& piece, Vec3 by) {
    SpriteDef picture = sprite(piece, "star", SpriteBlend::MIX);
    picture.size = standing(times(piece.size * SEEN, {0.3f, 1, 1, 1, 18, 100}));
    picture.opacity = endless() ? Curve::steady(piece.opacity) : fading(piece.opacity, 65);
    // Covers `by` in one life, which therefore can't be 0.
    picture.motion.velocity = by / piece.life;
    if (endless()) {
        picture.flags = SpriteDef::MOVES_AGAIN;
        picture.motion.velocity *= 4;
        // Out and back again. With u as the share of life gone by, the way is by * (4u - 4u * u):
        // all of `by` at one half, and 0 at the end, where it begins again.
        picture.motion.force_start = picture.motion.force_end = by * (-8 / (piece.life * piece.life));
    }
    return add({.what = picture}, piece);
}

Show& Show::column(const Piece& piece, float width) {
    SpriteDef light = sprite(piece, "beam", SpriteBlend::ADD);
    light.flags = SpriteDef::UPRIGHT;
    light.towards_camera = 0;  // whoever stands in it stays in front of half of it
    // A share of the height, so `size` must not be 0.
    light.width = width / piece.size;
    light.opacity = lasting(swelling(piece.opacity, 20));
    Piece middle = piece;
    // A sprite is placed by its middle. Half its height further up, its foot stands at the piece's
    // place.
    middle.at.y += piece.size / 2;
    return add({.what = light}, middle);
}

// ---- on the ground

Show& Show::ground_ring(const Piece& piece) {
    // Ground pictures take their size as it is, without the factor for sprites.
    GroundDef edge{.flags = GroundDef::ON_GROUND,
                   .texture = piece.picture.empty() ? "ring" : piece.picture,
                   .blend = SpriteBlend::ADD,
                   .color = piece.color,
                   .size = opening(piece.size * 0.25f, piece.size),
                   .opacity = fading(piece.opacity, 20)};
    return add({.what = edge}, piece);
}

Show& Show::ground_sign(const Piece& piece, float turn) {
    GroundDef picture{.flags = GroundDef::ON_GROUND | GroundDef::TURNING,
                      .texture = piece.picture.empty() ? "ornament" : piece.picture,
                      .color = piece.color,
                      .size = standing(times(piece.size, {0.4f, 1, 1, 1, 18, 100})),
                      .opacity = endless() ? Curve::steady(piece.opacity) : fading(piece.opacity, 55),
                      .turn = turn};
    return add({.what = picture}, piece);
}

// ---- many small ones

Show& Show::sparks(const Piece& piece, const Flight& flight) {
    // Named after the number of parts so far, so two groups in one show differ. A part put in
    // before them changes how they fly.
    Dice dice("sparks " + std::to_string(file.parts.size()));
    float start = dice.real(0, TAU);
    for (int i = 0; i < flight.count; ++i) {
        // Evenly around, so that no side stays empty.
        float angle = start + TAU * (float(i) + dice.real(-0.3f, 0.3f)) / float(flight.count);
        float up = flight.level ? 0 : dice.real(-0.75f, 0.85f);
        // Keeps `way` at length 1: 0.6 up leaves 0.8 outwards. `up` stays well within -1 to 1, as
        // the root needs.
        float out = std::sqrt(1 - up * up);
        Vec3 way{std::cos(angle) * out, up, std::sin(angle) * out};
        Piece one = piece;
        one.at += way * flight.from;
        one.life *= dice.real(0.75f, 1);
        one.size *= dice.real(0.7f, 1);
        SpriteDef spark = sprite(one, "ember", flight.covers ? SpriteBlend::MIX : SpriteBlend::ADD);
        float seen = flight.turn == 0 ? SEEN : SEEN_TURNING;
        spark.flags = flight.turn == 0 ? 0 : uint32_t(SpriteDef::TURNING);
        // Neighbours turn in opposite directions.
        spark.turn = flight.turn * dice.real(0.6f, 1.2f) * (i % 2 ? 1.f : -1.f);
        spark.size = times(one.size * seen, {1, 1, flight.grow, flight.grow, 40, 100});
        spark.opacity = fading(piece.opacity, 60);
        Vec3 velocity = way * (flight.speed * dice.real(0.65f, 1.1f));
        // Takes away 0.8 of the first speed over the spark's own life, so it slows down without
        // turning back. `rise` is added only afterwards and isn't braked.
        spark.motion.force_start = velocity * (-0.8f / one.life) - Vec3{0, flight.fall, 0};
        spark.motion.force_end = spark.motion.force_start;
        spark.motion.velocity = velocity + Vec3{0, flight.rise, 0};
        add({.what = spark}, one);
    }
    return *this;
}

Show& Show::smoke(const Piece& piece, const Flight& flight) {
    Piece puff = piece;
    puff.picture = "smoke";
    Flight cloud = flight;
    cloud.covers = true;
    cloud.grow = 1.3f;
    // Whatever `sparks` adds from here on is a sprite, which std::get relies on below.
    size_t first = file.parts.size();
    sparks(puff, cloud);
    for (size_t i = first; i < file.parts.size(); ++i) {
        auto& one = std::get<SpriteDef>(file.parts[i].what);
        one.flags |= SpriteDef::SHEET;
        // Each puff has a life of its own, so the time for one of the 16 frames is worked out for
        // each.
        one.sheet = {4, 4, file.parts[i].life / 16};
        one.opacity = fading(piece.opacity, 70);
    }
    return *this;
}

Show& Show::drift(const Piece& piece, const Drift& drift) {
    // A single source that keeps making sparks, not one part for each. `piece.life` is how long
    // the source lasts, `drift.life` how long a spark does.
    EmitterDef source{.flags = EmitterDef::AREA | EmitterDef::ROUND | EmitterDef::TURNING,
                      .texture = piece.picture.empty() ? "star" : piece.picture,
                      .blend = drift.covers ? SparkBlend::MIX : SparkBlend::ADD,
                      .color = piece.color,
                      .opacity = swelling(piece.opacity, 30),
                      .rate = drift.rate,
                      .spark_life = drift.life,
                      .life_spread = drift.life * 0.25f,
                      .size = piece.size,
                      .size_spread = piece.size * 0.3f,
                      .end_size = piece.size * 0.6f,
                      .speed = drift.speed,
                      .speed_spread = drift.speed * 0.3f,
                      .cone = 30,
                      .wind = drift.wind,
                      .area = drift.area,
                      .hollow = drift.hollow,
                      .turn = 1.2f};
    return add({.what = source}, piece);
}

// ---- strokes

Show& Show::arc(const Piece& piece, Vec3 tilt, float turn) {
    // Turns by the amount alone; the direction comes from the mirror below.
    GroundDef blade{.flags = GroundDef::TURNING,
                    .texture = piece.picture.empty() ? "arc" : piece.picture,
                    .blend = SpriteBlend::ADD_2,
                    .color = piece.color,
                    .size = opening(piece.size * 0.85f, piece.size),
                    .opacity = fading(piece.opacity, 35),
                    .turn = std::abs(turn)};
    Placement plane = Placement::turned(Vec3{radians(tilt.x), radians(tilt.y), radians(tilt.z)});
    // The other way round it is a mirror's picture, with its sharp end ahead again.
    plane = plane.scaled({1, 1, turn < 0 ? -1.f : 1.f});
    // Half of its way lies before the middle.
    Placement before = Placement::turned(Vec3{0, radians(-blade.turn * piece.life / 2), 0});
    // `before` turns within the tilted and mirrored plane, so it goes on the right. At 620 degrees
    // a second for 0.7 seconds it starts 217 degrees back.
    return add({.local = plane * before, .what = blade}, piece);
}

Show& Show::bolt(const Piece& piece, int bolts, float length) {
    BoltDef light{.texture = piece.picture.empty() ? "bolt" : piece.picture,
                  .color = piece.color,
                  .opacity = fading(piece.opacity, 50),
                  .width = piece.size,
                  .pieces = 6,
                  .bolts = bolts,
                  .length = length};
    return add({.what = light}, piece);
}

// Narrows to a fifth of its width. Its points last 0.16 seconds however long the piece lives, so a
// faster flight draws a longer ribbon.
Show& Show::trail(const Piece& piece) {
    TrailDef ribbon{.texture = piece.picture.empty() ? "bolt" : piece.picture,
                    .blend = SpriteBlend::ADD,
                    .color = piece.color,
                    .point_life = 0.16f,
                    .width = piece.size / 2,
                    .end_width = piece.size * 0.1f,
                    .opacity = piece.opacity};
    return add({.what = ribbon}, piece);
}

Show& Show::mesh(const Piece& piece, const Flying& flying) {
    // There is no usual mesh, so the piece has to name one in `picture`. A spin of 0 leaves the
    // turning out.
    SolidDef model{
        .flags = (flying.forward ? SolidDef::ALONG_MOTION : 0u) | (flying.spin == 0 ? 0u : SolidDef::TURNING),
        .mesh = piece.picture,
        .blend = SparkBlend::SOLID,
        .color = piece.color,
        .turn = flying.spin,
        .axis = flying.axis};
    Placement turned = Placement::turned(Vec3{0, radians(flying.roll), 0});
    return add({.local = turned.scaled({piece.size, piece.size, piece.size}), .what = model}, piece);
}

// ---- frames

size_t Show::frame(Vec3 at, float life, Vec3 spin) {
    // Gives back the number that pieces take as `in`.
    return file.add({.local = Placement::moved(at), .life = life, .what = TurnDef{.spin = spin}});
}

size_t Show::flyer(float seconds) {
    // Marks the whole file, not just this part, as one that needs a target.
    file.flags |= EffectFile::TARGETPOS;
    return file.add({.life = seconds, .moving = true, .what = FrameDef{}});
}

void Show::save(const Folder& folder, const std::string& name) const {
    Folder path = folder / "data/fx/eff" / (name + ".json");
    std::filesystem::create_directories(path.parent_path());
    std::ofstream to(path, std::ios::binary);
    to << write_effect(file);
    // Also true if the file could not be opened, since writing to such a stream does nothing.
    if (!to) {
        fail("can't write " + path.string());
    }
}

void Show::save(const Folder& folder, const std::string& name, float height) {
    // Stays in the show, so a later save without a height writes this one too.
    file.height = height;
    save(folder, name);
}

}  // namespace assets
