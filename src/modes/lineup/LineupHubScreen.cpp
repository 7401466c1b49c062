/*
 * Builds a card for each place of a line-up, bucket by bucket, and keeps the cards in step with
 * the stored wrestlers. Begin lays out the buckets and joins their cards into one list, in which
 * the index is the slot; until it has run, ShowLineup has nothing to draw. Changes go into
 * `lineup` first, and ShowLineup then redraws the cards from it. `changesMade` ties filling to
 * leaving: whoever has been placed sets it, and the player is asked before he leaves as long as it
 * holds.
 */
#include "modes/lineup/LineupHubScreen.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/BottomMenuController.h"
#include "inventory/tables/BoostData.h"
#include "modes/lineup/PreMatch.h"
#include "modes/lineup/rules/LineupAutoFill.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "profile/inventory/GRResourceData.h"
#include "resources/audio/SoundEffect.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/parts/CountUp.h"

COMPONENT(LineupBucket);

namespace {

// The pause after each place that is filled. Five of them take about 0.6 seconds, during which the
// input stays locked.
constexpr double secondsBetweenPlaces = 0.12;

// A line-up without anybody is usually a vector of nulls and not an empty one, so its size says
// nothing.
bool HasAnybody(const std::vector<WrestlerPtr>& lineup) {
    return std::ranges::any_of(lineup, [](const WrestlerPtr& place) { return place != nullptr; });
}

/// For a player who lacks the wrestlers that a line-up needs.
void OfferLoot(std::string title, std::string body) {
    SimplePopupController::Instance()->ShowPrompt(
        {.title = std::move(title),
         .body = std::move(body),
         .positiveCallback = [] { BottomMenuController::Instance()->OnClickButton(MenuType::Gacha); },
         .buttonText = "!!BUTTON_FIND_IN_LOOT"});
}

}  // namespace

void LineupBucket::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, grid, placement, heroBoxTemplate, bucketNameText, fillBonusText, bonusSeparator);
}

const std::vector<Ref<CharacterBladeScript>>& LineupBucket::Show(const LineupSlots::Bucket& bucket) {
    bucketNameText->SetText(QelLocalization::Get(bucket.data->Title));
    BoostDataManager::Boosts boosts;
    for (const std::string& id : bucket.data->BonusIDs) {
        if (const BoostData* boost = BoostDataManager::Instance().GetData(id, AllowNull)) boosts.push_back(boost);
    }
    fillBonusText->SetText(ReplaceAll(BoostDataManager::GetBoostsDescription(boosts), "\n", bonusSeparator));
    // The cards are added to those already there, so a bucket is good for one call. Begin makes
    // fresh buckets each time.
    for (int place = 0; place < bucket.count; ++place) cards.push_back(heroBoxTemplate.Instantiate(grid));
    PlaceCards();
    return cards;
}

void LineupBucket::PlaceCards() {
    // The rect can change before Show has made a card.
    if (cards.empty()) return;
    const float scale = PackCards(*grid, 14, placement);
    // The marks on a card that has shrunk are too small for a thumb, so it answers as a whole.
    for (const Ref<CharacterBladeScript>& card : cards) {
        // At a scale of 0.8 only the button of the card itself stays on, and at 1 they all do.
        // Inactive marks are set too, or they would have the wrong state once they appear.
        for (const Ref<Button>& mark : card->GetObject().GetComponentsInChildren<Button>(Inactive::Include))
            mark->SetEnabled(scale > 0.99f || mark == card->GetComponent<Button>());
    }
}

void LineupHubScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, OTAEdge, bucketList, bucketTemplate, totalTeamTalentText, SlotFXSound);
    ACTIONS(f, OnClickAutofill);
}

void LineupHubScreen::Begin(const LineupSlots& newSlots, std::vector<WrestlerPtr> newLineup) {
    slots = newSlots;
    lineup = std::move(newLineup);
    changesMade = isAutofill = false;
    cards.clear();
    bucketList->DestroyChildren();
    for (const LineupSlots::Bucket& bucket : slots.GetBuckets()) {
        if (bucket.count == 0) continue;
        const auto& added = bucketTemplate.Instantiate(bucketList)->Show(bucket);
        cards.insert(cards.end(), added.begin(), added.end());
    }
}

void LineupHubScreen::OnFocus() {
    ShowLineup();
    UIScreen::OnFocus();
}

