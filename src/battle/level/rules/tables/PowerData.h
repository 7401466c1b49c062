#pragma once

#include "battle/board/rules/core/GemType.h"
#include "battle/board/rules/core/ObstacleType.h"
#include "core/tables/DataManager.h"

/// What a power's target text names: a kind of obstacle, a kind of gem, or a condition after "SCRIPT:".
struct PowerTarget {
    /// `Obstacle` when the text names an obstacle.
    GemType gemType = GemType::None;
    ObstacleType obstacleType = ObstacleType::None;
    std::string condition;
};
/// A text that is none of the three gives an empty target.
PowerTarget GetGemTypeOrObstacleType(std::string_view text);

/// The way in which a power that does damage sweeps along its lines. `None` hits all its cells at once.
enum class AbilityLineClearDir { None, ToUp, ToDown, ToLeft, ToRight };
ENUM_NAMES(AbilityLineClearDir, None, ToUp, ToDown, ToLeft, ToRight);

/// A wrestler's power in the level game: the colour that charges it, its cost, and the operation that it runs.
class PowerData : public LoadableData {
public:
    /// Text keys.
    std::string Name;
    std::string Description;
    /// The picture's path.
    std::string Icon;

    GemType ChargeGemType = GemType::None;
    int Cost = 0;
    /// This far below the cost the wrestler begins to wind up.
    int PreChargeThreshold = 0;

    std::string PowerScript;
    std::string Param1;
    std::string Param2;
    std::string Param3;
    AbilityLineClearDir LineClearDir = AbilityLineClearDir::None;
    /// The sweep takes one line after the other, there and back.
    bool ZigZag = false;

    // The row fires only if such a piece is on the board, or if the condition holds. Else `FailPowerData` does.
    GemType RequiredGemType = GemType::None;
    ObstacleType RequiredObstacleType = ObstacleType::None;
    std::string ShouldActivateFunc;
    const PowerData* FailPowerData = nullptr;

    // How often, in percent, the power aims at the level's goals.
    float ObjectiveTarget = 0;
    /// After this many continues `ObjectiveTarget2` holds; 0 or less means never.
    int LossRate = 0;
    float ObjectiveTarget2 = 0;
    /// The levels, counted from 0, that take their rate from `ObjectiveTargetOverrides`.
    std::vector<int> LevelOverrides;
    /// By level; levels beyond the list take its last rate.
    std::vector<float> ObjectiveTargetOverrides;

    void Populate(const JsonObject& row) override;

    bool IsLevelOverriddenForObjectiveTargetRate(int levelIndex) const;
    float GetObjectiveTargetRateOverride(int levelIndex) const;
    /// `continues` counts the times that the player has bought more moves in this battle.
    float GetObjectiveTargetRate(int levelIndex, int continues) const;

private:
    friend class PowerDataManager;
    std::string failPowerID;
};

class PowerDataManager : public DataManager<PowerDataManager, PowerData> {
public:
    PowerDataManager() : DataManager("db_Powers.json") {}

private:
    void PostLoad() override;
};
