#pragma once

#include <array>
#include <optional>

#include "core/util/PlayerType.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"

class CanvasGroup;
class Image;
class Label;
class UITweenController;
struct PinMeterRecord;

/// The picture of the pin meter: a tug-of-war whose handle is pushed towards the side that is to be pinned. The
/// player's colour fills it up to the handle. A bubble counts the notches that the handle passes, a lamp at each end
/// lights for a side that is in trouble, and a chain lies over it while it is locked.
class PinMeterView : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    void Show(const PinMeterRecord& record, bool animate);
    /// It fades for so many seconds, and leaves its place to a blow and its number. It is back as soon as it changes.
    void StepBack(float seconds);
    void SetWarningLight(PlayerType side, bool isOn);
    /// The end of a side that is close to being pinned glows. None ends that.
    void ShowDomination(std::optional<PlayerType> pinnedSide);
    bool IsMoving() const { return currentScrollbarValue != destScrollbarValue; }
    /// Where a move's stamp lands.
    Transform& GetHandle() const;

private:
    void ShowValue(float value);
    void ShowLock(int freezeCounter);
    void CountPassedNotches();
    void OnClickMeter();

    Ref<CanvasGroup> group;
    Ref<Image> p1Fill;
    Ref<RectTransform> handle;
    std::array<Ref<SceneObject>, 2> pinnedLights, dominationGlows;
    Ref<Label> matchCountText;
    Ref<Label> lockedTurnsText;
    Ref<UITweenController> lockMeterTween, unlockMeterTween;
    TemplateRef<> unlockFXTemplate;
    AudioClip pinMeterSound;

    int notchCount = 0;
    /// Both run from 0, where the player is pinned, to 1.
    float currentScrollbarValue = 0.5f;
    float destScrollbarValue = 0.5f;
    /// The notch from which the bubble counts, and how far it has come.
    int startNotch = 0;
    int currentMatchCount = 0;
    double bubbleEndTime = 0;
    double returnTime = 0;
    bool isLocked = false;
};
