/*
 * Prepares a fight on the pending battle's team, which lives in GameStateData and is read and
 * written there directly. A push stages the fight, proposes the best team and calls Refresh, which
 * cuts the team to the rules before bonuses and labels are worked out from it. Starting goes
 * through refusals, an offer to fill empty places and warnings before Launch. isInTransition drops
 * taps while the screen is leaving, and previousTeam keeps the earlier team until a pick or a
 * start makes the new one count.
 */
#include "modes/lineup/TeamPrepScreen.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "inventory/BoostController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ConsumableTileScript.h"
#include "modes/lineup/PreMatch.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/SoundEffect.h"
#include "roster/RosterContext.h"
#include "services/segmentation/SegmentationEvents.h"
#include "superstars/HealingManager.h"
#include "superstars/LinkBonusController.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"

void TeamPrepScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, healButton, healSound, consumableTiles);
    ACTIONS(f, OnClickAutoFill, OnClickAutoHeal, SayAllAreFit, OnClickConsumables, OnClickBoosts, OnClickStartBattle);
}

// A view into the pending battle's team and not a copy, so later writes to PlayerWrestlers show
// through it. teamSize must not exceed the array's five places.
std::span<const WrestlerPtr> TeamPrepScreen::GetTeam() const {
    return std::span(GameStateData::Current().PlayerWrestlers).first(rules.teamSize);
}

std::vector<WrestlerPtr> TeamPrepScreen::GetMembers() const {
    // Both calls view the same array, so the iterators form one range.
    std::vector<WrestlerPtr> members(GetTeam().begin(), GetTeam().end());
    std::erase(members, nullptr);
    return members;
}

std::vector<WrestlerPtr> TeamPrepScreen::GetOpponents() const {
    std::vector<WrestlerPtr> opponents(GameStateData::Current().OpponentWrestlers.begin(),
                                       GameStateData::Current().OpponentWrestlers.end());
    // Ranking by worth dereferences every opponent, so the empty entries have to go first.
    std::erase(opponents, nullptr);
    return opponents;
}

Routine TeamPrepScreen::PushRoutine(ScreenInfo info) {
    ReadParameters(info);
    // Has to be saved before the best team overwrites it. FindBestTeam in turn needs the rules
    // that Stage finds.
    previousTeam = GameStateData::Current().PlayerWrestlers;
    isInTransition = false;
    Stage();
    GameStateData::Current().PlayerWrestlers = FindBestTeam();
    ShowFight();
    Refresh();
    GRResourceData::Current().onWrestlerUpdated.Connect(this, &TeamPrepScreen::OnWrestlerUpdated);
    Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_prep");
    Neighbour<IBottomBar>().HideMenuIfShowing();
    co_await UIScreen::PushRoutine(info);
}

Routine TeamPrepScreen::PopRoutine() {
    // The exchange empties previousTeam as it restores it, so the old team is put back at most
    // once per push. After a pick or a start it is already empty, and the new team stays.
    if (previousTeam) GameStateData::Current().PlayerWrestlers = *std::exchange(previousTeam, std::nullopt);
    co_await UIScreen::PopRoutine();
}

void TeamPrepScreen::OnFocus() {
    // The flag is still set when the player returns from the roster, and without this both booking
    // and Back would stay dead.
    isInTransition = false;
    Neighbour<IBottomBar>().HideMenuIfShowing();
    Refresh();
    UIScreen::OnFocus();
}

// Time heals too.
void TeamPrepScreen::OnFrame() {
    // ShowHealCost stores the time at which it ran, so the packs are recounted when EpochTime has
    // moved on and not on each frame.
    if (healCostShownAt != QZUtils::EpochTime()) ShowHealCost();
}

void TeamPrepScreen::Back() {
    if (!isInTransition) UIScreen::Back();
}

