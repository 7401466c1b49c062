#pragma once

#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"
#include "modes/lineup/rules/LineupSlots.h"
#include "roster/LineupHost.h"
#include "ui/framework/screens/UIScreen.h"

class CountUp;
class Image;
class Label;

/// One bucket of a line-up: its name, the boosts that its places bring, and their cards.
class LineupBucket : public Component {
public:
    void Describe(Fields& f) override;
    void OnRectChanged() override { PlaceCards(); }

    /// Makes the cards and returns them in their order.
    const std::vector<Ref<CharacterBladeScript>>& Show(const LineupSlots::Bucket& bucket);

private:
    void PlaceCards();

    Ref<SceneObject> grid;
    /// The cards of a small bucket stand at the left end of the grid for 0, and at the right end for 1.
    float placement = 1;
    TemplateRef<CharacterBladeScript> heroBoxTemplate;
    Ref<Label> bucketNameText, fillBonusText;
    /// Stands between two boosts.
    std::string bonusSeparator = "\n";
    std::vector<Ref<CharacterBladeScript>> cards;
};

/// The base of the screens on which wrestlers are entered for days: the hub of a fight card, and a feud's line-up. It
/// shows a card for each place, fills them all at one tap, and asks before a changed line-up is lost.
class LineupHubScreen : public UIScreen, public LineupHost {
public:
    void Describe(Fields& f) override;
    void OnFocus() override;
    void Back() override;

    /// Returns true if the player has to agree first. `leave` then runs once he does.
    bool AskToLeave(Callback<> leave);
    /// Fills the places with the best of these wrestlers, one after another.
    void FillFrom(std::vector<WrestlerPtr> roster);

    int GetSlotCount() const override { return slots.GetCount(); }
    int GetSelectedSlot() const override { return 0; }
    void OnLineupChanged() override { ShowLineup(); }
    bool IsFightCardHub() const override { return true; }
    std::vector<WrestlerPtr> GetLineup() const override { return lineup; }
    void SetLineup(std::vector<WrestlerPtr> newLineup) override;
    void ShowLootConfirm(std::string requirementNames) override;
    void OpenHealthModal(WrestlerPtr wrestler, Ref<CharacterBladeScript> card) override;

protected:
    /// Makes the cards anew. The line-up has an entry for each place.
    void Begin(const LineupSlots& newSlots, std::vector<WrestlerPtr> newLineup);
    /// Whether the player may still change the line-up.
    virtual bool IsOpen() const = 0;
    /// Runs whenever the line-up or somebody's health may have changed.
    virtual void ShowLineup();

    std::vector<WrestlerPtr> GetMembers() const;
    int GetCurrentTotalTalent() const;

    /// For the own picture of the card or the feud.
    Ref<Image> OTAEdge;

    LineupSlots slots;
    std::vector<WrestlerPtr> lineup;
    /// The player has put somebody into the line-up, and has neither saved it nor entered with it.
    bool changesMade = false;
    bool isAutofill = false;

private:
    void OnClickAutofill();
    Routine FillPlaces(std::vector<WrestlerPtr> roster);

    Ref<SceneObject> bucketList;
    TemplateRef<LineupBucket> bucketTemplate;
    Ref<CountUp> totalTeamTalentText;
    AudioClip SlotFXSound;

    std::vector<Ref<CharacterBladeScript>> cards;
    RoutineHandle filling;
};
