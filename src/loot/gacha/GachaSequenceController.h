#pragma once

#include <vector>

#include "engine/base/Completion.h"
#include "loot/rules/RewardEntry.h"
#include "loot/tables/GachaEventData.h"

/// Shows what a pull has given: the trunk in the spotlight, the cards, and after several pulls the list of all.
namespace GachaSequenceController {

/// `closed` is done when the player has left the show and its result screen.
void Show(std::vector<RewardEntry> rewards, const GachaEventStatus& event, Completion closed = {});
/// While the show is on the stack of screens. The result screen does not count.
bool IsSequenceActive();

}  // namespace GachaSequenceController
