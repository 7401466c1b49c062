#pragma once

#include "engine/base/EnumNames.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
class LayoutElement;
class Selectable;

enum class UIButtonAction { Progress, Utility, Restore, Special, Positive, Negative };
ENUM_NAMES(UIButtonAction, Progress, Utility, Restore, Special, Positive, Negative);

/// The plate that a `UIButtonArtSpawner` puts into a button: its rank by what the button does, a caption, and on a
/// purchase button a price with its icon. Parts that are empty take no room.
class UIButtonArt : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    void UpdateButtonBackground(UIButtonAction action);
    /// Both translate a key.
    void UpdateButtonName(std::string_view key);
    void UpdateButtonPriceText(std::string_view text);
    void UpdateButtonPriceIcon(SpritePtr sprite);
    /// Fetches the picture on demand and fades it in.
    void LoadButtonPriceIcon(std::string path);
    /// The room to the left and to the right of the icon.
    void UpdateIconSpace(Vec2 space);

private:
    void FollowPlate();

    /// One for each action.
    std::array<std::string, 6> plateStyles;
    Ref<Label> buttonName;
    Ref<Label> purchaseCost;
    Ref<Image> purchaseIcon;
    Ref<LayoutElement> leftIconSpacer;
    Ref<LayoutElement> rightIconSpacer;

    Ref<Selectable> parentButton;
};
