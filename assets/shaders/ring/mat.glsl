// The ring's mat: a star in a circle, the wrestlers' shadows, the target's mark, and the wave of a slam.
#include "scene.glsl"

uniform vec4 platform;  // its middle and half its size, as x and z

#ifdef VERTEX
layout(location = 0) in vec2 corner;  // from -1 to 1

uniform vec4 wave;  // x, z, depth, seconds since it began
uniform vec4 litColor;
uniform vec4 farColor;

out vec2 vPlace;
out vec3 vColor;

void main() {
    vPlace = platform.xy + corner * platform.zw;
    float away = distance(vPlace, wave.xy);
    vec2 slack = 1. - pow(abs(corner), vec2(6.));
    float dip = wave.z * exp(-wave.w * 5. - away / 380.) * cos(wave.w * 26. - away / 75.) * slack.x * slack.y;
    gl_Position = projection * view * model * vec4(vPlace.x, -dip, vPlace.y, 1.);
    float dusk = smoothstep(180., 700., length(vPlace * vec2(.9, 1.)));
    vColor = mix(litColor.rgb, farColor.rgb, clamp(dusk + dip / 22., 0., 1.2));
}
#endif

#ifdef FRAGMENT
uniform vec4 emblemColor;
uniform vec4 shadows[4];  // x, z, radius
uniform vec3 mark;        // x, z, radius

in vec2 vPlace;
in vec3 vColor;
out vec4 result;

// How much of the pixel lies where a distance is negative.
float cover(float distance) {
    return clamp(.5 - distance / max(fwidth(distance), 1e-3), 0., 1.);
}

// The star's fifths are folded onto each other, which leaves one edge to measure from.
float distanceToStar(vec2 p) {
    const vec2 fold = vec2(.809, -.588);
    p.x = abs(p.x);
    p -= 2. * max(dot(fold, p), 0.) * fold;
    p -= 2. * max(dot(fold * vec2(-1., 1.), p), 0.) * fold * vec2(-1., 1.);
    return dot(vec2(abs(p.x), p.y - 170.), vec2(.94, .34));
}

void main() {
    vec2 fromEmblem = vPlace - vec2(0., -90.);
    float emblem = min(abs(length(fromEmblem) - 205.) - 8., distanceToStar(fromEmblem * vec2(1., -1.)));
    vec3 color = mix(vColor, emblemColor.rgb, cover(emblem) * emblemColor.a);

    float shadow = 1e4;
    for (int i = 0; i < 4; ++i) shadow = min(shadow, length((vPlace - shadows[i].xy) * vec2(1., 1.3)) - shadows[i].z + 4.);
    color = mix(color, vec3(.659, .404, .165), .42 * cover(shadow));
    color = mix(color, vec3(.941, .196, .235), cover(abs(distance(vPlace, mark.xy) - mark.z) - 9.) * step(1., mark.z));

    vec2 inside = platform.zw - abs(vPlace - platform.xy) - vec2(6., 22.);
    result = vec4(mix(color, vec3(.133, .071, .169), cover(min(inside.x, inside.y))), 1.);
}
#endif
