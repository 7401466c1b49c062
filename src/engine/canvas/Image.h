#pragma once

#include "engine/canvas/Graphic.h"
#include "engine/canvas/ImageShape.h"
#include "engine/layout/ILayoutElement.h"

/// Shows a sprite, or without one a plain rectangle of its colour. A sprite with slices keeps its corners.
class Image : public Graphic, public ILayoutElement {
public:
    /// Such an image is a logged error when it is drawn without a sprite. A template's image needs one unless it is
    /// given a colour and no picture.
    bool needsSprite = false;

    void Describe(Fields& f) override;

    const SpritePtr& GetSprite() const { return sprite; }
    void SetSprite(SpritePtr value);
    /// Shown in place of the sprite until it is set to empty again.
    void SetOverrideSprite(SpritePtr value);
    const SpritePtr& GetShownSprite() const { return overrideSprite ? overrideSprite : sprite; }

    float GetFillAmount() const { return fillAmount; }
    void SetFillAmount(float value);
    void SetFit(ImageFit value);
    /// Makes the corners and the ink of a sliced sprite smaller or larger.
    void SetSliceScale(float value);
    /// Gives the object the sprite's own size.
    void SetNativeSize();

    LayoutSize GetLayoutSize(Axis axis) override;
    int GetLayoutPriority() const override { return backgroundPriority; }

protected:
    void BuildMesh(CanvasMesh& mesh) override;
    ImageShape GetShape() const { return {fit, fillMethod, fillAmount, sliceScale}; }

private:
    void ReplaceSprite(SpritePtr& slot, SpritePtr value);

    SpritePtr sprite;
    SpritePtr overrideSprite;
    float fillAmount = 1;
    FillMethod fillMethod = FillMethod::Left;
    ImageFit fit = ImageFit::Stretch;
    float sliceScale = 1;
};
