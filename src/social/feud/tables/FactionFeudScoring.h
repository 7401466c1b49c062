#pragma once

#include "core/tables/GroupedDataManager.h"

/// One rule by which a fight of a feud is scored. The rules with the same id belong together.
class FactionFeudScoringData : public LoadableData {
public:
    // The rules, as `Parameter` names them.

    /// Each `InValue` of damage brings `OutValue`.
    static constexpr const char* damage = "FW_Damage";
    /// Beating an opponent of `InValue` stars brings `OutValue`.
    static constexpr const char* defeat = "FW_DefeatOpponent_StarRating";
    /// Matching `InValue` gems at once brings `OutValue`.
    static constexpr const char* gemMatch = "FW_GemMatchBonus";

    int InValue = 0;
    int OutValue = 0;
    std::string Parameter;
    /// A text key.
    std::string ParameterDescription;

    void Populate(const JsonObject& row) override;
};

class FactionFeudScoringDataManager : public DataManager<FactionFeudScoringDataManager, FactionFeudScoringData> {
public:
    FactionFeudScoringDataManager() : DataManager("db_FactionWarsScoring.json") {}

    std::vector<const FactionFeudScoringData*> getDataForScoringId(std::string_view scoringId) const;
};

/// By what the score is multiplied for line-ups of some talent.
class FactionFeudMultiplierData : public LoadableData {
public:
    struct Band {
        int MinTalent = 0;
        int MaxTalent = 0;
        float Multiplier = 1;
    };

    static constexpr const char* groupColumn = "TableID";
    std::vector<Band> Multipliers;

    void Populate(const JsonObject&) override {}
    void AddRow(const JsonObject& row);

    float GetMultiplier(int talent) const;
};

class FactionFeudMultiplierDataManager
    : public GroupedDataManager<FactionFeudMultiplierDataManager, FactionFeudMultiplierData> {
public:
    FactionFeudMultiplierDataManager() : GroupedDataManager("db_FactionFeudMultiplier.json") {}

    /// By the first group of rows, the only one that counts.
    float GetMultiplier(int talent) const;
};
