#pragma once

#include <string>
#include <string_view>

#include "core/Neighbour.h"

/// The tutorial, as the rest of the game sees it. It is absent while its gate is off. The defaults are those of a
/// player who is through with it: every block is complete, nothing starts, and nothing locks the input. The loading
/// tips and the list of tips that were seen are not part of it; they are `TipsDataManager` and `PopupTipsController`.
class ITutorial {
public:
    static constexpr Presence presence = Presence::Sometimes;

    /// Whether the first-time experience is over. Until then lists stand still, toasts are dropped, nothing is saved.
    virtual bool IsFTUEComplete() const { return true; }
    virtual bool IsAnyTutorialActive() const { return false; }
    /// Whether the running step takes no taps but on what it points at.
    virtual bool IsRestrictingTaps() const { return false; }
    /// Whether a lesson is about to start at this location.
    virtual bool AnyTutorialStartingSoon(std::string_view /*location*/) const { return false; }
    virtual bool IsBlockComplete(std::string_view /*blockId*/) const { return true; }
    virtual bool IsBlockActive(std::string_view /*blockId*/) const { return false; }
    /// Whether the table has a default block of this id, and the player has completed it.
    virtual bool IsDefaultBlockCompleted(std::string_view /*blockId*/) const { return false; }
    virtual bool IsStateActive(std::string_view /*stateId*/) const { return false; }
    virtual bool IsStateActiveAndNotPassed(std::string_view /*stateId*/) const { return false; }
    virtual bool IsTutorialComplete(std::string_view /*stateId*/) const { return false; }
    /// The id of the running step; empty while none runs.
    virtual std::string GetCurrentStateId() const { return {}; }

    /// Both tell whether a tutorial has started.
    virtual bool StartTutorialBlock(std::string_view /*blockId*/, bool /*canSkip*/) { return false; }
    virtual bool StartTutorialIfPrevStateComplete(std::string_view /*stateId*/) { return false; }
    virtual void AdvanceTutorialState() {}
    /// Advances only if the running step belongs to this location.
    virtual void AdvanceTutorialState(std::string_view /*location*/) {}
    virtual void AdvanceToState(std::string_view /*stateId*/) {}
    /// Lets those lessons start again that are meant to be repeated.
    virtual void ResetBlockCompletionForRepeat() {}

    /// Starts the first tutorial of a location whose conditions hold, and tells whether there was one.
    virtual bool CheckTrigger(std::string_view /*location*/) { return false; }
    virtual void DelayCheckTrigger(std::string_view /*location*/, float /*seconds*/) {}
    /// Shows the popup tip of this event, unless the player has seen it.
    virtual void TipEvent(std::string_view /*code*/, int /*value*/) {}

    /// Explains a booster that is still locked.
    virtual void ShowBoostTip(std::string_view /*triggerScriptId*/) {}

    /// Prepares the first battle, whose scene has just been requested.
    virtual void LoadScene() {}
};
