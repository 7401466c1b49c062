#pragma once

#include "engine/clay/ClayModel.h"

class JsonView;

// The readers of a figure file; docs/figures.md explains its words. `file` is the whole of it.

/// The skeleton in its ordinary build, with both sides and the helpers.
Skeleton ReadSkeleton(JsonView file);
/// `figure` is one member of the file's cast.
ClayModel ReadClayModel(JsonView file, JsonView figure);
