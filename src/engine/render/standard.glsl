R"glsl(
// The look of ordinary things: a colour or a texture, lit or not.
uniform color base_color = 1, 1, 1, 1;
uniform float roughness = 1;
uniform float metallic = 0;
uniform float specular = 0;
uniform float rim = 0;
uniform float rim_tint = 0;
uniform color emission = 0, 0, 0, 1;
uniform sampler2D base_texture;
uniform sampler2D emission_texture;
uniform sampler2D normal_texture;
uniform sampler2D occlusion_texture;

#ifdef FRAGMENT

vec4 own_color(Point p) {
    vec4 c = base_color;
#ifdef BASE_TEXTURE
    vec4 t = texture(base_texture, p.uv);
#ifdef PICTURE_TEXTURE
    // Made for the UI: sRGB, multiplied by its opacity.
    t.rgb = decoded(t.rgb / max(t.a, 0.004));
#endif
#ifdef VALUES_TEXTURE
    t.rgb = decoded(t.rgb);
#endif
    c *= t;
#endif
#ifdef VERTEX_COLORS
    c *= vec4(decoded(p.color.rgb), p.color.a);
#endif
    return c;
}

#ifdef LIT
vec3 surface_normal(Point p) {
#ifdef NORMAL_TEXTURE
    vec3 n = texture(normal_texture, p.uv).xyz * 2.0 - 1.0;
    vec3 across = cross(p.normal, p.tangent.xyz) * p.tangent.w;
    return direction_of(p.tangent.xyz * n.x + across * n.y + p.normal * n.z);
#else
    return p.normal;
#endif
}

vec3 lit(Point p, vec3 c) {
    vec3 n = surface_normal(p);
    vec3 to_eye = direction_of(eye - p.position);
    vec3 around = ambient.rgb;
#ifdef OCCLUSION_TEXTURE
#ifdef OCCLUSION_ON_UV2
    around *= texture(occlusion_texture, p.uv2).r;
#else
    around *= texture(occlusion_texture, p.uv).r;
#endif
#endif
    vec3 matte = c * (1.0 - metallic);
    vec3 light = matte * around;
#ifdef SHINY
    vec3 shine = mix(vec3(0.16 * specular * specular), c, metallic);
    light += shine * around;
    float sharpness = 2.0 / max(pow(roughness, 4.0), 0.0001) - 2.0;
#endif
    for (int i = 0; i < LIGHTS; ++i) {
        float facing = max(dot(n, to_light[i].xyz), 0.0);
        light += matte * light_color[i].rgb * facing;
#ifdef SHINY
        vec3 middle = direction_of(to_light[i].xyz + to_eye);
        float highlight = pow(max(dot(n, middle), 0.0001), sharpness) * (sharpness + 8.0) / 8.0;
        light += shine * light_color[i].rgb * (to_light[i].w * highlight * facing);
#endif
#ifdef RIM
        float edge = pow(1.0 - max(dot(n, to_eye), 0.0), 3.0) * rim;
        light += light_color[i].rgb * mix(vec3(1.0), c, rim_tint) * (edge * (0.25 + 0.75 * facing));
#endif
    }
    return light;
}
#endif

vec4 fragment(Point p) {
    vec4 c = own_color(p);
#ifdef LIT
    c.rgb = lit(p, c.rgb);
#endif
#ifdef EMISSION
    vec3 glow = emission.rgb;
#ifdef EMISSION_TEXTURE
    glow *= texture(emission_texture, p.uv).rgb;
#endif
    c.rgb += glow;
#endif
    return c;
}
#endif
)glsl"
