#pragma once

#include "social/factions/rules/AllianceUserData.h"

/// A faction, as the server tells of it. The player's own has all fields.
struct AllianceData {
    // How one becomes a member.
    static constexpr const char* FACTION_TYPE_ID_OPEN = "open";
    static constexpr const char* FACTION_TYPE_ID_CLOSED = "closed";
    static constexpr const char* FACTION_TYPE_ID_REQUEST = "request_only";

    std::string ID;
    std::string Name;
    std::string Tag;
    /// What invites new members.
    std::string Description;
    /// The message of the day.
    std::string Headline;
    /// The `Name` of a logo.
    std::string Symbol;
    std::string Language;
    std::string Color;
    std::string RecruitmentStatus = FACTION_TYPE_ID_OPEN;
    /// The player id of the leader.
    std::string Owner;
    float Funds = 0;
    /// The `PlayerPower` of all members together.
    float Power = 0;
    float HelpWeeklyAvg = 0;
    int MemberCount = 0;
    int MaxMemberCount = 0;
    int AttacksWon = 0;
    int AttacksLost = 0;
    /// The id of the trophy that the faction has won in a feud, or empty.
    std::string FactionFeudTrophy;
    std::vector<std::string> MemberIds;
    std::vector<std::string> PendingJoinUserIds;
    /// What these have written to be let in, by their ids.
    std::map<std::string, std::string> ApplicationTexts;
    /// What the faction has gained since it reached its level.
    int XP = 0;
    int Level = 1;
    int64_t TotalInfluence = 0;
    /// The `Filename`s of the logos that the faction has bought.
    std::vector<std::string> logos;

    void Describe(WireFields& f);

    /// False for the record that stands for no faction at all. The server lets no real one be called so.
    bool IsReal() const { return !Name.empty() && Name != " " && Name != "No-Alliance"; }
    bool IsFull() const { return MemberCount >= MaxMemberCount; }
    bool HasMember(std::string_view userId) const;
    /// The experience that the next level takes; 0 at the highest.
    int GetXPtoNext() const;
    /// Whether the faction has bought the logo, or may wear it for nothing.
    bool IsLogoAvailable(std::string_view filename) const;
};

using AlliancePtr = std::shared_ptr<AllianceData>;
