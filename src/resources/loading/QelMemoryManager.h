#pragma once

#include "core/QelSingleton.h"

/// Gives back the memory of large pictures that nothing shows, and of bundles that are no longer needed. It waits
/// for the tracked loads that are at work, and new ones wait for it.
class QelMemoryManager : public QelSingleton<QelMemoryManager> {
public:
    /// A request while it is busy is dropped.
    void UnloadUnusedAssetsAsync();
    bool IsBusy() const { return unloading.IsActive(); }

private:
    RoutineHandle unloading;
};
