#pragma once

#include "engine/sound/AudioClip.h"
#include "modes/lineup/rules/LineupRules.h"
#include "roster/LineupHost.h"
#include "ui/framework/screens/UIScreen.h"

class Button;
class ConsumableTileScript;

/// The base of the screens on which the team for a fight is chosen. It begins with the best team, keeps the pending
/// battle's team within the rules, and books, heals and starts it. A subclass says what the fight is, and shows the
/// line-ups.
class TeamPrepScreen : public UIScreen, public LineupHost {
public:
    void Describe(Fields& f) override;
    Routine PushRoutine(ScreenInfo info) override;
    Routine PopRoutine() override;
    void OnFocus() override;
    void OnFrame() override;
    void Back() override;

    MatchMode GetMatchMode() const override { return rules.mode; }
    int GetSlotCount() const override { return rules.teamSize; }
    int GetSelectedSlot() const override { return SelectedSlot; }
    std::string GetSlotRequirement(int slot) const override { return rules.GetRequirement(slot); }
    std::vector<WrestlerPtr> GetOpponents() const override;
    void OnBookButtonPressed(int slot) override;
    void OnLineupChanged() override;
    bool BeginTransition() override { return !std::exchange(isInTransition, true); }

protected:
    /// There is one entry for each slot.
    std::span<const WrestlerPtr> GetTeam() const;
    /// The team without its empty places, as it will stand in the ring.
    std::vector<WrestlerPtr> GetMembers() const;

    /// Takes what the fight is about from the parameters, and names the screen after it.
    virtual void ReadParameters(const ScreenInfo& info) = 0;
    /// Makes the fight the pending battle, and finds its rules.
    virtual void Stage() = 0;
    /// Tells the player why the fight cannot start, and returns whether there was a reason.
    virtual bool RefuseStart() const = 0;
    /// Runs once for each push, when the fight and the opponents are known.
    virtual void ShowFight() = 0;
    /// Runs whenever the team, its health or the consumables may have changed.
    virtual void ShowLineups() = 0;
    void Refresh();
    static void Refuse(std::string title, std::string body);
    void ShowHealCost();
    void OnClickConsumables();
    void OnClickBoosts();

    LineupRules rules;

private:
    void OnWrestlerUpdated(const WrestlerPtr&) { ShowHealCost(); }
    LineupRules::Team FindBestTeam() const;
    void ShowConsumables();
    bool CanMeetTrainerRequirement(int slot) const;
    /// Asks a player who leaves a place empty for which he has somebody. Returns false if there is nothing to ask.
    bool OfferBestTeam();
    void StartAfterWarnings();
    void Launch();

    void OnClickAutoFill();
    void OnClickAutoHeal();
    void SayAllAreFit();
    void OnClickStartBattle();

    Ref<Button> healButton;
    /// What the team takes along.
    std::vector<Ref<ConsumableTileScript>> consumableTiles;
    AudioClip healSound;

    int SelectedSlot = 0;
    int64_t healCostShownAt = 0;
    /// The screen is on its way to another one or to the fight, and ignores taps.
    bool isInTransition = false;
    /// This team comes back if the player leaves without having picked anybody.
    std::optional<LineupRules::Team> previousTeam;
};
