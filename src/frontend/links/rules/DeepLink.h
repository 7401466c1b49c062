#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/framework/scenes/rules/ReturnLocation.h"

/// What the words of a link lead to, as in "grindle://dat.action.VERB/ID".
struct DeepLinkVerb {
    std::string_view name;
    ReturnLocation location = ReturnLocation::NotSet;
    /// What is opened there. `fromPath` stands for the first part of the path.
    std::string_view id = {};

    static constexpr std::string_view fromPath = "/";
};

/// A link as it is written. Its scheme, its query and its first word do not matter.
struct DeepLink {
    /// The third word of the host, in lower case. It is empty if the second is not "action".
    std::string verb;
    /// The parts of the path. Each keeps its position, even if one before it is empty.
    std::vector<std::string> path;

    DeepLink(std::string_view host, std::string_view localPath);

    /// Returns the verb's row, or null for an unknown verb.
    const DeepLinkVerb* FindVerb() const;
    /// Returns what is to be opened at the verb's location, or an empty text.
    std::string GetId() const;

    /// What "quest=...", "league=..." and "difficulty=..." say. Of several, the last one counts.
    struct Quest {
        std::string questId;
        /// A part without a key can name a league too, so each of these may also name nothing.
        std::vector<std::string> leagueIds;
        int difficulty = 0;
    };
    Quest ReadQuest() const;
};

namespace DeepLinkVerbs {

using enum ReturnLocation;

/// "quests" and "fightcard" lead to the place of their league, and "advert" shows a video where the player is.
inline constexpr DeepLinkVerb all[] = {
    {"advert"},
    {"alliance", Alliance},
    {"alliancehelp", AllianceHelp},
    {"appstore", AppStore},
    {"battle", BattleLog},
    {"book", PVEBook, DeepLinkVerb::fromPath},
    {"connect", Connect},
    {"factionwar", FactionFeud},
    {"fight", FightMenu},
    {"fightcard"},
    {"gacha", GachaMain, DeepLinkVerb::fromPath},
    {"gachamain", GachaMain},
    {"googleplay", AppStore},
    {"grabbag", Offer, DeepLinkVerb::fromPath},
    {"inbox", Inbox},
    {"inventory", Inventory},
    {"leaderboard", PVPLeaderboard},
    {"loot", GachaMain, DeepLinkVerb::fromPath},
    {"ltgacha", GachaMain, "DailyGacha"},
    {"milestonerewards", PVPMilestoneReward},
    {"mission", PVEMissions},
    {"missions", Missions},
    {"offer", Offer, DeepLinkVerb::fromPath},
    {"premgacha", GachaMain, "PremiumGacha"},
    {"purchase", StoreProduct, DeepLinkVerb::fromPath},
    {"pvedaily", PVEDaily},
    {"questgacha", GachaMain, "VictoryGacha"},
    {"quests"},
    {"rankrewards", PVPLeaderboardReward},
    {"rbe", RBE, DeepLinkVerb::fromPath},
    {"rivalries", PVPMain},
    {"road", PVELeague},
    {"roster", Roster, DeepLinkVerb::fromPath},
    {"settings", Setting},
    {"store", Store},
    {"tournament", PVPMain},
    {"worldmap", PVELeague},
};

}  // namespace DeepLinkVerbs
