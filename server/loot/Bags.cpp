#include "server/loot/Bags.h"

#include "loot/rules/LootRolls.h"
#include "loot/rules/RewardRecords.h"
#include "loot/tables/GrabBagData.h"
#include "server/profile/StoredPlayer.h"

std::vector<GrabBagOpenData> Bags::Open(StoredPlayer& player, const GrabBagData& bag, int bagIndex,
                                        ObtainMethodType method) {
    std::vector<GrabBagOpenData> contents;
    for (const RewardEntry& content : LootRolls::RollBag(bag)) {
        GrabBagOpenData& record = contents.emplace_back(RewardRecords::Describe(player.Grant(content), method));
        record.bagID = bag.ID;
        record.bagIndex = bagIndex;
        record.isToken = bag.IsTokenBag();
    }
    return contents;
}
