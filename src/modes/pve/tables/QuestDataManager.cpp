/*
 * Loads the quest table of each difficulty and answers lookups across its quests. `ParseRows`
 * completes a row from those above it, finds its league and passes it to `AddRow`, which makes a
 * quest or a task of the quest that is still open. Once the table is loaded, `PostLoad` hands the
 * quests to the leagues and indexes which quest gives which item; `OnUnload` takes both back. The
 * order of rows matters throughout, since ditto marks, leagues and tasks all depend on what came
 * before.
 */
#include "core/tables/RowReferences.h"
#include "core/text/QelLocalization.h"
#include "engine/base/Log.h"
#include "loot/tables/GachaWeightTable.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestColumns.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"

namespace {

template <int difficulty>
struct QuestTable {
    // Gives the tables of the other difficulties an `Instance` of their own, which leads to the
    // one that `Of` holds.
    static QuestDataManager& Instance() { return QuestDataManager::Of(difficulty); }
};
using QuestDataManager_1 = QuestTable<1>;
using QuestDataManager_2 = QuestTable<2>;

/// Fills in what the rows of a quest table leave to the rows above them.
class RowsAbove {
public:
    /// Replaces each ditto mark by the last value of its column. In an id, the mark stands for that of the open
    /// quest's next task.
    JsonObject ReplaceDittoMarks(const JsonObject& row, const QuestData* openQuest) {
        JsonObject filled;
        for (const auto& [column, value] : row) {
            const bool isId = column == "QuestID" || column == "ID";
            if (Cells::LoadText(row, column) != QuestColumns::ditto) {
                // Only written values are remembered, so a row that lacks a column does not break
                // a later ditto mark in it. A mark with nothing above it leaves the column out.
                filled[column] = lastValues[column] = value;
            } else if (lastValues.contains(column) && !isId) {
                filled[column] = lastValues[column];
            } else if (lastValues.contains(column) && openQuest) {
                // The made id is not remembered, so the count always goes on from the quest's own:
                // below Q_7 come Q_7_T1 and Q_7_T2. The number relies on `AddRow` adding each task
                // to its parent before the next row is read.
                filled[column] =
                    fmt::format("{}_T{}", Cells::LoadText(lastValues, column), openQuest->Tasks.size() + 1);
            }
        }
        return filled;
    }

    /// A row that names no league is in the last one named, unless that was the one of PVP or the daily quests.
    const LeagueData* FindLeague(const JsonObject& row) {
        const std::string id = Cells::LoadText(row, "a0");
        if (id.empty()) return carriedLeague;
        const LeagueData* league = LeagueDataManager::Instance().GetData(id, AllowNull);
        // An unknown league also ends the carrying, so that rows below it do not slip into an
        // earlier league.
        carriedLeague = id == "PVP" || id == "DailyLeague" ? nullptr : league;
        return league;
    }

private:
    JsonObject lastValues;
    const LeagueData* carriedLeague = nullptr;
};

}  // namespace

TABLE(QuestDataManager);
TABLE(QuestDataManager_1);
TABLE(QuestDataManager_2);

QuestDataManager::QuestDataManager(int difficulty)
    : DataManager(LeagueDifficulties::GetTableFileName("db_Quest", difficulty)), DifficultyType(difficulty) {
    // Rows look up loadouts, leagues and loot tables while they are parsed, so those tables have
    // to be there first.
    AddDependency(QuestLoadoutDataManager::Of(difficulty));
    AddDependency(LeagueDataManager::Instance());
    AddDependency(GachaWeightDataManager::Instance());
}

QuestDataManager& QuestDataManager::Of(int difficulty) {
    static QuestDataManager hard(1);
    static QuestDataManager hell(2);
    // `at` throws for 3, and also for -1, which turns into a huge index.
    return *std::array{&Instance(), &hard, &hell}.at(difficulty);
}

const QuestData* QuestDataManager::GetDataWithDifficulty(std::string_view id, int difficulty) {
    // The range is checked here because `Of` would throw.
    if (difficulty < 0 || difficulty >= LeagueDifficulties::count) return nullptr;
    return Of(difficulty).GetData(id, AllowNull);
}

void QuestDataManager::ParseRows(const JsonArray& jsonRows) {
    RowsAbove above;
    QuestData* open = nullptr;
    ForEachRow(jsonRows, [&](const JsonObject& written) {
        const bool continues = Cells::LoadText(written, "QuestID") == QuestColumns::ditto;
        // The old quest is closed before the new row is read, so a quest that fails to load cannot
        // leave its tasks to the one above it. A row without the column joins the open quest, or
        // opens one if there is none.
        if (written.contains("QuestID") && !continues) open = nullptr;
        if (continues && !open) Throw("it continues no quest");
        const JsonObject row = above.ReplaceDittoMarks(written, open);
        // The league is looked up in the completed row, where a ditto mark has already become an
        // id.
        QuestData& added = AddRow(row, above.FindLeague(row), open);
        if (!open) open = &added;
    });
}

QuestData& QuestDataManager::AddRow(const JsonObject& row, const LeagueData* league, QuestData* parent) {
    std::unique_ptr<QuestData> quest = parent ? std::make_unique<TaskData>() : std::make_unique<QuestData>();
    QuestData& added = *quest;
    added.Difficulty = DifficultyType;
    added.League = league;
    added.Populate(row);
    // This waits until `Populate` has set the id that the report needs. A row that names no league
    // is no error.
    if (const std::string leagueId = Cells::LoadText(row, "a0"); !league && !leagueId.empty())
        ReportUnknownId(added, leagueId);
    if (parent) {
        auto& task = static_cast<TaskData&>(added);
        task.ParentQuest = parent;
        parent->Tasks.push_back(&task);
    }
    AddToDatabase(std::move(quest), row);
    return added;
}

