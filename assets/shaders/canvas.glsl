// Everything on a canvas. PICTURES, GLYPHS and EFFECTS say what the quads of one draw call need.
// A graphic's own material reads the same attributes, `viewProjection` and `pictures`.

#ifdef VERTEX
uniform mat4 viewProjection;

layout(location = 0) in vec3 position;
layout(location = 1) in vec2 cornerUv;
layout(location = 2) in vec4 cornerColor;  // premultiplied; its alpha is 0 where light is added
layout(location = 3) in float cornerThreshold;
layout(location = 4) in vec4 cornerEffects;  // grey, flash, opacity

out vec2 uv;
out vec4 color;
flat out float threshold;
flat out vec3 effects;

void main() {
    uv = cornerUv;
    color = cornerColor;
    threshold = cornerThreshold;
    effects = cornerEffects.xyz;
    gl_Position = viewProjection * vec4(position, 1.0);
}
#endif

#ifdef FRAGMENT
uniform sampler2D pictures;
uniform sampler2D glyphs;

in vec2 uv;
in vec4 color;
flat in float threshold;
flat in vec3 effects;

out vec4 result;

vec4 Glyph() {
    float field = texture(glyphs, uv).r;
    vec2 slope = vec2(dFdx(field), dFdy(field));
    return vec4(clamp((field - threshold) * inversesqrt(max(dot(slope, slope), 1e-8)) + 0.5, 0.0, 1.0));
}

void main() {
#if PICTURES && GLYPHS
    vec4 picture = texture(pictures, uv);
    vec4 glyph = Glyph();
    vec4 texel = threshold > 0.0 ? glyph : picture;
#elif GLYPHS
    vec4 texel = Glyph();
#else
    vec4 texel = texture(pictures, uv);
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
