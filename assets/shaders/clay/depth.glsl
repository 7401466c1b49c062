// First pass: depth alone, from which the body finds its rim. It also hides the inside of a figure that fades.
#include "clay/common.glsl"

#ifdef VERTEX
void main() {
    mat3 turn;
    gl_Position = projection * vec4(placeInView(turn), 1.);
}
#endif

#ifdef FRAGMENT
out vec4 result;

void main() {
    result = vec4(0.);
}
#endif
