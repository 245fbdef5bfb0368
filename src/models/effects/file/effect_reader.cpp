// Effect files to effects.
#include "engine/base/deep_json.h"
#include "engine/base/text.h"
#include "models/effects/file/effect_fields.h"

namespace velkor {
namespace {

// Far more than anybody could see at once. Each node that stands beside another one nests a level deeper.
constexpr size_t MOST_BYTES = 4 << 20, MOST_LEVELS = 1024, MOST_PARTS = 1000;

// No sum of effects may leave the range of numbers.
float finite(double n) { return float(std::isnan(n) ? 0 : std::clamp(n, -1e7, 1e7)); }
int small(int64_t n) { return int(std::clamp<int64_t>(n, -1'000'000'000, 1'000'000'000)); }
Vec3 point(const List& numbers) {
    auto number = [&](size_t i) { return finite(as_real(at(numbers, i))); };
    return {number(0), number(1), number(2)};
}

SpriteBlend sprite_blend(int64_t n) { return (n >= 1 && n <= 3) || n == 5 ? SpriteBlend(n) : SpriteBlend::MIX; }

SparkBlend spark_blend(int64_t n) {
    switch (n) {
        case 0:
        case 3:
        case 4:
            return SparkBlend::ADD;
        case 1:
        case 2:
            return SparkBlend::SUBTRACT;
        case 6:
            return SparkBlend::SOLID;
        default:
            return SparkBlend::MIX;
    }
}

class FieldReader {
public:
    explicit FieldReader(const Record& from) : _from(from) {}

    void operator()(std::string_view key, uint32_t& flags) { flags = uint32_t(integer(_from, key)); }
    void operator()(std::string_view key, std::string& name) { name = text(_from, key); }
    void operator()(std::string_view key, float& n, float missing) { n = finite(real(_from, key, missing)); }
    void operator()(std::string_view key, int& n, int missing) { n = small(integer(_from, key, missing)); }
    void operator()(std::string_view key, SpriteBlend& blend) { blend = sprite_blend(integer(_from, key)); }
    void operator()(std::string_view key, SparkBlend& blend) { blend = spark_blend(integer(_from, key)); }
    void operator()(std::string_view key, Gain& gain) {
        int64_t n = integer(_from, key);
        gain = n == 1 || n == 2 ? Gain(n) : Gain::PLAIN;
    }
    void operator()(std::string_view key, Vec3& v, float missing) {
        const Value& given = at(_from, key);
        v = given.is_array() ? point(given.get_array()) : Vec3{missing, missing, missing};
    }
    void operator()(std::string_view key, Color& color) {
        const List& c = list(_from, key);
        color = c.size() < 4 ? Color() : color_from(c).with_alpha(finite(as_real(at(c, 3))));
    }
    void operator()(std::string_view key, std::optional<Color>& color) {
        const List& c = list(_from, key);
        color = c.size() < 3 ? std::nullopt : std::optional(color_from(c));
    }
    void operator()(std::string_view key, std::optional<float>& n) {
        n = at(_from, key).is_number() ? std::optional(finite(real(_from, key))) : std::nullopt;
    }

    void either(std::string_view first, std::string_view second, std::string& name) {
        name = text(_from, first);
        name = name.empty() ? text(_from, second) : name;
    }
    void either(std::string_view first, std::string_view second, float& n, float missing) {
        n = finite(real(_from, first, real(_from, second, missing)));
    }
    void first_of_list(std::string_view key, float& n) { n = finite(as_real(at(list(_from, key), 0))); }
    void pair(std::string_view key, float& a, float& b) {
        Vec3 v = point(list(_from, key));
        a = v.x;
        b = v.y;
    }
    void two_points(std::string_view key, Vec2& a, Vec2& b) {
        const List& n = list(_from, key);
        auto number = [&](size_t i) { return n.empty() ? 1 : finite(as_real(at(n, i))); };
        a = {number(0), number(1)};
        b = {number(2), number(3)};
    }

private:
    static Color color_from(const List& c) {
        Vec3 v = point(c);
        return {v.x, v.y, v.z};
    }

