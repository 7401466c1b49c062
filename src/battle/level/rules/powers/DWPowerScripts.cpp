#include "battle/level/rules/powers/DWPowerScripts.h"

#include "battle/board/tables/LevelData.h"
#include "battle/level/rules/LevelRun.h"
#include "battle/level/rules/powers/PowerOperations.h"
#include "battle/level/rules/powers/PowerParams.h"
#include "battle/level/rules/powers/PowerTargets.h"
#include "battle/level/rules/powers/TargetChooser.h"
#include "core/util/Wildcard.h"
#include "engine/base/Log.h"

using namespace PowerOperations;
using namespace PowerTargets;

namespace {

/// What a parameter must hold.
enum Param { Any, Count, Number, Gem, Conversions, Hits, Size, Band };
using enum Aiming;

struct Script {
    std::string_view name;
    /// It is null for an operation without targets.
    void (*chooseTargets)(TargetChooser&);
    Routine (*act)(LevelRun*, PowerShot);
    std::array<Param, 3> params;
    Aiming aiming = Random;
};

// clang-format off
const Script scripts[] = {
    {"ConvertGems", GetConvertGemsTargets, ConvertGems, {Conversions}},
    {"ConvertGemsTargeted", GetConvertGemsTargets, ConvertGems, {Conversions}, Targeted},
    {"ConvertGemsNextTo", GetGemsNextToTargets, ConvertGems, {Conversions, Gem}},
    {"ConvertToColorClear", GetConvertToColorClearTargets, ConvertToColorClear, {Count}},
    {"ConvertToColorClearTargeted", GetConvertToColorClearTargets, ConvertToColorClear, {Count}, Targeted},
    {"ConvertGemsOrColorClear", GetDropTargetGridCells, ConvertGemsOrColorClear, {Conversions}},
    {"ConvertGemsForBonuses", GetDropTargetGridCells, ConvertGemsOrColorClear, {Conversions}},

    {"DamageObjectives", GetDamageObjectivesTargets, DamageHarder, {Count, Hits}},
    {"DamagePrioritized", GetPrioritizedGemsTargets, Damage, {Count}},
    {"TriggerPowerGems", GetTriggerPowerGemsTargets, Damage, {Count}},
    {"DamageRows", GetDamageRowsTargets, DamageHarder, {Count, Hits}},
    {"DamageRowsTargeted", GetDamageRowsTargets, DamageHarder, {Count, Hits}, Targeted},
    {"DamageRows_IgnoreObjectives", GetDamageRowsTargets, Damage, {Count}, IgnoreObjectives},
    {"DamageColumns", GetDamageColumnsTargets, DamageHarder, {Count, Hits}},
    {"DamageColumnsTargeted", GetDamageColumnsTargets, DamageHarder, {Count, Hits}, Targeted},
    {"DamageColumns_IgnoreObjectives", GetDamageColumnsTargets, Damage, {Count}, IgnoreObjectives},
    {"DamageArea", GetDamageAreaTargets, DamageHarder, {Count, Hits, Size}},
    {"DamageAreaTargeted", GetDamageAreaTargets, DamageHarder, {Count, Hits, Size}, Targeted},
    {"DamageArea_IgnoreObjectives", GetDamageAreaTargets, Damage, {Count, Any, Size}, IgnoreObjectives},
    {"DamageX", GetDamageXTargets, DamageHarder, {Count, Hits, Count}},
    {"DamageXTargeted", GetDamageXTargets, DamageHarder, {Count, Hits, Count}, Targeted},
    {"DamageX_IgnoreObjectives", GetDamageXTargets, Damage, {Count, Any, Count}, IgnoreObjectives},
    {"DamageRandomGems", GetDamageRandomGemsTargets, DamageHarder, {Count, Hits}},
    {"DamageRandomGemsTargeted", GetDamageRandomGemsTargets, DamageHarder, {Count, Hits}, Targeted},
    {"DamageRandomGemsUnderTarget", GetDamageRandomGemsUnderTargetTargets, DamageHarder, {Count, Hits}},
    {"DamageRandomGemsUnderTargetTargeted", GetDamageRandomGemsUnderTargetTargets, DamageHarder, {Count, Hits}, Targeted},
    {"DamageRandomGemsFromLine", GetRandomGemsFromLinesTargets, Damage, {Band, Count}},
    {"DamageRandomGemsFromLineTargeted", GetRandomGemsFromLinesTargets, Damage, {Band, Count}, Targeted},

    {"AddMoves", GetAddMovesTargets, AddMoves, {Count}},
    {"PreventSpawn", GetSpawnTargets, PreventSpawn, {Gem, Count}},
    {"IncreaseSpawnRate", GetSpawnTargets, IncreaseSpawnRate, {Gem, Number, Count}},
    {"MultiplyScore", nullptr, MultiplyScore, {Number, Count}},
    {"ScoreObjective", GetScoreObjectiveTargets, ScoreObjective, {Count}},
    {"GenerateBubbles", GetGenerateBubblesTargets, GenerateBubbles, {Count}},
    {"GatherGems", GetGatherGemsTargets, GatherGems, {}},
    {"Scramble", GetScrambleTargets, Scramble, {}},
    {"TurnPotionsIntoLovePotions", GetTurnPotionsIntoLovePotionsTargets, TurnPotionsIntoLovePotions, {Count}},
};
// clang-format on

const Script& GetScript(const PowerData& row) {
    const auto found = std::ranges::find(scripts, row.PowerScript, &Script::name);
    if (found == std::end(scripts)) Throw("\"{}\" is no operation of a power", row.PowerScript);
    return *found;
}

void Read(Param kind, std::string_view text) {
    switch (kind) {
    case Any: break;
    case Count: PowerParams::ReadCount(text); break;
    case Number: PowerParams::ReadNumber(text); break;
    case Gem: PowerParams::ReadGemType(text); break;
    case Conversions: PowerParams::ReadConversions(text); break;
    case Hits: PowerParams::ReadAdditionalDamage(text); break;
    case Size: PowerParams::ReadSize(text); break;
    case Band: PowerParams::ReadBand(text); break;
    }
}

bool RegularPotionExists(const DWGameBoard& board, std::string_view) {
    return !FindRegularPotions(board).IsEmpty();
}

bool BlockExistsWithGemsUnder(const DWGameBoard& board, std::string_view pieceName) {
    const PowerTarget kind = GetGemTypeOrObstacleType(pieceName);
    if (kind.gemType == GemType::None) return false;
    const CellSet under = GetCellsUnder(board, board.FindBlocks(kind.gemType, kind.obstacleType));
    return under.Overlaps(board.GetDestroyableBlocks(DestroyType::Ability));
}

bool TileGoalIsNotMet(const DWGameBoard& board, std::string_view tileName) {
    for (int index = 0; index < std::ssize(board.GetGoals()); ++index) {
        const GoalInfo& goal = board.GetGoals()[index];
        const bool isAskedFor = goal.goalType == GoalType::ClearTiles && WildcardMatch(tileName, goal.tileName);
        if (!isAskedFor || goal.tileCount < 0 || board.IsGoalCompleted(index)) continue;
        return tileName != bubbleTileName || !board.GetCellsForBubbles().IsEmpty();
    }
    return false;
}

/// What a text such as "TileGoalIsNotMet(GridCell_Bubble)" asks of the board.
struct Condition {
    /// Null for an unknown condition, which is never met.
    bool (*holds)(const DWGameBoard& board, std::string_view argument);
    std::string_view argument;
};

Condition ReadCondition(std::string_view text) {
    const size_t open = text.find('(');
    const size_t close = text.find(')', open);
    const bool hasArgument = close != std::string_view::npos;
    const std::string_view name = hasArgument ? text.substr(0, open) : text;
    const std::string_view argument = hasArgument ? text.substr(open + 1, close - open - 1) : "";
    if (name == "RegularPotionExists") return {RegularPotionExists, argument};
    if (name == "BlockExistsWithGemsUnder") return {BlockExistsWithGemsUnder, argument};
    if (name == "TileGoalIsNotMet") return {TileGoalIsNotMet, argument};
    return {nullptr, text};
}

bool IsRequirementMet(const DWGameBoard& board, const PowerData& row) {
    if (!row.ShouldActivateFunc.empty()) {
        const Condition condition = ReadCondition(row.ShouldActivateFunc);
        return condition.holds && condition.holds(board, condition.argument);
    }
    if (row.RequiredGemType == GemType::None) return true;
    // Hats never leave the board, so it is their goal that tells when they have no more use.
    const bool isHat = row.RequiredObstacleType == ObstacleType::MagicHat;
    if (isHat && board.IsGoalCompleted(board.FindGoal(GemType::Obstacle, ObstacleType::MagicHat))) return false;
    return board.GetBlockCount(
               board.FindBlocks(row.RequiredGemType, row.RequiredObstacleType, BlockColorMatchType::ExactMatch)) > 0;
}

}  // namespace

