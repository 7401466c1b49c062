#pragma once

#include "modes/fightcards/IFightCards.h"

class FactionFeudMember;
class LineupSlots;

/// Opens the line-ups of somebody in the running feud. The player can change his own until he joins the team.
void OpenFeudLineup(const FactionFeudMember& member);
/// The fight card that has booked one of the player's superstars since he saved these line-ups. Without line-ups, it is
/// one that leaves him too few superstars to set any up.
std::optional<IFightCards::Booking> FindBooking(const FactionFeudMember& player);
/// Puts the player's best free superstars into the empty places, and into those of whoever is booked on a fight card.
std::vector<WrestlerPtr> ReplaceBooked(const LineupSlots& places, std::vector<WrestlerPtr> lineup);
/// Whether enough of the player's superstars are free to go on without those who are booked.
bool CanReplaceBooked(const FactionFeudMember& player);
