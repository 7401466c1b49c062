#pragma once

#include <vector>

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class Image;
class Label;
class Stars;
class UITweenController;

/// A weapon in a list.
struct WeaponTileCell {
    WeaponPtr weaponItem;
    bool Selected = false;
    /// Without it, a tap shows the weapon's effects in a tip.
    Callback<WeaponPtr> OnTapCallback = {};
};

/// One of the player's weapons in the frame of its rarity, with its level and the wrestler who carries it.
class WeaponTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const WeaponTileCell& newCell);

private:
    void OnClickTile();

    Ref<Image> frame;
    Ref<Image> imgWeapon;
    Ref<Image> classIcon;
    Ref<Image> imgEquippedCharacter;
    Ref<Stars> rarityStars;
    Ref<Label> textLevel;
    Ref<SceneObject> goNew;
    Ref<SceneObject> goSelected;

    WeaponTileCell cell;
};

/// All about one weapon on a night inset, for the weapon tab and the weapon cache.
class WeaponPanel : public Component {
public:
    void Describe(Fields& f) override;

    /// The weapon may be null. With a `carrier`, the effects that he has not unlocked are dimmed.
    void Show(const WeaponItem* weapon, const WrestlerItem* carrier);
    /// Shows the level and the effects that the weapon would have, with the values that rise in green.
    void ShowPreview(const WeaponItem& weapon, int newLevel);
    /// Celebrates that the weapon was equipped or improved.
    void PlayGain();

private:
    Ref<SceneObject> details;
    Ref<SceneObject> emptyNotice;
    Ref<Image> imgWeapon;
    Ref<Image> imgEquippedCharacter;
    Ref<Stars> rarityStars;
    Ref<Label> valName;
    Ref<Label> valLevel;
    std::vector<Ref<Label>> valEffects;
    Ref<SceneObject> stockWeaponRoot;
    Ref<UITweenController> gainTween;
};
