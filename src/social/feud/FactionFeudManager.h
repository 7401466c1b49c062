#pragma once

#include "engine/base/Event.h"
#include "net/features/GameFeature.h"
#include "net/transport/QZServerOp.h"
#include "social/feud/IFeud.h"
#include "social/feud/rules/FactionFeudMatchup.h"
#include "social/feud/rules/FeudShow.h"
#include "social/feud/tables/FactionFeudData.h"

/// Keeps what the server has told of the feud between factions. The requests of FeudRecords.h change it.
class FactionFeudManager : public GameFeature, public IFeud {
public:
    enum class State {
        /// No feud is near, or the player is in no faction.
        Inactive,
        /// Line-ups can be prepared.
        Upcoming,
        /// The faction's team looks for an opponent.
        Searching,
        /// Members can join the team for the next brawl.
        Active,
        Brawling,
    };
    using Show = FeudShow;
    /// How a feud has ended for the player's faction.
    struct Result {
        /// Null as long as none has ended.
        std::shared_ptr<const FactionFeudData> feud;
        std::vector<FactionFeudLeaderboardEntryData> standings;
        /// -1 if the faction has scored nothing.
        int rank = -1;
        int playerScore = 0;
    };

    /// Raised when the server has told something new, and when the state has changed with the time. A screen that shows
    /// any of it draws it anew.
    Event<> changed;

    static Ref<FactionFeudManager> Instance() { return GameFeatureManager::Find<FactionFeudManager>(); }
    static bool IsFeatureActive();

    State GetState() const;
    /// The feud that is running or being prepared, with the times of this run, or else the last one. Null before the
    /// server has told of any.
    const std::shared_ptr<const FactionFeudData>& GetFeud() const { return feud; }

    // The teams; each is null when there is none. Hold on to the pointer for as long as you use what is in it.

    /// The player's faction, while it searches or fights.
    const FeudMatchupPtr& GetTeam() const { return team; }
    const FeudMatchupPtr& GetOpponentTeam() const { return opponentTeam; }
    /// Those who wait for the next brawl. Null while nobody can join.
    const FeudMatchupPtr& GetPendingTeam() const { return pendingTeam; }
    /// The feud still runs, but there will be no further brawl.
    bool IsFoughtOut() const { return GetState() == State::Active && !pendingTeam; }
    /// The two teams of the last brawl, without their line-ups.
    const FeudMatchupPtr& GetPreviousTeam() const { return previousTeam; }
    const FeudMatchupPtr& GetPreviousOpponentTeam() const { return previousOpponentTeam; }

    /// The player has joined the team that waits, searches or fights.
    bool IsPlayerTeamSet() const;
    /// The member of the other team whom the player has claimed, or null.
    const FactionFeudMember* GetClaimedMember() const;
    /// Lets the others fight whom the player has claimed. Without a claim it does nothing.
    void ReleaseClaim();
    /// The player's own line-ups, one for each slot of the feud. These are his own superstars, not copies.
    FactionFeudMember GetPlayerRoster() const;
    /// `places` are those of all line-ups, in order; some may be empty.
    void SaveRoster(const std::vector<WrestlerPtr>& places, Completion saved);
    /// Some line-up of the other team can still be claimed.
    bool CheckIfOppsToClaim() const { return opponentTeam && opponentTeam->CanBeClaimed(); }
    /// Builds a request that changes something in the feud. Not every server tells of the change by itself, so the game
    /// asks for the state after it. If it fails, the feud may have gone on without the player, and `Watch` asks soon.
    template <class Request>
    static OpOf<Request> MakeChange(const Request& request, Completion answered = {}) {
        return MakeOp(request, Completion([answered = std::move(answered)](Outcome outcome) {
                          if (const Ref<FactionFeudManager> feuds = Instance()) {
                              outcome == Outcome::Done ? feuds->Refresh() : feuds->ForgetNewsTime();
                          }
                          answered.Finish(outcome);
                      }));
    }

