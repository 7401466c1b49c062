#pragma once

#include "battle/board/tables/LevelData.h"
#include "core/time/DateTime.h"

enum class LevelSequenceType { ToC, Character };
ENUM_NAMES(LevelSequenceType, ToC, Character);

/// A level of a sequence. It may be a copy of a regular level with some columns of its own.
class LevelSequenceData : public LevelData {
public:
    /// Empty for the group of the row before.
    std::string GroupID;
    LevelSequenceType SequenceType = LevelSequenceType::ToC;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;

    void Populate(const JsonObject& row) override;

private:
    void ReadOverrides(const JsonObject& row);
};

/// Levels that are open for a while and repeat, such as the tournament of champions. Its first row gives its dates.
struct LevelSequenceGroupData {
    std::string GroupID;
    LevelSequenceType Type = LevelSequenceType::ToC;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;
    std::vector<const LevelData*> Levels;

    /// 0 when it has ended, -1 when a date is missing.
    int64_t GetRemainingSeconds() const;
    /// "2d 01h", or that it has ended.
    std::string GetRemainingTimeStrings() const;
    /// Between its dates, which must both be there.
    bool IsActive() const;
    const LevelData* GetLevel(int levelIndex) const;
};

class LevelSequenceDataManager : public DataManager<LevelSequenceDataManager, LevelSequenceData> {
public:
    LevelSequenceDataManager();

    const std::vector<LevelSequenceGroupData>& GetSequences() const { return sequences; }
    const LevelSequenceGroupData* GetLevelSequenceData(std::string_view groupID) const;
    std::vector<const LevelSequenceGroupData*> GetActiveLevelSequences() const;
    /// The sequence that the tuning values name; null while it is not open.
    const LevelSequenceGroupData* GetTournamentOfChampions() const;
    /// It is switched on and open, and the player has played all regular levels.
    bool IsTournamentOfChampionsActive(const LevelProgress& progress) const;

private:
    void PostLoad() override;
    void OnUnload() override { sequences.clear(); }

    std::vector<LevelSequenceGroupData> sequences;
};
