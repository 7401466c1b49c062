/*
 * Draws a chosen part of a texture as one quad and rebuilds it when the texture or the part
 * changes.
 */
#include "engine/canvas/RawImage.h"

#include "engine/templates/Fields.h"

COMPONENT(RawImage);

void RawImage::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, uvRect);
}

void RawImage::SetTexture(std::shared_ptr<Texture> value) {
    if (std::exchange(texture, value) != value) MarkMeshDirty();
}

void RawImage::SetUvRect(const Rect& value) {
    if (std::exchange(uvRect, value) != value) MarkMeshDirty();
}

void RawImage::BuildMesh(CanvasMesh& mesh) {
    if (!texture) return;
    const TexturePatch whole = TexturePatch::Whole(*texture);
    // A patch starts at its upper left, hence the maximum y. The lower half of a texture stored
    // from the top starts at 0,0.5.
    const Rect part{whole.GetUv({uvRect.min.x, uvRect.GetMax().y}), whole.uv.size * uvRect.size};
    mesh.Add(GetLocalRect(), {texture.get(), part}, GetOpaqueColor());
}
