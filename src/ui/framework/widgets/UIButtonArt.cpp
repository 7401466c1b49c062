/*
 * Dresses a button's plate, caption, price and icon, and keeps their look in step with the button.
 * Setters change the content, while `FollowPlate` takes colours from the plate's current dress and
 * dims the parts of a disabled button. It runs on creation, after a change of style and whenever
 * the parent button reports a new look. Missing labels, icons and spacers are skipped, so one
 * class serves buttons with and without a price.
 */
#include "ui/framework/widgets/UIButtonArt.h"

#include "engine/canvas/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "engine/widgets/Selectable.h"
#include "resources/loading/QelResourceManager.h"
#include "resources/loading/ShowPicture.h"

namespace {

constexpr float disabledNameAlpha = 0.75f;
constexpr float disabledPriceAlpha = 0.66f;
constexpr float disabledIconAlpha = 0.5f;

void Write(Ref<Label> label, std::string_view text) {
    if (!label) return;
    label->SetTemplateText(text);
    // Switching the object off, rather than leaving an empty label, lets it give up its room.
    label->GetObject().SetActive(!text.empty());
}

void Dress(Ref<Label> label, const PlateDress& dress, float alpha) {
    if (!label) return;
    label->SetColor(dress.captionColor);
    label->SetEdge(dress.captionEdge);
    // The dimming goes into the tint, apart from the caption colour that the dress dictates.
    label->SetTint(Color::White().WithAlpha(alpha));
}

}  // namespace

void UIButtonArt::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, plateStyles, buttonName, purchaseCost, purchaseIcon, leftIconSpacer, rightIconSpacer);
}
COMPONENT(UIButtonArt);

void UIButtonArt::OnCreate() {
    parentButton = GetComponentInParents<Selectable>();
    if (parentButton) parentButton->lookChanged.Connect(this, &UIButtonArt::FollowPlate);
    FollowPlate();
}

void UIButtonArt::UpdateButtonBackground(UIButtonAction action) {
    // A number outside the enum has no name. It falls back to `Utility`, which also keeps the
    // index below within the six styles; these must stand in the order of the enum.
    if (GetEnumName(action).empty()) action = UIButtonAction::Utility;
    GetComponent<Plate>()->SetStyle(plateStyles[static_cast<size_t>(action)]);
    // The new style may bring another dress, so the labels are coloured again.
    FollowPlate();
}

void UIButtonArt::UpdateButtonName(std::string_view key) {
    Write(buttonName, key);
}

void UIButtonArt::UpdateButtonPriceText(std::string_view text) {
    Write(purchaseCost, text);
}

void UIButtonArt::UpdateButtonPriceIcon(SpritePtr sprite) {
    if (!purchaseIcon) return;
    // Done before the new sprite is set, so that a loading icon from an earlier request doesn't
    // stay on the image.
    if (const auto resources = QelResourceManager::FindInstance()) resources->RemoveOdlLoadingIcon(purchaseIcon);
    purchaseIcon->GetObject().SetActive(sprite != nullptr);
    purchaseIcon->SetEnabled(true);
    purchaseIcon->SetSprite(std::move(sprite));
}

void UIButtonArt::LoadButtonPriceIcon(std::string path) {
    if (!purchaseIcon) return;
    // An earlier null sprite may have switched the object off.
    purchaseIcon->GetObject().SetActive(true);
    ShowPicture(std::move(path), purchaseIcon);
}

void UIButtonArt::UpdateIconSpace(Vec2 space) {
    if (leftIconSpacer) leftIconSpacer->SetMin(Horizontal, space.x);
    if (rightIconSpacer) rightIconSpacer->SetMin(Horizontal, space.y);
}

void UIButtonArt::FollowPlate() {
    // Without a parent button the art counts as enabled.
    const bool isOn = !parentButton || parentButton->IsInteractable();
    const PlateDress& dress = GetComponent<Plate>()->GetDress();
    Dress(buttonName, dress, isOn ? 1 : disabledNameAlpha);
    Dress(purchaseCost, dress, isOn ? 1 : disabledPriceAlpha);
    if (purchaseIcon) purchaseIcon->SetTint(Color::White().WithAlpha(isOn ? 1 : disabledIconAlpha));
}
