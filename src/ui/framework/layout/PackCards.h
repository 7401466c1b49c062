#pragma once

class SceneObject;

/// Sets the active children of `room`, which are all of one size, in as many rows as let them be largest, and shrinks
/// them until all fit. They stand at the left end for an `alignment` of 0, and at the right end for 1. Returns their
/// scale.
float PackCards(SceneObject& room, float gap, float alignment);
