#include "modes/pve/screens/map/MapPresentations.h"

#include "core/json/TextValues.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/input/Input.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "frontend/home/MainMenuController.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/rules/CircuitTileCell.h"
#include "modes/pve/screens/ModeSelectPVEController.h"
#include "modes/pve/screens/map/MapCylinderController.h"
#include "modes/pve/screens/map/MapCylinderNodeScript.h"
#include "modes/pve/screens/map/MapCylinderSpinWithMouse.h"
#include "modes/pve/screens/map/MapGround.h"
#include "modes/pve/screens/map/MapScenery.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tiles/MapExperienceController.h"
#include "modes/pve/tiles/MapNodeTiles.h"
#include "profile/PlayerInfoScript.h"
#include "resources/audio/QelSoundPlayer.h"
#include "resources/audio/SoundEffect.h"
#include "services/segmentation/SegmentationEvents.h"
#include "social/factions/IFactions.h"
#include "ui/framework/notices/GameNoticeManager.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"

COMPONENT(MapPresentations);

namespace {

using Progress = GRPVEProgressionData;

constexpr float secondsBeforeStars = 0.4f;
constexpr float secondsPerStar = 0.3f;
constexpr float secondsToAdmire = 0.6f;
constexpr float bossSeconds = 1.2f;
constexpr float secondsBeforePopup = 1;
constexpr float secondsBeforeFactionXP = 1;

/// What a boss's defeat has opened. Ids are empty for what it has not.
struct Unlocks {
    std::string bookId;
    std::string leagueId;
    std::optional<int> difficulty;
    bool isDailyCleared = false;
    bool isCampaignWon = false;

    bool IsEmpty() const {
        return bookId.empty() && leagueId.empty() && !difficulty && !isDailyCleared && !isCampaignWon;
    }
};

/// Takes the first unlock of a type off the queue. With `onlyFeature`, any other stays there.
std::optional<Progress::UnlockFeature> TakeUnlock(std::string_view type, std::string_view onlyFeature = {}) {
    const auto unlock = Campaign::Progress().GetUnlockFeature(type);
    if (!unlock || (!onlyFeature.empty() && unlock->feature != onlyFeature)) return {};
    Campaign::Progress().RemoveUnlockFeature(type, unlock->feature);
    return unlock;
}

// Unlocks are presented only to whoever comes straight from a battle; at any other time they are old news.
Unlocks TakeUnlocks(const LeagueData& shown) {
    if (Homecoming::Take().location == ReturnLocation::NotSet) Campaign::Progress().ClearAllUnlockFeatures();

    Unlocks unlocks;
    if (const auto harder = TakeUnlock(Progress::UNLOCK_DIFFICULTY_KEY, shown.ID))
        unlocks.difficulty = QZUtils::ParseInvariantDefault<int>(harder->value);
    if (const auto book = TakeUnlock(Progress::UNLOCK_BOOK_KEY)) {
        unlocks.bookId = book->feature;
    } else if (const auto league = TakeUnlock(Progress::UNLOCK_LEAGUE_KEY)) {
        unlocks.leagueId = league->feature;
    } else {
        unlocks.isDailyCleared = TakeUnlock(Progress::CLEAR_DAILY_LEAGUE_KEY, shown.ID).has_value();
    }
    unlocks.isCampaignWon = TakeUnlock(Progress::CLEAR_CAMPAIGN_KEY).has_value();
    return unlocks;
}

std::string DescribeBossDefeat(const Unlocks& unlocks) {
    return QelLocalization::Get(unlocks.difficulty ? "!!UNLOCK_DIFFICULTY" : "!!BOSS_DEFEATED_BODY");
}

Routine ShowUnlockPopup(Unlocks unlocks) {
    const Ref<SimplePopupController> popups = SimplePopupController::Instance();
    const SimplePopupController::Handle popup =
        unlocks.isDailyCleared ? popups->ShowMessage("!!DAILY_LEAGUE_COMPLETE", "!!DAILY_LEAGUE_COMPLETE_BODY")
                               : popups->ShowMessage("!!BOSS_DEFEATED", DescribeBossDefeat(unlocks));
    while (!popup.expired()) co_await NextFrame();
}

/// Mode select presents what has been unlocked.
void LeadToModeSelect(const Unlocks& unlocks, std::string_view leagueId) {
    const std::string harderLeagueId(unlocks.difficulty ? leagueId : "");
    ModeSelectPVEController::SetUnlockSequence(
        {unlocks.bookId, unlocks.leagueId, harderLeagueId, unlocks.difficulty.value_or(0)});
    MainMenuController::Instance()->StartUnlockSequenceFromMap(MenuType::PVECircuitSelect);
}

/// A tour or a book is complete, and the player gets his belt.
void CelebrateTitle(const Unlocks& unlocks, Completion closed) {
    const bool isBook = !unlocks.bookId.empty();
    const std::string next = QelLocalization::Get(isBook ? "!!UNLOCK_BOOK" : "!!UNLOCK_CHAPTER");
    ScreenInfo info;
    info.Add("title", std::string(isBook ? "!!BOSS_DEFEATED_BOOK" : "!!BOSS_DEFEATED_CHAPTER"))
        .Add("text", DescribeBossDefeat(unlocks) + "\n" + next)
        .Add("callback", std::move(closed));
    UIManager::Instance()->QueuePush("frontEnd_title_won", info, true);
}

/// There is nobody left to beat. Afterwards the player is back on the map.
void CelebrateCampaign() {
    const StarProgress stars = CircuitTileCell::CountCampaignStars(Campaign::Progress());
    ScreenInfo info;
    info.Add("title", std::string("!!CAMPAIGN_WON"))
        .Add("text", stars.IsFull() ? FillText("!!CAMPAIGN_WON_ALL_STARS", {stars.TotalStars})
                                    : FillText("!!CAMPAIGN_WON_BODY", {stars.TotalStars - stars.CurrentStars}));
    UIManager::Instance()->QueuePush("frontEnd_title_won", info, true);
}

void ShowFactionXPPresentation() {
    if (Neighbour<IFactions>().GetPlayerAllianceID().empty()) return;
    if (const int amount = std::exchange(Campaign::Progress().EarnedFactionXP, 0); amount > 0)
        MapExperienceController::CreateMapExpPresentation(secondsBeforeFactionXP, amount);
}

void CheckRatingRequestTrigger() {
    if (!Campaign::Progress().RatingRequestTrigger || !Campaign::IsRatingRequestRequired()) return;
    Campaign::Progress().RatingRequestTrigger = false;
    Analytics::TriggerInterstitialForRemoteVars("trigger.rating_request");
}

Hold PlayLoop(const AudioClip& clip) {
    const Ref<QelSoundPlayer> sounds = QelSoundPlayer::Instance();
    if (sounds) sounds->PlayLoopSound(clip);
    return Hold([sounds, clip] {
        if (sounds) sounds->StopLoopSound(clip);
    });
}

}  // namespace

