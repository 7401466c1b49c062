#pragma once

#include "engine/canvas/Graphic.h"

/// Shows a texture, or a part of it, over its whole rectangle: a camera's picture, a downloaded photo.
/// Without a texture it shows nothing.
class RawImage : public Graphic {
public:
    void Describe(Fields& f) override;

    const std::shared_ptr<Texture>& GetTexture() const { return texture; }
    void SetTexture(std::shared_ptr<Texture> value);
    /// The part that is shown, in shares of the picture from its lower left corner.
    void SetUvRect(const Rect& value);

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    std::shared_ptr<Texture> texture;
    Rect uvRect{{0, 0}, {1, 1}};
};
