#pragma once

#include "net/protocol/WireFields.h"

class IWrestlerOwner;

/// The roles that the rules know by name. What they allow stands in the table of roles.
namespace FactionRoles {
inline constexpr const char* Leader = "Leader";
inline constexpr const char* Officer = "Officer";
inline constexpr const char* Recruit = "Recruit";
}  // namespace FactionRoles

/// A player as a faction sees him: a member, an applicant, or whoever's profile was asked for.
struct AllianceUserData {
    /// One of the player's strongest superstars.
    struct FavoriteSS {
        /// The id of a form; empty for a place without a superstar.
        std::string SSID;
        int Talent = 0;
        int StartedRarity = 0;

        void Describe(WireFields& f);
    };

    static constexpr size_t favoriteCount = 3;

    std::string Id;
    std::string Name;
    /// A row of the table of roles.
    std::string Role = FactionRoles::Recruit;
    /// When the player was seen last, in Unix milliseconds; 0 for a player who is online, and negative for never.
    int64_t LastOnline = 0;
    int PlayerLevel = 0;
    /// The talent of all superstars together.
    int PlayerPower = 0;
    /// The number of superstars.
    int RosterCount = 0;
    /// How often the player has helped other members.
    uint32_t TotalHealCount = 0;
    /// At most `favoriteCount`, the strongest first.
    std::vector<FavoriteSS> FavoriteSSList;
    /// The last quest won, by the name of the difficulty.
    std::map<std::string, std::string> PVE_HighestIDS;
    /// The form whose portrait stands for the player; empty for one who has not chosen.
    std::string ProfilePicID;
    int PVEProgress = 0;
    int PVPFame = 0;
    int PVPNotoriety = 0;
    int PVPHighestNotoriety = 0;
    std::string PVPLeagueID;
    int64_t FightCardMatchWin = 0;
    int64_t FightCardTotalPointInLifeTime = 0;
    /// Empty for a player in no faction.
    std::string AllianceID;

    void Describe(WireFields& f);
    /// Counts the player's superstars and picks the strongest.
    void SetRoster(const IWrestlerOwner& player);

    /// The smaller one is the higher role.
    int GetRank() const;
    std::string GetRoleName() const;
    bool IsOnline() const;
    /// "Online", "Offline", or how long ago the player was seen.
    std::string GetLastOnlineText() const;
    /// The next role above or below this one. The highest and the lowest stay what they are.
    std::string GetPromotedRole() const;
    std::string GetDemotedRole() const;
};

using AllianceUserPtr = std::shared_ptr<AllianceUserData>;
