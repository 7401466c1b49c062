#pragma once

#include "engine/scene/Component.h"

class Button;
class Image;
class Label;

/// The button of one booster. A tap uses it, offers to buy one when none is left, or tells when it unlocks.
class BattlePowerupButton : public Component {
public:
    void Describe(Fields& f) override;

    /// `id` is that of a consumable, or while those are switched off, of a power-up on the device. A negative count
    /// stands for a booster that is still locked.
    void Init(std::string id, int newCount);

private:
    void OnClick();
    void OnRefused();
    void OfferToBuy();
    void Use();
    void ShowTip(std::string text);

    Ref<Button> button;
    Ref<Image> powerupIcon;
    Ref<SceneObject> counterBadge;
    Ref<Label> counterLabel;
    Ref<SceneObject> emptyMark;
    Ref<SceneObject> lockedMark;

    std::string boostID;
    int count = 0;
};
