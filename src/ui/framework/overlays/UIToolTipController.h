#pragma once

#include "core/Singleton.h"
#include "core/time/DateTime.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Math.h"

class Label;
class ScreenInfo;
class UITweenController;
struct PointerEvent;

/// A component on the root of a tip's content template.
class UIToolTipScreen {
public:
    virtual void Populate(const ScreenInfo& info) = 0;
};

/// The scene's one tip: a small paper with a text or a template on it, whose tail points at a target. It closes after
/// its timeout, at a press beside it or when the screens change; a text also by the back key.
class UIToolTipController : public Singleton<UIToolTipController> {
public:
    /// Where the tail points, seen from the paper. An automatic one points away from the middle of the screen.
    enum class TailDirection { Left, Right, Up, Down, AutoLeftRight, AutoUpDown, Auto };

    struct Config {
        /// Showing a tip replaces an automatic direction by the one chosen: for several targets, pass copies.
        TailDirection tailDirection = TailDirection::Down;
        /// Of the text; below 1 the text decides.
        int fixedWidth = -1;
        int fixedHeight = -1;
        /// Seconds; 0 for none.
        float timeout = 0;
        /// Of the paper; -1 for the usual one.
        float maxWidth = -1;

        void Describe(Fields& f);
    };

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnFrame() override;

    /// With `end`, a countdown runs below the text.
    void Show(SceneObject& target, Config& config, std::string tip, float maxWidth = -1,
              std::optional<DateTime> end = {});
    void Show(Vec3 position, Config& config, std::string tip, float maxWidth = -1, std::optional<DateTime> end = {});
    /// Throws for a name without a template.
    void ShowTemplate(SceneObject& target, Config& config, std::string_view templateName, const ScreenInfo& info);
    void ShowTemplate(Vec3 position, Config& config, SceneObject& prototype, const ScreenInfo& info);
    void OnClickClose();

    /// Plays copies of a set's colour tween and alpha tween on another object. Throws unless the set has both.
    static void CopyAndPlayTweenController(const UITweenController& tweens, SceneObject& target);

    bool IsActive() const { return root->IsActiveInHierarchy(); }

private:
    void Open(Vec3 position, Config& config, float padding);
    void SizeText(const Config& config, float maxWidth);
    void PlaceBody();
    void PlaceBodyAtTail();
    void ShowCountdown();
    void OnPress(const PointerEvent& event);
    void Cleanup();

    Ref<SceneObject> root;
    Ref<RectTransform> body;
    Ref<RectTransform> tailTransform;
    Ref<Label> text;
    Ref<UITweenController> showTween;
    Ref<UITweenController> hideTween;
    float defaultMaxWidth = 250;

    bool isOpen = false;
    TailDirection tailDirection = TailDirection::Down;
    Ref<SceneObject> screen;
    std::string textOrigin;
    std::optional<DateTime> endTime;
    std::optional<int64_t> shownSeconds;
    RoutineHandle timeout;
};

ENUM_NAMES(UIToolTipController::TailDirection, Left, Right, Up, Down, AutoLeftRight, AutoUpDown, Auto);
