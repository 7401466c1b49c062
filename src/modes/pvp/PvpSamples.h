#pragma once

/// Puts the sample player into a running tournament, with opponents, a battle log and a few wins, for the samples of
/// the tournaments' screens.
void MakeSampleTournament();
