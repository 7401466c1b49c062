/*
 * Turns a row of a quest table into a fight with its opponents, rewards and story texts, and
 * derives from it what a battle needs. The table sets `Difficulty` and `League` before `Populate`,
 * because loadouts are looked up by difficulty and the first prize depends on the league. Further
 * waves are not in the row itself: they come from `Tasks`, which the table fills as it reads the
 * rows below. `GetWaves` joins both, and the match format, the battle data and the built opponents
 * all rest on it.
 */
#include "modes/pve/tables/QuestData.h"

#include "core/tables/RowReferences.h"
#include "engine/base/Log.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestColumns.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "superstars/rules/WrestlerClass.h"

using Cells::LoadText;
using QuestColumns::ReadNumber;

namespace {

// Without the column the size is 1. A text that is no number gives 0, and numbers are held between
// 0 and 5, so 8 becomes 5.
int ReadTeamSize(const JsonObject& row) {
    const std::string text = LoadText(row, "a2");
    if (text == "Single") return 1;
    if (text == "TagTeam") return QuestData::MAX_WRESTLER_PER_TEAM;
    return std::clamp(ReadNumber(row, "a2", 1), 0, QuestData::MAX_WRESTLER_PER_TEAM);
}

bool ReadStrictFlag(const JsonObject& row, std::string_view column) {
    return row.contains(column) && QZUtils::ParseInvariant<bool>(LoadText(row, column));
}

/// The first requirement also fills the places that have none, unless only one wrestler can be meant by it.
std::vector<std::string> ReadRequirements(std::string_view text, int teamSize) {
    if (text.empty()) return {};
    std::vector<std::string> requirements = SplitTrimmed(text, ',');
    const std::string first = requirements.front();
    const bool isForOne = first.starts_with("SS_") || first.starts_with("CH_") || first.starts_with("Trainer:");
    // For a team of 3, "Heel" becomes Heel, Heel, Heel, while "SS_A" becomes SS_A and two open
    // places. Requirements beyond the team size are cut off.
    requirements.resize(teamSize, isForOne ? "" : first);
    // This comes after the resize, so that copies of a leading "any" are opened too: "any, Heel"
    // for 3 places becomes open, Heel, open.
    std::ranges::replace(requirements, std::string("any"), std::string());
    return requirements;
}

/// Reads the columns of one letter, numbered 1 to 3.
std::vector<const GachaWeightTable*> ReadLootTables(const QuestData& quest, const JsonObject& row, char letter) {
    std::vector<const GachaWeightTable*> tables;
    for (int number = 1; number <= QuestData::MAX_LOOT_DROP; ++number) {
        const std::string column = fmt::format("{}{}", letter, number);
        const GachaWeightTable* table = FindReferencedRow<GachaWeightDataManager>(quest, LoadText(row, column));
        // A null is kept only for a first column that is present, so that the first place is not
        // lost. A gap further on closes up: with columns 1 and 3 alone, the third table moves to
        // index 1.
        if (table || (number == 1 && row.contains(column))) tables.push_back(table);
    }
    return tables;
}

/// Tries the wrestlers who are left in each place, so that one who fits two places never takes the wrong one.
bool CanFill(std::span<const std::string> requirements, std::vector<const WrestlerItem*>& wrestlers) {
    if (requirements.empty()) return true;
    for (const WrestlerItem*& candidate : wrestlers) {
        if (!candidate || !CanHeFightThisMatch(*candidate, requirements.front())) continue;
        // The null marks the wrestler as taken during the deeper search, and a failed try puts him
        // back. If X fits both places and Y only the first, X is tried first, the second place
        // fails for Y, and then Y and X are placed. After a success the list keeps its nulls, so
        // it cannot be searched again.
        const WrestlerItem* placed = std::exchange(candidate, nullptr);
        if (CanFill(requirements.subspan(1), wrestlers)) return true;
        candidate = placed;
    }
    return false;
}

}  // namespace

void QuestData::Populate(const JsonObject& row) {
    // The id must be set before the rest is read: `ReadStory` takes the side quest prefix from it.
    ID = LoadText(row, row.contains("ID") ? "ID" : "QuestID");
    LevelName = LoadText(row, "a1");
    LevelNo = LoadText(row, "c8");
    IsBoss = ReadStrictFlag(row, "c9");
    FirstNonTutorialQuest = ReadStrictFlag(row, "g1");
    UnlockLeagueID = LoadText(row, "c7");
    ReplayLimit = ReadNumber(row, "f1", 0);
    LimitRefresh = ReadNumber(row, "f2", 0);
    RefreshCost = ReadNumber(row, "f3", 0);
    ReadFight(row);
    ReadRewards(row);
    ReadStory(row);
}

void QuestData::ReadFight(const JsonObject& row) {
    PlayerTeamSize = ReadTeamSize(row);
    QuestRequirements = ReadRequirements(LoadText(row, "c5"), PlayerTeamSize);
    BattleBG = LoadText(row, "g0");
    Board = LoadText(row, "Board");
    EasyPin = QZUtils::GetBoolValue(LoadText(row, "c4"), false);
    for (int place = 0; place < MAX_WRESTLER_PER_TEAM; ++place) {
        const std::string id = LoadText(row, fmt::format("b{}", place));
        if (const QuestLoadoutData* loadout = QuestLoadoutDataManager::GetDataWithDifficulty(id, Difficulty)) {
            // Opponents close up: with b0 and b2 filled, the one from b2 stands at index 1. An
            // unknown id is reported and makes the wave smaller.
            SetLoadouts.push_back(loadout);
        } else if (!id.empty()) {
            ReportUnknownId(*this, id);
        }
    }
}

