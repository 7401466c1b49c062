#pragma once

#include "engine/base/Event.h"
#include "modes/pvp/IPvp.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "net/features/GameFeature.h"
#include "net/protocol/TournamentRecords.h"
#include "ui/framework/menus/MenuType.h"

struct GRBattleReward;
class PVPLeaderboardData;
class PVPMilestoneRewardData;
class WrestlerItem;

/// Keeps what the server has last said of the tournaments, and asks it again. The screens only show what stands here.
/// After a refused request everything stands as before, and the player has read why.
class PVPHubController : public GameFeature, public IPvp {
public:
    using LineUp = std::vector<std::shared_ptr<WrestlerItem>>;

    /// Raised when any of the following fields has changed.
    Event<> changed;
    /// Null while none runs. A new one replaces it, so that a screen may hold the old one.
    std::shared_ptr<const PVPTournamentEntry> ActiveTournament;
    /// None until the server has told it, and for somebody who has never entered a tournament.
    std::optional<GRTournamentPlayerData> Player;
    /// Those of the last request; a match that has begun takes them away.
    std::vector<GROpponentData> RequestedOpponents;
    /// The newest first.
    std::vector<GRBattleLogEntry> BattleLog;

    /// The page that the hub opens once it is shown. The hub takes it with `std::exchange`, so that coming back from a
    /// match opens no page.
    MenuType pageToOpen = MenuType::None;
    /// What the hub has shown last, from where it counts on.
    std::optional<int> shownRankPoints, shownFame;

    static Ref<PVPHubController> Instance();
    std::string_view GetFeatureId() const override { return "tournaments"; }
    std::vector<LoadStep> GetServerLoadSteps() override;

    // The ways in.

    /// For the hub's `PushRoutine`: fetches the tournament, the player's record and the battle log. A new player's
    /// first wrestlers become his defence. It fails, once the player has read why, if the hub has to close again.
    void EnterTournament(Completion entered);
    // Each of these fetches what its screen shows, and opens it.
    void OnClickLeaderboard();
    void OnClickLeaderboardReward();
    void OnClickFameReward();
    void OnClickBattleLog();

    // The defence.

    /// Makes these the defence and tells the server. Empty places are left out.
    void SetDefence(const LineUp& lineUp, Completion stored);
    /// The first of the roster, for a player who has no defence yet.
    static LineUp GetDefaultDefence();

    // What the screens read.

    /// That of a player without a record is "Unranked".
    const PVPLeaderboardData& GetLeague() const;
    /// What the running tournament pays to those who end it in that league.
    std::vector<RewardEntry> GetLeagueRewards(const PVPLeaderboardData& league) const;
    /// The rewards for fame in the running tournament; those of the first one if none runs.
    const PVPMilestoneRewardData* GetMilestones() const;
    /// The fame above which the milestones still pay. A defeat takes fame, but no milestone pays twice.
    int GetPaidFame() const;
    int64_t GetSecondsUntilTournamentEnd() const;
    int64_t GetSecondsUntilNextMatch() const;
    /// The league that this device has shown last, to notice a change; null for none.
    static const PVPLeaderboardData* GetLastShownLeague();
    static void SetLastShownLeague(const PVPLeaderboardData& league);
    /// The season is no longer new to this device's player.
    void MarkSeasonSeen() const;

    /// `TournamentMatch` hands over what a match has earned.
    void ApplyResult(const GRBattleReward& result);

    // What other features ask.

    std::optional<Tournament> GetActiveTournament() const override;
    std::optional<Standing> GetStanding() const override;
    void RequestTournaments() override;
    void RefreshTournamentAndStanding(Completion loaded) override;
    void FindPrizes(std::function<bool(const RewardEntry&)> isWanted, std::function<void(Prize)> found) override;
    void OpenPageNext(MenuType page) override;
    void ShowReward(std::string_view leagueId, int famePoints) override;

private:
    void FollowDefenders(Completion done);
    void OnWrestlerUpdated(const std::shared_ptr<WrestlerItem>& wrestler);
    Routine ResendDefence();
    Routine Enter(Completion entered);
    Routine Refresh(Completion loaded);
    Routine FindPrizesOnceLoaded(std::function<bool(const RewardEntry&)> isWanted, std::function<void(Prize)> found);

    /// The defence as it was last sent to the server.
    JsonValue sentDefence;
    RoutineHandle resending;
};