void TeamPrepScreen::Refresh() {
    const GRResourceData& inventory = GRResourceData::Current();
    LineupRules::Team& team = GameStateData::Current().PlayerWrestlers;
    // The reference makes this rewrite the pending battle itself. It comes first because the
    // bonuses, boosts and heal cost below are worked out from the corrected team.
    team = rules.Evaluate(team, inventory, inventory.GetCurrentWrestler());
    if (const Ref<LinkBonusController> links = LinkBonusController::Instance())
        links->UpdateLinkBonuses(GetMembers(), GetOpponents());
    BoostController::Instance()->UpdatePreviewBoosts(GetMembers(), GetOpponents());
    ConsumableSelectionManager::CleanSelectedConsumables();
    ConsumableSelectionManager::AutoEquipConsumables();
    ConsumableSelectionManager::FillSelectionsToMax();
    ShowHealCost();
    ShowConsumables();
    ShowLineups();
}

void TeamPrepScreen::Refuse(std::string title, std::string body) {
    SimplePopupController::PlayErrorSound();
    SimplePopupController::Instance()->ShowMessage(std::move(title), std::move(body));
}

void TeamPrepScreen::OnLineupChanged() {
    previousTeam.reset();
    Refresh();
}

void TeamPrepScreen::OnBookButtonPressed(int slot) {
    if (!CanMeetTrainerRequirement(slot)) {
        const int trainers = GetRequiredTrainerCountForMatch(rules.GetRequirement(slot));
        return Refuse("!!TRAINER_REQUIRED_WARNING",
                      FillText("!!TRAINER_REQUIRED_WARNING_BODY",
                               {MiscParams::GetPlayerLevelForRequiredTrainerCount(trainers),
                                {"ss_req", QelLocalization::Get("!!ROSTER_ENHANCE_RARITY_INFO")}}));
    }
    // Taken only after the trainer check, because a refusal opens no other screen and the flag
    // would stay set.
    if (!BeginTransition()) return;
    SelectedSlot = slot;
    const RosterMenuMode mode =
        rules.mode == MatchMode::FC ? RosterMenuMode::FightCard : RosterMenuMode::WrestlerSelect;
    ScreenInfo info;
    info.Add("Mode", GetEnumName(mode)).Add("AssignedSS", GetMembers()).Add("SlotIndex", slot);
    info.Add("RequiredSS", rules.GetRequirement(slot)).Add("PlayerWrestlerCount", rules.teamSize);
    if (rules.entrants) info.Add("wrestlers", *rules.entrants);
    if (const WrestlerPtr& current = GetTeam()[slot]) info.Add("Current", current->Form->ID);
    UIManager::Instance()->QueuePush("frontEnd_roster_default", info);
}

bool TeamPrepScreen::CanMeetTrainerRequirement(int slot) const {
    const int trainers = GetRequiredTrainerCountForMatch(rules.GetRequirement(slot));
    return trainers < 1 ||
           GRPlayerData::Current().GetRankLevel() >= MiscParams::GetPlayerLevelForRequiredTrainerCount(trainers);
}

LineupRules::Team TeamPrepScreen::FindBestTeam() const {
    const std::span<const WrestlerPtr> candidates =
        rules.entrants ? std::span<const WrestlerPtr>(*rules.entrants) : GRResourceData::Current().GetWrestlers();
    return rules.AutoFill(candidates, GetOpponents());
}

void TeamPrepScreen::OnClickAutoFill() {
    if (isInTransition) return;
    // Leaves previousTeam alone, so backing out after an auto fill still restores the earlier
    // team.
    GameStateData::Current().PlayerWrestlers = FindBestTeam();
    Refresh();
}

void TeamPrepScreen::OnClickConsumables() {
    if (!BeginTransition()) return;
    ScreenInfo info;
    info.Add("PlayerWrestlerCount", rules.teamSize).Add<int>("OppWrestlerCount", GetOpponents().size());
    UIManager::Instance()->QueuePush("frontEnd_consumables_slot", info);
}

