#include "battle/fight/rules/buffs/BuffTables.h"

#include <algorithm>
#include <utility>

size_t BuffTable::Find(std::string_view key) const {
    return std::ranges::find(keys, key) - keys.begin();
}

void BuffTable::Merge(std::string_view key, BuffData buff) {
    if (const size_t index = Find(key); index < buffs.size()) {
        buffs[index].MergeBuffEffect(buff);
    } else {
        Replace(key, std::move(buff));
    }
}

void BuffTable::Replace(std::string_view key, BuffData buff) {
    if (const size_t index = Find(key); index < buffs.size()) {
        buffs[index] = std::move(buff);
    } else {
        keys.emplace_back(key);
        buffs.push_back(std::move(buff));
    }
}

void BuffTable::Remove(std::string_view key) {
    const size_t index = Find(key);
    if (index == buffs.size()) return;
    keys.erase(keys.begin() + index);
    buffs.erase(buffs.begin() + index);
}

void BuffTables::Add(PlayerType side, std::string groupID, BuffTable table) {
    sides[static_cast<size_t>(side)].tables.emplace_back(std::move(groupID), std::move(table));
}

const BuffTable* BuffTables::Find(PlayerType side, std::string_view groupID) const {
    for (const auto& [id, table] : sides[static_cast<size_t>(side)].tables) {
        if (id == groupID) return &table;
    }
    return nullptr;
}

BuffTable* BuffTables::Find(PlayerType side, std::string_view groupID) {
    return const_cast<BuffTable*>(std::as_const(*this).Find(side, groupID));
}

void BuffTables::SetCombatant(PlayerType side, std::string groupID) {
    sides[static_cast<size_t>(side)].combatantGroupID = std::move(groupID);
}

BuffSpan BuffTables::GetSpan(PlayerType side, std::string_view groupID) const {
    const BuffTable* table = Find(side, groupID);
    return table ? table->GetBuffs() : BuffSpan();
}

CombatantBuffs BuffTables::For(PlayerType side) const {
    return For(side, sides[static_cast<size_t>(side)].combatantGroupID);
}

CombatantBuffs BuffTables::For(PlayerType side, std::string_view groupID) const {
    return {GetSpan(side, groupID), GetSpan(!side, sides[static_cast<size_t>(!side)].combatantGroupID)};
}

std::vector<BuffData> BuffTables::GetBuffs(PlayerType side, std::string_view groupID) const {
    std::vector<BuffData> listed;
    for (const BuffData& buff : GetSpan(side, groupID)) {
        if (buff.Effect != BuffEffectType::None) listed.push_back(buff);
    }
    return listed;
}
