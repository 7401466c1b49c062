// The body of a prop: no rim and no prints.
#define PLAIN
#include "clay/body.glsl"
