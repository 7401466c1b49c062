#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/time/DateTime.h"
#include "core/util/Strings.h"
#include "roster/rules/RosterMenuMode.h"
#include "superstars/rules/WrestlerSorting.h"

class BoostData;
class EraAndStableData;
class SSGroupData;
class WrestlerData;

enum class RosterTab { Regular, LT_Boost, SS_Link };

/// What a line-up's slot asks of the wrestler who is picked for it.
struct SlotRules {
    RosterMenuMode mode = RosterMenuMode::Inventory;
    /// A wrestler must meet all of these.
    std::vector<std::string> requirements = {};
    /// If this is above 0, it is the only requirement.
    int trainerCount = 0;
    /// The other members of the line-up, whose links the link tab lists.
    std::vector<WrestlerPtr> teamMates = {};
    bool isFeudOpen = false;

    /// In the other modes there is no slot, and the roster is only looked through.
    bool IsPicking() const { return mode != RosterMenuMode::Inventory && mode != RosterMenuMode::Boosted; }
    /// Takes "Trainer:2" in the first place for a number of trainers.
    void SetRequirements(std::vector<std::string> ids);
    bool HasRequirement() const { return !requirements.empty() || trainerCount > 0; }
    /// The requirements as one phrase.
    std::string Describe() const;
    bool IsLocked(const WrestlerItem& wrestler) const;
};

/// All that the roster's list depends on, beside the tables and the player's wrestlers and shards.
struct RosterQuery {
    SlotRules slot = {};
    RosterTab tab = RosterTab::Regular;
    SortTypeEnum sort = SortTypeEnum::Rarity;
    bool isReversed = false;
    /// Those who can be activated or can upgrade a move get a section of their own.
    bool upgradesFirst = false;
    /// If there are any, only these are listed.
    std::vector<WrestlerPtr> onlyThese = {};
    /// The forms of which the player holds a poster.
    std::vector<const WrestlerData*> posterForms = {};
    /// The id of a running gacha event for each group that can be won in one.
    StringMap<std::string> lootEvents = {};
    /// The trophy's boosts and those that run now.
    std::vector<const BoostData*> activeBoosts = {};
};

enum class RosterTileKind {
    Owned,
    /// He would meet the slot's requirement with more trainers.
    GoToManage,
    /// He can be activated now.
    New,
    LootJump,
    Greyed,
    Secret,
};

struct RosterEntry {
    WrestlerPtr wrestler;
    RosterTileKind kind = RosterTileKind::Owned;
    bool isLocked = false;
};

/// A heading, and the tiles under it.
struct RosterSection {
    enum class Type {
        Owned,
        Available,
        Upgrade,
        RequirementMet,
        RequirementNotMet,
        Loot,
        Find,
        Coming,
        Section,
        Boost,
        Link
    };

    Type type = Type::Owned;
    /// This is a key or a text.
    std::string title;
    std::vector<RosterEntry> entries = {};
    /// What a boost or a link gives.
    std::string description = {};
    /// The family of a boost that is meant for all its members, who are not listed.
    std::string family = {};
    /// When the first of the section's boosts ends.
    std::optional<DateTime> endTime = {};
    /// A link's row, and the team-mate with whom it links.
    const EraAndStableData* link = nullptr;
    const SSGroupData* linkedWith = nullptr;
};

/// The roster's list: who is in it, in which section and order, and as which kind of tile.
struct RosterListing {
    std::vector<RosterSection> sections;
    /// The number of groups that there are to collect.
    int collectionCount = 0;

    static RosterListing Build(const IWrestlerOwner& player, const RosterQuery& query);
};
