#pragma once

#include <functional>
#include <set>
#include <span>

#include "core/json/Json.h"
#include "server/feud/StoredFeuds.h"

class Call;
class CastMember;
class FactionFeudData;
class Factions;
struct EndMatchRequest;
struct FeudScore;
struct StoredFaction;

/// The feud between factions, for the length of one request. Time passes in it also while nobody asks: before anything
/// else, all happens that has become due. Where the asking player may not do something, an operation refuses the whole
/// request. Whoever's feud has changed is told by itself.
class Feuds {
public:
    struct AttackResult {
        int warScore = 0;
        JsonObject breakdown;
    };

    static Feuds& Of(Call& call);
    explicit Feuds(Call& call);

    /// `wrestlerIds` has one list for each slot.
    void SaveRoster(const std::vector<std::vector<std::string>>& wrestlerIds);
    void Join();
    void Leave();
    void Claim(const ClaimOpponentRequest& request);
    void Release(const std::string& opponentLineupId);
    /// The player fights the line-up that he has claimed, with superstars of the line-up that he has claimed it with.
    void BeginAttack(std::span<const std::string> wrestlerIds);
    /// Gives up a fight that has begun and will never be reported.
    void AbandonAttack();
    /// It brings nothing if the brawl has ended meanwhile.
    AttackResult FinishAttack(const EndMatchRequest& report);

    /// What the asking player may know.
    FeudStateMessage Answer();
    /// The frame calls this after the handler.
    void Finish();

private:
    // What passes with the time: Feuds.Time.cpp.
    void CatchUp();
    void PlayUntil(int64_t time);
    void PlaySecond(const std::string& factionId, int64_t time);
    void DropLeavers(const std::string& factionId);
    void Gather(const StoredFaction& faction, StoredFeudTeam& team, int64_t time);
    void FindOpponent(const std::string& factionId, StoredFeudTeam& team, int64_t time);
    std::string DraftCastTeam(const std::vector<FeudMemberRecord>& models, int64_t time);
    void StartBrawl(const std::string& factionId, const std::string& opponentId, int64_t time);
    void PlayBrawl(const std::string& factionId, StoredFeudTeam& team, int64_t time);
    void StartCastAttack(StoredFeudTeam& team, const StoredFeudTeam& rival, int64_t time) const;
    void DecideCastAttack(const std::string& factionId, StoredFeudTeam& team, const FeudAttack& attack);
    void EndBrawl(const std::string& factionId, StoredFeudTeam& team);
    void Dissolve(const std::string& factionId, StoredFeudTeam& team);
    void EndTeams();
    void EndFeud();
    void GivePrizes();

    StoredFeudTeam& GetTeam(const std::string& factionId);
    /// The faction of the asking player. It refuses with `HasNoFaction`.
    const std::string& RequireFactionId();
    /// Only a player wounds the line-up that he fights at the time, so that all of his fight counts.
    static bool IsFoughtByPlayer(const std::string& lineupId, const StoredFeudTeam& rivals);
    /// The asking player's team if it fights, or else null.
    StoredFeudTeam* FindFightingTeam();
    /// Ends the asking player's attack, if he has one and it is meant.
    void DropAttack(const std::function<bool(const FeudAttack&)>& isMeant);
    bool CanJoin(int64_t time) const;
    /// The same for somebody who has yet to pick his line-ups.
    bool CanPickAndJoin(int64_t time) const;
    void AddMember(const std::string& factionId, FeudMemberRecord member, int64_t time);
    /// Returns the points that it brings.
    int AddScore(const std::string& factionId, FeudMemberRecord& member, const FeudScore& score);
    int GetScore(const std::string& factionId) const;
    int GetScoreOfCast(const std::string& factionId) const;
    void MarkChanged(const std::string& factionId) { changedFactions.insert(factionId); }
    void MarkAllChanged();

    std::vector<FactionFeudLeaderboardEntryData> RankFactions();
    std::vector<FactionFeudLeaderboardMemberEntryData> RankMembers(const StoredFaction& faction);
    FeudSide DescribeTeam(const std::string& factionId);
    FeudTeamRecord ToTeamRecord(const FeudSide& side, const std::string& opponentTeamId) const;
    void DescribeBrawl(StoredFeudTeam& team, FeudStateMessage& state);
    static std::optional<JsonObject> DescribeRun(const FeudRunRecord& run);
    FeudRosterRecord DescribeRoster();
    /// All but the line-ups, which only the player himself can change.
    FeudStateMessage DescribeFor(const std::string& playerId);

    Call& call;
    Factions& factions;
    StoredFeud& stored;
    const FactionFeudData* feud = nullptr;
    std::set<std::string> changedFactions;
    bool hasAnswered = false;
};
