#pragma once

class CombatantBuffs;

/// Turns both sides' buffs on the colours that drop into the gem table's weight bonuses: those for the first fill when
/// `initial` is set. Tells whether the bonuses add up to more than 0.
bool UpdateDropRate(const CombatantBuffs& user, const CombatantBuffs& opponent, bool initial);