void TeamPrepScreen::OnClickBoosts() {
    if (!isInTransition) UIManager::Instance()->QueuePush("frontEnd_boosts");
}

void TeamPrepScreen::ShowHealCost() {
    healCostShownAt = QZUtils::EpochTime();
    const int packs = PreMatch::CountPacksToHeal(GetTeam());
    healButton->GetObject().SetActive(rules.mode == MatchMode::PVE);
    healButton->SetInteractable(packs > 0);
    // The caption has a number only if there is something to pay: 3 packs give the text with 3,
    // while no packs or free healing give the plain one.
    const bool hasPrice = packs > 0 && !HealingManager::IsFree();
    healButton->GetComponentInChildren<Plate>()->SetCaption(hasPrice ? FillText("!!PRE_MATCH_HEAL_ALL", {packs})
                                                                     : "!!HEAL");
}

void TeamPrepScreen::ShowConsumables() {
    for (size_t slot = 0; slot < consumableTiles.size(); ++slot) {
        const std::string id = ConsumableSelectionManager::GetSelectedId(slot);
        consumableTiles[slot]->Populate(ConsumableDataManager::Instance().GetData(id, AllowNull),
                                        ConsumableTileMode::PrepDisplay);
    }
}

void TeamPrepScreen::OnClickAutoHeal() {
    if (isInTransition) return;
    const Callback<> showHealed(this, [this] {
        PlaySoundEffect(healSound);
        Refresh();
    });
    PreMatch::HealTeam(GetTeam(), showHealed);
}

void TeamPrepScreen::SayAllAreFit() {
    Screens::Refuse("!!PRE_MATCH_ALL_FIT");
}

void TeamPrepScreen::OnClickStartBattle() {
    // The chain stops at the first reason not to go on. The transition flag is not taken until
    // Launch, so a refusal or a closed prompt leaves the screen usable.
    if (!isInTransition && !RefuseStart() && !OfferBestTeam()) StartAfterWarnings();
}

bool TeamPrepScreen::OfferBestTeam() {
    const auto countMembers = [](std::span<const WrestlerPtr> team) {
        return std::ssize(team) - std::ranges::count(team, nullptr);
    };
    // Only numbers count here, not strength: with 2 of 3 places filled, the offer appears if the
    // best team has 3 members, but not if it also has 2.
    if (countMembers(GetTeam()) >= countMembers(FindBestTeam())) return false;
    // Accepting only fills the team, and the player has to start again. Declining goes straight to
    // the warnings, as a new pass through OnClickStartBattle would ask the same question once
    // more.
    SimplePopupController::Instance()->ShowPrompt(
        {.title = "!!PRE_MATCH_SHORT_TEAM",
         .body = "!!PRE_MATCH_SHORT_TEAM_DESC",
         .positiveCallback = Callback<>(this, &TeamPrepScreen::OnClickAutoFill),
         .negativeCallback = Callback<>(this, &TeamPrepScreen::StartAfterWarnings),
         .buttonText = "!!PRE_MATCH_AUTO_FILL",
         .noButtonText = "!!PRE_MATCH_FIGHT_ANYWAY",
         .showClose = true});
    return true;
}

void TeamPrepScreen::StartAfterWarnings() {
    previousTeam.reset();
    if (!PreMatch::CheckForWarningMessage(GetTeam(), GetOpponents(), {this, &TeamPrepScreen::Launch})) Launch();
}

void TeamPrepScreen::Launch() {
    if (!BeginTransition()) return;
    PreMatch::StartBattle(Completion(this, [this](Outcome outcome) {
        // Done keeps isInTransition set, so taps stay ignored while the fight takes over. The
        // other outcomes release the screen, and Failed also leaves it for home.
        if (outcome == Outcome::Done) return;
        isInTransition = false;
        if (outcome == Outcome::Failed) Home();
    }));
}