    /// Of the running feud, or else of the last one, the best first. Whoever has scored nothing is not on them.
    const std::vector<FactionFeudLeaderboardEntryData>& GetLeaderboard() const { return leaderboard; }
    const std::vector<FactionFeudLeaderboardMemberEntryData>& GetMemberLeaderboard() const { return memberLeaderboard; }
    /// That of the player's faction, or -1 if it has scored nothing.
    int GetMyFactionRank() const;
    /// What the player's faction and he himself have scored in the running feud, or else in the last one.
    int GetFactionWarScore() const { return factionWarScore; }
    int GetPlayerWarScore() const { return playerWarScore; }
    /// That of the last feud. It stays while the next one runs.
    const Result& GetLastResult() const { return lastResult; }
    /// The player has yet to be shown how his faction has come out of the last feud.
    bool HasUnseenResult() const;

    // Both are 0 when there is nothing to count.
    int GetSearchSeconds() const;
    int GetBrawlSecondsLeft() const;

    /// `id` is that of a brawl or a feud.
    static bool HasSeen(Show show, std::string_view id);
    static void MarkSeen(Show show, std::string_view id);

    /// Asks the server for everything, unless that is on its way.
    void Refresh();
    /// Asks first, and then opens the feud's hub, which takes the player on to "teamsetup", "selectopponent" or
    /// "leaderboard". Without a feud it opens the last leaderboard; a player in no faction has neither.
    void OpenHub(std::string routing = {});

    std::string_view GetFeatureId() const override { return "feud"; }
    std::vector<LoadStep> GetServerLoadSteps() override;
    void OnEnable() override;
    void OnProgramQuitting() override { ReleaseClaim(); }

    /// The server's message comes in here. What it leaves out stays.
    void SetState(const FeudStateMessage& news);

    // IFeud
    bool HasFeud() const override;
    void OpenFeud(bool prepares) override { OpenHub(prepares ? "teamsetup" : ""); }
    std::optional<int> GetFeudConsumableLimit() const override;
    std::vector<SlotBucket> GetFeudSlotBuckets() const override;
    std::string GetTrophyBoostText() const override;
    void RefreshFeudRoster() override;
    void CheckAndDisplayFactionFeudStartNotification() override;
    void MarkFeudStartSeen() override;
    void StartFactionPageLesson() override;

private:
    Routine Watch();
    static Routine PushHub(std::string routing);
    void OnMembershipChanged();
    /// From now on, what the client has counts as out of date.
    void ForgetNewsTime() { newsTime = {}; }
    bool IsOutOfDate() const;
    enum class Side { Own, Other };
    void SetTeam(FeudMatchupPtr& place, Side side, const std::optional<std::optional<FeudTeamRecord>>& news) const;
    void SetStandings(const FeudStateMessage& news);
    void KeepResult();
    void EndWhatIsDecided();
    void TellOfNews(const FeudMatchupPtr& oldTeam, bool wasIn) const;

    std::shared_ptr<const FactionFeudData> feud;
    /// The one before, if the server has told of it.
    std::shared_ptr<const FactionFeudData> previousFeud;
    DateTime newsTime;
    FeudMatchupPtr team, opponentTeam, pendingTeam, previousTeam, previousOpponentTeam;
    /// The brawl whose end the server has been told.
    std::string decidedBrawl;
    /// The groups of the player's superstars, whom a promotion does not change, with one list for each slot.
    std::vector<std::vector<std::string>> roster;
    /// The last feud in which the scores have counted.
    std::string scoredFeud;
    std::vector<FactionFeudLeaderboardEntryData> leaderboard;
    std::vector<FactionFeudLeaderboardMemberEntryData> memberLeaderboard;
    int factionWarScore = 0;
    int playerWarScore = 0;
    Result lastResult;
    State shownState = State::Inactive;
    ServerOp refresh;
    RoutineHandle opening;
};
