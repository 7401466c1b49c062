#pragma once

#include <span>
#include <string>

#include "battle/board/rules/core/GemType.h"

class WrestlerItem;

/// The texts of the six classes and four styles. What is no class or style gives an empty text.
namespace WrestlerClass {

std::string GetClassName(GemType color);
/// The text key of `GetClassInfo`.
std::string GetClassLocID(GemType color);
std::string GetClassInfo(GemType color);
std::string GetClassAndStyleInfo(GemType color, std::string_view style);
std::string GetSubclassName(std::string_view style);

}  // namespace WrestlerClass

/// Whether a wrestler meets a requirement of a match. That is the id of a membership, a form or a link, or
/// "Trainer:2" for a number of trainers, or "Rarity_3" for a lowest rarity. An empty one and any tier admit everybody.
bool CanHeFightThisMatch(const WrestlerItem& wrestler, std::string_view requirement);
/// Whether a wrestler meets all of the requirements or any of them. Trainers play no part here, and a rarity is a
/// lower bound only when all must be met.
bool CanHeFightThisMatch(const WrestlerItem& wrestler, std::span<const std::string> requirements, bool matchAll);
/// The name of the wrestler or the membership that a requirement names, or an empty text.
std::string GetRequirementName(std::string_view requirement);
/// The number in "Trainer:2", or -1 for any other requirement.
int GetRequiredTrainerCountForMatch(std::string_view requirement);
