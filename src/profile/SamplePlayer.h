#pragma once

class GRResourceData;

/// Gives the sample of a screen a player, without a server: twelve levels in, with eight of the cast and some of every
/// currency. Returns the inventory, which the sample may change.
GRResourceData& MakeSamplePlayer();
