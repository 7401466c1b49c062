/*
 * Reads the level rows and turns the ids in their lists into pointers to rows of other tables,
 * which is why those tables are declared as dependencies. `Populate` handles one row at a time;
 * once all are in, `PostLoad` numbers the levels in table order and notes which level unlocks each
 * item. The remaining methods answer from this: awards to highlight, superstars that suit a level,
 * and the level that a player is on.
 */
#include "battle/board/tables/LevelData.h"

#include <fmt/core.h>

#include <limits>

#include "battle/board/tables/LevelSequenceData.h"
#include "core/gates/FeatureSwitches.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/tables/GachaWeightTable.h"
#include "superstars/tables/SSGroupData.h"

TABLE(LevelDataManager);

namespace {

/// Such as "levels/".
constexpr size_t levelFolderLength = 7;

std::vector<std::string> WithoutEmpty(std::vector<std::string> pieces) {
    std::erase(pieces, "");
    return pieces;
}

/// Ids that name no row are passed over.
template <class Manager>
auto FindRows(const std::vector<std::string>& ids) {
    // `GetData(0)` is never called; it only names the pointer type of the manager's rows.
    std::vector<decltype(Manager::Instance().GetData(0))> rows;
    for (const std::string& id : ids) {
        if (const auto* row = Manager::Instance().GetData(id, AllowNull)) rows.push_back(row);
    }
    return rows;
}

std::vector<int> ParseRecommendedSlots(std::string_view text) {
    std::vector<int> slots;
    for (const std::string& piece : Split(text, ',')) {
        // The data counts slots from 1 and the code from 0, so "1,2" gives 0 and 1. Dropping
        // numbers below 1 also keeps negative slots away from `IsInSlot`, which checks only the
        // upper bound.
        if (const int number = QZUtils::ParseInvariantDefault<int>(piece); number > 0) slots.push_back(number - 1);
    }
    return slots;
}

/// An id that names no row gives the default group, if there is one.
std::vector<const SpawnItemsData*> ParseSpawnItems(std::string_view text) {
    const SpawnItemsDataManager& table = SpawnItemsDataManager::Instance();
    std::vector<const SpawnItemsData*> groups;
    for (const std::string& id : Split(text, ',')) {
        groups.push_back(table.ContainsKey(id) ? table.GetData(id) : table.GetDefaultSpawnItems());
    }
    std::erase(groups, nullptr);
    return groups;
}

}  // namespace

void LevelData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "id", "");
    LevelFile = QZUtils::LoadString(row, "LevelFile", "");
    ForceToMainMenu = QZUtils::LoadBool(row, "ForceToMainMenu", false);
    Difficulty = static_cast<LevelDifficultyEnum>(QZUtils::LoadInt(row, "Difficulty", 0));
    // -1 stands for no highlight.
    AwardHighlight = QZUtils::LoadInt(row, "AwardHighlight", -1);
    BlockTrialCharacter = QZUtils::LoadBool(row, "BlockTrialCharacter", false);
    ReadLists(row);
}

void LevelData::ReadLists(const JsonObject& row) {
    const auto read = [&](std::string_view key, auto take) {
        // An absent or empty list leaves its field untouched.
        if (const std::string text = QZUtils::LoadString(row, key, ""); !text.empty()) take(text);
    };
    read("LevelAwards", [&](auto text) { ParseAwards(text); });
    read("CharacterSlot1", [&](auto text) { CharacterSlots[0] = SplitTrimmed(text, ','); });
    read("CharacterSlot2", [&](auto text) { CharacterSlots[1] = SplitTrimmed(text, ','); });
    read("RecommendedCharacters", [&](auto text) { RecommendedSlots = ParseRecommendedSlots(text); });
    read("BlockedCharacters",
         [&](auto text) { BlockedCharactersList = FindRows<SSGroupDataManager>(SplitTrimmed(text, ',')); });
    read("SpawnItems", [&](auto text) { LevelSpawnItems = ParseSpawnItems(text); });
    read("Unlocks", [&](auto text) { ConsumableUnlocks = FindRows<ConsumableDataManager>(Split(text, ',')); });
    for (size_t star = 0; star < StarScores.size(); ++star) {
        // "StarScore1" goes to index 0. A score of 0, or none, keeps the value that is already
        // there.
        if (const int score = QZUtils::LoadInt(row, fmt::format("StarScore{}", star + 1), 0)) StarScores[star] = score;
    }
}

