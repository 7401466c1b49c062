#pragma once

class FactionFeudMember;

/// Opens the line-ups of somebody in the running feud. The player can change his own until he joins the team.
void OpenFeudLineup(const FactionFeudMember& member);
