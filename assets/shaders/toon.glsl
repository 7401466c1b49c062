// Two flat tones with a hard edge between them, for each light.
#include "scene.glsl"

#ifdef VERTEX
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
out vec3 worldPosition;
out vec3 worldNormal;

void main() {
    worldPosition = (model * vec4(position, 1.)).xyz;
    worldNormal = transpose(inverse(mat3(model))) * normal;
    gl_Position = projection * view * vec4(worldPosition, 1.);
}
#endif

#ifdef FRAGMENT
uniform vec4 tint;
uniform float shade;  // the brightness where no light falls
in vec3 worldPosition;
in vec3 worldNormal;
out vec4 result;

const float edgeOfLight = .2;

void main() {
    vec3 light = vec3(0.);
    for (int i = 0; i < lightCount; ++i) {
        vec3 toLight = lightPlaces[i].xyz - worldPosition * lightPlaces[i].w;
        float reach = 1. - lightPlaces[i].w * min(length(toLight) / lightColors[i].w, 1.);
        float facing = dot(normalize(worldNormal), normalize(toLight)) * reach;
        light += lightColors[i].rgb * clamp((facing - edgeOfLight) / max(fwidth(facing), 1e-4) + .5, 0., 1.);
    }
    result = vec4(tint.rgb * mix(vec3(shade), vec3(1.), light), 1.) * tint.a;
}
#endif
