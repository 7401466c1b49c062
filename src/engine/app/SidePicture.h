#pragma once

#include "engine/base/Math.h"
#include "engine/graphics/Mesh.h"

#include <memory>
#include <string>

class Texture;

/// Fills a wide window to the left and right of the upright picture with an SVG asset, which is as high as the window
/// and repeats outwards.
class SidePicture {
public:
    explicit SidePicture(std::string asset);
    ~SidePicture();

    void Draw();

private:
    void FitToWindow();

    std::string asset;
    Int2 fittedWindow{0};
    std::unique_ptr<Texture> texture;
    Mesh mesh;
};
