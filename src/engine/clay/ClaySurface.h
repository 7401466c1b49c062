#pragma once

#include "engine/clay/ClayMesh.h"
#include "engine/clay/ClayModel.h"

/// The closed surface of a part. Its vertices have a position and a normal, nothing else yet.
ClayMesh MakeSurface(const ClayPart& part);

/// The model's cape, a sheet with two sides. Its vertices lack only their colours.
ClayMesh MakeCape(const ClayModel& model);
