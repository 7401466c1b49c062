#pragma once

#include "core/Singleton.h"

/// An unseen sheet over the whole screen that swallows touches while a flow needs the player to wait.
class FullscreenBlocker : public Singleton<FullscreenBlocker> {
public:
    void Describe(Fields& f) override;
    void SetActive(bool blocks);

private:
    Ref<SceneObject> root;
};
