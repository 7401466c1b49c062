#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/util/PlayerType.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class AbilityState;
class CanvasGroup;
class Image;
class Label;
class UITweenController;

/// How far a move is from being ready, as the player has been told.
struct MoveMeter {
    int filled = 0;
    int size = 0;
    /// In turns.
    int cooldown = 0;

    static MoveMeter Of(const AbilityState& move);
    /// A move without a cost is always full.
    float GetFraction() const { return filled >= size ? 1 : static_cast<float>(filled) / static_cast<float>(size); }
    bool IsReady() const { return filled >= size && cooldown < 1; }
};

/// The plate of one move, which fills with the move's colour and lights up when it is ready: battle/move-plate. It
/// keeps no pointer into the fight. A tap calls `OnClickAbility` of whatever lies around it.
class AbilityFillTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Shows the meter at once. The plate starts unselected and not blocked.
    void Init(const AbilityState& move, PlayerType side, MoveMeter newMeter);
    int GetSlot() const { return slot; }
    GemType GetColor() const { return color; }
    const MoveMeter& GetMeter() const { return meter; }

    /// The fill moves there.
    void SetTargetValue(MoveMeter newMeter) { meter = newMeter; }
    /// The fill stands still for so long, as while gems are on their way to it.
    void HoldFill(float seconds) { holdSeconds = seconds; }
    /// A blocked plate is dark and wears a lock, however full it is.
    void SetBlocked(bool blocked);
    /// These two are true only once the fill has been seen to reach the top.
    bool IsFull() const { return shownFraction >= 1; }
    bool CanBeUsed() const { return meter.IsReady() && IsFull() && !isBlocked; }

    void Select(bool isSelected);
    void ShowMoveLevel() { MoveLevelObj->SetActive(true); }
    /// Taps go to whatever lies behind a plate that is switched off.
    void ToggleButton(bool isOn);
    /// The plate turns over to its new face, a little later for each slot.
    void PlayIntro();
    void PlayArrival();
    void PlayRefusal();
    void PlayUseAnimation();

private:
    void ShowFill();
    void ShowReadiness();

    Ref<CanvasGroup> group;
    Ref<Image> frame, FillBar, FillBarEndCap, AbilityIconImage, GemIconImage;
    Ref<SceneObject> AbilityReadyGroup, selectedMark, shade, padlock, cooldownGroup, MoveLevelObj;
    Ref<Label> cooldownText, MoveLevelText;
    Ref<UITweenController> introTween, arrivalTween, refusalTween, AbilityReadyShowTween, AbilityUseTween;
    SpritePtr ownFrame, rivalFrame, plainIcon;
    /// In the order of `gemColors`. They differ from the gems' own, to stand out from the dark window and the gold rim.
    std::array<Color, gemColors.size()> fillColors;
    AudioClip readySound, AbilityUseSound;
    /// In whole meters for each second. It drains three times as fast.
    float FillBarTickSpeed = 1.5f;
    float introSecondsPerSlot = 0.04f;

    int slot = -1;
    GemType color = GemType::None;
    MoveMeter meter;
    float shownFraction = 0;
    int shownCooldown = 0;
    float holdSeconds = 0;
    bool isBlocked = false;
};
