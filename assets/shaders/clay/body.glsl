// Second pass: two flat tones, a cool rim, the prints and the ink lines inside the outline.
#include "clay/common.glsl"

#ifdef VERTEX
#define PASSED out
#else
#define PASSED in
#endif
PASSED vec4 vLines;
PASSED vec4 vPrint;
PASSED vec3 vLighting;  // towards the light, towards the rim, the depth beyond which a neighbour is background
flat PASSED vec3 vLight;
flat PASSED vec3 vDark;

#ifdef VERTEX
const vec3 towardsLight = vec3(-.36, .60, .715);

void main() {
    mat3 turn;
    vec3 place = placeInView(turn);
    gl_Position = projection * vec4(place, 1.);

    vec3 normal = normalize(turn * normalAndFold.xyz);
    vec4 behind = projectBehind(place, 22.);
    float lit = dot(normalize(turn * calmNormalAndShade.xyz), towardsLight) - .35 * calmNormalAndShade.w;
    vLighting = vec3(lit, (normal.x + .3 * normal.y) * (1. - lightAndCloth.w), behind.z / behind.w * .5 + .5);
    vLines = lines;
    vPrint = print;
    vLight = lightAndCloth.rgb;
    vDark = dark;
}
#endif

#ifdef FRAGMENT
uniform vec4 paintLight;
uniform vec4 paintDark;
uniform highp sampler2DArray prints;  // the chest, then the faces
uniform float face;
uniform float desaturation;
uniform vec4 fill;  // a colour, and how far the clay has sunk into it
#ifndef RIMLESS
uniform highp sampler2DShadow depthTexture;
#endif
out vec4 result;

const vec3 rimColor = vec3(.561, .941, .894);

float slopeOf(float value) {
    return length(vec2(dFdx(value), dFdy(value)));
}

// How much of this pixel lies within `units` of where `distance` is zero. The line keeps its width on the screen
// where the surface turns away or is stretched.
float lineCover(float distance, float slope, float units) {
    float width = units * clamp(slope * pixelsPerUnit, .85, 2.);
    return clamp((width - distance) / max(1.3 * slope, 1e-3) + .5, 0., 1.);
}

void main() {
    float lineSlope = slopeOf(vLines.y);
    bool isPainted = vLines.w > .5 && vLines.y < 0.;
    float lit = clamp((vLighting.x - .2) / max(1.2 * fwidth(vLighting.x), 1e-4) + .5, 0., 1.);
    vec3 color = isPainted ? mix(paintDark.rgb, paintLight.rgb, lit) : mix(vDark, vLight, lit);

#ifndef RIMLESS
    vec2 neighbour = (gl_FragCoord.xy - viewport.xy + vec2(3.8, 1.1) * pixelsPerUnit) / viewport.zw;
    color = mix(color, rimColor, texture(depthTexture, vec3(neighbour, vLighting.z)) * smoothstep(0., .25, vLighting.y));
#endif
#ifndef PLAIN
    vec4 printed = texture(prints, vec3(vPrint.xy, vPrint.w * (face + 1.)), -.8) * vPrint.z;
    color = color * (1. - printed.a) + printed.rgb;
#endif
    color = mix(mix(color, vec3(dot(color, vec3(.3, .59, .11))), desaturation), fill.rgb, fill.a);

    float ink = lineCover(abs(vLines.x), slopeOf(vLines.x), 3.);
    float line = lineCover(abs(vLines.y), lineSlope, 1.7 * vLines.z) * smoothstep(.1, .4, vLines.z);
    result = vec4(mix(color, inkColor, max(ink, line)), 1.) * alpha;
}
#endif
