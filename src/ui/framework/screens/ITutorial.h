#pragma once

#include "core/Neighbour.h"

class SceneObject;

/// The tutorial, as popups, toasts and lists see it. The defaults are those of a player who is through with it.
class ITutorial {
public:
    static constexpr Presence presence = Presence::NotBuilt;

    /// Until then, lists stand still and toasts are dropped.
    virtual bool IsFirstTutorialComplete() const { return true; }
    virtual bool IsAnyTutorialActive() const { return false; }
    /// A running step leaves this object usable.
    virtual void KeepTappable(SceneObject&) {}
};
