// Effects to effect files.
#include "engine/base/text.h"
#include "models/effects/file/effect_fields.h"

namespace velkor {
namespace {

// What a file says by leaving it out is left out. Takes its arguments as the reader does, and changes none.
class FieldWriter {
public:
    explicit FieldWriter(Record& to) : _to(to) {}

    void operator()(std::string_view key, uint32_t flags) { put(key, int64_t(flags), flags != 0); }
    void operator()(std::string_view key, const std::string& name) {
        put(key, boost::json::string(name), !name.empty());
    }
    void operator()(std::string_view key, float& n, float missing) { put(key, number(n), n != missing); }
    void operator()(std::string_view key, int& n, int missing) { put(key, n, n != missing); }
    void operator()(std::string_view key, SpriteBlend blend) { put(key, int(blend), blend != SpriteBlend::MIX); }
    void operator()(std::string_view key, SparkBlend blend) { put(key, int(blend), blend != SparkBlend::ADD); }
    void operator()(std::string_view key, Gain gain) { put(key, int(gain), gain != Gain::PLAIN); }
    void operator()(std::string_view key, Vec3 v, float missing) {
        put(key, numbers({v.x, v.y, v.z}), v != Vec3{missing, missing, missing});
    }
    void operator()(std::string_view key, Color c) { put(key, numbers({c.r, c.g, c.b, c.a}), c != Color()); }
    void operator()(std::string_view key, const std::optional<Color>& c) {
        put(key, c ? Value(numbers({c->r, c->g, c->b})) : Value(), c.has_value());
    }
    void operator()(std::string_view key, std::optional<float> n) { put(key, number(n.value_or(0)), n.has_value()); }

    void either(std::string_view key, std::string_view, const std::string& name) { (*this)(key, name); }
    void either(std::string_view key, std::string_view, float& n, float missing) { (*this)(key, n, missing); }
    void first_of_list(std::string_view key, float n) { put(key, numbers({n}), n != 0); }
    void pair(std::string_view key, float a, float b) { put(key, numbers({a, b}), a != 0 || b != 0); }
    void two_points(std::string_view key, Vec2 a, Vec2 b) {
        put(key, numbers({a.x, a.y, b.x, b.y}), a != Vec2{1, 1} || b != Vec2{1, 1});
    }

    // As short as a float is: 0.1 and not 0.10000000149.
    static Value number(float n) { return real_number(number_text(n)); }
    static List numbers(std::initializer_list<float> all) {
        List list;
        for (float n : all) {
            list.push_back(number(n));
        }
        return list;
    }

private:
    void put(std::string_view key, Value value, bool said) {
        if (said) {
            _to[key] = std::move(value);
        }
    }

    Record& _to;
};

int kind_of(const FrameDef& d) { return d.kind; }
int kind_of(const SpriteDef&) { return 5; }
int kind_of(const GroundDef& d) { return d.decal ? 6 : 3; }
int kind_of(const EmitterDef&) { return 2; }
int kind_of(const SolidDef&) { return 4; }
int kind_of(const TrailDef&) { return 8; }
int kind_of(const BoltDef&) { return 9; }
int kind_of(const TurnDef&) { return 16; }
int kind_of(const ArrivalDef&) { return 20; }

Record record_of(EffectPart part) {
    Record node;
    Record parameters;
    std::visit(
        [&](auto& what) {
            node["t"] = kind_of(what);
            FieldWriter to(parameters);
            fields(to, what);
        },
        part.what);
    if (const Placement& m = part.local; m != Placement()) {
        node["m"] = FieldWriter::numbers({m.x.x, m.x.y, m.x.z, 0, m.y.x, m.y.y, m.y.z, 0, m.z.x, m.z.y, m.z.z, 0,
                                          m.origin.x, m.origin.y, m.origin.z, 1});
    }
    FieldWriter to(node);
    to("b", part.begin, 0);
    to("l", part.life, 0);
    if (part.moving) {
        node["mv"] = 1;
    }
    if (!parameters.empty()) {
        node["p"] = std::move(parameters);
    }
    return node;
}

// Siblings hang in each other: "c" is the first in a frame, "s" the next beside a part.
Value tree_of(const std::vector<EffectPart>& parts) {
    // The first written so far in each frame; that of the effect comes first.
    std::vector<Value> first(parts.size() + 1);
    for (size_t i = parts.size(); i > 0; --i) {
        const EffectPart& part = parts[i - 1];
        Record node = record_of(part);
        Value& beside = first[size_t(part.above + 1)];
        if (!first[i].is_null()) {
            node["c"] = std::move(first[i]);
        }
        if (!beside.is_null()) {
            node["s"] = std::move(beside);
        }
        beside = std::move(node);
    }
    return std::move(first[0]);
}

}  // namespace

std::string write_effect(const EffectFile& effect) {
    Record file;
    FieldWriter to(file);
    to("f", effect.flags);
    if (effect.height != 0) {
        file["loc"] = FieldWriter::numbers({0, effect.height, 0});
    }
    file["r"] = tree_of(effect.parts);
    return write_json(with_integers(file));
}

}  // namespace velkor
