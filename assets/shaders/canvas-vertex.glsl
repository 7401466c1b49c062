// The vertex stage of all that a canvas draws. A graphic's own material includes it and samples `pictures`.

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
