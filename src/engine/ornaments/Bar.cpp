/*
 * Builds a bar as layers of one mesh: the trough, the fill inset within it, then the notches on
 * top. The template word `bar` adds the component if needed and sets its fill amount.
 */
#include "engine/ornaments/Bar.h"

#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

void BuildBar(TemplateNode& node, JsonView fillAmount) {
    node.GetObject().GetOrAddComponent<Bar>()->SetFillAmount(fillAmount.AsFloat());
}

}  // namespace

COMPONENT(Bar);
TEMPLATE_WORD("bar", BuildBar);

void Bar::Stage::Describe(Fields& f) {
    FIELDS(f, below, sprite);
}

void Bar::Describe(Fields& f) {
    Image::Describe(f);
    FIELDS(f, trough, fillInset, stages, notches, notchColor);
}

void Bar::BuildMesh(CanvasMesh& mesh) {
    if (trough)
        ImageShape{.sliceScale = GetShape().sliceScale}.AddTo(mesh, trough.get(), GetLocalRect(), Color::White());
    const Rect inside = GetLocalRect().Grow(-fillInset);
    GetShape().AddTo(mesh, GetStageSprite().get(), inside, GetOpaqueColor());
    AddNotches(mesh, inside);
}

const SpritePtr& Bar::GetStageSprite() const {
    for (const Stage& stage : stages) {
        // The first match wins: with stages below 0.2 and 0.5, an amount of 0.1 takes the first,
        // 0.2 the second and 0.5 the image's own sprite.
        if (GetFillAmount() < stage.below) return stage.sprite;
    }
    return GetShownSprite();
}

void Bar::AddNotches(CanvasMesh& mesh, const Rect& rect) const {
    constexpr float notchWidth = 2;
    // A fill 300 wide and 30 high at amount 0.5 gives 150 - 10 = 140, so of 4 parts only the notch
    // at 75 is drawn, not the one at 150.
    const float lastPlace = rect.size.x * GetFillAmount() - rect.size.y / 3;  // clear of the round end
    const bool fromRight = GetShape().fillMethod == FillMethod::BarFromRight;
    for (int notch = 1; notch < notches; ++notch) {
        const float place = rect.size.x * notch / notches;
        if (place > lastPlace) return;
        const float left = std::round(fromRight ? rect.GetMax().x - place : rect.min.x + place) - notchWidth / 2;
        mesh.Add(Rect{{left, rect.min.y}, {notchWidth, rect.size.y}}, Sprite::GetWhitePatch(), notchColor);
    }
}
