#pragma once

#include <optional>

#include "core/commands/StepCommands.h"
#include "engine/base/Event.h"
#include "engine/templates/Calls.h"
#include "ui/framework/input/InputLock.h"

class UITweener;

/// Plays all tweens and sounds on its object as one animation, locks input meanwhile, and tells once when the last
/// one-shot tween is over. With nothing to wait for it tells at once.
class UITweenController : public Component, public ITweenSet {
public:
    bool disableInput = true;
    /// Switches a tween's target on; otherwise a tween whose target is off is left out.
    bool enableOnPlayIfDisabled = true;
    bool resetOnPlay = false;
    /// Switches each one-shot tween's target off when that tween is over.
    bool disableWhenFinished = false;
    bool autoPlayOnEnable = false;
    /// They are ended before this one plays.
    std::vector<Ref<UITweenController>> tweensToCancel;
    Event<> played;
    /// In a template: `onFinished`.
    Event<> finished;

    void Describe(Fields& f) override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override { inputLock.reset(); }

    /// A run in progress is completed first. `done` is dropped if this run is cut short by `ForceEnd`.
    void Play(Completion done = {}, bool playSounds = true);
    void PlayWithCallback(Callback<> onDone, bool playSounds = true);
    Routine PlayAndWait();

    /// Completes the run now.
    void End();
    /// Shows the end and calls nobody.
    void ForceEnd();
    /// Completes the run, then puts back what the targets had before.
    void StopAndReset();
    void ResetToBeginning();
    /// Completes the run in the next frame.
    void SkipToEnd();
    void Sample(float factor);

    /// Until the run completes. Tweens that loop go on after that.
    bool IsPlaying() const { return isRunning; }
    bool AnyTweenPlaying() const;
    const std::vector<Ref<UITweener>>& GetTweens() const { return tweens; }

private:
    friend class UITweener;

    void PlayTweens(Completion done) override { Play(std::move(done)); }
    void ForceTweensToEnd() override { ForceEnd(); }
    void StopAndResetTweens() override { StopAndReset(); }
    void Start(UITweener& tween) const;
    void OnTweenStopped();
    template <class Operation>
    void ForEachTween(Operation operation) const;

    ActionCall onFinished;

    std::vector<Ref<UITweener>> tweens;
    bool isRunning = false;
    Completion runDone;
    std::optional<InputLock::Hold> inputLock;
};
