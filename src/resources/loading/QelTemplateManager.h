#pragma once

#include "core/QelSingleton.h"

/// Fits prototypes to the device, so that every copy inherits it: on a low-end device, what is tagged "DestroyInLow"
/// is switched off. When the tier rises, that is undone.
class QelTemplateManager : public QelSingleton<QelTemplateManager> {
public:
    void OnCreate() override;

    /// Gives the same prototype, which may be empty.
    static Ref<SceneObject> FixTemplate(Ref<SceneObject> prototype);

private:
    void OnTierChanged();

    std::vector<Ref<SceneObject>> hidden;
};
