// Repeats a picture from the edges of the upright picture outwards.
#ifdef VERTEX
layout(location = 0) in vec2 position;
layout(location = 1) in vec2 uv;
out vec2 place;

void main() {
    place = uv;
    gl_Position = vec4(position, 0., 1.);
}
#endif

#ifdef FRAGMENT
uniform sampler2D picture;
uniform vec4 veil;
in vec2 place;
out vec4 result;

void main() {
    // It is made as high as the window, so filtering would only cost time.
    result = texelFetch(picture, ivec2(fract(place) * vec2(textureSize(picture, 0))), 0) * (1. - veil.a) + veil;
}
#endif
