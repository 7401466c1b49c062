#pragma once

#include "engine/clay/ClayMesh.h"
#include "engine/clay/ClayModel.h"

/// Raise it whenever the same description gives another mesh, so that meshes kept on disk are made anew.
inline constexpr int clayMesherVersion = 2;

/// Turns all of a model's clay into one mesh. It takes about a tenth of a second and may run on any thread.
ClayMesh MeshClay(const ClayModel& model);
