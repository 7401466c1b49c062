// Everything on a canvas. PICTURES, GLYPHS and EFFECTS say what the quads of one draw call need.

#include "canvas-vertex.glsl"

#ifdef FRAGMENT
uniform sampler2D pictures;
uniform sampler2D glyphs;

in vec2 uv;
in vec4 color;
flat in float threshold;
flat in vec3 effects;

out vec4 result;

// How much a distance field would rise across a whole page of the glyph atlas.
const float fieldAcrossPage = 2048.0 / 24.0;

vec4 Glyph() {
    // The rim is one pixel wide, but ends where the field does, or tiny glyphs would show their boxes.
    float fieldPerPixel = fieldAcrossPage * 0.7071 * length(vec4(dFdx(uv), dFdy(uv)));
    float rim = max(min(fieldPerPixel, 2.0 * threshold), 1e-4);
    return vec4(clamp((texture(glyphs, uv).r - threshold) / rim + 0.5, 0.0, 1.0));
}

void main() {
#if PICTURES && GLYPHS
    vec4 picture = texture(pictures, uv);
    vec4 glyph = Glyph();
    vec4 texel = threshold > 0.0 ? glyph : picture;
#elif GLYPHS
    vec4 texel = Glyph();
#elif PICTURES
    vec4 texel = texture(pictures, uv);
#else
    vec4 texel = vec4(1.0);
#endif

#if EFFECTS
    texel.rgb = mix(texel.rgb, vec3(dot(texel.rgb, vec3(0.3, 0.59, 0.11))), effects.x);
    result = texel * color;
    result.rgb = mix(result.rgb, vec3(texel.a * effects.z), effects.y);
#else
    result = texel * color;
#endif
}
#endif
