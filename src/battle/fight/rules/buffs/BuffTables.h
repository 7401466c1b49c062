#pragma once

#include <array>

#include "battle/fight/rules/buffs/CombatantBuffs.h"
#include "core/util/PlayerType.h"

/// The buffs of one wrestler, each under a key that names its source, in the order in which they were entered.
class BuffTable {
public:
    /// Adds the buff's values to those of the buff that has the key already.
    void Merge(std::string_view key, BuffData buff);
    void Replace(std::string_view key, BuffData buff);
    void Remove(std::string_view key);

    BuffSpan GetBuffs() const { return buffs; }

private:
    size_t Find(std::string_view key) const;

    std::vector<std::string> keys;
    std::vector<BuffData> buffs;
};

/// The buffs of both sides of a match or of its preview. A side keeps one table for each wrestler group, so two
/// wrestlers of one group share the first one's.
class BuffTables {
public:
    void Add(PlayerType side, std::string groupID, BuffTable table);
    /// Null when the side has no wrestler of that group.
    const BuffTable* Find(PlayerType side, std::string_view groupID) const;
    BuffTable* Find(PlayerType side, std::string_view groupID);

    /// Says who is in the ring for a side; his debuffs count against the other side. In a preview nobody is.
    void SetCombatant(PlayerType side, std::string groupID);

    /// The value queries of the wrestler who is in the ring.
    CombatantBuffs For(PlayerType side) const;
    CombatantBuffs For(PlayerType side, std::string_view groupID) const;
    /// Copies of a wrestler's buffs that have an effect, for lists and descriptions.
    std::vector<BuffData> GetBuffs(PlayerType side, std::string_view groupID) const;

private:
    struct Side {
        std::vector<std::pair<std::string, BuffTable>> tables;
        std::string combatantGroupID;
    };

    BuffSpan GetSpan(PlayerType side, std::string_view groupID) const;

    std::array<Side, 2> sides;
};
