#include "modes/events/tiles/RBETiles.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/IFactions.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

/// A player without a name is called by the end of his id.
std::string GetPlayerName(const EventStanding& standing) {
    constexpr size_t shownDigits = 6;
    const std::string& id = standing.userId;
    if (standing.name != id) return standing.name;
    return fmt::format("{}_{}", QelLocalization::Get("!!DEFAULT_USER_NAME_PREFIX", "NewPlayer"),
                       id.substr(id.size() - std::min(id.size(), shownDigits)));
}

void FillListTileSample(RBEEventListTileScript& tile) {
    tile.Populate(MakeSampleEvent());
}

void FillScoringSample(RBEScoringTileScript& tile) {
    const RBEEventPtr event = MakeSampleEvent();
    const RBEUserPtr user = RBEManager::Instance()->GetRBEUser(event->ID);
    tile.Populate(user.get(), user->GetAllMethodList().front());
}

void FillLeaderboardSample(RBELeaderboardTileScript& tile) {
    tile.Populate({.rank = 12, .standing = {"BreadAndButter", "", 12345}, .isMe = true});
}

void FillRewardsSample(RBERewardsTileScript& tile) {
    const RBEEventPtr event = MakeSampleEvent();
    const RBEUserPtr user = RBEManager::Instance()->GetRBEUser(event->ID);
    tile.Populate(user, *user->GetNextClaimable());
}

}  // namespace

SCREEN("rbe_event_list_tile", RBEEventListTileScript, FillListTileSample);
SCREEN("frontEnd_mail_event_tile", RBEEventListTileScript, FillListTileSample);
SCREEN("rbe_scoring_tile", RBEScoringTileScript, FillScoringSample);
SCREEN("rbe_leaderboard_tile", RBELeaderboardTileScript, FillLeaderboardSample);
SCREEN("rbe_rewards_tile", RBERewardsTileScript, FillRewardsSample);

void RBEEventListTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, banner, icon, eventNameText, eventRankText, eventScoreText, timer, factionIcon, stackSpawner);
}

void RBEEventListTileScript::Populate(const RBEEventPtr& event) {
    mEvent = event;
    const Ref<RBEManager> manager = RBEManager::Instance();
    const RBEUserPtr user = manager->GetRBEUser(event->ID);
    eventNameText->SetTemplateText(event->EventName);
    eventScoreText->SetText(FillText("!!RBE_SCORE", {user ? user->Progress.score : 0}));
    const int rank = user ? user->Progress.rank : 0;
    eventRankText->SetText(rank > 0 ? FillText("!!RBE_RANK", {rank}) : QelLocalization::Get("!!PVP_UNRANKED"));
    timer->Start(event->EndTime);
    factionIcon->SetActive(event->EventType == RBEEventType::Faction);
    stackSpawner->SetCount(manager->GetRBEStackCountForEvent(*event));
    ShowBanner(event->EventHubBannerTexture);
}

void RBEEventListTileScript::ShowBanner(const std::string& path) {
    ShowPicture(path, banner);
    ShowPicture(path.empty() ? mEvent->EventIcon : "", icon);
}

void RBEScoringTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, PointType, description, scoreText, progressText, progressFill, bonusMark, AddScoreTween);
}

void RBEScoringTileScript::Populate(const RBEUser* user, const RBEPointMethodEntry& newEntry) {
    entry = newEntry;
    // The tile may have been left half folded.
    GetTransform().SetLocalScale(Vec3(1));
    const int goal = entry.Data->CompletionCount;
    const int progress = user ? user->GetCompletionCountProgress(entry) : 0;
    PointType->SetTemplateText(entry.Data->GetKind());
    description->SetText(entry.Data->GetDescription());
    scoreText->SetText(FillText("+{0}", {entry.Data->Score}));
    bonusMark->SetActive(entry.MethodType == RBEPointMethodEntry::Type::Bonus);
    progressFill->GetObject().SetActive(goal > 1);
    progressFill->SetFillAmount(goal > 1 ? static_cast<float>(progress) / static_cast<float>(goal) : 0);
    progressText->SetText(goal > 1 ? FillText("{0} / {1}", {progress, goal}) : "");
}

