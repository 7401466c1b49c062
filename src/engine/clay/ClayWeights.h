#pragma once

#include "engine/clay/ClayMesh.h"
#include "engine/clay/ClayModel.h"

/// Gives each vertex of a part's surface the bones that move it. Clothes take them from the skin below, so that
/// both bend alike. Around the joints it also deepens `fold`.
void BindToBones(ClayMesh& surface, const ClayPart& part, const ClayModel& model);
