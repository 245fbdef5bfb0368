R"glsl(
// What every family of looks can use; it stands before the family's own text.

// Of the vertex or the pixel at hand, in the world.
struct Point {
    vec3 position;
    vec3 normal;   // length 1; towards the viewer also on back faces
    vec4 tangent;  // w tells which way the texture runs
    vec2 uv;
    vec2 uv2;
    vec4 color;  // as it stands in the mesh
};

const int LIGHTS = 4;

layout(std140) uniform View {
    mat4 to_clip;
    vec3 eye;
    float time;  // in seconds, starting again every hour
    vec3 view_right;
    float fog_density;
    vec3 view_up;
    float subject;  // how far away that is which one wants to see, or 0
    vec3 view_back;
    float spare;
    vec4 fog_color;
    vec4 ambient;                // colour times energy
    vec4 to_light[LIGHTS];       // w: how strongly it shines back from smooth surfaces
    vec4 light_color[LIGHTS];    // colour times energy; black without a light
};

#ifdef VERTEX
// What a thing brings along for its own shader; see MeshNode::set_numbers.
vec3 thing_numbers;
vec3 thing_place;  // where its origin is
#endif

vec3 decoded(vec3 srgb) {
    return mix(srgb / 12.92, pow((srgb + 0.055) / 1.055, vec3(2.4)), step(0.04045, srgb));
}

// Also for a direction without length, which stays without.
vec3 direction_of(vec3 v) { return v * inversesqrt(max(dot(v, v), 1e-20)); }

// As the camera sees it: x to the right, y up, z towards the viewer.
vec3 in_view(vec3 direction) {
    return vec3(dot(direction, view_right), dot(direction, view_up), dot(direction, view_back));
}
)glsl"
