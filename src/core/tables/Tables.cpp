#include "core/tables/Tables.h"

#include <algorithm>

#include "core/tables/DataManagerCore.h"
#include "engine/base/Log.h"

namespace {

std::vector<DataManagerCore& (*)()>& GetRegistrations() {
    static std::vector<DataManagerCore& (*)()> registrations;
    return registrations;
}

bool Holds(const Tables::List& tables, const DataManagerCore* table) {
    return std::ranges::find(tables, table) != tables.end();
}

void AppendAfterDependencies(DataManagerCore* table, Tables::List& waiting, Tables::List& sorted) {
    if (Holds(sorted, table)) return;
    if (Holds(waiting, table)) Throw("{} depends on itself", table->GetFileName());
    waiting.push_back(table);
    for (DataManagerCore* dependency : table->GetDependencies()) AppendAfterDependencies(dependency, waiting, sorted);
    waiting.pop_back();
    sorted.push_back(table);
}

}  // namespace

bool Tables::Register(DataManagerCore& (*getInstance)()) {
    GetRegistrations().push_back(getInstance);
    return true;
}

Tables::List Tables::GetRegistered(TableStage stage) {
    List tables;
    for (const auto getInstance : GetRegistrations()) {
        DataManagerCore& table = getInstance();
        if (table.GetStage() == stage && table.IsWanted()) tables.push_back(&table);
    }
    // The order of registration is the linker's choice.
    std::ranges::sort(tables, {}, &DataManagerCore::GetFileName);
    return tables;
}

Tables::List Tables::SortByDependencies(const List& tables) {
    List waiting;
    List sorted;
    for (DataManagerCore* table : tables) AppendAfterDependencies(table, waiting, sorted);
    return sorted;
}

void Tables::Load(DataManagerCore& table, const TableSource& source) {
    for (DataManagerCore* next : SortByDependencies({&table})) {
        if (!next->IsLoaded()) next->Load(source);
    }
}

void Tables::LoadAll(const TableSource& source) {
    for (const TableStage stage : {TableStage::FeatureGates, TableStage::Early, TableStage::Main}) {
        for (DataManagerCore* table : GetRegistered(stage)) Load(*table, source);
    }
}

void Tables::UnloadAll() {
    // A copy: a table's `OnUnload` may make another table.
    const List tables = DataManagerCore::GetAll();
    for (DataManagerCore* table : tables) table->Unload();
}
