// The ring's posts, pads, skirt and ropes in two flat tones. With an outline, and the front faces culled, it draws their
// ink line instead.
#include "scene.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec3 light;
layout(location = 3) in vec3 dark;
layout(location = 4) in vec3 rope;  // the side or 0, how far along it, whether it has an ink line

uniform vec4 bends[5];  // for each side: how far its ropes give, and where along them
uniform float ropeRadius;
uniform float frontRopes;  // how much of their thickness they have
uniform float outline;

out float vLit;
flat out vec3 vLight;
flat out vec3 vDark;

void main() {
    int side = int(rope.x + .5);
    vec4 bend = bends[side];
    float fromPost = rope.y < bend.w ? rope.y / bend.w : (1. - rope.y) / (1. - bend.w);
    float shown = side == 1 ? frontRopes : 1.;
    vec3 place = position + bend.xyz * sin(fromPost * 1.571) + normal * (outline * shown - ropeRadius * (1. - shown));
    gl_Position = outline > 0. && rope.z < .5 ? vec4(0.) : projection * view * model * vec4(place, 1.);
    vLit = dot(mat3(view) * normal, vec3(-.36, .60, .715)) - .4;
    vLight = outline > 0. ? vec3(.133, .071, .169) : light;
    vDark = outline > 0. ? vLight : dark;
}
#endif

#ifdef FRAGMENT
in float vLit;
flat in vec3 vLight;
flat in vec3 vDark;
out vec4 result;

void main() {
    result = vec4(mix(vDark, vLight, clamp(vLit / max(fwidth(vLit), 1e-4) + .5, 0., 1.)), 1.);
}
#endif
