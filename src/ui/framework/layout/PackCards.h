#pragma once

#include "engine/base/Math.h"

class SceneObject;

/// How cards of one size stand in a room: in as many rows as let them be largest, and shrunk until all fit.
struct CardGrid {
    int columns = 1;
    int rows = 1;
    float scale = 0;

    CardGrid(int count, Vec2 card, Vec2 gap, Vec2 room);
};

/// Sets the active children of `room` in such a grid, whose places have the size of the largest. They stand at the left
/// end for an `alignment` of 0, and at the right end for 1. Returns their scale.
float PackCards(SceneObject& room, float gap, float alignment);