void MapPresentations::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, map, QuestClearSound, QuestUnlockSound, LineLoopSound, TravelSpeed);
}

// The input lock keeps taps from the widgets, so this looks at the fingers themselves.
void MapPresentations::OnFrame() {
    isHurried |= !GetInput().GetTouches().empty();
}

void MapPresentations::Start() {
    if (const NodeRef last = map->GetQuestNode(Campaign::Progress().LastActiveQuest))
        map->CylinderSpinScript->spin.SetAngle(last->MapNodeData->GetAngleToFocus());
    IsUnlockFinished = false;
    Resume();
}

MapPresentations::NodeRef MapPresentations::FindNewWin() const {
    const auto isFlagged = [](const NodeRef& node) {
        const QuestData* quest = node->MapNodeData->quest;
        return Campaign::Progress().IsQuestInNewList(quest->Difficulty, quest, Progress::CLEAR_FIRSTTIME_KEY);
    };
    const auto flagged = std::ranges::find_if(map->MapNodeScripts.rbegin(), map->MapNodeScripts.rend(), isFlagged);
    return flagged == map->MapNodeScripts.rend() ? nullptr : *flagged;
}

// The flags are saved as gone, so that the show is not repeated after a restart.
void MapPresentations::TakeFirstWin() {
    const NodeRef flagged = FindNewWin();
    if (!flagged) return;
    firstWin = flagged;
    const QuestData& quest = *firstWin->MapNodeData->quest;
    Campaign::Progress().ClearAllFlagInLeague(Progress::CLEAR_FIRSTTIME_KEY, quest.Difficulty, quest.League);
    PlayerInfoScript::SaveGR();
    map->CylinderSpinScript->spin.SetAngle(firstWin->MapNodeData->GetAngleToFocus());
}

void MapPresentations::Resume() {
    if (IsRunning()) return;
    TakeFirstWin();
    routine = StartRoutine(Present());
}

Routine MapPresentations::Present() {
    if (firstWin) HoldBackWin(*firstWin);
    while (!MapCylinderController::IsOnTop() || UIManager::Instance()->IsMenuRecoveryInProgress()) co_await NextFrame();
    ShowFactionXPPresentation();
    if (firstWin) {
        const NodeRef cleared = std::exchange(firstWin, {});
        co_await PresentFirstWin(cleared);
    }
    if (!std::exchange(IsUnlockFinished, true)) co_await UnlockSequence();
    AutoClickNode();
    if (!std::exchange(LPTriggerDone, true)) StartRoutine(TriggerInterstitial());
}

