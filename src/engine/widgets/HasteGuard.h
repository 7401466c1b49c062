#pragma once

#include "engine/input/HitTest.h"
#include "engine/scene/Component.h"

/// Keeps hasty taps from a widget that costs something. Where another widget was tapped less than a second ago, this
/// one takes no touches yet. It belongs on the widget's own object.
class HasteGuard : public Component, public IHitFilter {
public:
    bool AcceptsHits() const override;
};
