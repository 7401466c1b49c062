#pragma once

#include "engine/scene/Component.h"

class CountUp;
class Countdown;
class Image;
class Label;

/// The player's faction and whoever will stand against it, in the colours of the feud, with what is to be done now.
/// While the team searches, the crests of possible rivals flicker by.
class FeudFaceOff : public Component {
public:
    void Describe(Fields& f) override;
    void OnEnable() override { StartRoutine(Search()); }
    void Show();

private:
    void ShowTimer();
    std::string GetAdvice() const;
    Routine Search();

    Ref<Image> ownCrest, rivalCrest, feudArt;
    Ref<SceneObject> rivalUnknown;
    Ref<Label> ownName, rivalName, infoText, multiplierText;
    Ref<CountUp> warScoreText;
    Ref<Countdown> timerText;
};
