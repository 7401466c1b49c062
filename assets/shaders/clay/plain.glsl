// The body of a prop: no rim and no prints.
#define PLAIN
#define RIMLESS
#include "clay/body.glsl"
