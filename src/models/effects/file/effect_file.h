// An effect of the 3D world as its file has it (data/fx/eff/NAME.json): sprites, sparks and meshes in a tree of frames
// that move them. Read once and played many times; tools build it from code and write it.
//
//     EffectFile hit;
//     hit.add({.life = 0.3f, .what = SpriteDef{.texture = "flash", .blend = SpriteBlend::ADD,
//                                              .size = Curve::line(4, 12), .opacity = Curve::line(1, 0.1f)}});
//     size_t arm = hit.add({.life = 1, .what = TurnDef{.spin = {0, 6, 0}}});
//     hit.add({.local = Placement::moved({5, 0, 0}), .life = 1, .what = EmitterDef{.texture = "dot", .rate = 60}},
//     arm); write_text("hit.json", write_effect(hit)); std::optional<EffectFile> again = read_effect(text);
//
// Everything is in effect space: the scene's coordinates with x mirrored, y up. Times are in seconds, angles in radians
// unless a field says otherwise. Defaults are those of a part made in code; a file means zero by what it leaves out.
#pragma once

#include "engine/base/math.h"

#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace velkor {

using namespace engine;

// A number over the life of a part: from `start` through two middle values, at these percents of the life, to `end`.
// An opacity aims 0.1 below its end on its last stretch. Values move by steps, and while a part waits for its begin
// the last stretch runs already: parts that begin late need `steady` ones.
struct Curve {
    float start = 0, middle1 = 0, middle2 = 0, end = 0;
    float at1 = 0, at2 = 0;

    bool operator==(const Curve&) const = default;

    static constexpr Curve steady(float value) { return {value, value, value, value, 0, 100}; }
    static constexpr Curve line(float from, float to) { return {from, from, from, to, 0, 0}; }
    // Up to `top` within so many percent of the life, there until `fall_at`, then down to `to`.
    static constexpr Curve rise(float from, float top, float rise_at, float fall_at, float to = 0.1f) {
        return {from, top, top, to, rise_at, fall_at};
    }
};

// Frames of a texture, from left to right, then down. One frame: all of it.
struct SheetDef {
    int columns = 1, rows = 1;
    float frame_time = 0.03f;

    bool operator==(const SheetDef&) const = default;
};

// Speed, and an acceleration that changes over the part's life.
struct MotionDef {
    Vec3 velocity, force_start, force_end;

    bool operator==(const MotionDef&) const = default;
};

// How sprites, squares, bolts and trails meet what lies behind.
enum class SpriteBlend { MIX = 0, ADD = 1, ADD_2 = 2, ADD_4 = 3, SOLID = 5 };
// The same for sparks and meshes, whose `gain` brightens by itself.
enum class SparkBlend { ADD = 0, SUBTRACT = 1, SOLID = 6, MIX = 5 };
enum class Gain { PLAIN = 0, TWICE = 1, FOURFOLD = 2 };

// ---- what a part can be. Textures, meshes and effects go by their names in data/fx, without endings.

// A flat picture that faces the camera.
struct SpriteDef {
    enum Flag : uint32_t {
        SHEET = 1,        // runs the sheet
        BOUNCE = 32,      // on its own floor
        TO_TARGET = 256,  // lies in a plane turned towards the effect's target
        TURNING = 1024,   // by `turn`
        CLOSING = 16384,  // its place in the frame shrinks to nothing
        BACK_AND_FORTH = 131072,
        NOT_UPRIGHT = 262144,  // takes back UPRIGHT
        UPRIGHT = 524288,
        SAME_ON_SCREEN = 2097152,  // as large at any distance
        MOVES_AGAIN = 4194304,     // with every period
        ONLY_PLACE = 8388608,      // follows the place of its frame, neither turn nor size
        ANY_LIFE = 16777216,       // 0.7 to 1.3 times as long
    };
    uint32_t flags = 0;
    std::string texture;
    SpriteBlend blend = SpriteBlend::MIX;
    Color color;
    std::optional<Color> end_color;  // none: the same
    Curve size = Curve::steady(10);  // twice the side of what is seen, except for turning ones
    Curve opacity = Curve::steady(1);
    SheetDef sheet;
    MotionDef motion;
    float width = 1, height = 1;  // factors
    float turn = 0;               // radians a second
    float towards_camera = 0;     // units

