/*
 * Draws a list of rectangles as white patches in its own color, and marks the mesh when they
 * change.
 */
#include "engine/widgets/TextCursor.h"

#include "engine/canvas/Sprite.h"

COMPONENT(TextCursor);

void TextCursor::SetRects(std::vector<Rect> value) {
    if (value == rects) return;
    rects = std::move(value);
    MarkMeshDirty();
}

void TextCursor::BuildMesh(CanvasMesh& mesh) {
    for (const Rect& rect : rects) mesh.Add(rect, Sprite::GetWhitePatch(), GetOpaqueColor());
}
