// The screens of the hall: a material's picture in a graphic's rectangle, with scan lines and an ink edge.
#include "canvas-vertex.glsl"

#ifdef FRAGMENT
uniform sampler2D mainTexture;
in vec2 uv;
out vec4 result;

void main() {
    vec2 inside = (.5 - abs(uv - .5)) / fwidth(uv);
    float edge = min(inside.x, inside.y);
    vec3 picture = texture(mainTexture, uv).rgb * (.9 + .1 * sin(uv.y * 150.));
    result = vec4(mix(vec3(.133, .071, .169), picture, clamp(edge - 4., 0., 1.)), 1.) * clamp(edge, 0., 1.);
}
#endif
