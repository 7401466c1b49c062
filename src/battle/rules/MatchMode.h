#pragma once

#include "engine/base/EnumNames.h"

/// The kind of a match: campaign, PVP, fight card or faction feud. No match is `ALL`; a query passes it to mean any.
enum class MatchMode { PVE, PVP, FC, FF, ALL };
ENUM_NAMES(MatchMode, PVE, PVP, FC, FF, ALL);
