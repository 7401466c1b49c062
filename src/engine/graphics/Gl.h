#pragma once

// OpenGL ES 3.0. Only sources include this, never headers: it is large.
#include <epoxy/gl.h>
