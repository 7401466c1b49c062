// First pass: depth alone, from which the body finds its rim.
#include "clay/common.glsl"

#ifdef VERTEX
void main() {
    mat3 turn;
    gl_Position = projection * vec4(placeInView(turn), 1.);
}
#endif

#ifdef FRAGMENT
void main() {}
#endif
