R"glsl(
// The first stage of every family: finds the placement of this copy and the pull of its bones.
layout(location = 0) in vec3 at_position;
layout(location = 1) in vec4 at_normal;
layout(location = 2) in vec4 at_tangent;
layout(location = 3) in vec2 at_uv;
layout(location = 4) in vec2 at_uv2;
layout(location = 5) in vec4 at_color;
layout(location = 6) in uvec4 at_binds;
layout(location = 7) in vec4 at_weights;
#ifdef IN_CROWD
layout(location = 8) in uint at_thing;
#endif

// Placements of things and bones, three texels each: three columns and an origin in a row. A fourth texel belongs to
// things; its x is where their bones begin, the others are numbers of their own.
uniform sampler2D placements;
uniform int first_thing;

out vec3 point_position;
out vec3 point_normal;
out vec4 point_tangent;
out vec2 point_uv;
out vec2 point_uv2;
out vec4 point_color;

// All passes over one shape must reach exactly the same depth.
invariant gl_Position;

struct Place {
    vec4 a, b, c;
};

vec4 texel(int i) { return texelFetch(placements, ivec2(i & 1023, i >> 10), 0); }
Place place_at(int i) { return Place(texel(i), texel(i + 1), texel(i + 2)); }

vec3 x_of(Place p) { return p.a.xyz; }
vec3 y_of(Place p) { return vec3(p.a.w, p.b.xy); }
vec3 z_of(Place p) { return vec3(p.b.zw, p.c.x); }

vec3 turned(Place p, vec3 v) { return x_of(p) * v.x + y_of(p) * v.y + z_of(p) * v.z; }
vec3 placed(Place p, vec3 v) { return turned(p, v) + p.c.yzw; }

// Stays upright on its surface however uneven or mirrored the axes are.
vec3 normal_placed(Place p, vec3 n) {
    vec3 x = x_of(p), y = y_of(p), z = z_of(p);
    vec3 yz = cross(y, z);
    vec3 out_of = yz * n.x + cross(z, x) * n.y + cross(x, y) * n.z;
    return dot(x, yz) < 0.0 ? -out_of : out_of;
}

void main() {
    Point p = Point(at_position, at_normal.xyz, at_tangent, at_uv, at_uv2, at_color);
#ifdef IN_CROWD
    int thing = first_thing + int(at_thing) * 4;
#else
    int thing = first_thing + gl_InstanceID * 4;
#endif
#ifdef SKINNED
    int bones = int(texel(thing + 3).x);
    Place pull = Place(vec4(0), vec4(0), vec4(0));
    for (int i = 0; i < 4; ++i) {
        if (at_weights[i] > 0.0) {  // most points hang on one or two
            Place bone = place_at(bones + int(at_binds[i]) * 3);
            pull.a += bone.a * at_weights[i];
            pull.b += bone.b * at_weights[i];
            pull.c += bone.c * at_weights[i];
        }
    }
    p.position = placed(pull, p.position);
    p.normal = normal_placed(pull, p.normal);
    p.tangent.xyz = turned(pull, p.tangent.xyz);
#endif
    Place place = place_at(thing);
    p.position = placed(place, p.position);
    p.normal = direction_of(normal_placed(place, p.normal));
    p.tangent.xyz = direction_of(turned(place, p.tangent.xyz));
#ifdef OWN_VERTEX
    thing_numbers = texel(thing + 3).yzw;
    thing_place = place.c.yzw;
    vertex(p);
#endif
    point_position = p.position;
    point_normal = p.normal;
    point_tangent = p.tangent;
    point_uv = p.uv;
    point_uv2 = p.uv2;
    point_color = p.color;
    gl_Position = to_clip * vec4(p.position, 1.0);
}
)glsl"
