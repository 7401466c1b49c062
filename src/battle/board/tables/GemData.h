#pragma once

#include <map>

#include "battle/board/rules/core/GemType.h"
#include "core/tables/DataManager.h"

/// One colour or kind of gem: its name and what it is worth.
class GemData : public LoadableData {
public:
    std::string DisplayName;
    std::string Description;
    int Points = 0;
    int NormalWeight = 0;
    GemType BlockColor = GemType::None;
    /// Of a colour clear: its colour.
    GemType BlockSubColor = GemType::None;
    /// The percent of these gems that come with a multiplier when they are asked for by colour.
    float MultipliedChance = 0;

    // No rule reads these.
    float TextureOffsetX = 0;
    float TextureOffsetY = 0;
    bool TextureFitToWidth = true;
    float NormalValue = 0;
    bool AllowSingleGemMatch = false;

    void Populate(const JsonObject& row) override;
};

/// The gem table. It also keeps the bonuses on drop weights that a fight works out from both sides' buffs, for as long
/// as it lasts.
class GemDataManager : public DataManager<GemDataManager, GemData> {
public:
    GemDataManager() : DataManager("db_Gems.json") {}

    const GemData* GetDataByGemType(GemType gemType) const;

    /// Whether any colour has one now.
    bool HasWeightBonus() const { return !weightBonusPercentages.empty(); }
    float GetWeightBonusPercentage(GemType gemType) const;
    void SetWeightBonusPercentage(GemType gemType, float percent) { weightBonusPercentages[gemType] = percent; }
    void AddWeightBonusPercentage(GemType gemType, float percent) { weightBonusPercentages[gemType] += percent; }
    void ClearWeightBonuses() { weightBonusPercentages.clear(); }

private:
    void OnUnload() override { weightBonusPercentages.clear(); }

    std::map<GemType, float> weightBonusPercentages;
};
