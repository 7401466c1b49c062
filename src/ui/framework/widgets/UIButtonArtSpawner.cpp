/*
 * Builds a button's look from one of two templates and keeps the values that the look shows. Each
 * setter stores its value first and passes it on only once the art exists, so a call before
 * OnCreate isn't lost: OnCreate spawns the art and then replays all stored values into it. The
 * price icon has two sources, a sprite and a currency id, and each of their setters empties the
 * other one.
 */
#include "ui/framework/widgets/UIButtonArtSpawner.h"

#include "engine/canvas/Image.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Selectable.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

constexpr std::string_view actionButtonTemplateName = "frontEnd_uiButton_Action";
constexpr std::string_view purchaseButtonTemplateName = "frontEnd_uiButton_Purchase";

}  // namespace

void UIButtonArtSpawner::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, uiButtonStyle, uiButtonAction, buttonNameText, purchaseCostText, purchaseIconSprite, currencyId);
    FIELDS(f, iconSpace, defaultInteractivity, button, spawnTarget, interactiveObjects);
}
COMPONENT(UIButtonArtSpawner);

void UIButtonArtSpawner::OnCreate() {
    if (!button) button = GetComponentInParents<Selectable>();
    // This comes first, as the calls below use `art` without a check.
    SpawnArt();
    art->UpdateButtonBackground(uiButtonAction);
    art->UpdateButtonName(buttonNameText);
    art->UpdateButtonPriceText(purchaseCostText);
    art->UpdateIconSpace(iconSpace);
    ShowPriceIcon();
    UpdateButtonInteractivity(defaultInteractivity);
}

void UIButtonArtSpawner::UpdateButtonBackground(UIButtonAction action) {
    uiButtonAction = action;
    if (art) art->UpdateButtonBackground(action);
}

void UIButtonArtSpawner::UpdateButtonName(std::string key) {
    buttonNameText = std::move(key);
    if (art) art->UpdateButtonName(buttonNameText);
}

void UIButtonArtSpawner::UpdateButtonPriceText(std::string text) {
    purchaseCostText = std::move(text);
    if (art) art->UpdateButtonPriceText(purchaseCostText);
}

void UIButtonArtSpawner::UpdateButtonPriceIcon(SpritePtr sprite) {
    purchaseIconSprite = std::move(sprite);
    // An id left here would win, since ShowPriceIcon looks at the sprite only when the currency
    // gives no path.
    currencyId.clear();
    ShowPriceIcon();
}

void UIButtonArtSpawner::UpdateButtonPriceIconByCurrencyData(std::string id) {
    purchaseIconSprite = nullptr;
    currencyId = std::move(id);
    ShowPriceIcon();
}

void UIButtonArtSpawner::UpdateButtonInteractivity(bool isOn) {
    defaultInteractivity = isOn;
    // Before the art exists only the wish is stored; OnCreate calls this again with it.
    if (!art) return;
    if (button) button->SetInteractable(isOn);
    for (const Ref<SceneObject> shown : interactiveObjects) {
        if (shown) shown->SetActive(isOn);
    }
}

void UIButtonArtSpawner::UpdateIconSpace(Vec2 space) {
    iconSpace = space;
    if (art) art->UpdateIconSpace(space);
}

void UIButtonArtSpawner::SpawnArt() {
    const std::string_view name =
        uiButtonStyle == UIButtonStyle::Purchase ? purchaseButtonTemplateName : actionButtonTemplateName;

    if (!spawnTarget) spawnTarget = GetObject();
    if (const Ref<Image> placeholder = spawnTarget->GetComponent<Image>()) placeholder->SetAlpha(0);
    // The old children must go before the copy is made, or the new art would be destroyed with
    // them.
    spawnTarget->DestroyChildren();
    art = Instantiate(UITemplates::RequireTemplateComponent<UIButtonArt>(name), spawnTarget);
}

void UIButtonArtSpawner::ShowPriceIcon() {
    if (!art) return;
    // An unknown id gives an empty path, just like no id, and the sprite is used. After
    // UpdateButtonPriceIconByCurrencyData that sprite is null, which removes the icon.
    const std::string path = currencyId.empty() ? "" : Neighbour<ICurrencyIcons>().GetIconTexture(currencyId);
    path.empty() ? art->UpdateButtonPriceIcon(purchaseIconSprite) : art->LoadButtonPriceIcon(path);
}
