/*
 * Turns the registered getters into an order of loading. `PlanLoad` collects the wanted tables of
 * some stages, sorts them behind their dependencies and marks those still to be loaded as waiting;
 * `LoadInOrder` then works through the list.
 */
#include "core/tables/Tables.h"

#include <algorithm>

#include "core/tables/DataManagerCore.h"
#include "engine/base/Log.h"

namespace {

// Made on first use, because tables register during static initialisation, whose order across
// source files is not fixed.
std::vector<Tables::Getter>& GetRegistrations() {
    static std::vector<Tables::Getter> registrations;
    return registrations;
}

bool Holds(const Tables::List& tables, const DataManagerCore* table) {
    return std::ranges::find(tables, table) != tables.end();
}

// Walks the dependencies depth first. `waiting` holds the path from the starting table to this
// one, so meeting a table on it again means a circle. If A needs B and C, and B needs C, the
// result is C, B, A.
void AppendAfterDependencies(DataManagerCore* table, Tables::List& waiting, Tables::List& sorted) {
    if (Holds(sorted, table)) return;
    if (Holds(waiting, table)) Throw("{} depends on itself", table->GetFileName());
    waiting.push_back(table);
    for (DataManagerCore* dependency : table->GetDependencies()) AppendAfterDependencies(dependency, waiting, sorted);
    waiting.pop_back();
    sorted.push_back(table);
}

void LoadInOrder(const Tables::List& tables, const TableSource& source) {
    for (DataManagerCore* table : tables) {
        // A table may be in already, for example as a dependency of one in an earlier stage.
        if (!table->IsLoaded()) table->Load(source);
    }
}

}  // namespace

bool Tables::Register(Getter getInstance) {
    GetRegistrations().push_back(getInstance);
    return true;
}

Hold Tables::HoldRegistered(std::vector<Getter> tables) {
    return Hold([before = std::exchange(GetRegistrations(), std::move(tables))] { GetRegistrations() = before; });
}

Tables::List Tables::GetRegistered(TableStage stage) {
    List tables;
    for (const auto getInstance : GetRegistrations()) {
        // The first call makes the table and runs its constructor, which sets the stage and
        // dependencies used from here on.
        DataManagerCore& table = getInstance();
        if (table.GetStage() == stage && table.IsWanted()) tables.push_back(&table);
    }
    // The order of registration is the linker's choice.
    std::ranges::sort(tables, {}, &DataManagerCore::GetFileName);
    return tables;
}

Tables::List Tables::PlanLoad(std::initializer_list<TableStage> stages) {
    List tables;
    for (const TableStage stage : stages) std::ranges::copy(GetRegistered(stage), std::back_inserter(tables));
    tables = SortByDependencies(tables);
    // Marked after sorting, so that dependencies which were pulled in count as well.
    for (DataManagerCore* table : tables) table->isWaiting = !table->IsLoaded();
    return tables;
}

Tables::List Tables::SortByDependencies(const List& tables) {
    List waiting;
    List sorted;
    for (DataManagerCore* table : tables) AppendAfterDependencies(table, waiting, sorted);
    return sorted;
}

void Tables::Load(DataManagerCore& table, const TableSource& source) {
    LoadInOrder(SortByDependencies({&table}), source);
}

void Tables::LoadAll(const TableSource& source) {
    // The gates must be loaded before the next plan is made, since planning asks each table
    // whether it is wanted.
    LoadInOrder(PlanLoad({TableStage::FeatureGates}), source);
    LoadInOrder(PlanLoad({TableStage::Early, TableStage::Main}), source);
}

void Tables::UnloadAll() {
    // A copy: a table's `OnUnload` may make another table.
    const List tables = DataManagerCore::GetAll();
    for (DataManagerCore* table : tables) table->Unload();
}