/// Shows the map as it was before the win.
void MapPresentations::HoldBackWin(MapCylinderNodeScript& cleared) {
    cleared.StarScript->HideStars();
    map->scenery->ground->SetWalk(cleared.MapNodeData, 0);
    for (const LeagueMap::Road& road : cleared.MapNodeData->roads) {
        const NodeRef next = map->GetQuestNode(road.to->quest->ID);
        // Another road may have led there before.
        if (next->MapNodeData->ProgressionStatus == MapProgression::Completed) continue;
        next->MapNodeData->SetProgress({}, false);
        next->RefreshOverlay();
    }
}

Routine MapPresentations::PresentFirstWin(NodeRef cleared) {
    const InputLock::Hold lock;
    isHurried = false;
    co_await Pause(secondsBeforeStars);
    PlaySoundEffect(QuestClearSound);
    cleared->PlayEffect("power-born");
    for (int star = 0; star < cleared->MapNodeData->StarCount; ++star) {
        co_await Pause(secondsPerStar);
        cleared->StarScript->LandStar(star);
    }
    co_await Pause(secondsPerStar);

    if (cleared->MapNodeData->layout->IsBoss) {
        cleared->PlayEffect("confetti");
        co_await Pause(bossSeconds);
    }
    co_await UnlockWalkLine(cleared);
    if (const LeagueMap::Node* next = map->GetMap().GetNextPrimalyQuest(*cleared->MapNodeData)) {
        co_await Pause(secondsToAdmire);
        map->targetQuest = next->quest;
    }
}

Routine MapPresentations::UnlockWalkLine(NodeRef cleared) {
    const std::vector<LeagueMap::Road>& roads = cleared->MapNodeData->roads;
    if (!roads.empty()) {
        const Hold sound = PlayLoop(LineLoopSound);
        for (float walked = 0; walked < 1 && !isHurried; walked += World::GetClock().GetFrameTime() / TravelSpeed) {
            map->scenery->ground->SetWalk(cleared->MapNodeData, walked);
            co_await NextFrame();
        }
        PlaySoundEffect(QuestUnlockSound);
    }
    map->RefreshMapVisualForAll();
    for (const LeagueMap::Road& road : roads) map->GetQuestNode(road.to->quest->ID)->PlayEffect("map-unlock");
}

Routine MapPresentations::UnlockSequence() {
    const Unlocks unlocks = TakeUnlocks(*map->CurrentLeague);
    if (unlocks.IsEmpty()) co_return;
    {
        const InputLock::Hold lock;
        co_await Pause(secondsBeforePopup);
    }
    if (unlocks.isCampaignWon) {
        CelebrateCampaign();
        co_return;
    }
    const std::string leagueId = map->CurrentLeague->ID;
    const bool isTitleWon = !unlocks.bookId.empty() || !unlocks.leagueId.empty();
    if (isTitleWon) {
        // This routine ends when the show covers the map.
        CelebrateTitle(unlocks, WhenDone([=] { LeadToModeSelect(unlocks, leagueId); }));
        co_return;
    }
    co_await ShowUnlockPopup(unlocks);
    LeadToModeSelect(unlocks, leagueId);
}

void MapPresentations::AutoClickNode() {
    CheckRatingRequestTrigger();
    if (map->ClickedTile) return;
    const QuestData* quest = map->targetQuest ? map->targetQuest : Campaign::FindFurthestQuest(map->CurrentLeague);
    // The first-time tutorial leads the player, wherever the map was aimed.
    if (!Neighbour<ITutorial>().IsFTUEComplete()) quest = Campaign::FindFurthestQuest();
    NodeRef node = quest ? map->GetQuestNode(quest->ID) : nullptr;
    if (const auto card = Neighbour<IFightCards>().GetStanding(map->CurrentLeague->ID)) {
        const size_t next = card->nextUnlockedQuestIndex;
        if (next < map->MapNodeScripts.size()) node = map->MapNodeScripts[next];
    }
    if (node && node->MapNodeData->ProgressionStatus != MapProgression::Locked) map->OnClickQuestNode(node, true);
}

Routine MapPresentations::TriggerInterstitial() {
    while (GameNoticeManager::Instance()->IsShowingNotification()) co_await NextFrame();
    Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_map");
}

Routine MapPresentations::Pause(float seconds) {
    for (float left = seconds; left > 0 && !isHurried; left -= World::GetClock().GetFrameTime()) co_await NextFrame();
}
