#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Log.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/events/EventMemory.h"
#include "modes/events/EventSamples.h"
#include "modes/events/EventScreens.h"
#include "modes/events/RBEManager.h"
#include "modes/events/rules/PlaceholderStandings.h"
#include "modes/events/tiles/RBETiles.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "social/factions/IFactions.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

using EventScreens::Mode;
using EventScreens::Panel;

constexpr float flySeconds = 0.45f;
constexpr float largestFlyingScale = 2;
/// So many lines of the leaderboard stand above the player's own.
constexpr int linesAbovePlayer = 3;

/// An event with all that belongs to it: what scores, how the player stands, the leaderboard and the next rewards. The
/// points that have come since he last looked fly into his score. In a tournament, several events share the screen.
class RBEEventDetailsController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, tabBar, eventIcon, eventDescription, timer, currentRank, currentScore, factionIcon,
               userOrFactionName);
        FIELDS(f, joinFactionButtonObject, scoring, standings, RewardTitle, firstReward, secondReward, toolTipRoot);
        FIELDS(f, allRewardsEarnedObj, flyingScore);
        ACTIONS(f, OnClickViewAllRewards, OnClickJoinFaction, OnClickInfo);
    }

    Routine PushRoutine(ScreenInfo info) override {
        popupMode = info.TryGet<Mode>("Mode");
        SetupTabs(info.Get<std::vector<RBEEventPtr>>("Events"));
        if (pages.empty()) Throw("An event has neither milestones nor a leaderboard");
        ShowEvent();
        RBEManager::Instance()->RBEDataUpdated.Connect(this, &RBEEventDetailsController::RefreshProgress);
        co_await UIScreen::PushRoutine(info);
    }

    // The player may have joined a faction.
    void OnFocus() override {
        ShowPlayer();
        UIScreen::OnFocus();
    }

    void PostTween() override {
        UIScreen::PostTween();
        BringPanelUpToDate();
    }

