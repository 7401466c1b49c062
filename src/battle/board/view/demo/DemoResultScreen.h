#pragma once

#include <deque>

#include "engine/sound/AudioClip.h"
#include "ui/framework/screens/UIScreen.h"

class Button;
class CountUp;
class Image;
class Label;
class Transform;

/// A win on the stage: the hero in the light, stars that come one by one, a number that counts up, and confetti.
/// It shows its parameter "Results" one after the other, and then calls "GoOn".
class DemoResultScreen : public UIScreen {
public:
    struct Result {
        std::string title;
        std::string picture;
        int stars = 0;
        /// These two may be text keys.
        std::string caption;
        int number = 0;
        std::string buttonCaption;
    };

    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    void Back() override { OnClickNext(); }

private:
    void OnClickNext();
    void Show(const Result& result);
    Routine ShowStars(int count);
    Routine Appear(Ref<Transform> thing);

    Ref<Label> title;
    Ref<Image> hero;
    std::array<Ref<Transform>, 3> stars;
    Ref<Label> caption;
    Ref<CountUp> number;
    Ref<Button> next;
    /// Confetti is shot from these.
    std::vector<Ref<SceneObject>> cannons;
    AudioClip starSound;

    std::deque<Result> results;
};