void RBEScoringTileScript::PlayAddScore() {
    AddScoreTween->Play();
}

Routine RBEScoringTileScript::Replace(RBEUserPtr user, RBEPointMethodEntry next) {
    co_await Fold(1, 0);
    Populate(user.get(), next);
    co_await Fold(0, 1);
}

Routine RBEScoringTileScript::Fold(float from, float to) {
    constexpr float seconds = 0.2f;
    co_await Ramp(from, to, seconds, Callback<float>(this, [this](float height) {
                      GetTransform().SetLocalScale({1, height, 1});
                  }));
}

void RBELeaderboardTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rankText, factionIcon, primaryNameText, scoreText, MySelfGroup, NotSelfGroup);
}

void RBELeaderboardTileScript::Populate(const Entry& entry) {
    const EventStanding& standing = entry.standing;
    rankText->SetText(TextValue(entry.rank).text);
    primaryNameText->SetText(entry.isFaction ? standing.allianceName : GetPlayerName(standing));
    factionIcon->GetObject().SetActive(entry.isFaction);
    if (entry.isFaction) ShowPicture(Neighbour<IFactions>().GetLogoPath(standing.allianceSymbol), factionIcon);
    scoreText->SetText(TextValue(standing.score).text);
    MySelfGroup->SetActive(entry.isMe);
    NotSelfGroup->SetActive(!entry.isMe);
}

void RBERewardsTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, titleText, noRewardText, rewards, claimButton, earnedObject, focusFrame);
    ACTIONS(f, OnClickClaim);
}

void RBERewardsTileScript::Populate(const RBEUserPtr& newUser, const RBEMilestoneEntry& milestone, bool isAim) {
    user = newUser;
    const RBEMilestoneEntry* claimable = user ? user->GetNextClaimable() : nullptr;
    const RBEMilestoneEntry* claimed = user ? user->GetLastClaimed() : nullptr;
    const bool isClaimable = claimable && claimable->MilestoneNumID == milestone.MilestoneNumID;
    ShowRewards(milestone, FillText("!!RBE_POINTS", {milestone.MilestonePoint}), isClaimable || isAim);
    claimButton->SetActive(isClaimable);
    earnedObject->SetActive(claimed && claimed->MilestonePoint >= milestone.MilestonePoint);
}

void RBERewardsTileScript::Populate(const RBEUserPtr& newUser, const RBELeaderboardEntry& band) {
    user = newUser;
    const RBESegmentEntry* segment = user ? user->GetSegment() : nullptr;
    const RBELeaderboardData* bands = segment ? segment->LeaderboardReward : nullptr;
    const auto* current =
        bands ? bands->GetCurrentLeaderboardEntry(user->Progress.rank, user->Progress.leaderboardSize) : nullptr;
    const char* title = band.LeaderboardThresholdPercentile >= 0 ? "!!RBE_BEST_SHARE" : "!!RBE_UP_TO_RANK";
    ShowRewards(band, FillText(title, {band.GetLeaderboardRankRangeString()}), current == &band);
    claimButton->SetActive(false);
    earnedObject->SetActive(false);
}

void RBERewardsTileScript::ShowNone(std::string_view textKey) {
    ShowRewards({}, "", false);
    noRewardText->SetTemplateText(textKey);
    claimButton->SetActive(false);
    earnedObject->SetActive(false);
}

void RBERewardsTileScript::ShowRewards(const RBEBoardEntry& entry, std::string title, bool isFocused) {
    titleText->SetText(std::move(title));
    noRewardText->SetText("");
    focusFrame->SetActive(isFocused);
    rewards->Clear();
    for (const RewardEntry& reward : entry.RewardEntries) rewards->Add(reward);
}

void RBERewardsTileScript::OnClickClaim() {
    EventScreens::Claim(user, GetObject(), {});
}
