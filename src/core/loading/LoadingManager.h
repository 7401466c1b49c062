#pragma once

#include "core/Singleton.h"
#include "core/tables/Tables.h"
#include "engine/base/Event.h"

/// What the player is told when a table cannot be loaded. The button reloads the app.
struct DataError {
    std::string title;
    std::string body;
    std::string button;
};

/// Loads the game's tables at start-up, a few to a frame, so that the start-up screen keeps drawing.
/// It keeps the source only while it loads.
class LoadingManager : public Singleton<LoadingManager> {
public:
    using Source = std::shared_ptr<const TableSource>;

    /// The other tables are asked whether they are wanted only after this.
    Event<> featureGatesLoaded;
    /// Loading has stopped. Raised before the completion fails.
    Event<const DataError&> dataFailed;

    /// Loads every registered table that is not loaded yet. A load that is still running is interrupted.
    void LoadAll(Source source, Completion done = {});
    /// For a table that is needed before the others, with its dependencies.
    void LoadOneDirect(DataManagerCore& table, Source source, Completion done = {});
    /// The completion of `LoadAll` is dropped.
    void InterruptLoadingData() { loadAll.Stop(); }

    /// Whether all tables were loaded once since the program started.
    static bool IsDoneLoading();
    bool IsBusy() const { return loadAll.IsActive(); }
    /// A count of tables, like the total. The total grows once the feature gates are in.
    int GetLoadProgress() const { return handledCount; }
    int GetTotalLoadProgress() const { return static_cast<int>(loadableList.size()); }
    /// The name of the table that was loaded last, such as "Gems".
    const std::string& GetCurrentLoadingJson() const { return currentLoadingJson; }

private:
    Routine LoadStages(Source source, Completion done);
    Routine LoadListed(Source source);
    void AddStages(std::initializer_list<TableStage> stages);
    void Fail(std::string reason, const Completion& done);

    Tables::List loadableList;
    int handledCount = 0;
    std::string currentLoadingJson;
    RoutineHandle loadAll;
};
