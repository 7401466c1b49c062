#pragma once

#include <string>
#include <vector>

class WrestlerData;

/// The superstar whom an offer of the store lends the player for one level.
namespace TrialCharacter {

/// Adds him to this client's roster and selects him.
void Lend(const WrestlerData& form, std::string offerId);
bool IsLent();
/// Removes that very copy and selects the player's own superstar again. It does nothing while nobody is lent.
/// With `wasPlayed`, the offer's trial is used up.
void GiveBack(bool wasPlayed);
/// The offers whose trials have been played in this session, and which the home screen has not made yet.
std::vector<std::string>& GetTriedOffers();

}  // namespace TrialCharacter
