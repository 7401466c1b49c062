#include "inventory/rules/BoostLists.h"

#include "battle/fight/rules/buffs/BuffData.h"

std::vector<Boost> GetBoostLines(std::span<const BuffData> buffs, PlayerType side) {
    std::vector<Boost> boosts;
    for (const BuffData& buff : buffs) {
        if (buff.Source == BuffSource::Gear) continue;
        const bool isTheirTrainer = buff.Source == BuffSource::Trainer && side == PlayerType::Opponent;
        boosts.push_back({buff.IconName, isTheirTrainer ? buff.DescAI : buff.Desc, buff.TrainerRarity});
    }
    return boosts;
}
