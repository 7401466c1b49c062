/*
 * Fills the rows of the powers table from JSON and answers at what rate a power should go for a
 * goal. Populate reads one row, splits its required target into a gem, an obstacle or a script
 * condition, and has the finished row checked. PostLoad then links rows to each other. The rate
 * for a level comes from the overrides if the level is listed, and otherwise from one of two
 * rates, depending on the continues.
 */
#include "battle/level/rules/tables/PowerData.h"

#include "battle/level/rules/powers/DWPowerScripts.h"
#include "core/json/EnumReaders.h"
#include "superstars/tables/TextColumns.h"

TABLE(PowerDataManager);

namespace {

/// Reads a list of numbers that counts from 1 as one that counts from 0.
template <class Number>
std::vector<Number> LoadLoweredByOne(const JsonObject& row, std::string_view key, Number unreadable) {
    std::vector<Number> numbers;
    for (const std::string& entry : SplitTrimmed(QZUtils::LoadString(row, key, ""), ',')) {
        if (entry.empty()) continue;
        const std::optional<Number> number = QZUtils::TryParseInvariant<Number>(entry);
        // Empty entries vanish, but an unreadable one keeps its place: with -1 as the substitute,
        // "3,,x,5" becomes 2, -1, 4.
        numbers.push_back(number ? *number - 1 : unreadable);
    }
    return numbers;
}

}  // namespace

// The script mark is tested first, then obstacles, then gems, so a name that both enums know
// counts as an obstacle. Text that matches none of them gives `GemType::None`, which the target
// rules take as no filter.
PowerTarget GetGemTypeOrObstacleType(std::string_view text) {
    constexpr std::string_view conditionMark = "SCRIPT:";
    if (text.starts_with(conditionMark)) return {.condition = std::string(Trim(text.substr(conditionMark.size())))};
    if (const auto obstacle = QZUtils::TryParseEnum<ObstacleType>(text)) {
        return {.gemType = GemType::Obstacle, .obstacleType = *obstacle};
    }
    return {.gemType = QZUtils::TryParseEnum<GemType>(text).value_or(GemType::None)};
}

void PowerData::Populate(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    ID = text("PowerID");
    Name = text("Name");
    Description = text("Description");
    const std::string icon = text("Icon");
    Icon = PictureIn("UI/Powers/", icon.empty() ? "power_default" : icon);

    ChargeGemType = QZUtils::LoadEnum(row, "ChargeGemType", GemType::None);
    Cost = QZUtils::LoadInt(row, "Cost", 0);
    PreChargeThreshold = QZUtils::LoadInt(row, "PreChargeThreshold", 0);

    PowerScript = text("PowerScript");
    Param1 = text("Param1");
    Param2 = text("Param2");
    Param3 = text("Param3");
    LineClearDir = QZUtils::LoadEnum(row, "LineClearDir", AbilityLineClearDir::None);
    ZigZag = QZUtils::LoadBool(row, "ZigZag", false);

    const PowerTarget required = GetGemTypeOrObstacleType(text("RequiredTarget"));
    RequiredGemType = required.gemType;
    RequiredObstacleType = required.obstacleType;
    ShouldActivateFunc = required.condition;
    failPowerID = text("FailPowerID");

    ObjectiveTarget = QZUtils::LoadFloat(row, "ObjectiveTarget");
    LossRate = QZUtils::LoadInt(row, "LossRate", 0);
    ObjectiveTarget2 = QZUtils::LoadFloat(row, "ObjectiveTarget2");
    LevelOverrides = LoadLoweredByOne(row, "LevelOverride", -1);
    ObjectiveTargetOverrides = LoadLoweredByOne(row, "ObjectiveTarget3", 0.f);
    // The check receives the row itself, so the fields have to be set before it.
    DWPowerScripts::Check(*this);
}

bool PowerData::IsLevelOverriddenForObjectiveTargetRate(int levelIndex) const {
    return std::ranges::find(LevelOverrides, levelIndex) != LevelOverrides.end();
}

float PowerData::GetObjectiveTargetRateOverride(int levelIndex) const {
    if (ObjectiveTargetOverrides.empty()) return 0;
    // A level past the end of the list, or a negative index, gets the last rate.
    const bool isListed = levelIndex >= 0 && levelIndex < std::ssize(ObjectiveTargetOverrides);
    return isListed ? ObjectiveTargetOverrides[levelIndex] : ObjectiveTargetOverrides.back();
}

float PowerData::GetObjectiveTargetRate(int levelIndex, int continues) const {
    if (IsLevelOverriddenForObjectiveTargetRate(levelIndex)) return GetObjectiveTargetRateOverride(levelIndex);
    // A LossRate below 1 switches the second rate off. With 3, the first rate holds for 0 to 2
    // continues and the second from 3 on.
    return LossRate >= 1 && continues >= LossRate ? ObjectiveTarget2 : ObjectiveTarget;
}

void PowerDataManager::PostLoad() {
    // A row can name any other as its fallback, so the pointers are looked up after loading.
    // `FailPowerData` may stay null.
    for (const PowerData* row : GetDatabase()) Edit(row).FailPowerData = GetData(row->failPowerID, AllowNull);
}
