// The ink line around a mesh: draw it a second time with this shader and the front faces culled.
#include "scene.glsl"

#ifdef VERTEX
uniform float thickness;  // in world units
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;

void main() {
    vec3 outward = normalize(transpose(inverse(mat3(model))) * normal);
    gl_Position = projection * view * (model * vec4(position, 1.) + vec4(outward * thickness, 0.));
}
#endif

#ifdef FRAGMENT
uniform vec4 tint;
out vec4 result;

void main() {
    result = vec4(tint.rgb, 1.) * tint.a;
}
#endif
