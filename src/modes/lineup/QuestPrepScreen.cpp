/*
 * Prepares the team for a quest and starts its fight. The team lives in the pending battle of
 * GameStateData and not in the screen: PushRoutine stages the quest there, and Refresh evaluates
 * the team by the rules and then updates what hangs on it, such as links, boosts and the heal
 * price. A start passes through RefuseStart, OfferBestTeam and the warnings of PreMatch before
 * Launch hands the battle over. `previousTeam` keeps the team from before the screen, and closing
 * puts it back unless OnLineupChanged or a start has dropped it.
 */
#include "modes/lineup/QuestPrepScreen.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "inventory/BoostController.h"
#include "inventory/ConsumableSelectionManager.h"
#include "inventory/tables/ConsumableData.h"
#include "inventory/tiles/ConsumableTileScript.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/lineup/PreMatch.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/SoundEffect.h"
#include "roster/RosterContext.h"
#include "roster/SampleRoster.h"
#include "services/segmentation/SegmentationEvents.h"
#include "superstars/HealingManager.h"
#include "superstars/LinkBonusController.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"

namespace {

void Refuse(std::string title, std::string body) {
    SimplePopupController::PlayErrorSound();
    SimplePopupController::Instance()->ShowMessage(std::move(title), std::move(body));
}

}  // namespace

ScreenInfo QuestPrepScreen::MakeSample() {
    SampleRoster::Ensure();
    GameStateData::Current().PlayerWrestlers = {SampleRoster::GetWrestler("SS_mothwing"),
                                                SampleRoster::GetWrestler("SS_diva")};
    return ScreenInfo().Add("Quest", QuestDataManager::GetDataWithDifficulty("Q_Book_1_C_006", 0));
}

void QuestPrepScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, healButton, healSound, consumableTiles);
    ACTIONS(f, OnClickAutoFill, OnClickAutoHeal, SayAllAreFit, OnClickConsumables, OnClickBoosts, OnClickStartBattle);
}

// A view into the pending battle with its empty slots, not a copy. It shows whatever team is
// stored there later, and its index is the slot.
std::span<const WrestlerPtr> QuestPrepScreen::GetTeam() const {
    return std::span(GameStateData::Current().PlayerWrestlers).first(rules.teamSize);
}

std::vector<WrestlerPtr> QuestPrepScreen::GetMembers() const {
    std::vector<WrestlerPtr> members(GetTeam().begin(), GetTeam().end());
    std::erase(members, nullptr);
    return members;
}

std::vector<WrestlerPtr> QuestPrepScreen::GetOpponents() const {
    std::vector<WrestlerPtr> opponents(GameStateData::Current().OpponentWrestlers.begin(),
                                       GameStateData::Current().OpponentWrestlers.end());
    std::erase(opponents, nullptr);
    return opponents;
}

void QuestPrepScreen::ReadParameters(const ScreenInfo& info) {
    Quest = info.Get<const QuestData*>("Quest");
    screenTitle = Quest->LevelName;
}

Routine QuestPrepScreen::PushRoutine(ScreenInfo info) {
    ReadParameters(info);
    // Kept before Refresh puts an evaluated team in its place.
    previousTeam = GameStateData::Current().PlayerWrestlers;
    isInTransition = false;
    // Sets the rules, without which Refresh cannot judge the team.
    Stage();
    ShowQuest();
    Refresh();
    GRResourceData::Current().onWrestlerUpdated.Connect(this, &QuestPrepScreen::OnWrestlerUpdated);
    Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_prep");
    Neighbour<IBottomBar>().HideMenuIfShowing();
    co_await UIScreen::PushRoutine(info);
}

// A rematch opens the screen again without the map, so the screen stages its quest itself.
void QuestPrepScreen::Stage() {
    // Runs first, so that the opponents of a fight card, set below, have the last word.
    Campaign::StageQuest(*Quest);
    rules = LineupRules::Of(*Quest);
    const auto card = Neighbour<IFightCards>().GetStanding(Quest->League->ID);
    if (!card) return;
    rules.entrants = card->wrestlers;
    std::vector<WrestlerPtr> opponents = QuestScreens::GetOpponents(*Quest);
    // Cut or padded with null to the battle's number of places. The copy thus stays within the
    // array, and no earlier opponent is left behind a shorter line-up.
    opponents.resize(GameStateData::Current().OpponentWrestlers.size());
    std::ranges::copy(opponents, GameStateData::Current().OpponentWrestlers.begin());
    GameStateData::Current().OpponentWrestler = opponents.front();
}

