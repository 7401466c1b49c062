#pragma once

#include "core/Neighbour.h"
#include "ui/framework/widgets/UIButtonArt.h"

enum class UIButtonStyle { Action, Purchase };
ENUM_NAMES(UIButtonStyle, Action, Purchase);

/// For the component that knows the currencies.
class ICurrencyIcons {
public:
    static constexpr Presence presence = Presence::Always;

    /// The on-demand path of the currency's icon; empty for an unknown id.
    virtual std::string GetIconTexture(std::string_view /*currencyId*/) const { return {}; }
};

/// Gives a bare button the shared look of an action or a purchase button, in place of all children of its spawn
/// target. Its values may be set at any time, also on a prototype.
class UIButtonArtSpawner : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void UpdateButtonBackground(UIButtonAction action);
    /// Both translate a key.
    void UpdateButtonName(std::string key);
    void UpdateButtonPriceText(std::string text);
    /// The later of these two calls decides; empty removes the icon.
    void UpdateButtonPriceIcon(SpritePtr sprite);
    void UpdateButtonPriceIconByCurrencyData(std::string id);
    void UpdateButtonInteractivity(bool isOn);
    void UpdateIconSpace(Vec2 space);

    /// Of the currency that it shows; empty for none.
    const std::string& GetCurrencyId() const { return currencyId; }

private:
    void SpawnArt();
    void ShowPriceIcon();

    UIButtonStyle uiButtonStyle = UIButtonStyle::Action;
    UIButtonAction uiButtonAction = UIButtonAction::Progress;
    std::string buttonNameText;
    std::string purchaseCostText;
    SpritePtr purchaseIconSprite;
    std::string currencyId;
    Vec2 iconSpace{0, 4};
    bool defaultInteractivity = true;
    /// The nearest one at or above the object when empty.
    Ref<Selectable> button;
    /// The own object when empty.
    Ref<SceneObject> spawnTarget;
    /// Shown only while the button is interactive.
    std::vector<Ref<SceneObject>> interactiveObjects;

    Ref<UIButtonArt> art;
};
