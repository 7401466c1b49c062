#pragma once

#include "engine/scene/LiveComponents.h"

/// When the scene has a component that implements a neighbour's interface. Each such interface says so in
/// `static constexpr Presence presence`.
enum class Presence {
    /// From the end of the start-up on. A call without one is a logged error.
    Always,
    /// In some scenes or on some devices. The interface's defaults are the right answers everywhere else.
    Sometimes,
};

/// The list of the interfaces that the program asks for, with which a play checks the running game.
class Neighbours {
public:
    /// The names of those that should always have an implementer and have none now.
    static std::vector<std::string> FindMissing();

    static bool Register(const std::type_info& interface, Presence presence, bool (*isPresent)());
    static void ReportAbsence(const std::type_info& interface, Presence presence);
};

template <class Interface>
bool HasNeighbour() {
    return FindFirst<Interface>() != nullptr;
}

template <class Interface>
inline const bool isKnownNeighbour = Neighbours::Register(typeid(Interface), Interface::presence,
                                                          &HasNeighbour<Interface>);

/// The way to a higher layer or to another feature: the scene's component that implements `Interface`, or else the
/// interface's defaults. The result is good for the current call.
template <class Interface>
Interface& Neighbour() {
    static_cast<void>(isKnownNeighbour<Interface>);
    if (Interface* found = FindFirst<Interface>()) return *found;
    Neighbours::ReportAbsence(typeid(Interface), Interface::presence);
    static Interface defaults;
    return defaults;
}
