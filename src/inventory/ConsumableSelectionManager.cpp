#include "inventory/ConsumableSelectionManager.h"

#include "battle/IBattle.h"
#include "battle/fight/MatchKind.h"
#include "core/params/MiscParams.h"
#include "core/util/ElementAt.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/PlayerInfoScript.h"
#include "social/feud/IFeud.h"

namespace {

struct AutoEquipInfo {
    std::string consumableId;
    int quantity = 0;
    bool isUseful = false;
};

std::vector<std::string>& GetSelection() {
    return GRPlayerData::Current().SelectedConsumableIDs;
}

const ConsumableData* FindConsumable(std::string_view id) {
    return ConsumableDataManager::Instance().GetData(id, AllowNull);
}

int GetHeldAmount(const ConsumableData* consumable) {
    return consumable ? GRResourceData::Current().GetCurrencyAmount(consumable->CurrencyID) : 0;
}

}  // namespace

void ConsumableSelectionManager::CleanSelectedConsumables() {
    std::vector<std::string>& selection = GetSelection();
    std::erase_if(selection, [](const std::string& id) { return GetHeldAmount(FindConsumable(id)) < 1; });
    if (selection.size() > CONSUMABLE_BATTLE_SLOTS) selection.resize(CONSUMABLE_BATTLE_SLOTS);
}

void ConsumableSelectionManager::AutoEquipConsumables() {
    std::vector<std::string>& selection = GetSelection();
    std::vector<AutoEquipInfo> candidates;
    for (const ConsumableData* row : ConsumableDataManager::Instance().GetDatabase()) {
        const int quantity = GetHeldAmount(row);
        if (quantity < 1 || row->IsLevelBooster() || std::ranges::count(selection, row->ID) > 0) continue;
        candidates.push_back({row->ID, quantity, static_cast<bool>(IsUseful(*row))});
    }
    std::ranges::stable_sort(candidates, std::greater(),
                             [](const AutoEquipInfo& info) { return std::pair(info.isUseful, info.quantity); });
    for (const AutoEquipInfo& info : candidates) {
        if (selection.size() < CONSUMABLE_BATTLE_SLOTS) selection.push_back(info.consumableId);
    }
}

void ConsumableSelectionManager::FillSelectionsToMax() {
    std::vector<std::string>& selection = GetSelection();
    if (selection.size() < CONSUMABLE_BATTLE_SLOTS) selection.resize(CONSUMABLE_BATTLE_SLOTS);
}

std::string ConsumableSelectionManager::GetSelectedId(size_t index) {
    return ElementAt(GetSelection(), index);
}

int ConsumableSelectionManager::GetBattleAmount(const ConsumableData& consumable) {
    const int held = GetHeldAmount(&consumable);
    const bool isFeud = GameStateData::Current().GetMatchMode() == MatchMode::FF;
    return std::min(held, isFeud ? Neighbour<IFeud>().GetFeudConsumableLimit().value_or(held)
                                 : MiscParams::ConsumableUsageLimitPerType());
}

bool ConsumableSelectionManager::HasAnyUselessSelections() {
    return std::ranges::any_of(GetSelection(), [](const std::string& id) {
        const ConsumableData* consumable = FindConsumable(id);
        return consumable && !IsUseful(*consumable);
    });
}

Usefulness ConsumableSelectionManager::IsUseful(const ConsumableData& consumable) {
    const GameStateData& pending = GameStateData::Current();
    const Usefulness forLoot =
        IsUsefulForLoot(consumable, pending.GetKind().HasLootBoxes(), pending.GetPlayerWrestlerCount());
    if (!forLoot) return forLoot;
    const Usefulness byLineUps = IsUsefulUniversal(consumable, pending.PlayerWrestlers, pending.OpponentWrestlers);
    return byLineUps ? Neighbour<IBattle>().IsUsefulInBattle(consumable) : byLineUps;
}