// Keeps two lists: `Awards` adds up repeated tables, while `listedAwards` has one entry for each
// piece of the text. If a and b are known tables, "a:2 b,a" gives a 3 and b 1 in the first, and a,
// b, a in the second.
void LevelData::ParseAwards(std::string_view text) {
    Awards.clear();
    listedAwards.clear();
    // Spaces separate as commas do, and "a, b" would leave an empty piece between them if it were
    // not dropped.
    for (const std::string& piece : WithoutEmpty(Split(ReplaceAll(std::string(text), " ", ","), ','))) {
        const std::vector<std::string> parts = WithoutEmpty(Split(piece, ':'));
        const auto* table = parts.empty() ? nullptr : GachaWeightDataManager::Instance().GetData(parts[0], AllowNull);
        // An unknown table is listed as null, so that the positions that `AwardHighlight` counts
        // by don't shift.
        listedAwards.push_back(table);
        if (!table) continue;
        // A missing or unreadable amount counts as 1.
        const int amount = parts.size() > 1 ? QZUtils::TryParseInvariant<int>(parts[1]).value_or(1) : 1;
        const auto known = std::ranges::find(Awards, table, &Award::table);
        if (known == Awards.end()) {
            Awards.push_back({table, amount});
        } else {
            known->amount += amount;
        }
    }
}

// The index goes into `listedAwards`, not the summed `Awards`. The reward belongs to the award
// table's row, and null means an index out of range, an unknown table or one without top rewards.
const RewardEntry* LevelData::GetHighlightAward() const {
    if (AwardHighlight < 0 || AwardHighlight >= std::ssize(listedAwards) || !listedAwards[AwardHighlight])
        return nullptr;
    const std::vector<RewardEntry>& rewards = listedAwards[AwardHighlight]->TopRewards;
    return rewards.empty() ? nullptr : &rewards[0];
}

bool LevelData::IsShownAsHard(const LevelData* level) {
    return level && level->Difficulty == LevelDifficultyEnum::Hard && FeatureSwitches::HardLevelUI();
}

// The index counts from 0 and the shown name from 1.
void LevelData::SetLevelIndex(int index) {
    LevelIndex = index;
    LevelName = std::to_string(index + 1);
}

bool LevelData::IsCharacterSuggested(std::string_view characterID) const {
    return IsInSlot(0, characterID) || IsInSlot(1, characterID);
}

bool LevelData::IsCharacterRecommended(std::string_view characterID) const {
    // A recommended slot beyond the existing ones simply doesn't match.
    return std::ranges::any_of(RecommendedSlots, [&](int slot) { return IsInSlot(slot, characterID); });
}

// A slot that offers a choice of superstars suggests none of them in particular.
bool LevelData::IsInSlot(int slot, std::string_view characterID) const {
    return slot < std::ssize(CharacterSlots) && CharacterSlots[slot].size() == 1 &&
           CharacterSlots[slot][0] == characterID;
}

LevelDataManager::LevelDataManager() : DataManager("db_Levels.json", {.required = true}) {
    // The rows keep pointers into these four tables, so they must be filled before any level is
    // read.
    AddDependency(SpawnItemsDataManager::Instance());
    AddDependency(GachaWeightDataManager::Instance());
    AddDependency(SSGroupDataManager::Instance());
    AddDependency(ConsumableDataManager::Instance());
}

std::optional<std::string> LevelDataManager::LoadLevelJson(std::string_view levelPath, const LevelArchive& archive) {
    // The folder is cut off by its length alone, so "levels/a.json" is looked up as "a.json". A
    // path with nothing after the folder has no level.
    if (levelPath.size() <= levelFolderLength) return std::nullopt;
    std::string text = archive.GetCachedLevelJson(levelPath.substr(levelFolderLength));
    return text.empty() ? std::nullopt : std::optional(std::move(text));
}

int LevelDataManager::GetLevelToUnlock(std::string_view itemId) const {
    const auto found = unlockLevels.find(itemId);
    // For an item that no level unlocks, the largest int lies beyond any real level, so a
    // comparison with the player's level keeps it locked.
    return found == unlockLevels.end() ? std::numeric_limits<int>::max() : found->second;
}

const LevelData* LevelDataManager::GetLevelDataWithToC(const LevelProgress& progress) const {
    const LevelSequenceDataManager& sequences = LevelSequenceDataManager::Instance();
    // The tournament counts its levels separately, so each branch uses its own progress counter.
    if (!sequences.IsTournamentOfChampionsActive(progress)) return GetData(progress.currentLevel);
    return sequences.GetTournamentOfChampions()->GetLevel(progress.currentToCLevel);
}

void LevelDataManager::PostLoad() {
    int index = 0;
    for (const LevelData* level : GetDatabase()) {
        // Done before the id is parsed, so a level whose id holds no number still gets its place.
        Edit(level).SetLevelIndex(index++);
        // The number comes from the id and not from the index: "Level12" gives 12 wherever the row
        // stands.
        const std::optional<int> number = QZUtils::TryParseInvariant<int>(ReplaceAll(ToLower(level->ID), "level", ""));
        if (!number) continue;
        // `try_emplace` keeps the first entry, so an item listed by several levels belongs to the
        // one that comes first in the table.
        for (const ConsumableData* item : level->ConsumableUnlocks) unlockLevels.try_emplace(item->ID, *number);
    }
}
