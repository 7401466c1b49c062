#include "modes/events/tiles/MissionTileController.h"

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/links/DeepLinkManager.h"
#include "frontend/navigation/BottomMenuController.h"
#include "loot/tiles/RewardList.h"
#include "modes/events/EventAnalytics.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/MissionManager.h"
#include "modes/events/RBEManager.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "services/segmentation/SegmentationEvents.h"
#include "social/factions/IFactions.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> linksByCondition[] = {
    {"factionHelp", "alliance"},   {"win", "fight"},       {"levelSS", "roster"},      {"recruit", "gachamain"},
    {"factionJoin", "alliance"},   {"battle", "fight"},    {"gear", "roster"},         {"gacha", "gachamain"},
    {"factionBeg", "alliance"},    {"playerXP", "fight"},  {"Rarity", "roster"},       {"poster", "gachamain"},
    {"addWarscore", "factionwar"}, {"factionXP", "fight"}, {"levelAbility", "roster"}, {"fameUp", "rivalries"},
    {"obtainItem", "fight"},       {"ability", "roster"},  {"evo", "roster"},          {"Talent", "roster"}};

/// Empty for what is done in the next level.
std::string_view FindLink(const RBEPointMethodData& method) {
    if (method.CompletionCondition == "battle" && method.CompletionType1 == "pvp") return "rivalries";
    // Fights count for a faction only once the player is in one.
    if (method.CompletionCondition == "factionXP" && Neighbour<IFactions>().GetPlayerAllianceID().empty())
        return "alliance";
    const auto link =
        std::ranges::find(linksByCondition, method.CompletionCondition, [](const auto& each) { return each.first; });
    return link == std::end(linksByCondition) ? "" : link->second;
}

/// Until the first-time flow is complete, every mission leads there.
void GoToFirstFight() {
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_FTUE_QUEST_ID, 0);
    if (!quest || !quest->League) return BottomMenuController::Instance()->OnClickPlayButton();
    DeepLinkManager::JumpToPvELeague(quest->League->ID, quest->ID, -1, false);
    DeepLinkManager::StartDeepLinkJump(true);
}

/// The place of today's missions in the tab bar of their screen.
constexpr int missionsTab = 0;

/// Asks for a rating when the player has collected so many missions of a day.
void AskForRating() {
    const std::vector<RBEEventPtr> missions = RBEManager::Instance()->GetEvents(RBEEventType::Mission);
    const auto collected = std::ranges::count_if(missions, [](const RBEEventPtr& mission) {
        return MissionTileCell(mission, RBEManager::Instance()->GetRBEUser(mission->ID)).IsComplete();
    });
    if (collected == MiscParams::MissionCountForRatingRequestTrigger() && Campaign::IsRatingRequestRequired())
        Analytics::TriggerInterstitialForRemoteVars("trigger.rating_request");
}

void FillMissionSample(MissionTileController& tile) {
    MakeSampleEvent();
    const RBEEventPtr event = RBEManager::Instance()->FindEvent("Achievement_PowerPieces");
    tile.Populate({event, RBEManager::Instance()->GetRBEUser(event->ID)});
}

}  // namespace

SCREEN("frontEnd_mission_tile", MissionTileController, FillMissionSample);

void MissionTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, title, description, progress, progressBarImage, rewards, GoButtonHolder, ClaimButtonHolder);
    FIELDS(f, CollectedChecks, claimRewardsTween, clock, timer);
    ACTIONS(f, OnClickGo, OnClickClaim);
}

void MissionTileController::Populate(const MissionTileCell& newCell) {
    cell = newCell;
    job.reset();
    method = cell->PointMethod;
    const int tier = cell->MSEntry ? cell->MSEntry->MilestoneIndex : 1;
    Show({.title = FillText(cell->Event->EventName, {{"tier", tier}}),
          .description = cell->GetDescription(),
          .point = cell->point,
          .target = cell->target,
          .rewards = cell->MSEntry,
          .isClaimable = cell->IsClaimable(),
          .isComplete = cell->IsComplete()});
    if (IsAboutMissions() && cell->Event->EventType == RBEEventType::Mission) GoButtonHolder->SetActive(false);
}

void MissionTileController::Populate(const MissionInfo& newJob) {
    cell.reset();
    job = newJob;
    method = &job->Data->Method;
    Show({.title = QelLocalization::Get(job->Data->Title),
          .description = FillText(job->Data->Description, {{"target", job->Target}}),
          .point = job->DumpTimer ? job->Target : job->Progress,
          .target = job->Target,
          .rewards = &job->Data->Reward,
          .isClaimable = job->CanClaim(),
          .isComplete = job->DumpTimer.has_value(),
          .end = job->DumpTimer ? job->DumpTimer : job->TimeLimit});
}

void MissionTileController::Show(const Face& face) {
    const int shown = std::min(face.point, face.target);
    title->SetText(face.title);
    description->SetText(face.description);
    progress->SetText(FillText("{0} / {1}", {shown, face.target}));
    progressBarImage->SetFillAmount(face.target > 0 ? static_cast<float>(shown) / static_cast<float>(face.target) : 0);
    rewards->Clear();
    if (face.rewards) {
        for (const RewardEntry& reward : face.rewards->RewardEntries) rewards->Add(reward)->SetCheck(face.isComplete);
    }
    ClaimButtonHolder->SetActive(face.isClaimable);
    GoButtonHolder->SetActive(!face.isClaimable && !face.isComplete);
    CollectedChecks->SetActive(face.isComplete);
    clock->SetActive(face.end.has_value());
    if (face.end) timer->Start(*face.end);
}

std::string_view MissionTileController::GetCondition() const {
    return method ? std::string_view(method->CompletionCondition) : "";
}

bool MissionTileController::IsAboutMissions() const {
    return GetCondition() == RBEPointMethodData::missionCondition;
}

void MissionTileController::OnClickGo() {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return GoToFirstFight();
    if (IsAboutMissions())
        return UIManager::Instance()->TopScreen()->GetComponentInChildren<UITabManager>()->OnClickTab(missionsTab);
    const std::string_view link = method ? FindLink(*method) : "";
    if (link.empty()) return BottomMenuController::Instance()->OnClickPlayButton();
    DeepLinkManager::HandleOnDeepLinkRequested(fmt::format("grindle://dat.action.{}", link), true);
}

// The first-time flow pays in its own way, because its missions may only look finished.
void MissionTileController::ClaimLocally() {
    const GRAnalyticsTransaction transaction("rewards", "tutorial");
    for (const RewardEntry& reward : cell->MSClaimableEntry->RewardEntries)
        GRResourceData::Current().AddRewardInventoryItemLocal(reward, transaction, true);
    cell->MSClaimableEntry = nullptr;
    Populate(MissionTileCell(*cell));
}

void MissionTileController::OnClickClaim() {
    claimRewardsTween->Play();
    if (job) return MissionManager::Instance()->Claim(*job, rewards->GetObject());
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return ClaimLocally();
    EventScreens::Claim(cell->Progress, rewards->GetObject(), Completion([cell = *cell](Outcome claimed) {
                            if (claimed != Outcome::Done) return;
                            Analytics::TrackMissionClaimed(cell);
                            if (cell.Event->EventType == RBEEventType::Mission) AskForRating();
                        }));
}
