#pragma once

#include "engine/clay/ClayMesh.h"

/// Leaves out the vertices that their neighbours can stand in for: neither the surface nor a line, a print or the
/// border of the light on it moves by much more than `tolerance`, in the figure's units.
ClayMesh ThinClay(const ClayMesh& mesh, float tolerance);