void QuestDataManager::PostLoad() {
    // A task is never won by itself, so it does not count among its league's quests.
    LeagueDataManager::Instance().SetQuestData(DifficultyType, FindAll(std::not_fn(&QuestData::IsTask)));
    for (const QuestData* quest : GetDatabase()) {
        // Story quests without a league and tasks are left out, so `FindGivers` does not name
        // them.
        if (quest->League && !quest->IsTask) IndexRewards(*quest);
    }
}

void QuestDataManager::IndexRewards(const QuestData& quest) {
    if (quest.GuaranteedDrop) giversByItem[quest.GuaranteedDrop->GetItemID()].asFirstPrize.push_back(&quest);
    std::vector<const GachaWeightTable*> tables = quest.WeightsTables;
    tables.resize(QuestData::MAX_LOOT_DROP);
    tables.insert(tables.end(), quest.BaseRewardWeightsTables.begin(), quest.BaseRewardWeightsTables.end());
    // The first table of either list may be null.
    std::erase(tables, nullptr);
    for (const GachaWeightTable* table : tables) {
        for (const RewardEntry& reward : table->AllPossibleRewards) {
            std::vector<const QuestData*>& quests = giversByItem[reward.GetItemID()].asLoot;
            // Quests are indexed one after another, so a look at the last entry is enough to keep
            // out duplicates. An item in two tables of one quest lists that quest once.
            if (quests.empty() || quests.back() != &quest) quests.push_back(&quest);
        }
    }
}

const QuestDataManager::Givers& QuestDataManager::FindGivers(std::string_view itemId) const {
    // The result is a reference, so an unknown item needs an empty entry that outlives the call.
    static const Givers nobody;
    const auto givers = giversByItem.find(itemId);
    return givers != giversByItem.end() ? givers->second : nobody;
}

void QuestDataManager::OnUnload() {
    giversByItem.clear();
    // The leagues hold pointers to the quests and must drop them when the table unloads.
    LeagueDataManager::Instance().SetQuestData(DifficultyType, {});
}

std::vector<const QuestData*> QuestDataManager::GetQuestsInArc(std::string_view arcId) const {
    // A quest without an arc matches no id, not even the empty one.
    return FindAll([&](const QuestData& quest) { return !quest.IsTask && quest.ArcID == arcId; });
}

std::optional<RewardEntry> QuestDataManager::GetArcReward(std::string_view arcId) const {
    for (const QuestData* quest : GetQuestsInArc(arcId)) {
        if (quest->ArcRewardDrop) return quest->ArcRewardDrop;
    }
    return std::nullopt;
}

const QuestData* QuestDataManager::FindQuestThatUnlocks(std::string_view leagueId) const {
    // Most quests open no league, so an empty id would match the first of those.
    if (leagueId.empty()) return nullptr;
    // Requiring a league lets the caller read `quest->League` without a check.
    return Find([&](const QuestData& quest) { return quest.League && quest.UnlockLeagueID == leagueId; });
}

std::string QuestDataManager::GetLeagueNameDictForCircuitToUnlock(std::string_view leagueId) const {
    const QuestData* quest = FindQuestThatUnlocks(leagueId);
    if (!quest) return {};
    return QelLocalization::Get(quest->League->IsBook() ? quest->League->BookName : quest->League->Name);
}

std::string QuestDataManager::GetLeagueNameByQuestID(std::string_view id) const {
    const QuestData* quest = GetData(id, AllowNull);
    return quest && quest->League ? quest->League->Name : "";
}

std::string QuestDataManager::GetQuestNumberByQuestID(std::string_view id) const {
    const QuestData* quest = GetData(id, AllowNull);
    return quest ? quest->LevelNo : "";
}

std::string QuestDataManager::FindQuestNameForSpecialMatchType(const XvYMatchType& matchType,
                                                               bool createTestDataIfNotFound) {
    const QuestData* found = Find([&](const QuestData& quest) {
        // `GetWaves` drops empty waves, so a quest whose only opponents stand in its tasks could
        // match as well. The loadout check keeps it out.
        return !quest.IsTask && quest.GetSetLoadout() && quest.GetXvYMatchType() == matchType;
    });
    if (found) return found->ID;
    return createTestDataIfNotFound ? CreateTestData(matchType) : "";
}

std::string QuestDataManager::CreateTestData(const XvYMatchType& matchType) {
    const QuestData::Loadouts opponents = QuestLoadoutDataManager::Of(DifficultyType).FindAll([](const auto& loadout) {
        return loadout.ID.find("FTUE") == std::string::npos;
    });
    const std::string id = "RUNTIME_TEST_QUEST_DATA_" + ToUpper(matchType.ToString());
    QuestData* quest = nullptr;
    // The first wave becomes the quest and each further one a task of it. For waves of 3 and 2,
    // the quest gets b0 to b2 and its task b0 and b1, so `GetXvYMatchType` gives back the same
    // waves and the next search finds this quest.
    for (const int waveSize : matchType.opponentWaveSizes) {
        JsonObject row{{"ID", quest ? "" : id}, {"a2", matchType.playerTeamSize}, {"g0", "OSP_BG_01"}};
        // Each wave starts again at the first loadout, so waves share opponents. `at` throws if
        // there are fewer loadouts than places.
        for (int place = 0; place < waveSize; ++place) row[fmt::format("b{}", place)] = opponents.at(place)->ID;
        // Without a league, and added outside `ParseRows`, the quest enters neither the league
        // lists nor the reward index by this call.
        QuestData& added = AddRow(row, nullptr, quest);
        if (!quest) quest = &added;
    }
    return id;
}
