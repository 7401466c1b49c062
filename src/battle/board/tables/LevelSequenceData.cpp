/*
 * Turns rows into groups of levels that open for a time, such as the tournament of champions. A
 * row is read as a level, may take over a regular level and then applies its own columns;
 * `PostLoad` afterwards gathers the rows by group, in row order. Lookups return pointers into
 * `sequences`, which unloading clears. Whether a group is open is worked out anew on each call.
 */
#include "battle/board/tables/LevelSequenceData.h"

#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "profile/rules/CountdownTexts.h"

TABLE(LevelSequenceDataManager);

void LevelSequenceData::Populate(const JsonObject& row) {
    LevelData::Populate(row);
    GroupID = QZUtils::LoadString(row, "Group", "");
    if (!QZUtils::LoadString(row, "Type", "").empty()) SequenceType = QZUtils::LoadEnum<LevelSequenceType>(row, "Type");
    StartDate = QZUtils::LoadDateTimeOrNull(row, "StartTime");
    EndDate = QZUtils::LoadDateTimeOrNull(row, "EndTime");

    const std::string copiedId = QZUtils::LoadString(row, "LevelOverride", "");
    if (const LevelData* copied = LevelDataManager::Instance().GetData(copiedId, AllowNull)) {
        const std::string ownId = ID;
        // The assignment replaces the whole `LevelData` part, id and lists included. So the row's
        // own id is put back and its list columns are read again, while group, type and dates lie
        // outside that part and survive.
        LevelData::operator=(*copied);
        ID = ownId;
        ReadLists(row);
    }
    ConsumableUnlocks.clear();  // only regular levels unlock anything
    ReadOverrides(row);
}

void LevelSequenceData::ReadOverrides(const JsonObject& row) {
    if (const std::string text = QZUtils::LoadString(row, "DifficultyOverride", ""); !text.empty()) {
        // A text that names no difficulty gives `Normal`, not the copied level's grade.
        Difficulty = ParseEnum<LevelDifficultyEnum>(text).value_or(LevelDifficultyEnum::Normal);
    }
    if (const std::string text = QZUtils::LoadString(row, "AwardHighlightOverride", ""); !text.empty()) {
        AwardHighlight = QZUtils::TryParseInvariant<int>(text).value_or(-1);
    }
    if (const std::string text = QZUtils::LoadString(row, "ForceToMainMenuOverride", ""); !text.empty()) {
        ForceToMainMenu = QZUtils::GetBoolValue(text, text == "1");
    }
}

int64_t LevelSequenceGroupData::GetRemainingSeconds() const {
    if (!StartDate || !EndDate) return -1;
    return std::max<int64_t>(QZUtils::EpochTime(*EndDate) - QZUtils::EpochTime(), 0);
}

std::string LevelSequenceGroupData::GetRemainingTimeStrings() const {
    constexpr int64_t longest = std::numeric_limits<int>::max();
    // Capped before the cast, as a far end date could exceed an int. A missing date arrives as -1
    // and also reads as ended.
    const int seconds = static_cast<int>(std::min(GetRemainingSeconds(), longest));
    return seconds < 1 ? QelLocalization::Get("!!ENDED") : CountdownTexts::BuildSeasonDaysString(seconds);
}

bool LevelSequenceGroupData::IsActive() const {
    // A positive remainder proves that both dates are set, so it is tested before the start is
    // dereferenced.
    return GetRemainingSeconds() > 0 && QZUtils::EpochTime() >= QZUtils::EpochTime(*StartDate);
}

const LevelData* LevelSequenceGroupData::GetLevel(int levelIndex) const {
    // With 5 levels, index 7 gives 7 % 5 = 2. The clamp comes first, because the modulo is
    // unsigned and would turn a negative index into a huge one.
    return Levels.empty() ? nullptr : Levels[std::max(levelIndex, 0) % Levels.size()];
}

LevelSequenceDataManager::LevelSequenceDataManager() : DataManager("db_LevelsSequences.json", {.required = true}) {
    // `Populate` copies regular levels, so their table must be loaded before this one.
    AddDependency(LevelDataManager::Instance());
}

const LevelSequenceGroupData* LevelSequenceDataManager::GetLevelSequenceData(std::string_view groupID) const {
    const auto found = std::ranges::find(sequences, groupID, &LevelSequenceGroupData::GroupID);
    return found == sequences.end() ? nullptr : &*found;
}

std::vector<const LevelSequenceGroupData*> LevelSequenceDataManager::GetActiveLevelSequences() const {
    std::vector<const LevelSequenceGroupData*> active;
    for (const LevelSequenceGroupData& group : sequences) {
        if (group.IsActive()) active.push_back(&group);
    }
    return active;
}

const LevelSequenceGroupData* LevelSequenceDataManager::GetTournamentOfChampions() const {
    const LevelSequenceGroupData* group = GetLevelSequenceData(MiscParams::TournamentOfChampsLevelSequenceGroupID());
    return group && group->IsActive() ? group : nullptr;
}

bool LevelSequenceDataManager::IsTournamentOfChampionsActive(const LevelProgress& progress) const {
    return progress.isTournamentOfChampionsEnabled && LevelDataManager::Instance().AtEndOfContent(progress) &&
           GetTournamentOfChampions();
}

void LevelSequenceDataManager::PostLoad() {
    std::string groupID = "default";
    for (const LevelSequenceData* level : GetDatabase()) {
        // A row without a group joins the last one named, or "default" before any is named.
        if (!level->GroupID.empty()) groupID = level->GroupID;
        if (!GetLevelSequenceData(groupID)) {
            sequences.push_back({groupID, level->SequenceType, level->StartDate, level->EndDate});
        }
        auto& levels = std::ranges::find(sequences, groupID, &LevelSequenceGroupData::GroupID)->Levels;
        // The count before the push is the index within the group; it replaces the one that a
        // copied level brought along.
        Edit(level).SetLevelIndex(static_cast<int>(levels.size()));
        levels.push_back(level);
    }
}
