#pragma once

class RectTransform;

/// Lays a rectangle out and moves it the shortest way that keeps all of it on the screen, with a margin. Its scale
/// is not counted, so it may be about to pop up.
void KeepOnScreen(RectTransform& rect);
