#pragma once

#include "engine/base/Color.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "ui/framework/input/InputLock.h"

class Image;
class Label;
class UITweenController;

/// Shows one of its short films over everything else, card by card. A countdown runs, and the player may leave at any
/// time.
class HouseTrailer : public Component {
public:
    struct Card {
        std::string picture;
        std::string text;

        void Describe(Fields& f);
    };

    struct Film {
        Color ground;
        std::vector<Card> cards;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;
    void OnDisable() override;

    /// The films take turns.
    Routine Play(int filmNumber, bool earnsReward);
    /// Whether the player has left before the end.
    bool HasLeft() const { return hasLeft; }

private:
    void Show(const Card& card);
    void OnClickLeave() { hasLeft = true; }

    std::vector<Film> films;
    Ref<Image> ground, picture;
    Ref<Label> text, countdown;
    /// What the last card shows beside its text: that of a title.
    Ref<SceneObject> premiere;
    /// It is there for a video that earns a reward.
    Ref<SceneObject> rewardNote;
    Ref<UITweenController> cardTween;
    AudioClip cardSound;

    bool hasLeft = false;
    std::optional<InputLock::Bypass> bypass;
};
