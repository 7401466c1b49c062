#pragma once

#include <span>

#include "battle/fight/rules/combat/BattleQuest.h"
#include "core/tables/DataManager.h"
#include "loot/rules/RewardEntry.h"
#include "superstars/rules/IWrestlerOwner.h"

class GachaWeightTable;
class LeagueData;
class QuestLoadoutData;
class TaskData;

/// One fight of the campaign at one difficulty, or one quest of the story. The rows that continue it are its tasks,
/// and each task that names opponents is a further wave of the fight.
class QuestData : public LoadableData {
public:
    using Loadouts = std::vector<const QuestLoadoutData*>;

    static constexpr int MAX_LOOT_DROP = 3;
    static constexpr int MAX_LOOT_ITEMS_DISPLAYED = 10;
    static constexpr int MAX_WRESTLER_PER_TEAM = 5;
    static constexpr std::string_view FIRST_QUEST_ID = "Q_Book_1_A_001";
    static constexpr std::string_view FIRST_FTUE_QUEST_ID = "Q_FTUE_001";

    /// That of the table in which the row stands.
    int Difficulty = 0;
    /// A quest of the story may have none.
    const LeagueData* League = nullptr;
    /// The text key of the match's name, and the number that is shown before it.
    std::string LevelName;
    std::string LevelNo;
    bool IsBoss = false;
    bool FirstNonTutorialQuest = false;
    /// The league that a win opens; it is empty for most quests.
    std::string UnlockLeagueID;

    // The fight
    int PlayerTeamSize = 1;
    /// One for each place of the team, in which an empty one admits anybody. Most quests have none at all.
    std::vector<std::string> QuestRequirements;
    /// The opponents of the first wave.
    Loadouts SetLoadouts;
    /// The id of the arena.
    std::string BattleBG;
    /// The board that its fight is played on; empty for the usual one.
    std::string Board;
    bool EasyPin = false;

    // Rewards
    int XPReward = 0;
    int FactionXP = 0;
    /// The prize for the first win.
    std::optional<RewardEntry> GuaranteedDrop;
    /// The tables of the loot boxes, and those that every win rolls. Only the first of a list can be null.
    std::vector<const GachaWeightTable*> WeightsTables;
    std::vector<const GachaWeightTable*> BaseRewardWeightsTables;

    /// The wins that are allowed until the limit refreshes. Below 1 there is no limit.
    int ReplayLimit = 0;
    /// The hours from the first counted win until the limit refreshes; below 1 it is a day.
    int LimitRefresh = 0;
    /// The hard currency that refreshes the limit at once.
    int RefreshCost = 0;

    // The story. Titles and descriptions are text keys.
    std::vector<const TaskData*> Tasks;
    bool IsTask = false;
    bool IsSideQuest = false;
    std::optional<std::string> ArcID;
    std::string ArcTitle;
    std::string ArcDescription;
    std::string ArcCharacterID;
    std::optional<RewardEntry> ArcRewardDrop;
    std::string QuestTitle;
    std::string QuestDescription;
    /// The group id of the wrestler who stands for the quest.
    std::string CharacterName;
    std::string CharacterPortrait;
    std::string FrontEndBackground;
    /// The ids of the story's events.
    std::string OnUnlockedID;
    std::string OnCompletedID;

    /// The table has set `Difficulty` and `League` before.
    void Populate(const JsonObject& row) override;

    /// Whether it is a quest of the story's main line.
    bool IsQuest() const { return ArcID && !IsSideQuest && !IsTask; }

    /// The first opponent, or null.
    const QuestLoadoutData* GetSetLoadout() const { return SetLoadouts.empty() ? nullptr : SetLoadouts.front(); }
    /// No wave is empty.
    std::vector<Loadouts> GetWaves() const;
    XvYMatchType GetXvYMatchType() const;
    int GetOpponentWrestlerCount(int wave) const { return GetXvYMatchType().getOpponentWaveSize(wave); }
    /// What a fight has to know of the quest.
    BattleQuest ToBattleQuest() const;
    /// Makes the opponents of every wave anew.
    std::vector<std::vector<WrestlerPtr>> BuildWaves() const;
    /// The talent of the first wave's opponents: their sum, or their average.
    int GetRecommendedTalentScore(bool average = false) const;

    /// Whether each requirement can be met by another of these wrestlers. Null entries are passed over.
    bool CanFightThisMatch(std::span<const WrestlerPtr> wrestlers) const;

private:
    void ReadFight(const JsonObject& row);
    void ReadRewards(const JsonObject& row);
    void ReadStory(const JsonObject& row);

    mutable std::optional<int> totalTalent;
};

/// A step of a story quest, or a further wave of a fight.
class TaskData : public QuestData {
public:
    const QuestData* ParentQuest = nullptr;
    /// A text key.
    std::string Title;
    /// The hard currency that completes the task.
    int Cost = 0;
    std::string Icon;

    void Populate(const JsonObject& row) override;
};

/// The quests and tasks of one difficulty. `Instance` is the table of the normal one.
class QuestDataManager : public DataManager<QuestDataManager, QuestData> {
public:
    const int DifficultyType;

    explicit QuestDataManager(int difficulty = 0);

    /// Throws for a difficulty that does not exist.
    static QuestDataManager& Of(int difficulty);
    /// Gives null for an unknown id or difficulty.
    static const QuestData* GetDataWithDifficulty(std::string_view id, int difficulty);

    /// In file order.
    std::vector<const QuestData*> GetQuestsInArc(std::string_view arcId) const;
    /// The first prize that a quest of the arc names.
    std::optional<RewardEntry> GetArcReward(std::string_view arcId) const;

    /// The quests whose wins can roll the item, and those whose first win gives it. Both lists are in file order.
    struct Givers {
        std::vector<const QuestData*> asLoot;
        std::vector<const QuestData*> asFirstPrize;
    };
    const Givers& FindGivers(std::string_view itemId) const;

    /// The first quest with a league whose win opens this league, or null.
    const QuestData* FindQuestThatUnlocks(std::string_view leagueId) const;
    // These three give an empty text when there is no such quest.
    /// The translated name of the book, or else the league, in which this league is unlocked.
    std::string GetLeagueNameDictForCircuitToUnlock(std::string_view leagueId) const;
    /// A text key.
    std::string GetLeagueNameByQuestID(std::string_view id) const;
    std::string GetQuestNumberByQuestID(std::string_view id) const;

    /// The id of the first quest in that format, or an empty text.
    std::string FindQuestNameForSpecialMatchType(const XvYMatchType& matchType, bool createTestDataIfNotFound);
    /// Adds a quest in that format against the first loadouts that are not the tutorial's, and returns its id.
    std::string CreateTestData(const XvYMatchType& matchType);

private:
    void ParseRows(const JsonArray& jsonRows) override;
    void PostLoad() override;
    void OnUnload() override;
    /// Reads the row as a task of `parent`, or without one as a quest.
    QuestData& AddRow(const JsonObject& row, const LeagueData* league, QuestData* parent);
    void IndexRewards(const QuestData& quest);

    StringMap<Givers> giversByItem;
};
