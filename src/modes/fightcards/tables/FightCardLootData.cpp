#include "modes/fightcards/tables/FightCardLootData.h"

#include "core/tables/RowReferences.h"
#include "loot/tables/GachaWeightTable.h"

TABLE(FightCardLootDataManager);

namespace {

constexpr int mostLootTables = 10;

/// Reads the numbered columns of that name, of which some may be missing.
std::vector<std::string> ReadTableIds(const LoadableData& loot, const JsonObject& row, std::string_view column,
                                      bool areBoxes) {
    std::vector<std::string> ids;
    size_t cells = 0;
    for (int number = 1; number <= mostLootTables; ++number) {
        const std::string key = fmt::format("{}{}", column, number);
        cells += row.contains(key);
        const std::string id = QZUtils::LoadString(row, key, "");
        if (!FindReferencedRow<GachaWeightDataManager>(loot, id)) continue;
        // A box without a table of its own shares the next one's, so that the others stay with their stars.
        ids.resize(areBoxes ? cells : ids.size() + 1, id);
    }
    return ids;
}

}  // namespace

void FightCardLootData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "TableID");
    Entries.push_back({QZUtils::LoadInt(row, "MinTalent", 0),
                       QZUtils::LoadInt(row, "MaxTalent", std::numeric_limits<int>::max()),
                       ReadTableIds(*this, row, "BasicPull", false), ReadTableIds(*this, row, "LootBox", true)});
}

const FightCardLootData::Entry& FightCardLootData::GetEntryForPower(int talent) const {
    const auto found = std::ranges::find_if(
        Entries, [talent](const Entry& entry) { return entry.MinTalent <= talent && talent <= entry.MaxTalent; });
    return found == Entries.end() ? Entries.back() : *found;
}

FightCardLootDataManager::FightCardLootDataManager() : DataManager("db_FightCardLoot.json") {
    AddDependency(GachaWeightDataManager::Instance());
}

void FightCardLootDataManager::ParseRows(const JsonArray& jsonRows) {
    ForEachRow(jsonRows, [this](const JsonObject& json) {
        if (const FightCardLootData* table = GetData(QZUtils::LoadString(json, "TableID"), AllowNull))
            return Edit(table).Populate(json);
        auto table = std::make_unique<FightCardLootData>();
        table->Populate(json);
        AddToDatabase(std::move(table), json);
    });
}
