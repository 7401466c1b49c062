/*
 * Keeps the list of interfaces that must always have an implementer, and names those that have
 * none. The header's templates fill it through Register, and FindMissing asks each entry anew at
 * every call.
 */
#include "core/Neighbour.h"

#include "engine/base/Log.h"
#include "engine/robot/Robot.h"

namespace {

struct Required {
    const std::type_info* interface;
    bool (*isPresent)();
};

// A static inside the function is made on first use, which may come while other statics are still
// being initialised.
std::vector<Required>& GetRequired() {
    static std::vector<Required> required;
    return required;
}

void ExpectNeighbours(Robot&, ScriptLine&) {
    for (const std::string& name : Neighbours::FindMissing()) Throw("Nothing implements {}", name);
}
ROBOT_COMMAND("expect-neighbours", ExpectNeighbours);

}  // namespace

std::vector<std::string> Neighbours::FindMissing() {
    std::vector<std::string> names;
    for (const auto& [interface, isPresent] : GetRequired()) {
        if (!isPresent()) names.push_back(GetTypeName(*interface));
    }
    return names;
}

bool Neighbours::Register(const std::type_info& interface, Presence presence, bool (*isPresent)()) {
    if (presence == Presence::Always) GetRequired().push_back({&interface, isPresent});
    // The value only gives isKnownNeighbour something to be initialised with.
    return true;
}

void Neighbours::ReportAbsence(const std::type_info& interface, Presence presence) {
    if (presence == Presence::Always) Log::Error("Nothing implements {}", GetTypeName(interface));
}
