#pragma once

#include <map>
#include <span>

#include "battle/board/rules/core/GemType.h"
#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"

class BattleTeams;
class BoardRandom;
class PlayerState;

NAMED_ENUM(TargetingBehaviourType, Targeting_HighestHealth, Targeting_LowestHealth, Targeting_RPSAdvantage,
           Targeting_RPSWeakness);

/// How well the computer plays a wrestler: how far it looks ahead, when it tags him out, and whom he attacks. The
/// row's id is the wrestler's `AILevel`.
class AILevelData : public LoadableData {
public:
    struct TargetingPriority {
        std::vector<TargetingBehaviourType> typeList;
        int priorityValue = 0;
    };
    using Team = std::span<const std::unique_ptr<PlayerState>>;

    int LookaheadLevel = 0;
    /// Below the first fraction of his health, he tags in a partner who has at least the second.
    float TagHPThresholdPercent_Self = 0;
    float TagHPThresholdPercent_Partner = 0;
    int FiveMatchPriority = 0;
    float HighestDamageChancePercent = 0;
    std::map<GemModifier, int> GemModifierPriority_AffectsSelf;
    std::map<GemModifier, int> GemModifierPriority_AffectsOpponent;
    /// The highest priority comes first.
    std::vector<TargetingPriority> TargetingPriorityList;

    void Populate(const JsonObject& row) override;

    /// Null for a negative level, and for one that the table lacks.
    static const AILevelData* Of(const PlayerState& player);
    /// A negative level needs no row: -1 stands for a depth of 0, -2 for 1, and so on.
    static int GetAILookaheadLevel(const PlayerState& player);

    /// Whom `me` attacks by his own row, or else the one with the least health. Null keeps his present target.
    static PlayerState* GetAITargetingPlayerState(const PlayerState& me, Team characters);
    /// Whom a berserk or a confused attacker may strike. Stealth protects nobody when all have it.
    static std::vector<PlayerState*> GetTUICharacterList(const BattleTeams& teams, const PlayerState& attacker,
                                                         bool confusion, bool ignoreStealth = false);
    /// Null for an empty list.
    static PlayerState* GetTUICharacter(std::span<PlayerState* const> characters, BoardRandom& random);
};

class AILevelDataManager : public DataManager<AILevelDataManager, AILevelData> {
public:
    AILevelDataManager() : DataManager("db_AILevels.json") {}
};
