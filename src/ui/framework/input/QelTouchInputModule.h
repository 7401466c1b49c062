#pragma once

#include "engine/scene/Component.h"

/// The game's gate for pointers: none reaches a widget while input is locked or screens are changing.
class QelTouchInputModule : public Component {
public:
    static bool IsInputBlocked();

    void OnEnable() override;
    void OnDisable() override;
};