void LineupHubScreen::ShowLineup() {
    // It may have been stored when there were other places.
    lineup.resize(slots.GetCount());
    for (int slot = 0; slot < std::ssize(cards); ++slot) {
        cards[slot]->Populate(lineup[slot], false, slot, true, slots.GetRequirement(slot));
        cards[slot]->isDefaultClickEnabled = IsOpen();
    }
    totalTeamTalentText->CountTo(GetCurrentTotalTalent());
}

std::vector<WrestlerPtr> LineupHubScreen::GetMembers() const {
    std::vector<WrestlerPtr> members = lineup;
    std::erase(members, nullptr);
    return members;
}

int LineupHubScreen::GetCurrentTotalTalent() const {
    int talent = 0;
    for (const WrestlerPtr& member : GetMembers()) talent += member->Talent();
    return talent;
}

// Does not redraw. A line-up of nothing but empty places counts as unchanged, since there is
// nothing to lose by leaving.
void LineupHubScreen::SetLineup(std::vector<WrestlerPtr> newLineup) {
    lineup = std::move(newLineup);
    changesMade = HasAnybody(lineup);
}

void LineupHubScreen::OnClickAutofill() {
    const std::span<const WrestlerPtr> roster = GRResourceData::Current().GetWrestlers();
    FillFrom({roster.begin(), roster.end()});
}

void LineupHubScreen::FillFrom(std::vector<WrestlerPtr> roster) {
    // A fill that is still running would go on writing into the same places.
    filling.Stop();
    filling = StartRoutine(FillPlaces(std::move(roster)));
}

// The roster comes by value, since the routine goes on after the call that started it has
// returned.
Routine LineupHubScreen::FillPlaces(std::vector<WrestlerPtr> roster) {
    const InputLock::Hold lock;
    const LineupAutoFill best(slots, roster);
    // Empties the places and thereby sets `changesMade` back to false. After the loop it therefore
    // tells whether this fill has placed anybody.
    SetLineup(std::vector<WrestlerPtr>(slots.GetCount()));
    ShowLineup();
    for (int slot = 0; slot < slots.GetCount(); ++slot) {
        // A place that stays empty costs no sound and no pause, so a result of somebody, nobody,
        // somebody takes two steps.
        if (!best.lineup[slot]) continue;
        lineup[slot] = best.lineup[slot];
        changesMade = isAutofill = true;
        ShowLineup();
        PlaySoundEffect(SlotFXSound);
        co_await Seconds(secondsBetweenPlaces);
    }
    // From here on nobody was placed. If that may be due to injuries, the player is told to heal,
    // and otherwise he is led to the loot.
    if (changesMade) co_return;
    if (!best.hasInjuredWrestlers) co_return OfferLoot("!!FC_AUTOFILL_FAIL_TITLE", "!!FC_AUTOFILL_FAIL_DESC");
    SimplePopupController::Instance()->ShowMessage("!!FC_AUTOFILL_FAIL_TITLE", "!!FC_AUTOFILL_FAIL_HEAL_DESC");
}

void LineupHubScreen::Back() {
    const Callback<> leave(this, [this] { UIScreen::Back(); });
    if (!AskToLeave(leave)) leave();
}

bool LineupHubScreen::AskToLeave(Callback<> leave) {
    if (!changesMade) return false;
    const Callback<> agree(this, [this, leave] {
        // Cleared before leaving, so that nothing on the way out asks again. If the player
        // declines, it stays set.
        changesMade = false;
        leave();
    });
    SimplePopupController::Instance()->ShowPrompt({.title = "!!FC_LEAVING_TITLE",
                                                   .body = "!!FC_LEAVING_DESC",
                                                   .positiveCallback = agree,
                                                   .buttonText = "!!BUTTON_LEAVE"});
    return true;
}

void LineupHubScreen::ShowLootConfirm(std::string requirementNames) {
    OfferLoot("!!FC_GET_SS_TITLE", FillText("!!FC_GET_SS_DESC", {requirementNames}));
}

void LineupHubScreen::OpenHealthModal(WrestlerPtr wrestler, Ref<CharacterBladeScript> card) {
    const Callback<> place(this, [wrestler, card] {
        // The card may have been destroyed by the time the healing is through.
        if (card) card->FightCardSetWrestler(wrestler, true, true);
    });
    PreMatch::OfferHealing({wrestler}, place);
}
