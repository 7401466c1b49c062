#include "modes/pve/tables/QuestLoadoutData.h"

#include "battle/rules/tables/AbilityData.h"
#include "core/tables/RowReferences.h"
#include "engine/base/Log.h"
#include "modes/pve/rules/LeagueDifficulties.h"
#include "modes/pve/tables/QuestColumns.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"

// The quest tables depend on these, which puts all three on the load list.

using Cells::LoadText;
using QuestColumns::ReadNumber;

void QuestLoadoutData::Populate(const JsonObject& row) {
    ID = LoadText(row, "LoadoutID");
    WrestlerID = WrestlerDataManager::Instance().GetData(Trim(LoadText(row, "a0")))->ID;
    WrestlerLevel = ReadNumber(row, "a1", 1);
    AILevel = ReadNumber(row, "a2", 0);
    for (size_t stat = 0; stat < AIStatsFactors.size(); ++stat)
        AIStatsFactors[stat] = ReadNumber(row, fmt::format("b{}", stat), 1.0f);
    SkinID = LoadText(row, "d0");
    SkinBoostCount = ReadNumber(row, "d1", 0);
    WeaponID = LoadText(row, "w0");
    WeaponLevel = ReadNumber(row, "w1", 1);
}

void QuestLoadoutData::AddRow(const JsonObject& row) {
    OpponentSetup::Move entry{.id = LoadText(row, "a3"), .level = ReadNumber(row, "a4", 1)};
    if (!LoadText(row, "a5").empty()) entry.priority = ReadNumber(row, "a5", 0);
    const bool isActiveMove = AbilityDataManager::Instance().ContainsKey(entry.id);
    if (!isActiveMove && !FindReferencedRow<PassiveAbilityDataManager>(*this, entry.id)) entry.id.clear();
    Entries.push_back(std::move(entry));

    WrestlerGearLevel = std::max(WrestlerGearLevel, ReadNumber(row, "c2", 1));
    const std::vector<std::string> trainer = Split(LoadText(row, "c1"), ':');
    if (trainer.size() == 2) Trainers.push_back({trainer[0], QZUtils::ParseInvariant<int>(trainer[1])});
}

std::string QuestLoadoutData::GetSkinVisualID() const {
    const SkinData* skin = SkinDataManager::Instance().GetData(SkinID, AllowNull);
    return skin ? skin->SkinVisual->ID : "";
}

WrestlerPtr QuestLoadoutData::BuildOpponentWrestler() const {
    return Opponents::Build({.wrestlerID = WrestlerID,
                             .level = WrestlerLevel,
                             .aiLevel = AILevel,
                             .gearLevel = WrestlerGearLevel,
                             .moves = Entries,
                             .trainers = {Trainers.begin(), Trainers.end()},
                             .weapons = Opponents::BuildWeapons(WeaponID, WeaponLevel),
                             .skinVisualID = GetSkinVisualID(),
                             .skinBoostCount = SkinBoostCount});
}

QuestLoadoutDataManager::QuestLoadoutDataManager(int difficulty)
    : DataManager(LeagueDifficulties::GetTableFileName("db_QuestLoadouts", difficulty)) {
    AddDependency(WrestlerDataManager::Instance());
    AddDependency(AbilityDataManager::Instance());
    AddDependency(PassiveAbilityDataManager::Instance());
}

QuestLoadoutDataManager& QuestLoadoutDataManager::Of(int difficulty) {
    static QuestLoadoutDataManager hard(1);
    static QuestLoadoutDataManager hell(2);
    return *std::array{&Instance(), &hard, &hell}.at(difficulty);
}

const QuestLoadoutData* QuestLoadoutDataManager::GetDataWithDifficulty(std::string_view id, int difficulty) {
    if (difficulty < 0 || difficulty >= LeagueDifficulties::count) return nullptr;
    return Of(difficulty).GetData(id, AllowNull);
}

void QuestLoadoutDataManager::ParseRows(const JsonArray& jsonRows) {
    QuestLoadoutData* open = nullptr;
    ForEachRow(jsonRows, [&](const JsonObject& row) {
        if (Cells::LoadText(row, "LoadoutID") != QuestColumns::ditto) {
            // If this row is refused, the rows that continue it must not go to the loadout before.
            open = nullptr;
            auto loadout = std::make_unique<QuestLoadoutData>();
            loadout->Populate(row);
            open = loadout.get();
            AddToDatabase(std::move(loadout), row);
        }
        if (!open) Throw("it continues no loadout");
        open->AddRow(row);
    });
}
