#include "core/loading/LoadingManager.h"

#include "core/tables/DataManagerCore.h"
#include "core/text/QelLocalization.h"

COMPONENT(LoadingManager);

namespace {

bool doneLoading = false;

}  // namespace

bool LoadingManager::IsDoneLoading() {
    return doneLoading;
}

void LoadingManager::LoadAll(Source source, Completion done) {
    InterruptLoadingData();
    loadableList.clear();
    handledCount = 0;
    loadAll = StartRoutine(LoadStages(std::move(source), std::move(done)));
}

void LoadingManager::LoadOneDirect(DataManagerCore& table, Source source, Completion done) {
    try {
        Tables::Load(table, *source);
    } catch (const TableError& error) {
        return Fail(error.what(), done);
    }
    done.Done();
}

Routine LoadingManager::LoadStages(Source source, Completion done) {
    try {
        AddStages({TableStage::FeatureGates});
        co_await LoadListed(source);
        featureGatesLoaded.Raise();

        AddStages({TableStage::Early, TableStage::Main});
        co_await LoadListed(source);
    } catch (const TableError& error) {
        Fail(error.what(), done);
        co_return;
    }
    doneLoading = true;
    done.Done();
}

Routine LoadingManager::LoadListed(Source source) {
    // A count, and not the frame's time, so that a play takes the same frames on any machine.
    constexpr int tablesPerFrame = 25;
    for (int count = 0; handledCount < GetTotalLoadProgress(); ++count) {
        if (count % tablesPerFrame == 0) co_await NextFrame();
        DataManagerCore& table = *loadableList[handledCount];
        currentLoadingJson = table.GetName();
        if (!table.IsLoaded()) table.Load(*source);
        ++handledCount;
    }
}

void LoadingManager::AddStages(std::initializer_list<TableStage> stages) {
    std::ranges::copy(Tables::PlanLoad(stages), std::back_inserter(loadableList));
    loadableList = Tables::SortByDependencies(loadableList);
}

void LoadingManager::Fail(std::string reason, const Completion& done) {
    InterruptLoadingData();
    dataFailed.Raise(
        {QelLocalization::Get("!!DATA_ERROR"), std::move(reason), QelLocalization::Get("!!DATA_ERROR_RESTART")});
    done.Fail();
}
