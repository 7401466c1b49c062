/*
 * Adds up bought power gems by kind and writes them as the text from which
 * `LevelRun::ContinueGame` makes its gift. Rocket 2, Bomb 1 and Rocket 1 again give
 * "Power_ClearVertical:3,Power_ClearArea:1".
 */
#include "battle/level/rules/BuyMoveBonusEntry.h"

#include <fmt/core.h>

namespace {

const char* GetPowerName(BasicDropItem item) {
    switch (item) {
    case BasicDropItem::Rocket: return "Power_ClearVertical";
    case BasicDropItem::Bomb: return "Power_ClearArea";
    case BasicDropItem::Magnet: return "Power_ClearColor";
    default: return nullptr;
    }
}

}  // namespace

void BuyMoveBonusEntry::AccumulateItem(BasicDropItem item, int amount) {
    for (auto& [known, count] : CumulativeDropItems) {
        if (known != item) continue;
        count += amount;
        return;
    }
    CumulativeDropItems.emplace_back(item, amount);
}

std::string BuyMoveBonusEntry::ToString() const {
    std::string text;
    for (const auto& [item, count] : CumulativeDropItems) {
        // A kind without a power name, such as `None`, is left out. The comma depends on the text
        // so far, so a skipped first entry leaves none at the front.
        if (const char* power = GetPowerName(item))
            text += fmt::format("{}{}:{}", text.empty() ? "" : ",", power, count);
    }
    return text;
}
