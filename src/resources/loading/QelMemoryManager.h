#pragma once

#include "core/QelSingleton.h"

/// Gives back the memory of large pictures that nothing shows, and of bundles that are no longer needed, when
/// asked to or when the system runs low. It waits for the tracked loads that are at work, and new ones wait for it.
class QelMemoryManager : public QelSingleton<QelMemoryManager> {
public:
    void OnCreate() override;

    /// A request while it is busy is dropped.
    void UnloadUnusedAssetsAsync();
    bool IsBusy() const { return unloading.IsActive(); }

private:
    RoutineHandle unloading;
};
