/*
 * Lists what a promotion brings by comparing the wrestler with a preview of him at the next
 * rarity. The new level limit comes first, then a text for each move slot that only the preview
 * fills, or else the limit for move levels.
 */
#include "roster/rules/EnhanceInfo.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/LevelCurve.h"

namespace {

using enum EnhanceInfo::InfoType;

EnhanceInfo DescribeRarity(const WrestlerItem& next, const IWrestlerOwner& coach) {
    return {MaxLevel, FillText("!!ROSTER_ENHANCE_RARITY_INFO", {{"star_count", next.Form->Rarity}}),
            FillText("!!ROSTER_ENHANCE_RARITY_INFO_DESC", {{"max_level", DescribeMaxLevel(next, coach)}})};
}

EnhanceInfo DescribeNewMove(const AbilityItem& move) {
    return {NewMove, FillText("!!ROSTER_ENHANCE_NEW_MOVE_INFO", {{"new_move", move.Form->Name}}),
            move.GetParsedDescription()};
}

EnhanceInfo DescribeMoveLevel(const WrestlerItem& next) {
    // There must be at least one innate slot, but it may be empty, and then the general cap stands
    // alone. Otherwise the lower limit counts: 12 for the move and a cap of 10 give 10.
    const AbilityPtr& first = next.moves.InnateCards.front();
    const int maxLevel = first ? std::min(first->Form->MaxLevel, AbilityItem::levelCap) : AbilityItem::levelCap;
    return {NewMoveLevel, QelLocalization::Get("!!ROSTER_ENHANCE_NEW_MOVE_LEVEL_INFO"),
            FillText("!!ROSTER_ENHANCE_NEW_MOVE_LEVEL_INFO_DESC", {{"max_level", maxLevel}})};
}

}  // namespace

std::string DescribeMaxLevel(const WrestlerItem& wrestler, const IWrestlerOwner& coach) {
    const VornLevelDataManager& curve = VornLevelDataManager::Instance();
    const int cap = curve.GetLevelCap(coach.GetRankLevel(), wrestler.MaxLevel());
    // Rank 0 asks for the limit without regard to the coach. Caps of 20 and 30 give a text with
    // both numbers, while 30 and 30 give just "30".
    const int highest = curve.GetLevelCap(0, wrestler.MaxLevel());
    if (cap >= highest) return std::to_string(highest);
    return FillText("!!LEVEL_LIMIT_OF_COACH", {highest, cap});
}

std::vector<EnhanceInfo> GetSSEnhanceInfoAtNextRarity(const WrestlerItem& wrestler) {
    const WrestlerPtr next = wrestler.CreateNextSS(false);
    if (!next) return {};
    std::vector<EnhanceInfo> gains{DescribeRarity(*next, wrestler.Owner())};
    // Slots are compared by index, so the present wrestler must have at least as many as the
    // preview.
    for (size_t slot = 0; slot < next->moves.InnateCards.size(); ++slot) {
        const AbilityPtr& move = next->moves.InnateCards[slot];
        if (move && !wrestler.moves.InnateCards[slot]) gains.push_back(DescribeNewMove(*move));
    }
    // A single entry means that only the level limit was added and no slot was newly filled.
    if (gains.size() == 1) gains.push_back(DescribeMoveLevel(*next));
    return gains;
}
