// A picture on the mesh "Quad", with an ink edge: the screens of the hall.
#include "scene.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 position;
out vec2 vPlace;

void main() {
    vPlace = position.xy;
    gl_Position = projection * view * model * vec4(position, 1.);
}
#endif

#ifdef FRAGMENT
uniform sampler2D mainTexture;
in vec2 vPlace;
out vec4 result;

void main() {
    vec2 inside = (.5 - abs(vPlace)) / fwidth(vPlace);
    float edge = min(inside.x, inside.y);
    vec3 picture = texture(mainTexture, vPlace * vec2(1., -1.) + .5).rgb;
    result = vec4(mix(vec3(.133, .071, .169), picture, clamp(edge - 4., 0., 1.)), 1.) * clamp(edge, 0., 1.);
}
#endif
