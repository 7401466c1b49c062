#pragma once

#include "engine/base/Hold.h"
#include "modes/events/rules/Deed.h"

class Call;

/// Whatever a handler lets a player do, it tells with one line:
///
///     Deeds::Tell(call, {"gacha", {event.ID}, pulls});
///
/// Features that count it register from their own source, so no handler knows them:
///
///     void CountForEvents(Call& call, const Deed& deed) { ... }
///     ON_DEED(CountForEvents);
namespace Deeds {

using Listener = void (*)(Call& call, const Deed& deed);

void Tell(Call& call, const Deed& deed);
std::vector<Listener>& GetListeners();

/// Held while the player gets what earlier deeds have earned, such as the rewards in a letter, or what he had paid.
/// That he obtains it is told as usual; a listener that counts only what is won anew asks `IsPayingOut`.
Hold PayOut(Call& call);
bool IsPayingOut(Call& call);

}  // namespace Deeds

#define ON_DEED(function) \
    [[maybe_unused]] static const bool function##IsAListener = (Deeds::GetListeners().push_back(function), true)
