#pragma once

#include "engine/base/EnumNames.h"

/// A superstar is activated with his shards or with his poster, and promoted with more shards.
enum class ActivatePromoteMode { Activate, Promote, PosterActivate };
ENUM_NAMES(ActivatePromoteMode, Activate, Promote, PosterActivate);
