#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/Sprite.h"

/// A centred row of stars for rarities and results, as high as its rectangle. Where that is too narrow they overlap.
class Stars : public Graphic {
public:
    void Describe(Fields& f) override;

    /// Empty stars follow the earned ones up to `outOf`. Those earned beyond it upgrade the stars from the left.
    void SetStars(int newEarned, int newOutOf = 0);

protected:
    void BuildMesh(CanvasMesh& mesh) override;

private:
    SpritePtr earnedStar;
    SpritePtr emptyStar;
    SpritePtr upgradedStar;
    int earned = 0;
    int outOf = 0;
};
