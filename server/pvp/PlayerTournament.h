#pragma once

#include "mail/rules/GRNotification.h"
#include "modes/pvp/tables/PVPScheduleData.h"
#include "net/protocol/FightRecords.h"
#include "net/protocol/TournamentRecords.h"
#include "server/pvp/TournamentTable.h"

struct AllianceUserData;

/// What the server stores of a player's tournaments, beside his place in the `TournamentTable`.
struct StoredTournament {
    static constexpr std::string_view stateKey = "tournament";

    /// Somebody whom the player may attack, for exactly these points.
    struct Offer {
        std::string opponentId = {};
        int winDelta = 0;
        int loseDelta = 0;
        /// The entry of the battle log that the match would avenge.
        std::string revengeId = {};
        /// A team of the cast is no better than this.
        int mostTalent = anyTalent;
        static constexpr int anyTalent = 1'000'000'000;

        void Describe(WireFields& f) {
            f("opponentId", opponentId);
            f("winDelta", winDelta);
            f("loseDelta", loseDelta);
            f("revengeId", revengeId);
            f.Optional("mostTalent", mostTalent, anyTalent);
        }
    };

    /// The groups of the wrestlers who defend. It is empty for somebody who has never entered a tournament.
    std::vector<std::string> defence;
    /// The last tournament that the player has entered, and when it ends. All that follows belongs to it.
    std::string tournamentId = {};
    int64_t tournamentEnd = 0;
    int battles = 0;
    int attackWins = 0;
    int defenseWins = 0;
    int winStreak = 0;
    int64_t winStreakEnd = 0;
    int fame = 0;
    /// The fame up to which the milestones have been paid.
    int paidFame = 0;
    int64_t cooldownEnd = 0;
    std::vector<Offer> offers = {};
    Offer revenge = {};
    /// The match that was announced or is being fought.
    std::optional<Offer> match = {};
    bool isFighting = false;
    /// Until when the cast has had its chances to attack the player, in Unix seconds.
    int64_t attackedUntil = 0;
    /// The newest first.
    std::vector<GRBattleLogEntry> log = {};
    /// The most rank points that the player has ever had.
    int highestPoints = 0;

    void Describe(WireFields& f);
};

/// The asking player's tournament, for the length of one request. Where he may not do something, an operation refuses
/// the whole request.
class PlayerTournament {
public:
    static constexpr int mostFighters = 5;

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
    const std::vector<GRBattleLogEntry>& GetLog() const { return stored.log; }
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
    GRBattleReward End(bool win, int pins, const std::vector<std::string>& wrestlerIds);

private:
    PlayerTournament(Call& call, PVPTournamentEntry tournament);

    void TellOfAttack(const std::string& defenderId);
    void Enter();
    static int PayLastTournament(Call& call);
    void SufferAttacks();
    void SufferAttack(const TournamentPlace& attacker, int64_t time);
    /// Refuses with `OpponentGone`, and with `OpponentShielded` for somebody who is being attacked, or was lately.
    TournamentPlace RequireOpponent(const std::string& opponentId) const;
    void ChooseOffers();
    StoredTournament::Offer MakeOffer(const TournamentPlace& opponent) const;
    int GetBestTalent() const;
    std::optional<GROpponentData> DescribeOpponent(const StoredTournament::Offer& offer) const;
    int ChangeFame(bool win, int pins);
    void PayMilestones();

    Call& call;
    const PVPTournamentEntry tournament;
    TournamentTable table;
    StoredTournament& stored;
};
