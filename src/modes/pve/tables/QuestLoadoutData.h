#pragma once

#include "battle/fight/rules/combat/BattleQuest.h"
#include "core/tables/DataManager.h"
#include "superstars/rules/Opponents.h"

/// One opponent of a quest. It spans several rows of its table, one for each move and trainer.
class QuestLoadoutData : public LoadableData {
public:
    std::string WrestlerID;
    int WrestlerLevel = 1;
    int AILevel = 0;
    int WrestlerGearLevel = 1;
    std::string SkinID;
    /// The number of skins that count for the skin boost.
    int SkinBoostCount = 0;
    std::string WeaponID;
    int WeaponLevel = 1;
    /// Those of a quest's first loadout scale all of its opponents.
    BattleQuest::StatFactors AIStatsFactors = BattleQuest::unscaled;
    std::vector<Trainer> Trainers;
    /// There is one for each row. The opponent's moves end at the first whose id is empty.
    std::vector<OpponentSetup::Move> Entries;

    /// Reads what only a loadout's first row says. Throws for an unknown wrestler.
    void Populate(const JsonObject& row) override;
    /// Reads what every row adds: a move, a gear level and a trainer.
    void AddRow(const JsonObject& row);

    /// It is empty without a skin, and for an unknown one.
    std::string GetSkinVisualID() const;
    /// Makes a new bot at full health. The fight applies the stat factors.
    WrestlerPtr BuildOpponentWrestler() const;
};

/// The opponents of one difficulty. `Instance` is the table of the normal one.
class QuestLoadoutDataManager : public DataManager<QuestLoadoutDataManager, QuestLoadoutData> {
public:
    explicit QuestLoadoutDataManager(int difficulty = 0);

    /// Throws for a difficulty that does not exist.
    static QuestLoadoutDataManager& Of(int difficulty);
    /// Gives null for an unknown id or difficulty.
    static const QuestLoadoutData* GetDataWithDifficulty(std::string_view id, int difficulty);

private:
    void ParseRows(const JsonArray& jsonRows) override;
};
