// The screens of the hall: a material's picture in a graphic's rectangle, with an ink edge.
#include "canvas-vertex.glsl"

#ifdef FRAGMENT
uniform sampler2D mainTexture;
in vec2 uv;
out vec4 result;

void main() {
    vec2 inside = (.5 - abs(uv - .5)) / fwidth(uv);
    float edge = min(inside.x, inside.y);
    result = vec4(mix(vec3(.133, .071, .169), texture(mainTexture, uv).rgb, clamp(edge - 4., 0., 1.)), 1.) * clamp(edge, 0., 1.);
}
#endif