Routine QuestPrepScreen::PopRoutine() {
    // The exchange empties the memory, so the team is put back once at most.
    if (previousTeam) GameStateData::Current().PlayerWrestlers = *std::exchange(previousTeam, std::nullopt);
    co_await UIScreen::PopRoutine();
}

void QuestPrepScreen::OnFocus() {
    // Opening the roster or the consumables has set this, and the screen would stay deaf after the
    // return if it were not cleared.
    isInTransition = false;
    Neighbour<IBottomBar>().HideMenuIfShowing();
    Refresh();
    UIScreen::OnFocus();
}

void QuestPrepScreen::Back() {
    if (!isInTransition) UIScreen::Back();
}

void QuestPrepScreen::Refresh() {
    const GRResourceData& inventory = GRResourceData::Current();
    LineupRules::Team& team = GameStateData::Current().PlayerWrestlers;
    // Comes first, since the links, the boosts and the heal price below are worked out from the
    // stored team.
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

void QuestPrepScreen::OnLineupChanged() {
    // The line-up has been changed on purpose, so leaving must not bring the old one back.
    previousTeam.reset();
    Refresh();
}

void QuestPrepScreen::OnBookButtonPressed(int slot) {
    // Checked before the transition begins, so a refusal leaves the screen usable.
    if (!CanMeetTrainerRequirement(slot)) {
        const int trainers = GetRequiredTrainerCountForMatch(rules.GetRequirement(slot));
        return Refuse(
            "!!TRAINER_REQUIRED_WARNING",
            FillText("!!TRAINER_REQUIRED_WARNING_BODY", {MiscParams::GetPlayerLevelForRequiredTrainerCount(trainers)}));
    }
    if (!BeginTransition()) return;
    SelectedSlot = slot;
    const RosterMenuMode mode =
        rules.mode == MatchMode::FC ? RosterMenuMode::FightCard : RosterMenuMode::WrestlerSelect;
    ScreenInfo info;
    // The assigned wrestlers come without gaps, while the slot index counts the empty slots: with
    // slot 0 empty, the wrestler in slot 1 is the first of the list.
    info.Add("Mode", GetEnumName(mode)).Add("AssignedSS", GetMembers()).Add("SlotIndex", slot);
    info.Add("RequiredSS", rules.GetRequirement(slot)).Add("PlayerWrestlerCount", rules.teamSize);
    if (rules.entrants) info.Add("wrestlers", *rules.entrants);
    if (const WrestlerPtr& current = GetTeam()[slot]) info.Add("Current", current->Form->ID);
    UIManager::Instance()->QueuePush("frontEnd_roster_default", info);
}

bool QuestPrepScreen::CanMeetTrainerRequirement(int slot) const {
    const int trainers = GetRequiredTrainerCountForMatch(rules.GetRequirement(slot));
    // Reaching the level is enough: where level 12 is asked for, 12 passes and 11 does not.
    return trainers < 1 ||
           GRPlayerData::Current().GetRankLevel() >= MiscParams::GetPlayerLevelForRequiredTrainerCount(trainers);
}

void QuestPrepScreen::OnClickAutoFill() {
    if (isInTransition) return;
    GameStateData::Current().PlayerWrestlers = rules.AutoFill(GRResourceData::Current().GetWrestlers());
    Refresh();
}

void QuestPrepScreen::OnClickConsumables() {
    if (!BeginTransition()) return;
    ScreenInfo info;
    info.Add("PlayerWrestlerCount", rules.teamSize).Add<int>("OppWrestlerCount", GetOpponents().size());
    UIManager::Instance()->QueuePush("frontEnd_consumables_slot", info);
}

void QuestPrepScreen::OnClickBoosts() {
    if (!isInTransition) UIManager::Instance()->QueuePush("frontEnd_boosts");
}

void QuestPrepScreen::ShowHealCost() {
    const int packs = PreMatch::CountPacksToHeal(GetTeam());
    healButton->GetObject().SetActive(rules.mode == MatchMode::PVE);
    healButton->SetInteractable(packs > 0);
    // If 3 packs are needed, the plate names that price, or only offers to heal while healing is
    // free. If none are needed, there is no price and the button is disabled.
    const bool hasPrice = packs > 0 && !HealingManager::IsFree();
    healButton->GetComponentInChildren<Plate>()->SetCaption(hasPrice ? FillText("!!PRE_MATCH_HEAL_ALL", {packs})
                                                                     : "!!HEAL");
}

void QuestPrepScreen::ShowConsumables() {
    for (size_t slot = 0; slot < consumableTiles.size(); ++slot) {
        const std::string id = ConsumableSelectionManager::GetSelectedId(slot);
        consumableTiles[slot]->Populate(ConsumableDataManager::Instance().GetData(id, AllowNull),
                                        ConsumableTileMode::PrepDisplay);
    }
}

void QuestPrepScreen::OnClickAutoHeal() {
    if (isInTransition) return;
    const Callback<> showHealed(this, [this] {
        PlaySoundEffect(healSound);
        Refresh();
    });
    // Time heals too, so the plate may be out of date.
    ShowHealCost();
    PreMatch::HealTeam(GetTeam(), showHealed);
}

void QuestPrepScreen::SayAllAreFit() {
    Screens::Refuse("!!PRE_MATCH_ALL_FIT");
}

bool QuestPrepScreen::RefuseStart() const {
    using enum LineupRules::Fault;
    const auto card = Neighbour<IFightCards>().GetStanding(Quest->League->ID);
    const LineupRules::Fault fault = rules.Check(GetTeam());
    // The end of the event is judged before the line-up, as no change of the team would help then.
    // A card that ends at this very moment counts as over.
    if (!Quest->League->IsActive() || (card && card->ends <= QZUtils::ServerTimeUtc())) {
        Refuse("!!LEAGUE_END", "!!FC_EVENT_ENDED_DESC");
    } else if (fault == Injured) {
        Refuse("!!PRE_MATCH_WRESTLER_INJURED", "!!PRE_MATCH_WRESTLER_INJURED_DESC");
    } else if (fault != None) {
        // A quest without requirements has no sentence for them, so a general one takes its place.
        const std::string needs = PreMatch::DescribeRequirements(*Quest);
        Refuse("!!PRE_MATCH_INCOMPLETE", needs.empty() ? "!!ERR_NEED_BOOK_WRESTLERS" : needs);
    } else {
        return false;
    }
    return true;
}

void QuestPrepScreen::OnClickStartBattle() {
    // The first check that shows a popup stops the rest, so they do not pile up. A team that may
    // not start at all is turned away before a fuller one is offered.
    if (!isInTransition && !RefuseStart() && !OfferBestTeam()) StartAfterWarnings();
}

// Compares numbers and not strength: with two in the team, it speaks up only if the auto-fill
// finds at least three. Empty slots are not counted, as the two teams may differ in length.
bool QuestPrepScreen::OfferBestTeam() {
    const auto countMembers = [](std::span<const WrestlerPtr> team) {
        return std::ssize(team) - std::ranges::count(team, nullptr);
    };
    const LineupRules::Team best = rules.AutoFill(GRResourceData::Current().GetWrestlers());
    if (countMembers(GetTeam()) >= countMembers(best)) return false;
    // The auto-fill only changes the team, and the player has to start again. The other button
    // goes on to the warnings, and closing does neither.
    SimplePopupController::Instance()->ShowPrompt(
        {.title = "!!PRE_MATCH_SHORT_TEAM",
         .body = "!!PRE_MATCH_SHORT_TEAM_DESC",
         .positiveCallback = Callback<>(this, &QuestPrepScreen::OnClickAutoFill),
         .negativeCallback = Callback<>(this, &QuestPrepScreen::StartAfterWarnings),
         .buttonText = "!!PRE_MATCH_AUTO_FILL",
         .noButtonText = "!!PRE_MATCH_FIGHT_ANYWAY",
         .showClose = true});
    return true;
}

void QuestPrepScreen::StartAfterWarnings() {
    // From here on the team is kept, even if the player turns back at a warning.
    previousTeam.reset();
    // If a warning is up, Launch waits for the player to overrule it; otherwise it runs at once.
    if (!PreMatch::CheckForWarningMessage(GetTeam(), GetOpponents(), {this, &QuestPrepScreen::Launch})) Launch();
}

void QuestPrepScreen::Launch() {
    // The transition begins only here, so the popups before it leave the screen usable.
    if (!BeginTransition()) return;
    PreMatch::StartBattle(Completion(this, [this](Outcome outcome) {
        // After a success the screen stays locked. On another outcome it answers taps again, and a
        // failure also leads home.
        if (outcome == Outcome::Done) return;
        isInTransition = false;
        if (outcome == Outcome::Failed) Home();
    }));
}
