#pragma once

#include <string>

class FactionFeudMember;

/// Opens the line-ups of somebody in the running feud. The player can change his own until he joins the team.
void OpenFeudLineup(const FactionFeudMember& member);
/// The name of the fight card that has booked one of the player's superstars since he saved these line-ups, or an empty
/// text.
std::string FindBooking(const FactionFeudMember& player);
