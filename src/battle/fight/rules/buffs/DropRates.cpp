#include "battle/fight/rules/buffs/DropRates.h"

#include "battle/board/tables/GemData.h"
#include "battle/fight/rules/buffs/CombatantBuffs.h"

bool UpdateDropRate(const CombatantBuffs& user, const CombatantBuffs& opponent, bool initial) {
    GemDataManager& gems = GemDataManager::Instance();
    const auto apply = initial ? &CombatantBuffs::ApplyInitialDropRate : &CombatantBuffs::ApplyDropRate;
    int sum = 0;
    gems.ClearWeightBonuses();
    for (int slot = 0; slot < gemSlotCount; ++slot) {
        const GemType gemType = GetGemTypeOfSlot(slot);
        const GemData* row = gemType == GemType::Rainbow ? nullptr : gems.GetDataByGemType(gemType);
        if (!row) continue;
        const int weight = row->NormalWeight;
        const int change = (user.*apply)(weight, gemType) + (opponent.*apply)(weight, gemType) - 2 * weight;
        if (change != 0) gems.AddWeightBonusPercentage(gemType, static_cast<float>(change));
        sum += change;
    }
    return sum > 0;
}
