/*
 * Connects a sprite with the template, the layout and the mesh. A template's image gets its sprite
 * first and, if nothing else sizes it, the sprite's size after the build. Later changes mark the
 * mesh as dirty, and the layout only if the wished size changes. The quads themselves come from
 * `ImageShape`.
 */
#include "engine/canvas/Image.h"

#include <algorithm>

#include "engine/files/Assets.h"
#include "engine/layout/Layout.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateNode.h"

namespace {

/// A plain picture that the template gives no size has its own.
void GiveNativeSize(Image& image) {
    const RectTransform& rect = image.GetRect();
    const bool isPlaced = rect.GetSizeDelta() != Vec2(0) || rect.GetAnchorMin() != rect.GetAnchorMax();
    if (isPlaced || image.GetComponent<LayoutGroup>()) return;
    if (image.GetSprite() && !image.GetSprite()->GetSlices().IsSliced()) image.SetNativeSize();
}

void BuildImage(TemplateNode& node, JsonView spriteName) {
    node.GetObject().GetRect();
    const Ref<Image> image = node.GetObject().GetOrAddComponent<Image>();
    SpritePtr sprite;
    ReadField(spriteName, sprite);
    image->SetSprite(sprite);
    // Only a colour without a sprite makes a plain rectangle legitimate. A name that cannot be
    // found still gives a blank sprite, not an empty pointer.
    image->needsSprite = sprite || !node.Has("color");
    // Put off because `GiveNativeSize` looks at the size, the anchors and the layout group, which
    // must be settled by then.
    node.AfterBuild([image] { GiveNativeSize(*image); });
}

}  // namespace

COMPONENT(Image);
TEMPLATE_WORD("image", BuildImage);

void Image::Describe(Fields& f) {
    Graphic::Describe(f);
    FIELDS(f, sprite, needsSprite, fillAmount, fillMethod, fit, sliceScale);
}

void Image::SetSprite(SpritePtr value) {
    ReplaceSprite(sprite, std::move(value));
}

void Image::SetOverrideSprite(SpritePtr value) {
    ReplaceSprite(overrideSprite, std::move(value));
}

// `slot` is one of the two sprite members. The wishes are measured before and after the swap; they
// depend on `sprite` alone, so an override never causes a new layout.
void Image::ReplaceSprite(SpritePtr& slot, SpritePtr value) {
    if (slot == value) return;
    const auto getWishes = [this] {
        return Vec2(GetLayoutSize(Horizontal).preferred, GetLayoutSize(Vertical).preferred);
    };
    const Vec2 oldWishes = getWishes();
    slot = std::move(value);
    MarkMeshDirty();
    if (getWishes() != oldWishes) Layout::MarkDirty(GetObject());
}

void Image::SetFillAmount(float value) {
    // A comparison with NaN is false, so NaN becomes 0 like negative values do; 1.5 becomes 1.
    value = value > 0 ? std::min(value, 1.0f) : 0;  // also for 0 / 0
    if (std::exchange(fillAmount, value) != value) MarkMeshDirty();
}

void Image::SetFit(ImageFit value) {
    if (std::exchange(fit, value) != value) MarkMeshDirty();
}

void Image::SetSliceScale(float value) {
    if (std::exchange(sliceScale, value) != value) MarkMeshDirty();
}

void Image::SetNativeSize() {
    // The margin for ink is taken off on both sides: a sprite 100 wide with `outside` 10 makes the
    // object 80 wide.
    if (const SpritePtr& shown = GetShownSprite()) GetRect().SetSize(shown->GetSize() - 2 * shown->GetSlices().outside);
}

LayoutSize Image::GetLayoutSize(Axis axis) {
    if (!sprite) return {};
    const SpriteSlices& slices = sprite->GetSlices();
    if (!slices.IsSliced()) return {.preferred = sprite->GetSize()[axis], .flexible = 0};
    // The least size at which the corners need not shrink: with cuts of 12 and 12, `outside` 2 and
    // scale 1 it is 20, which `ImageShape` grows back to 24.
    return {.preferred = (slices.low[axis] + slices.high[axis] - 2 * slices.outside) * sliceScale};
}

void Image::BuildMesh(CanvasMesh& mesh) {
    // Leaves the mesh empty. As the mesh then counts as built, the report comes once per rebuild
    // and not once per drawing.
    if (needsSprite && !GetShownSprite()) return Assets::Report("The image {} has no sprite", GetObject().GetPath());
    GetShape().AddTo(mesh, GetShownSprite().get(), GetLocalRect(), GetOpaqueColor());
}