void QuestData::ReadRewards(const JsonObject& row) {
    XPReward = ReadNumber(row, "b5", 0);
    FactionXP = ReadNumber(row, "d1", 0);
    WeightsTables = ReadLootTables(*this, row, 'c');
    // A first box without a table of its own shares the next one's, so that the others stay with their stars.
    if (WeightsTables.size() > 1 && !WeightsTables[0]) WeightsTables[0] = WeightsTables[1];
    BaseRewardWeightsTables = ReadLootTables(*this, row, 'e');
    const std::string prize = LoadText(row, "c0");
    // In a fight card league such a prize leaves `GuaranteedDrop` empty, so it is not listed as a
    // first prize either.
    const bool isFightCardsPrize = League && League->IsFightCard && prize.starts_with("RewardTable");
    if (!isFightCardsPrize) GuaranteedDrop = CreateRewardEntry(*this, prize);
}

void QuestData::ReadStory(const JsonObject& row) {
    IsSideQuest = ID.starts_with("SQ_");
    ArcID = QZUtils::TryLoadString(row, "j0");
    // A side story that belongs to no arc is one by itself.
    if (IsSideQuest && !ArcID) ArcID = ID;
    ArcTitle = LoadText(row, "j1");
    ArcDescription = LoadText(row, "j2");
    ArcCharacterID = LoadText(row, "j3");
    ArcRewardDrop = CreateRewardEntry(*this, LoadText(row, "c10"));
    QuestTitle = LoadText(row, "k0");
    QuestDescription = LoadText(row, "k1");
    FrontEndBackground = Cells::LoadPath(row, "k2", "UI/Backgrounds/");
    CharacterName = LoadText(row, "i0");
    CharacterPortrait = LoadText(row, "i1");
    OnUnlockedID = LoadText(row, "m0");
    OnCompletedID = LoadText(row, "m1");
}

void TaskData::Populate(const JsonObject& row) {
    QuestData::Populate(row);
    IsTask = true;
    Title = LoadText(row, "l0");
    Cost = ReadNumber(row, "l1", 0);
    Icon = LoadText(row, "l2");
}

std::vector<QuestData::Loadouts> QuestData::GetWaves() const {
    std::vector<Loadouts> waves = {SetLoadouts};
    for (const TaskData* task : Tasks) waves.push_back(task->SetLoadouts);
    // Waves of 2, 0 and 1 opponents become 2 and 1, so the number of a wave need not match the
    // index of its task.
    std::erase(waves, Loadouts());
    return waves;
}

XvYMatchType QuestData::GetXvYMatchType() const {
    XvYMatchType format{PlayerTeamSize};
    for (const Loadouts& wave : GetWaves()) format.opponentWaveSizes.push_back(static_cast<int>(wave.size()));
    return format;
}

BattleQuest QuestData::ToBattleQuest() const {
    BattleQuest quest{.ID = ID, .levelNumber = LevelNo, .format = GetXvYMatchType()};
    // The factors of the first wave's first opponent stand for the whole fight.
    if (const QuestLoadoutData* first = GetSetLoadout()) quest.AIStatsFactors = first->AIStatsFactors;
    if (League) {
        quest.leagueId = League->ID;
        quest.bookId = League->BookID;
        quest.isLimitedTime = League->IsLimitedTime();
    }
    return quest;
}

std::vector<std::vector<WrestlerPtr>> QuestData::BuildWaves() const {
    std::vector<std::vector<WrestlerPtr>> waves;
    for (const Loadouts& loadouts : GetWaves()) {
        std::vector<WrestlerPtr>& wave = waves.emplace_back();
        for (const QuestLoadoutData* loadout : loadouts) wave.push_back(loadout->BuildOpponentWrestler());
    }
    return waves;
}

int QuestData::GetRecommendedTalentScore(bool average) const {
    if (SetLoadouts.empty()) return 0;
    // The sum is kept after the first call, because it takes building each opponent. Later changes
    // to the loadouts would not show in it.
    if (!totalTalent) {
        totalTalent = 0;
        for (const QuestLoadoutData* loadout : SetLoadouts) *totalTalent += loadout->BuildOpponentWrestler()->Talent();
    }
    // The division drops the remainder: a sum of 1000 over 3 opponents gives 333.
    return *totalTalent / (average ? static_cast<int>(SetLoadouts.size()) : 1);
}

bool QuestData::CanFightThisMatch(std::span<const WrestlerPtr> wrestlers) const {
    std::vector<const WrestlerItem*> pool;
    for (const WrestlerPtr& wrestler : wrestlers) {
        if (wrestler) pool.push_back(wrestler.get());
    }
    // The places that admit anybody only need enough wrestlers, which keeps the search small.
    std::vector<std::string> requirements = QuestRequirements;
    std::erase(requirements, "");
    // The size is checked against the full list, open places included: one requirement and two
    // open places need three wrestlers. A quest without requirements admits even an empty team.
    return pool.size() >= QuestRequirements.size() && CanFill(requirements, pool);
}
