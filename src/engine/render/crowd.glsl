R"glsl(
// Figures in a crowd, see crowd.h: each vertex knows whose it is, and has its colour.
#define IN_CROWD
#define OWN_VERTEX

#ifdef VERTEX
void vertex(inout Point p) { p.color.rgb = decoded(p.color.rgb * thing_numbers); }
#endif

#ifdef FRAGMENT
vec4 fragment(Point p) { return p.color; }
#endif
)glsl"
