#pragma once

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

    /// `slot` is null while nobody is selected.
    void Show(const CharacterSlots::Slot* slot, bool allowsTrial);

private:
    void SetPower(const PowerData* power);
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
