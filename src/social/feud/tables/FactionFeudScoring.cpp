#include "social/feud/tables/FactionFeudScoring.h"

#include "profile/tables/Cells.h"

TABLE(FactionFeudScoringDataManager);
TABLE(FactionFeudMultiplierDataManager);

void FactionFeudScoringData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "FactionFeudScoringID");
    InValue = QZUtils::LoadInt(row, "InValue");
    OutValue = QZUtils::LoadInt(row, "OutValue");
    Parameter = QZUtils::LoadString(row, "Parameter");
    ParameterDescription = QZUtils::LoadString(row, "ParameterDescription", "");
}

std::vector<const FactionFeudScoringData*> FactionFeudScoringDataManager::getDataForScoringId(
    std::string_view scoringId) const {
    return FindAll([&](const FactionFeudScoringData& rule) { return rule.ID == scoringId; });
}

void FactionFeudMultiplierData::AddRow(const JsonObject& row) {
    Multipliers.push_back({QZUtils::LoadInt(row, "MinTalent", 0),
                           QZUtils::LoadInt(row, "MaxTalent", std::numeric_limits<int>::max()),
                           QZUtils::LoadFloat(row, "Multiplier", 1)});
}

float FactionFeudMultiplierData::GetMultiplier(int talent) const {
    for (const Band& band : Multipliers) {
        if (band.MinTalent <= talent && talent <= band.MaxTalent) return band.Multiplier;
    }
    return 1;
}

float FactionFeudMultiplierDataManager::GetMultiplier(int talent) const {
    return GetDataCount() > 0 ? GetData(0)->GetMultiplier(talent) : 1;
}
