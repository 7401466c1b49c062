#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"

/// A chain of light bulbs along the edge of its rectangle. Every other one is lit, and they swap in a steady beat.
class Bulbs : public Graphic {
public:
    Bulbs() { SetRaycastTarget(false); }
    void Describe(Fields& f) override;

    void OnFrame() override;

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    SpritePtr litBulb;
    SpritePtr dimBulb;
    float bulbSize = 18;
    float bulbSpacing = 38;
    /// From the rectangle's edge to the middle of the bulbs.
    float bulbInset = 14;
    /// How far the chain stays away from each corner.
    float cornerGap = 14;
    float swapSeconds = 0.4f;

    bool swapped = false;
};
