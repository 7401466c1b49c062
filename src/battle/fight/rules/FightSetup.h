#pragma once

#include "battle/fight/rules/combat/FightState.h"
#include "inventory/rules/BuffSources.h"

class BoardContent;
class ConsumableData;
struct LevelBoardDef;

/// All that a fight is made from. The fight never changes a wrestler.
struct FightSetup {
    /// Empty places are skipped. The computer plays each wrestler at his `AILevel`, and all come with their current
    /// health.
    using LineUp = std::vector<WrestlerPtr>;

    struct Consumable {
        const ConsumableData* row = nullptr;
        int count = 0;
    };

    std::shared_ptr<const LevelBoardDef> board;
    uint64_t seed = 0;
    LineUp users;
    /// The opponents, wave after wave. There is at least one wave, and nobody's side is empty.
    std::vector<LineUp> waves;
    /// The fight sets its `buffs` itself.
    CombatConditions conditions = {};
    FightTerms terms = {};
    /// The mode, and the links, trophies and slots of both sides. The fight sets the line-ups itself, wave by wave.
    BuffSetup buffs = {};
    /// The user's side brings them.
    std::vector<Consumable> consumables = {};
    std::array<PlayerControlType, 2> controlTypes{PlayerControlType::Human, PlayerControlType::CPU};
    int pinMeterNotchCount = 41;
    /// Whether to keep the statistics that `FightDirector::GetLog` gives.
    bool enableAIvsAILogging = false;

    /// A board of the folder board/; without a known name, the one on which most fights are played. The content has
    /// read its tables, and outlives the fight.
    static std::shared_ptr<const LevelBoardDef> LoadBoard(const BoardContent& content, std::string_view name = {});
    /// The sources of the buffs in that wave.
    BuffSetup MakeBuffSetup(int wave) const;
};
