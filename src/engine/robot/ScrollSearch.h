#pragma once

#include <string_view>

#include "engine/base/Math.h"

class SceneObject;

/// Moves the scroll views around a thing until a place in its rectangle is well inside them.
void ScrollIntoView(SceneObject& thing, Vec2 share = Vec2(0.5f));

/// Scrolls so that a finger can get at a thing, as a player would before he taps. The robot keeps one of these for as
/// long as it waits for that thing. Scroll views that are locked stay as they are.
class ScrollSearch {
public:
    /// Call it once a frame while the thing is out of reach. `share` is the place in its rectangle.
    void Step(std::string_view path, Vec2 share);

private:
    /// A list makes only the cells in view. So where the path names the list, as in "list/text:Oma", it is paged
    /// through from its start.
    void TurnPage(std::string_view path);

    int nextPage = 0;
};