    bool operator==(const SpriteDef&) const = default;
};

// A square that lies in the horizontal plane of its frame.
struct GroundDef {
    enum Flag : uint32_t {
        SHEET = 1,
        TURNING = 4,
        LIFTED = 8,  // by `height`
        QUARTER_TURN = 32,
        BACK_AND_FORTH = 131072,
        ON_GROUND = 2097152,  // that of the map
    };
    uint32_t flags = 0;
    std::string texture;
    SpriteBlend blend = SpriteBlend::MIX;
    Color color;
    std::optional<Color> end_color;
    Curve size = Curve::steady(10);  // the side
    Curve opacity = Curve::steady(1);
    Curve height;
    SheetDef sheet;
    float turn = 0;      // degrees a second
    bool decal = false;  // always turns, and always runs its sheet
    float area = 0;      // of a decal: a factor for its size; 0 is none

    bool operator==(const GroundDef&) const = default;
};

// Gives birth to sparks: quads, or copies of a mesh.
struct EmitterDef {
    enum Flag : uint32_t {
        AREA = 1,  // born within `area`
        ROUND = 2,
        WAITS_FOR_EFFECT = 16,  // one past its life stands still while its own effect goes on
        BOUNCE = 32,
        PULLED = 64,   // to the middle
        INWARD = 128,  // born flying to the middle
        ALONG_MOTION = 256,
        STRETCHED = 512,
        TURNING = 1024,
        MESHES = 2048,
        WITH_FRAME = 4096,  // directions turn with the frame
        ATTACHED = 8192,    // moves with the frame
        TURNED_TWICE = 32768,
        SHEET = 65536,
        BACK_AND_FORTH = 131072,
        UPRIGHT = 524288,
        OWN_TEXTURE = 1048576,  // for meshes
        FIVEFOLD = 2097152,     // five for each; what bursts needs this
        FLAT = 4194304,
        LEVEL = 33554432,    // start in the horizontal plane
        SILENT = 268435456,  // never gives birth
        WITH_EFFECT = 1073741824,
    };
    uint32_t flags = 0;
    std::string texture;
    SparkBlend blend = SparkBlend::ADD;
    Gain gain = Gain::PLAIN;
    Color color;
    std::optional<Color> end_color;
    Vec3 color_spread;
    Curve opacity = Curve::steady(1);  // over the life of a spark
    SheetDef sheet;
    MotionDef motion;  // of the emitter
    int rate = 10;     // a second; never more than one a frame, or five
    float spark_life = 1, life_spread = 0;
    float size = 10, size_spread = 0, end_size = 10;         // twice the side, except for turning ones
    float gravity = 0, gravity_spread = 0, end_gravity = 0;  // times 96 units/s² upwards: -0.5 falls
    float speed = 0, speed_spread = 0;
    float cone = 0;  // degrees from edge to edge, around the vertical
    Vec3 wind;
    Vec3 area;         // from side to side
    float hollow = 0;  // part of the area that stays empty
    Vec2 stretch{1, 1}, end_stretch{1, 1};
    int anchor = 1;  // of stretched ones: 0 hangs below its place, 2 stands on it, else it is the middle
    float turn = 0;
    std::string mesh;
    std::string effect;  // that each one carries

    bool operator==(const EmitterDef&) const = default;
};

// A model.
struct SolidDef {
    enum Flag : uint32_t {
        SIZED = 1,  // by `size`
        TURNING = 4,
        ALONG_MOTION = 256,  // its y axis
        SCROLLING = 2048,
        CLOSING = 16384,
        OWN_TEXTURE = 32768,  // `texture` instead of the mesh's
        SHEET = 65536,
        BACK_AND_FORTH = 131072,
        GROWING = 4194304,  // to `end_size`
        LIFTED = 8388608,
    };
    // Around what it turns: its way, axes made from its way, or its own.
    enum Axis { WAY = 0, WAY_1 = 1, WAY_2 = 2, WAY_3 = 3, X = 4, Y = 5, Z = 6 };

