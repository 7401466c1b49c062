#pragma once

#include "engine/canvas/Image.h"

/// An image whose fill lies in a trough. It can have notches, and change its sprite as it runs low.
class Bar : public Image {
public:
    /// `sprite` is shown while the fill amount is under `below`.
    struct Stage {
        float below = 0;
        SpritePtr sprite;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    const SpritePtr& GetStageSprite() const;
    void AddNotches(CanvasMesh& mesh, const Rect& rect) const;

    SpritePtr trough;
    /// The gap between the trough's edge and the fill.
    float fillInset = 0;
    /// From the lowest up.
    std::vector<Stage> stages;
    /// The number of parts that the full bar is cut into.
    int notches = 0;
    Color notchColor = Color::Black();
};