private:
    /// What a tab shows.
    struct Page {
        RBEEventPtr event;
        Panel panel;
    };

    const RBEEventData& GetEvent() const { return *pages[page].event; }
    RBEUserPtr GetUser() const { return RBEManager::Instance()->GetRBEUser(GetEvent().ID); }
    const RBESegmentEntry& GetSegment() const {
        const RBEUserPtr user = GetUser();
        return GetEvent().SegmentData->GetSegment(user ? user->Progress.segment : "");
    }

    void SetupTabs(const std::vector<RBEEventPtr>& events) {
        std::vector<UITabManager::TabConfig> tabs;
        const auto add = [&](const RBEEventPtr& event, Panel panel, std::string title) {
            pages.push_back({event, panel});
            UITabManager::TabConfig& tab = tabs.emplace_back();
            tab.isOn = tabs.size() == 1;
            tab.tabLocString = std::move(title);
            tab.tabInstanceName = panel == Panel::Milestone ? "Details" : "Leaderboard";
        };
        const bool isTournament = popupMode == Mode::Tournament;
        for (const RBEEventPtr& event : events) {
            if (!event->SegmentData) continue;
            const RBEUserPtr user = RBEManager::Instance()->GetRBEUser(event->ID);
            const RBESegmentEntry& segment = event->SegmentData->GetSegment(user ? user->Progress.segment : "");
            const bool isFaction = event->EventType == RBEEventType::Faction;
            const char* milestones = isFaction ? "!!TOC_TAB_BUTTON_GUILD_MS" : "!!TOC_TAB_BUTTON_MS";
            if (segment.MilestoneReward) add(event, Panel::Milestone, isTournament ? milestones : "!!BUTTON_DETAILS");
            if (segment.LeaderboardReward)
                add(event, Panel::Leaderboard,
                    isTournament ? "!!TOC_TAB_BUTTON_LEADERBOARD" : "!!NAV_TITLE_LEADERBOARD");
        }
        tabBar->SetTabs(std::move(tabs));
        tabBar->onTabShown.Connect(this, &RBEEventDetailsController::OnTabShown);
    }

    void OnTabShown(int tab) {
        if (tab == page) return;
        page = tab;
        presenting.Stop();
        flyingScore->GetObject().SetActive(false);
        ShowEvent();
        BringPanelUpToDate();
    }

    void BringPanelUpToDate() {
        if (pages[page].panel == Panel::Leaderboard) {
            loading = StartRoutine(LoadStandings());
        } else {
            presenting = StartRoutine(ResolvePresentation());
        }
    }

    void ShowEvent() {
        const RBEEventData& event = GetEvent();
        EventMemory::MarkAsLookedAt(event);
        screenTitle = event.EventName;
        eventDescription->SetTemplateText(event.Description);
        ShowPicture(event.EventIcon, eventIcon);
        const bool isRunning = RBEEventDataManager::SecondsUntilEventEnd(event) > 0;
        timer->Start(event.EndTime, isRunning ? Callback<>(this, &RBEEventDetailsController::OnExpired) : Callback<>());
        const bool isDetails = pages[page].panel == Panel::Milestone;
        scoring->GetObject().SetActive(isDetails);
        standings->GetObject().SetActive(!isDetails);
        ShowPlayer();
        const RBEUserPtr seen = RBEManager::Instance()->GetPresentedRBEUser(event.ID);
        ShowHeader(isDetails ? seen : GetUser());
        if (isDetails) ShowScoring(seen);
        ShowRewards();
    }

    // A show of new points ends with all of this.
    void RefreshProgress() {
        if (!presenting.IsActive()) {
            ShowHeader(GetUser());
            if (pages[page].panel == Panel::Milestone) ShowScoring(GetUser());
        }
        ShowRewards();
    }

    void ShowHeader(const RBEUserPtr& user) {
        const int rank = user ? user->Progress.rank : 0;
        currentRank->SetText(rank > 0 ? FillText("!!RBE_RANK", {rank}) : QelLocalization::Get("!!PVP_UNRANKED"));
        currentScore->Set(user ? user->Progress.score : 0);
    }

    /// Says who takes part: the player, or his faction. Whoever is in none can only join one.
    void ShowPlayer() {
        const IFactions& factions = Neighbour<IFactions>();
        const bool isFaction = GetEvent().EventType == RBEEventType::Faction;
        const bool isMember = isFaction && !factions.GetPlayerAllianceID().empty();
        userOrFactionName->SetText(isFaction ? factions.GetPlayerAllianceName()
                                             : GRPlayerData::Current().MultiplayerPlayerName);
        factionIcon->GetObject().SetActive(isMember);
        if (isMember) ShowPicture(factions.GetLogoPath(factions.GetPlayerAllianceSymbol()), factionIcon);
        joinFactionButtonObject->SetActive(isFaction && !isMember);
        currentScore->GetObject().SetActive(!isFaction || isMember);
    }

    void ShowScoring(const RBEUserPtr& user) {
        std::vector<RBEPointMethodEntry> methods = user ? user->GetAllMethodList() : std::vector<RBEPointMethodEntry>();
        std::erase_if(methods, std::mem_fn(&RBEPointMethodEntry::Completed));
        if (!user && GetEvent().PointMethodGroup) {
            for (const RBEPointMethodData* method : GetEvent().PointMethodGroup->MethodEntries)
                methods.push_back({.Data = method});
        }
        scoring->Show<RBEScoringTileScript>(
            methods, [user](RBEScoringTileScript& tile, const auto& entry) { tile.Populate(user.get(), entry); });
    }

    void ShowRewards() {
        const bool isMilestone = pages[page].panel == Panel::Milestone;
        RewardTitle->SetTemplateText(isMilestone ? "!!RBE_NEXT_REWARDS" : "!!RBE_LEADERBOARD_REWARD_SECTION_TITLE");
        isMilestone ? ShowMilestones() : ShowBands();
    }

    void ShowMilestones() {
        const RBEUserPtr user = GetUser();
        const RBEGoal goal = RBEGoal::Of(GetEvent(), user.get());
        const bool isOver = user && user->HasAllRewards();
        const RBEMilestoneEntry* next =
            goal.milestone ? GetSegment().MilestoneReward->GetNextMilestoneEntry(goal.needed) : nullptr;
        allRewardsEarnedObj->SetActive(isOver);
        ShowReward(firstReward, user, isOver ? nullptr : goal.milestone);
        ShowReward(secondReward, user, next);
    }

    void ShowBands() {
        const RBEUserPtr user = GetUser();
        const RBELeaderboardData* bands = GetSegment().LeaderboardReward;
        if (!bands) return;
        const int rank = user ? user->Progress.rank : 0;
        const int size = user ? user->Progress.leaderboardSize : 0;
        allRewardsEarnedObj->SetActive(false);
        ShowBand(firstReward, user, bands->GetCurrentLeaderboardEntry(rank, size), "!!RBE_NO_PRIZE_YET");
        ShowBand(secondReward, user, bands->GetNextLeaderboardEntry(rank, size), "!!RBE_NOBODY_ABOVE");
    }

    static void ShowBand(Ref<RBERewardsTileScript> tile, const RBEUserPtr& user, const RBELeaderboardEntry* band,
                         std::string_view textWithoutBand) {
        tile->GetObject().SetActive(true);
        band ? tile->Populate(user, *band) : tile->ShowNone(textWithoutBand);
    }

    static void ShowReward(Ref<RBERewardsTileScript> tile, const RBEUserPtr& user, const RBEMilestoneEntry* milestone) {
        tile->GetObject().SetActive(milestone != nullptr);
        if (milestone) tile->Populate(user, *milestone);
    }

    Routine LoadStandings() {
        const auto op = MakeOp(GetRulesBasedEventLeaderboardRequest{GetEvent().ID});
        co_await op->SendAndBlock();
        WorldService<PlaceholderStandings>().FillUp(op->reply.board.standings);
        const bool isFaction = GetEvent().EventType == RBEEventType::Faction;
        const std::string ownFaction = Neighbour<IFactions>().GetPlayerAllianceID();
        std::vector<RBELeaderboardTileScript::Entry> entries;
        int ownLine = 0;
        for (const EventStanding& standing : op->reply.board.standings) {
            const bool isMe = isFaction ? !ownFaction.empty() && standing.allianceId == ownFaction
                                        : standing.userId == GRPlayerData::Current().ID;
            if (isMe) ownLine = static_cast<int>(entries.size());
            entries.push_back({static_cast<int>(entries.size()) + 1, standing, isMe, isFaction});
        }
        standings->Show<RBELeaderboardTileScript>(entries, &RBELeaderboardTileScript::Populate);
        standings->ScrollTo(std::max(ownLine - linesAbovePlayer, 0));
    }

    Ref<RBEScoringTileScript> FindTile(const RBEPointMethodEntry& entry) {
        for (const Ref<RBEScoringTileScript> tile : scoring->GetTiles<RBEScoringTileScript>()) {
            if (tile->GetEntry().Data == entry.Data) return tile;
        }
        return nullptr;
    }

    /// The running bonus objectives that have begun since the player last looked. One that runs again after its
    /// completion is among them.
    static std::vector<RBEPointMethodEntry> ListNewBonuses(const RBEUser& user, const RBEUser& seen) {
        std::vector<RBEPointMethodEntry> bonuses = user.GetAllMethodList();
        std::erase_if(bonuses, [&](const RBEPointMethodEntry& entry) {
            const std::string& id = entry.Data->ID;
            const bool isRunning = entry.MethodType == RBEPointMethodEntry::Type::Bonus && !entry.Completed;
            return !isRunning ||
                   (seen.Progress.bonusPoints.contains(id) && seen.GetCompletedCount(id) == user.GetCompletedCount(id));
        });
        return bonuses;
    }

    Routine ResolvePresentation() {
        const RBEUserPtr user = GetUser();
        const RBEUserPtr seen = RBEManager::Instance()->GetPresentedRBEUser(GetEvent().ID);
        if (!user || !seen) co_return;
        int shownScore = seen->Progress.score;
        std::vector<Ref<RBEScoringTileScript>> finished;
        for (const RBEPointMethodEntry& entry : user->GetAllMethodList()) {
            const int gain = user->GetProgressPoint(entry) - seen->GetProgressPoint(entry);
            const Ref<RBEScoringTileScript> tile = gain > 0 ? FindTile(entry) : nullptr;
            if (!tile) continue;
            tile->PlayAddScore();
            flyingScore->SetText(FillText("+{0}", {gain}));
            flyingScore->GetObject().SetActive(true);
            const Vec3 from = tile->scoreText->GetTransform().GetPosition();
            co_await Ramp(0, 1, flySeconds, Callback<float>(this, [this, from](float share) { Fly(from, share); }));
            flyingScore->GetObject().SetActive(false);
            currentScore->CountTo(shownScore += gain);
            if (entry.MethodType == RBEPointMethodEntry::Type::Bonus) finished.push_back(tile);
        }
        const std::vector<RBEPointMethodEntry> next = ListNewBonuses(*user, *seen);
        for (size_t i = 0; i < std::min(finished.size(), next.size()); ++i)
            co_await finished[i]->Replace(user, next[i]);
        EventMemory::Keep(EventMemory::Progress::Presented, *user);
        ShowHeader(user);
        ShowScoring(user);
    }

    void Fly(Vec3 from, float share) {
        Transform& number = flyingScore->GetTransform();
        number.SetPosition(glm::mix(from, currentScore->GetTransform().GetPosition(), share * share));
        number.SetLocalScale(Vec3(1 + (largestFlyingScale - 1) * std::sin(share * glm::pi<float>())));
    }

    void OnExpired() {
        EventScreens::TellEnd(GetEvent());
        UIManager::Instance()->QueuePop<RBEEventDetailsController>();
    }

    void OnClickViewAllRewards() { EventScreens::OpenRewards(popupMode, pages[page].event, pages[page].panel); }
    void OnClickJoinFaction() { EventScreens::OpenFactionSearch(); }
    void OnClickInfo() { ToolTip::Show(*toolTipRoot, "!!RBE_SCORING_DESC"); }

    Ref<UITabManager> tabBar;
    Ref<Image> eventIcon, factionIcon;
    Ref<Label> eventDescription, currentRank, userOrFactionName, RewardTitle, flyingScore;
    Ref<Countdown> timer;
    Ref<CountUp> currentScore;
    Ref<SceneObject> joinFactionButtonObject, allRewardsEarnedObj, toolTipRoot;
    Ref<TileList> scoring, standings;
    Ref<RBERewardsTileScript> firstReward, secondReward;

    Mode popupMode = Mode::RBE;
    std::vector<Page> pages;
    int page = 0;
    RoutineHandle presenting, loading;
};

ScreenInfo MakeDetailsSample() {
    return ScreenInfo().Add("Mode", Mode::RBE).Add("Events", std::vector{MakeSampleEvent()});
}

ScreenInfo MakeTournamentSample() {
    MakeSampleEvent();
    return ScreenInfo()
        .Add("Mode", Mode::Tournament)
        .Add("Events", std::vector{RBEManager::Instance()->FindEvent("Event_Champions")});
}

}  // namespace

SCREEN("frontEnd_rbe_event_details", RBEEventDetailsController, MakeDetailsSample);
SCREEN("frontEnd_rbe_tournament_event_details", RBEEventDetailsController, MakeTournamentSample);

bool EventScreens::ReturnToDetails() {
    const Ref<UIManager> screens = UIManager::Instance();
    if (!screens->IsScreenInStack<RBEEventDetailsController>()) return false;
    if (screens->TopScreen().As<RBEEventDetailsController>()) return false;
    screens->QueuePopToScreen<RBEEventDetailsController>();
    return true;
}
