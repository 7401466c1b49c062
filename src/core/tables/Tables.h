#pragma once

#include <vector>

#include "engine/base/Hold.h"

class DataManagerCore;
class TableSource;
enum class TableStage;

/// The list of the game's tables and the order in which they load. The game loads them frame by frame with
/// `LoadingManager`; tests and tools load them here, at once.
class Tables {
public:
    using List = std::vector<DataManagerCore*>;
    using Getter = DataManagerCore& (*)();

    /// Called by `TABLE`. The table is not made before the list is asked for.
    static bool Register(Getter getInstance);
    /// While held, these tables stand in for the registered ones.
    static Hold HoldRegistered(std::vector<Getter> tables);

    /// The wanted tables of a stage, by file name.
    static List GetRegistered(TableStage stage);
    /// The wanted tables of these stages in the order in which to load them. Until its turn, each counts as waiting:
    /// another table that reads it meanwhile lacks a dependency, which is a logged error.
    static List PlanLoad(std::initializer_list<TableStage> stages);
    /// Each table once, after its dependencies (also those that were not listed), and else in the given order.
    /// Throws when the dependencies form a circle.
    static List SortByDependencies(const List& tables);

    /// Loads a table and what it depends on, but for those that are loaded already. Throws `TableError`.
    static void Load(DataManagerCore& table, const TableSource& source);
    static void LoadAll(const TableSource& source);
    /// Empties every table that was ever made, registered or not.
    static void UnloadAll();
};

/// Puts a table on the load list. It stands once, in the table's .cpp.
#define TABLE(Manager)                                       \
    [[maybe_unused]] static const bool registered##Manager = \
        Tables::Register([]() -> DataManagerCore& { return Manager::Instance(); })