    const Record& _from;
};

bool is_true(const Value& v) {
    if (v.is_string() || v.is_array() || v.is_object()) {
        return v.is_string()  ? !v.get_string().empty()
               : v.is_array() ? !v.get_array().empty()
                              : !v.get_object().empty();
    }
    return v.is_number() ? as_real(v) != 0 : as_truth(v);
}

Placement local_of(const Value& node) {
    const List& m = list(node, "m");
    if (m.size() != 16 || !std::ranges::all_of(m, [](const Value& n) { return n.is_number(); })) {
        return {};
    }
    auto row = [&](size_t from) {
        return Vec3{finite(as_real(m[from])), finite(as_real(m[from + 1])), finite(as_real(m[from + 2]))};
    };
    return {row(0), row(4), row(8), row(12)};
}

template <class Def>
Def read(const Value& node) {
    Def def;
    FieldReader from(record(node, "p"));
    fields(from, def);
    return def;
}

decltype(EffectPart::what) read_kind(const Value& node) {
    int kind = small(integer(node, "t"));
    switch (kind) {
        case 2:
            return read<EmitterDef>(node);
        case 3:
        case 6: {
            auto ground = read<GroundDef>(node);
            ground.decal = kind == 6;
            return ground;
        }
        case 4:
            return read<SolidDef>(node);
        case 5:
            return read<SpriteDef>(node);
        case 8:
            return read<TrailDef>(node);
        case 9:
            return read<BoltDef>(node);
        case 16:
            return read<TurnDef>(node);
        case 20:
            return read<ArrivalDef>(node);
        default:
            return FrameDef{kind};
    }
}

EffectPart read_part(const Value& node, int above) {
    return {.local = local_of(node),
            .begin = finite(real(node, "b")),
            .life = finite(real(node, "l")),
            .moving = is_true(at(node, "mv")),
            .what = read_kind(node),
            .above = above};
}

// The nested nodes as a list: each before those that hang in it, and these before its next sibling.
bool read_tree(const Value& root, std::vector<EffectPart>& parts) {
    struct Waiting {
        const Value* node;
        int above;
    };
    std::vector<Waiting> waiting{{&root, -1}};
    while (!waiting.empty()) {
        Waiting next = waiting.back();
        waiting.pop_back();
        if (!next.node->is_object()) {
            continue;
        }
        if (parts.size() == MOST_PARTS) {
            return false;
        }
        parts.push_back(read_part(*next.node, next.above));
        waiting.push_back({&at(*next.node, "s"), next.above});
        waiting.push_back({&at(*next.node, "c"), int(parts.size()) - 1});
    }
    return !parts.empty();
}

// The last part of a path, in small letters, without one of these endings.
std::string bare_name(std::string_view name, std::initializer_list<std::string_view> endings) {
    std::string key = lower_case(file_name(name));
    for (std::string_view ending : endings) {
        if (key.ends_with(ending)) {
            key.resize(key.size() - ending.size());
            break;
        }
    }
    return key;
}

}  // namespace

std::optional<EffectFile> read_effect(std::string_view json) {
    if (json.size() > MOST_BYTES) {
        return {};
    }
    std::optional<Value> file = parse_json(json, MOST_LEVELS);
    if (!file) {
        return {};
    }
    EffectFile effect;
    effect.flags = uint32_t(integer(*file, "f"));
    effect.height = finite(as_real(at(list(*file, "loc"), 1)));
    if (!read_tree(at(*file, "r"), effect.parts)) {
        return {};
    }
    return effect;
}

std::string effect_key(std::string_view name) { return bare_name(name, {".egp"}); }
std::string effect_texture_key(std::string_view name) {
    return bare_name(name, {".dds", ".tga", ".bmp", ".png", ".jpg"});
}
std::string effect_mesh_key(std::string_view name) { return bare_name(name, {".x"}); }

}  // namespace velkor