    uint32_t flags = 0;
    std::string mesh;
    std::string texture;
    SparkBlend blend = SparkBlend::ADD;
    Gain gain = Gain::PLAIN;
    Color color;
    std::optional<Color> end_color;
    Curve size;  // begins at a fifth of its start
    Curve opacity = Curve::steady(1);
    SheetDef sheet;
    float turn = 0;
    int axis = Y;
    Vec3 end_size{1, 1, 1};  // factors
    float lift = 0, end_lift = 0;
    Vec2 scroll;  // texture widths a second

    bool operator==(const SolidDef&) const = default;
};

// A ribbon behind its place.
struct TrailDef {
    std::string texture;
    SpriteBlend blend = SpriteBlend::MIX;
    Color color;
    std::optional<Color> end_color;
    float point_life = 0.3f;
    float width = 2, end_width = 0;  // half of it
    std::optional<float> opacity;    // none: that of the colour
    float end_opacity = 0;

    bool operator==(const TrailDef&) const = default;
};

// Jagged bolts from its place to the target, or straight up.
struct BoltDef {
    std::string texture;
    SpriteBlend blend = SpriteBlend::ADD;
    Color color;
    Curve opacity = Curve::steady(1);
    float width = 2;
    int pieces = 8;  // 2 to 16
    int bolts = 1;
    float length = 30;  // without a target

    bool operator==(const BoltDef&) const = default;
};

// A frame that moves and turns what hangs in it.
struct TurnDef {
    enum Flag : uint32_t { ANY_TURN = 1, CLOSING = 16384 };
    uint32_t flags = 0;
    Vec3 velocity;
    Vec3 spin;  // radians a second around x, y and z

    bool operator==(const TurnDef&) const = default;
};

// A frame that travels to the effect's target and starts another effect there.
struct ArrivalDef {
    std::string effect;

    bool operator==(const ArrivalDef&) const = default;
};

// A place in the tree, and nothing to see.
struct FrameDef {
    int kind = 0;  // as the file has it

    bool operator==(const FrameDef&) const = default;
};

struct EffectPart {
    Placement local;  // seen from the part that it hangs in
    float begin = 0, life = 0;
    bool moving = false;  // its time is that in which the whole effect travels
    std::variant<FrameDef, SpriteDef, GroundDef, EmitterDef, SolidDef, TrailDef, BoltDef, TurnDef, ArrivalDef> what;
    int above = -1;  // the part in whose frame this one stands; it has a lower number. -1: in the effect's own.

    bool operator==(const EffectPart&) const = default;
};

struct EffectFile {
    enum Flag : uint32_t {
        TARGETPOS = 8192,     // travels to the target
        TARGETID = 16384,     // stands where the caller's followed place is
        NEVERDIE = 65536,     // its parts start again and again, until somebody stops it
        SLOWFAST = 33554432,  // how it travels
        FASTSLOW = 67108864,
    };
    uint32_t flags = 0;
    float height = 0;  // added to that of the whole effect
    std::vector<EffectPart> parts;

    bool operator==(const EffectFile&) const = default;

    // Gives its number, for `above` of others.
    size_t add(EffectPart part, std::optional<size_t> above = {}) {
        part.above = above ? int(*above) : -1;
        parts.push_back(std::move(part));
        return parts.size() - 1;
    }
};

// None when the text is broken, has no parts, or is larger than any effect that can be drawn.
std::optional<EffectFile> read_effect(std::string_view json);
std::string write_effect(const EffectFile& effect);

// ---- files are named after the last part of a name, in small letters, however the tables write it
// "Skill\Level_Up.egp" is data/fx/eff/level_up.json.
std::string effect_key(std::string_view name);
// "fx/Dot.dds" is data/fx/efftex/dot.webp.
std::string effect_texture_key(std::string_view name);
// "Bird.x" is data/fx/effmesh/bird.glb.
std::string effect_mesh_key(std::string_view name);

}  // namespace velkor
