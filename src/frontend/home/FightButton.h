#pragma once

#include <optional>

#include "engine/scene/Component.h"

class Label;
class UITweenController;

/// The golden button of the home screen, which leads to the player's next level. After a won level it keeps the old
/// number until the gains have flown, and then jumps to the new one.
class FightButton : public Component {
public:
    void Describe(Fields& f) override;
    void OnLateFrame() override;

private:
    void Show(int levelIndex);
    void OnClickPlayButton();

    Ref<Label> startButtonLabel;
    Ref<SceneObject> hardMark;
    Ref<UITweenController> FightButtonTween;

    std::optional<int> shownLevel;
};
