#pragma once

#include "core/time/DateTime.h"
#include "social/feud/rules/FactionFeudMember.h"

class FactionFeudData;

/// One faction's team in a feud: those who wait for a brawl, or one side of it. Each state of the server brings new
/// ones, so keep no pointer into it.
class FactionFeudMatchup {
public:
    /// What the members say to each other bears it. It is empty while they wait for others to join.
    std::string teamID;
    std::string feudID;
    std::string factionID;
    std::string factionName;
    /// The symbol of the faction.
    std::string factionLogo;
    int factionLevel = 1;
    int factionCount = 0;
    /// What the faction has scored in the whole feud.
    int factionWarScore = 0;
    /// It is empty before the brawl. The two teams of one have different ids, so go by that of the player's team.
    std::string brawlID;
    /// The brawl runs.
    bool isActive = false;
    DateTime searchStartTime;
    DateTime endTime;
    std::vector<FactionFeudMember> members;

    FactionFeudMatchup() = default;
    FactionFeudMatchup(const FeudTeamRecord& record, const FactionFeudData& feud);

    /// `progress` is that of a `FeudStateMessage`.
    void ApplyProgress(const JsonObject& progress, bool isOpponent);

    /// Null for somebody who is not in the team.
    const FactionFeudMember* GetMemberByID(std::string_view memberId) const;
    /// Null for an unknown id.
    const FactionFeudMember::Lineup* FindLineup(std::string_view lineupId) const;
    const FactionFeudMember* FindMemberWithLineup(std::string_view lineupId) const;
    /// The strongest first; whoever is as strong as another follows by name.
    std::vector<const FactionFeudMember*> GetMembersByTalent() const;
    /// The member whom this player of the other team fights, or null.
    const FactionFeudMember* GetClaimedMemberByMemberId(std::string_view playerId) const;
    bool CanBeClaimed() const;
    bool IsDefeated() const { return std::ranges::all_of(members, &FactionFeudMember::IsDefeated); }
    int GetTotalTalent() const;
    /// What the members have scored together in this brawl.
    int GetBrawlWarScore() const;
};

using FeudMatchupPtr = std::shared_ptr<const FactionFeudMatchup>;
