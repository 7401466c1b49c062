/*
 * Reads the gem rows and answers lookups by gem type, both for the rows and for the drop weight
 * bonuses that are set while the game runs.
 */
#include "battle/board/tables/GemData.h"

#include "core/json/EnumReaders.h"
#include "core/text/QelLocalization.h"

TABLE(GemDataManager);

void GemData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "GemID", "");
    DisplayName = QZUtils::LoadLocalizedString(row, "DisplayName", "");
    Description = QZUtils::LoadLocalizedString(row, "Description", "");
    Points = QZUtils::LoadInt(row, "Points", 0);
    // A negative weight counts as 0.
    NormalWeight = std::max(QZUtils::LoadInt(row, "NormalWeight", 0), 0);
    BlockColor = QZUtils::LoadEnum(row, "BlockColor", GemType::None);
    BlockSubColor = QZUtils::LoadEnum(row, "BlockSubColor", GemType::None);
    MultipliedChance = QZUtils::LoadFloat(row, "MultipliedChance");
    TextureOffsetX = QZUtils::LoadFloat(row, "TextureOffsetX");
    TextureOffsetY = QZUtils::LoadFloat(row, "TextureOffsetY");
    TextureFitToWidth = QZUtils::LoadBool(row, "TextureFitToWidth", true);
    NormalValue = QZUtils::LoadFloat(row, "NormalValue");
    AllowSingleGemMatch = QZUtils::LoadBool(row, "AllowSingleGemMatch", false);
}

const GemData* GemDataManager::GetDataByGemType(GemType gemType) const {
    return Find([&](const GemData& gem) { return gem.BlockColor == gemType; });
}

// Uses `find` because `[]` would add an entry for a gem type that was only asked about, and
// `HasWeightBonus` would then report a bonus that nobody set.
float GemDataManager::GetWeightBonusPercentage(GemType gemType) const {
    const auto found = weightBonusPercentages.find(gemType);
    return found == weightBonusPercentages.end() ? 0 : found->second;
}
