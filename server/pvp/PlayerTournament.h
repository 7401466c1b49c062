#pragma once

#include "mail/rules/GRNotification.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "net/protocol/FightRecords.h"
#include "server/pvp/StoredTournament.h"

struct AllianceUserData;

/// The asking player's tournament, for the length of one request. Where he may not do something, an operation refuses
/// the whole request.
class PlayerTournament {
public:
    /// The running tournament. A player who is not in it yet enters it: that pays what an earlier one still owes. A
    /// match that was never reported counts as lost, and the cast attacks him for the time that he was away. It refuses
    /// with `NoTournament` while none runs, and with `NoTournamentRecord` for somebody without a defence.
    static PlayerTournament& Of(Call& call);
    explicit PlayerTournament(Call& call);
    /// The tournament of the match that the player has announced. It may have ended since. It refuses with `NotNow`
    /// without one.
    static PlayerTournament OfMatch(Call& call);
    PlayerTournament(const PlayerTournament&) = delete;

    static std::optional<PVPTournamentEntry> FindRunning();
    /// Invites whoever was in an earlier tournament into the running one, until he enters it. It also pays what the
    /// earlier one still owes him.
    static std::optional<GRNotification> FindNews(Call& call);
    /// Adds to somebody's profile how he stands in the running tournament.
    static void DescribeStanding(Call& call, AllianceUserData& profile);
    /// Refuses with `NotOwned`, and with `BadRequest` for too many or nobody.
    static void SetDefence(Call& call, const std::vector<std::string>& wrestlerIds);
    /// If a match is being fought, it counts as lost. One of a tournament that is gone is forgotten.
    static void GiveUp(Call& call);

    /// How somebody who has entered stands.
    GRTournamentPlayerData DescribePlayer(const std::string& playerId) const;
    GetBattleLogRequest::Reply DescribeLog(const std::string& playerId) const;
    GRLeaderboard GetLeaderboard(LeaderboardType type) const;

    /// With `refresh`, others for a price.
    std::vector<GROpponentData> ListOpponents(bool refresh);
    GROpponentData FindRevenge(const std::string& revengeId);
    /// Refuses with `NotNow` during the cooldown.
    void Announce(const std::string& opponentId, const std::string& revengeId);
    /// It costs nothing if there is none.
    void ClearCooldown();

    void Begin(const std::vector<std::string>& wrestlerIds);
    /// `pins` are those that the player has suffered.
    GRBattleReward End(bool win, int pins);

private:
    PlayerTournament(Call& call, PVPTournamentEntry tournament);

    void TellOfAttack(const std::string& defenderId);
    void Enter();
    static int PayLastTournament(Call& call);
    void SufferAttacks();
    void SufferAttack(const TournamentPlace& attacker, int64_t time);
    /// Refuses with `OpponentGone`, and with `OpponentShielded` for somebody who is being attacked, or was lately.
    TournamentPlace RequireOpponent(const std::string& opponentId) const;
    /// None for somebody who has nobody to defend him.
    std::optional<GROpponentData> DescribeOpponent(const OpponentOffers::Offer& offer) const;

    Call& call;
    const PVPTournamentEntry tournament;
    TournamentTable table;
    StoredTournament& stored;
};