void DWPowerScripts::Check(const PowerData& row) {
    const Script& script = GetScript(row);
    if (!row.ShouldActivateFunc.empty() && !ReadCondition(row.ShouldActivateFunc).holds)
        Log::Error("{} requires \"{}\", which is no condition of a power", row.ID, row.ShouldActivateFunc);
    const std::string* const params[] = {&row.Param1, &row.Param2, &row.Param3};
    for (size_t index = 0; index < script.params.size(); ++index) {
        try {
            Read(script.params[index], *params[index]);
        } catch (const std::exception& error) {
            Throw("Param{} of {}: {}", index + 1, script.name, error.what());
        }
    }
}

const PowerData& DWPowerScripts::GetTriggeredPowerData(const PZGame& game, const PowerData& row) {
    std::vector<const PowerData*> passed;
    const PowerData* current = &row;
    while (current->FailPowerData && !IsRequirementMet(game.GetBoard(), *current)) {
        passed.push_back(current);
        if (std::ranges::count(passed, current->FailPowerData) > 0) break;
        current = current->FailPowerData;
    }
    return *current;
}

bool DWPowerScripts::ShouldUse(const PZGame& game, const PowerData& row) {
    return GetTriggeredPowerData(game, row).PowerScript != "TriggerPowerGems" ||
           !game.GetBoard().GetPowerGems().IsEmpty();
}

int DWPowerScripts::GetNumberOfDrops(std::string_view conversions) {
    int count = 0;
    for (const PowerParams::Conversion& conversion : PowerParams::ReadConversions(conversions))
        count += conversion.count;
    return count;
}

PowerShot DWPowerScripts::Aim(LevelRun& run, const PowerData& row) {
    PowerShot shot{.row = &GetTriggeredPowerData(run.game, row)};
    const Script& script = GetScript(*shot.row);
    if (!script.chooseTargets) return shot;
    const int levelIndex = run.GetLevelData() ? run.GetLevelData()->LevelIndex : -1;
    const float objectiveRate = shot.row->GetObjectiveTargetRate(levelIndex, run.GetContinues());
    TargetChooser chooser(run.game, shot, script.aiming, row.ChargeGemType, objectiveRate);
    script.chooseTargets(chooser);
    return shot;
}

Routine DWPowerScripts::Act(LevelRun* run, PowerShot shot) {
    return GetScript(*shot.row).act(run, shot);
}
