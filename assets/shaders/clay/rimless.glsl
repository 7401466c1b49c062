// The body of a figure in low quality: without the rim it needs no depth pass.
#define RIMLESS
#include "clay/body.glsl"
