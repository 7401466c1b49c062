#pragma once

#include "engine/widgets/Button.h"
#include "ui/framework/widgets/UIButtonScale.h"

/// A tile that is not tappable neither shrinks nor rustles, and leaves the tap to whatever lies around it.
inline void SetTappable(const Component& tile, bool tappable) {
    tile.GetComponent<Button>()->SetEnabled(tappable);
    tile.GetObject().GetOrAddComponent<UIButtonScale>()->SetEnabled(tappable);
}
