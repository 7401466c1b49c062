#pragma once

#include <span>

#include "battle/board/rules/core/GemType.h"
#include "battle/level/screens/CharacterSlots.h"

class Image;
class Label;
class PowerData;
class UITweenController;

/// The part of the pre-battle popup that presents the selected superstar: his figure, his name and his power, and
/// either the boosters or the way to get him.
class CharacterPreview : public Component {
public:
    void Describe(Fields& f) override;

    /// `slot` is null while nobody is selected. `colors` are those of the pieces that fall in the level, and charge a
    /// power; an empty list stands for all.
    void Show(const CharacterSlots::Slot* slot, bool allowsTrial, std::span<const GemType> colors);

private:
    void SetPower(const PowerData* power, bool canCharge);
    void ShowWayToUnlock(const CharacterSlots::Slot& slot, bool allowsTrial);
    void ShowShards(const PosterData& poster);

    Ref<SceneObject> stage;
    Ref<SceneObject> nobodyRoot, nameRoot, abilityRoot, boostsRoot, advertRoot, lockedRoot;
    Ref<Label> characterName;
    Ref<SceneObject> characterNameLockedIcon;
    Ref<UITweenController> showTween;
    Ref<Image> abilityIcon, abilityMatchIcon;
    Ref<Label> abilityNameText, abilityDescriptionText, abilityMatchText;
    Ref<Label> unlockTips;
    Ref<SceneObject> lockedCharacterItemRoot, purchaseBtn, tryBeforeYouBuyBtn;
};
