#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/canvas/Sprite.h"
#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"

class Graphic;
class Plate;
class StackBubbleSpawner;
class UITabManager;
class UITweenController;

/// One button of a tab bar, beside its `Button`: a plate that is gold while it is chosen, with a badge.
class GenericTabButtonScript : public Component {
public:
    enum class Look { Selected, Deselected, Reset };

    void Describe(Fields& f) override;
    void OnEnable() override { RestartPulse(); }

    /// Its clicks go to the bar, also those that it refuses while it is locked.
    void AddClickListener(UITabManager& bar, int tabIndex);
    void ShowLook(Look look);
    void SetLocked(bool isLocked);

    /// A text or its key. A text from `ChangeButtonText` overrules it.
    void SetButtonName(std::string text);
    /// What is not given stays as it was.
    void ChangeButtonText(std::string text, std::optional<std::string> prepend = {},
                          std::optional<std::string> append = {});
    void SetIcon(SpritePtr icon);
    void Colorize(Color background, Color glow);

    /// Below 1 hides the badge. While it shows, it pulses now and then.
    void UpdateStackCount(int count, bool showBang);
    /// Moves the badge, once.
    void UpdateStackPositionOffset(Vec2 offset);
    void PlayBadgeTween();

private:
    void ShowText();
    void RestartPulse();
    Routine Pulse();

    Ref<Plate> plate;
    Ref<UITweenController> selectTween;
    Ref<UITweenController> deselectTween;
    Ref<UITweenController> resetTween;
    Ref<StackBubbleSpawner> stackSpawner;
    Ref<UITweenController> badgeTween;
    float badgeTweenCooldown = 3;
    /// Pictures and labels that take the bar's colours.
    std::vector<Ref<Graphic>> colorizeBackground;
    std::vector<Ref<Graphic>> colorizeGlow;

    std::string buttonName;
    std::string overriddenButtonString;
    std::string prependText;
    std::string appendText;
    bool hasBadge = false;
    bool isOffsetApplied = false;
    RoutineHandle pulse;
};
