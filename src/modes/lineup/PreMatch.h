#pragma once

#include <span>
#include <string>

#include "engine/base/Callback.h"
#include "engine/base/Completion.h"
#include "superstars/rules/IWrestlerOwner.h"

class QuestData;
enum class PlayerType;

// What every screen before a fight does in the same way, whichever mode it serves. Line-ups may have empty slots.
namespace PreMatch {

using Lineup = std::span<const WrestlerPtr>;

/// Shows the first warning that applies and is not switched off, and tells whether there was one. `goOn` runs only if
/// the player overrules it. The boosts' previews must be those of these line-ups, and `player` has an entry for each
/// slot of the `LineupHost` on top, in which the player may swap somebody instead.
bool CheckForWarningMessage(Lineup player, Lineup opponents, Callback<> goOn);
/// Of the previewed buffs, those that the wrestler has from his trainers.
int GetBuffCountFromTrainers(PlayerType side, const WrestlerItem& wrestler);
/// What a slot asks for, in words. It is empty for a slot that admits everybody.
std::string GetRequirementText(std::string_view requirement);
/// A sentence that names all that a quest asks for, or an empty text for a quest without requirements.
std::string DescribeRequirements(const QuestData& quest);

/// The health packs that would bring all of them to full health.
int CountPacksToHeal(Lineup team);
/// Heals all of them, and first offers the packs that are missing. `healed` runs only if they were healed.
void HealTeam(Lineup team, Callback<> healed);
/// Asks first whether to spend health packs on them.
void OfferHealing(std::vector<WrestlerPtr> hurt, Callback<> healed);

/// Closes the ranks of the pending battle's team and starts the fight. The tutorial's own fights wait for their lesson
/// and do not ask the server. `accepted` fails once the player has read of a refusal.
void StartBattle(Completion accepted);

}  // namespace PreMatch
