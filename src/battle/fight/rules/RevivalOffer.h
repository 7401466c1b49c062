#pragma once

/// What a player whose whole team has fallen is offered, and what is at stake.
struct RevivalOffer {
    /// In hard currency.
    int cost = 0;
    int xp = 0;
    /// The rewards that the player's loot gems have earned so far.
    int lootCount = 0;

    /// The rank XP that a win would bring: the quest's own, scaled by how the two teams' talents compare.
    static int GetXP(int xpReward, int playerTalent, int opponentTalent);
};
