#pragma once

#include "engine/files/Assets.h"

/// Lets an empty page stand for the screens of features that home only leads to. It must be a fixture's first base,
/// because a world reads the list of screens only once.
struct LaterScreenList {
    Hold root = Assets::AddRoot(Assets::GetProjectFolder() / "tests/frontend/home/later-screens");
};
