#pragma once

#include "superstars/rules/WrestlerItem.h"

class BotConstructionData;

/// What a campaign quest, another player's line-up or a test battle says about an opponent.
struct OpponentSetup {
    /// A move or a passive move. An empty id is an empty entry of a loadout.
    struct Move {
        std::string id;
        int level = 1;
        int priority = -1;
    };

    std::string wrestlerID;
    int level = 1;
    int aiLevel = 0;
    int gearLevel = 1;
    FilledGearSlots gearSlots = {};
    std::vector<Move> moves = {};
    std::vector<std::optional<Trainer>> trainers = {};
    std::vector<WeaponPtr> weapons = {};
    std::string skinVisualID = {};
    /// The number of skins that count for the skin boost.
    int skinBoostCount = 0;
};

/// Builds the wrestlers that the computer plays.
namespace Opponents {

/// Makes a bot at full health. Its moves end at the first empty entry, and those without a row are skipped.
/// A wrestler's id without a row throws `std::invalid_argument`.
WrestlerPtr Build(const OpponentSetup& setup);
/// The one weapon of that kind and level that a loadout names, or none for an id without a row.
std::vector<WeaponPtr> BuildWeapons(std::string_view weaponID, int level);

/// Makes the form that a bot table's row asks for. Without a row or such a form, it makes the form that is named.
WrestlerPtr BuildBaseSuperStar(std::string_view wrestlerID, const BotConstructionData* row);
/// Swaps each equipped move for the variant that the loadout names at its position, and leaves one move for each star.
void EquipOpponentAbilities(WrestlerItem& bot, std::span<const OpponentSetup::Move> loadout);
/// Spends a talent on the bot: about `gearFraction` of it on gear, and the rest on moves and levels.
void SetBotWrestler(WrestlerItem& bot, int targetTalent, float gearFraction);

/// `source` with the number at its end replaced by the number at the end of `loadout`.
std::string CombineAbilityID(std::string_view source, std::string_view loadout);

}  // namespace Opponents
