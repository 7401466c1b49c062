#pragma once

#include <span>

#include "core/tables/DataManager.h"

class WrestlerData;

/// The class that one class beats. The id is that of the class, such as "Color_Red".
class RPSData : public LoadableData {
public:
    std::string StrongAgainst;
    float DamageBonusPercent = 0;

    void Populate(const JsonObject& row) override;
};

class RPSDataManager : public DataManager<RPSDataManager, RPSData> {
public:
    RPSDataManager() : DataManager("db_RPS.json") {}

    /// The percent of damage that a class gains against the one that it beats.
    float GetRPSBonus(std::string_view classID) const;
};

/// The cycle in which the classes beat each other, as rock, paper and scissors do.
namespace RPS {

bool IsStrongAgainst(std::string_view classID, std::string_view otherClassID);
bool IsStrongAgainst(const WrestlerData& form, const WrestlerData& other);
/// The class that this one beats, and the class that beats it. Either is empty when there is none.
std::string GetStrongAgainstColor(std::string_view classID);
std::string GetWeakAgainstColor(std::string_view classID);
/// Whether more of the possible pairings favour the opponent than the player.
bool IsAtDisadvantage(std::span<const std::string> playerClasses, std::span<const std::string> opponentClasses);

}  // namespace RPS
