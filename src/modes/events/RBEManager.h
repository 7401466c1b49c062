#pragma once

#include "engine/base/Event.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/rules/RBEIncrementalProgress.h"
#include "modes/events/rules/RBEUser.h"
#include "net/features/GameFeature.h"
#include "ui/framework/popups/PopupNeighbours.h"

class QZServerOp;
enum class RBEProgressStatus { Open = 1, Progress, Claim };

/// Keeps what the server has last said of the live events, achievements and missions: which run, and how far the
/// player is. Asking it changes nothing; what the player has looked at is marked by calls of their own.
class RBEManager : public GameFeature, public ILiveEvents, public IMissionTexts {
public:
    /// Raised when the events or the player's progress have changed.
    Event<> RBEDataUpdated;
    RBEIncrementalProgress incrementalProgress;

    static Ref<RBEManager> Instance();

    std::string_view GetFeatureId() const override { return "live_events"; }
    void OnEnable() override;

    /// Those of one type, in the server's order.
    std::vector<RBEEventPtr> GetEvents(RBEEventType type) const;
    /// The events of that place, "Main" or a category, which this player may take part in. Those of factions are only
    /// for whoever may join one. An event without segments has nothing to show.
    std::vector<RBEEventPtr> GetLiveEvents(std::string_view placement) const;
    /// All that have a plate in the sidebar.
    std::vector<RBEEventPtr> GetAllCurrentRBEs() const;
    /// Both are null for an event that does not run.
    RBEEventPtr FindEvent(std::string_view eventId) const;
    RBEUserPtr GetRBEUser(std::string_view eventId) const;
    /// The progress that the player has last seen; null for an event of which no progress is known.
    RBEUserPtr GetPresentedRBEUser(std::string_view eventId) const;
    /// Whether the player has a reward to claim in the event, or has scored in it at all.
    RBEProgressStatus GetProgressStatusType(std::string_view eventId) const;
    /// The score that the player has last seen.
    int GetProgressScore(std::string_view eventId) const;
    /// The missions of the day give way to others then.
    DateTime GetNextResetTime() const;

    /// The number of rewards that wait, or -1 for an event that the player has not looked at.
    int GetRBEStackCountForEvent(const RBEEventData& event) const;
    /// The same for all events in the list.
    int GetCurrentRBEStackCount() const;
    int GetMissionBadgeCount() const;

    // The server's messages come in here.

    void ParseRBEEvents(const RulesBasedEventsMessage& message);
    void ParseRBEProgress(const std::vector<EventProgressRecord>& records);
    /// The same for what a request of the player has just changed.
    void ParsePartialUpdatedRBEProgress(const std::vector<EventProgressRecord>& records);

    // Each returns a request that has not run.

    static std::shared_ptr<QZServerOp> GetRBEEvents();
    static std::shared_ptr<QZServerOp> GetRBEEventProgress();

    // What other features ask.

    int GetNumCurrentRunningRBEofType(SidebarLinkSubtype subtype) const override;
    std::vector<std::string> GetCurrentRBEIds(SidebarLinkSubtype subtype) const override;
    std::optional<SidebarEvent> GetCurrentRBE(std::string_view eventId) const override;
    DateTime GetFirstEndOfCurrentRBEs() const override;
    void MarkProgressShown(std::string_view eventId) override;
    std::optional<int> GetCurrentCategoryRBEStackCount(std::string_view category) const override;
    std::vector<Prize> FindPrizes(const std::function<bool(const RewardEntry&)>& isWanted) const override;
    void OpenEvent(std::string_view eventId) override;
    void OpenEventDetails(std::string_view eventId) override;
    void OpenEventList() override;
    void OpenCategoryEvents(std::string_view category) override;
    bool ReturnToEventDetails() override;
    void FollowLevel(LevelRun& run, std::string wrestlerID) override;
    std::vector<std::string> GetPointLossIcons() const override;
    std::optional<std::string> FindMissionDescription(std::string_view missionID) const override;

private:
    /// Whether `GetLiveEvents` lists the event.
    static bool IsListed(const RBEEventData& event, std::string_view placement);
    /// Whether the event runs and has a plate in the sidebar.
    static bool HasPlate(const RBEEventData& event);
    /// The events with a plate, by priority.
    std::vector<RBEEventPtr> GetCurrentRBEs(SidebarLinkSubtype subtype) const;
    int CountClaimable(RBEEventType type) const;
    int CountBadge(const std::vector<RBEEventPtr>& listed) const;
    /// Opens the event's details, or without an id the list.
    Routine OpenAfterRefresh(std::string eventId);
    void RememberProgress(const RBEUser& user);
    void AnnounceChange();
    /// Tells of the events that have ended since the player scored in them.
    void TellEnds();
    /// Has each new event, and each whose reward waits, open by itself once.
    void AnnounceEvents();
    void CheckForceShow(const RBEUserPtr& user);
    Routine RefreshWhenEventsEnd();

    std::vector<RBEEventPtr> events;
    /// When the missions among them give way to others.
    DateTime missionReset = DateTime::max();
    std::map<std::string, RBEUserPtr, std::less<>> users;
    /// The level that is being played, or was played last.
    std::weak_ptr<LevelRun> level;
    std::string levelWrestlerID;
};

/// How far an event's next reward is away, as its plate and its popup show it.
struct RBEGoal {
    int score = 0;
    /// 0 for an event without milestones.
    int needed = 0;
    /// The milestone that the player can claim or aim for; null where there is none.
    const RBEMilestoneEntry* milestone = nullptr;

    /// `user` may be null.
    static RBEGoal Of(const RBEEventData& event, const RBEUser* user);
    bool IsReached() const { return milestone && score >= needed; }
};
