#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/Neighbour.h"
#include "core/json/Json.h"
#include "core/time/DateTime.h"

class LevelRun;
class QZServerOp;
enum class SidebarLinkSubtype;

enum class AchievementConditionType {
    Win_PVE = 4,
    Roster_Size = 8,
    Player_Level = 9,
    Win_PVP = 10,
    Daily_Win_PVE = 12
};

/// Live events, missions, achievements, win streaks and the daily reward.
class ILiveEvents {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    // These fetch the events. Each returns a request that has not run.

    virtual std::shared_ptr<QZServerOp> GetRBEEvents() { return nullptr; }
    virtual std::shared_ptr<QZServerOp> GetRBEEventProgress() { return nullptr; }

    // These describe the running events. An event is named by its kind and its place among those of that kind.

    /// What a sidebar button shows of a running event.
    struct RunningEvent {
        std::string icon;
        DateTime end;
        int progress = 0;
        int progressNeeded = 0;
        int lastShownProgress = 0;
        /// It is complete, and nothing is left to claim.
        bool isFinished = false;
    };

    virtual int GetNumCurrentRunningRBEofType(SidebarLinkSubtype) const { return 0; }
    virtual std::optional<RunningEvent> GetCurrentRBE(SidebarLinkSubtype, int /*index*/) const { return {}; }
    /// Stores and saves that the player has seen the event's present progress.
    virtual void MarkProgressShown(SidebarLinkSubtype, int /*index*/) {}
    virtual int GetCurrentRBEStackCount() const { return 0; }
    /// None while no event of that category is known.
    virtual std::optional<int> GetCurrentCategoryRBEStackCount(std::string_view /*category*/) const { return {}; }
    /// What is left of the player's calendar event of infinite hearts.
    virtual int GetInfiniteHeartsSecondsLeft() const { return 0; }

    /// What the carousel of the home screen advertises: anything that is on for a limited time.
    struct LimitedTimeEventItem {
        std::string id;
        // These are text keys.
        std::string name;
        std::string description;
        std::optional<DateTime> end;
    };

    virtual bool IsEventActive(const LimitedTimeEventItem&) const { return true; }
    /// Leads to wherever it takes place.
    virtual void JumpToEvent(const LimitedTimeEventItem&) {}

    // These lead to the events' screens.

    virtual void OpenEvent(SidebarLinkSubtype, int /*index*/) {}
    virtual void OpenEventDetails(std::string_view /*eventId*/) {}
    virtual void OpenEventList() {}
    virtual void OpenCategoryEvents(std::string_view /*category*/) {}
    /// Pops back to an event's details, and returns false if they are not open.
    virtual bool ReturnToEventDetails() { return false; }

    // A level scores for the events and extends the win streak.

    struct WinStreak {
        std::string eventId;
        DateTime end;
        int totalWins = 0;
        /// The picture of the tier that is reached, and its power gems, as "Power_ClearArea:2". Below the first tier
        /// both are empty.
        std::string tierIcon;
        std::string tierBoosts;
    };

    /// Lets the running events score what happens in this level. It has not begun yet.
    virtual void FollowLevel(LevelRun&) {}
    /// One picture for each running event whose points a lost level forfeits.
    virtual std::vector<std::string> GetPointLossIcons() const { return {}; }
    /// Reads the running win streak from the player's profile message, or from the start or the end of a match.
    virtual void LoadWinStreak(const JsonObject& /*streak*/) {}
    virtual std::optional<WinStreak> GetRunningWinStreak() const { return {}; }
    virtual void UpdateBestShownStreakLevelWithPopup() {}

    // Missions and achievements count what the player does.

    virtual int GetMissionBadgeCount() const { return 0; }
    virtual void SetAchievement(AchievementConditionType, int /*count*/) {}
    virtual void SetCurrencyAchievement(std::string_view /*currencyId*/, int /*change*/) {}
    virtual void CheckLeagueProgressAchievement() {}
    /// Counts the quest for the faction's milestone, if it is that of a boss.
    virtual void CheckPVE_FactionMS(std::string_view /*questId*/) {}

    // The daily reward comes as a notice, or when the player asks for it.

    /// Queues the request for the daily reward as a notice.
    virtual void CheckDailyRewardNotification() {}
    virtual void OpenDailyReward() {}
    /// Whether the daily rewards of so many days, from the next one on, hold the item.
    virtual bool IsInComingDailyRewards(std::string_view /*itemId*/, int /*days*/) const { return false; }
};
