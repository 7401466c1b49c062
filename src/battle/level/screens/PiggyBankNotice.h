#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;
class UITweenController;

/// Tells on the victory screen what the level has put into the store's piggy bank, while that is on offer.
class PiggyBankNotice : public Component {
public:
    void Describe(Fields& f) override;

    /// Puts the level's share into the bank, and shows it.
    void Fill();

private:
    Ref<SceneObject> panel;
    Ref<Image> picture;
    Ref<Label> amount, prompt;
    Ref<UITweenController> showTween;
    /// A bank that stays full says so after every so many levels.
    int showOverfillEvery = 5;
};
