/*
 * Carries the index of a dropped reward from the spawn parameters into the look, and limits which
 * hits can collect it.
 */
#include "battle/board/rules/battle/DWGameBlockItem.h"

#include "core/json/TextValues.h"

const DWGameBlockItem* DWGameBlockItem::From(const PZGameBlock* block) {
    const bool isItem = block && block->GetTemplate().blockType == BlockType::Item;
    return isItem ? static_cast<const DWGameBlockItem*>(block) : nullptr;
}

void DWGameBlockItem::ProcessSpawnParams(std::string_view spawnParams) {
    // Text that is not a number gives -1, the value for no spawn item.
    spawnItemIndex = QZUtils::TryParseInvariant<int>(spawnParams).value_or(-1);
}

BoardLook DWGameBlockItem::GetLook() const {
    BoardLook look = PZGameBlock::GetLook();
    look.spawnItemIndex = static_cast<int16_t>(spawnItemIndex);
    return look;
}

bool DWGameBlockItem::CanBeDestroyed(const Hit& hit) const {
    // This is a list of what is allowed, so a destroy type that is not named here leaves the item
    // lying.
    return hit.type == DestroyType::LineOrAreaClear || hit.type == DestroyType::AdjacentMatch_Orthogonal ||
           hit.type == DestroyType::PowerGem || hit.type == DestroyType::Ability ||
           hit.type == DestroyType::SpaceRocket;
}
