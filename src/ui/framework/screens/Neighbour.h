#pragma once

#include "engine/scene/LiveComponents.h"

/// The scene's component that is an `Interface`, or else one that gives the interface's default answers.
/// It is good for the current call.
template <class Interface>
Interface& Neighbour() {
    static Interface absent;
    Interface* found = FindFirst<Interface>();
    return found ? *found : absent;
}
