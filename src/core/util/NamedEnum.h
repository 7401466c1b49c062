#pragma once

#include "engine/base/EnumNames.h"

/// Declares an enum together with its `ENUM_NAMES`, for those that are too long to be written twice.
#define NAMED_ENUM(Enum, ...)        \
    enum class Enum { __VA_ARGS__ }; \
    ENUM_NAMES(Enum, __VA_ARGS__)
