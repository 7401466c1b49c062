#pragma once

#include <array>

#include "battle/board/tables/SpawnItemsData.h"
#include "engine/base/EnumNames.h"

class ConsumableData;
class GachaWeightTable;
class SSGroupData;

enum class LevelDifficultyEnum { Normal, Hard, SuperHard };
ENUM_NAMES(LevelDifficultyEnum, Normal, Hard, SuperHard);

/// One level: its board file, star scores and rewards, and the superstars that it suggests or blocks.
class LevelData : public LoadableData {
public:
    struct Award {
        const GachaWeightTable* table = nullptr;
        /// How often the server rolls it.
        int amount = 1;
    };

    /// Its place in its table or sequence from 0, and the same from 1 as a text.
    int LevelIndex = 0;
    std::string LevelName;
    std::string LevelFile;
    std::array<int, 3> StarScores{};
    std::vector<Award> Awards;
    /// Which entry of the column `LevelAwards`, from 0, is shown as the level's bonus; -1 for none.
    int AwardHighlight = -1;
    /// The suggested superstars of the two line-up slots.
    std::array<std::vector<std::string>, 2> CharacterSlots;
    /// From 0.
    std::vector<int> RecommendedSlots;
    std::vector<const SSGroupData*> BlockedCharactersList;
    std::vector<const SpawnItemsData*> LevelSpawnItems;
    std::vector<const ConsumableData*> ConsumableUnlocks;
    bool ForceToMainMenu = false;
    LevelDifficultyEnum Difficulty = LevelDifficultyEnum::Normal;
    bool BlockTrialCharacter = false;

    void Populate(const JsonObject& row) override;
    void SetLevelIndex(int index);

    /// The bonus's top reward; null without one.
    const RewardEntry* GetHighlightAward() const;
    bool IsCharacterSuggested(std::string_view characterID) const;
    bool IsCharacterRecommended(std::string_view characterID) const;
    /// Whether the screens dress up for a hard level. The harder grade gets no dress of its own, and no level none.
    static bool IsShownAsHard(const LevelData* level);

protected:
    /// Reads the columns that hold lists and scores. One that is empty leaves what the level has.
    void ReadLists(const JsonObject& row);

private:
    void ParseAwards(std::string_view text);
    bool IsInSlot(int slot, std::string_view characterID) const;

    /// The table of each entry of the column `LevelAwards`, null for an unknown one.
    std::vector<const GachaWeightTable*> listedAwards;
};

/// Where the texts of the board files come from.
class LevelArchive {
public:
    virtual ~LevelArchive() = default;
    /// Empty when there is no such entry.
    virtual std::string GetCachedLevelJson(std::string_view entryName) const = 0;
};

/// How far the player has got, for the questions that depend on it.
struct LevelProgress {
    /// Both from 0.
    int currentLevel = 0;
    int currentToCLevel = 0;
    bool isTournamentOfChampionsEnabled = false;
};

/// The levels in the order in which they are played.
class LevelDataManager : public DataManager<LevelDataManager, LevelData> {
public:
    LevelDataManager();

    /// None when the archive lacks it.
    static std::optional<std::string> LoadLevelJson(std::string_view levelPath, const LevelArchive& archive);

    int GetLevelCount() const { return GetDataCount(); }
    /// The number, from 1, of the first level that unlocks the item; the largest int when none does.
    int GetLevelToUnlock(std::string_view itemId) const;
    bool AtEndOfContent(const LevelProgress& progress) const { return progress.currentLevel >= GetLevelCount(); }
    /// The level that the player plays next, in the tournament of champions too; null when there is none.
    const LevelData* GetLevelDataWithToC(const LevelProgress& progress) const;

private:
    void PostLoad() override;
    void OnUnload() override { unlockLevels.clear(); }

    StringMap<int> unlockLevels;
};
