// Third pass: the ink outline, drawn with the front faces culled. It steps back in depth, most of all in folds
// and joints, which would otherwise fill with scribbles.
#include "clay/common.glsl"

#ifdef VERTEX
uniform float outline;  // in the figure's units
uniform float outlineWidth;

void main() {
    mat3 turn;
    vec3 place = placeInView(turn);
    vec2 outwards = normalize(turn * normalAndFold.xyz).xy;
    gl_Position = projectBehind(place, 6. + 24. * normalAndFold.w);
    gl_Position.xy += outwards / max(length(outwards), .35) * outline * outlineWidth * pixelsPerUnit * 2. / viewport.zw * gl_Position.w;
}
#endif

#ifdef FRAGMENT
uniform vec4 outlineColor;
out vec4 result;

void main() {
    result = vec4(mix(inkColor, outlineColor.rgb, outlineColor.a), 1.) * alpha;
}
#endif
