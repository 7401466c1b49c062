/*
 * Tells which class beats which, and how much damage the winner gains. Each row names one class
 * and the class it beats, and the opposite direction is found by searching the rows. Classes are
 * compared by id, and an empty id stands for no class.
 */
#include "superstars/tables/RPSData.h"

#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/WrestlerData.h"

TABLE(RPSDataManager);

void RPSData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "ID", "");
    StrongAgainst = QZUtils::LoadString(row, "StrongAgainst", "");
    DamageBonusPercent = QZUtils::LoadFloat(row, "DamageBonusPercent");
}

float RPSDataManager::GetRPSBonus(std::string_view classID) const {
    const RPSData* row = GetData(classID, AllowNull);
    // A class without a row gains nothing.
    return row ? row->DamageBonusPercent : 0;
}

bool RPS::IsStrongAgainst(std::string_view classID, std::string_view otherClassID) {
    // A class without a row beats the empty id, so without the first test it would count as strong
    // against a missing class.
    return !otherClassID.empty() && GetStrongAgainstColor(classID) == otherClassID;
}

bool RPS::IsStrongAgainst(const WrestlerData& form, const WrestlerData& other) {
    const EraAndStableData* ownClass = form.GetClassData();
    const EraAndStableData* otherClass = other.GetClassData();
    return ownClass && otherClass && IsStrongAgainst(ownClass->ID, otherClass->ID);
}

std::string RPS::GetStrongAgainstColor(std::string_view classID) {
    // Of several rows for one class, the last one holds.
    const std::vector<const RPSData*>& rows = RPSDataManager::Instance().GetDatabase();
    // The search runs from the back, so that a later row overrides an earlier one.
    const auto last = std::ranges::find(rows.rbegin(), rows.rend(), classID, &RPSData::ID);
    return last == rows.rend() ? "" : (*last)->StrongAgainst;
}

std::string RPS::GetWeakAgainstColor(std::string_view classID) {
    const RPSData* winner =
        RPSDataManager::Instance().Find([&](const RPSData& row) { return IsStrongAgainst(row.ID, classID); });
    return winner ? winner->ID : "";
}

bool RPS::IsAtDisadvantage(std::span<const std::string> playerClasses, std::span<const std::string> opponentClasses) {
    int score = 0;
    for (const std::string& own : playerClasses) {
        for (const std::string& other : opponentClasses)
            score += IsStrongAgainst(own, other) - IsStrongAgainst(other, own);
    }
    return score < 0;
}
