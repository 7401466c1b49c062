/*
 * Hands out copies of pieces and takes retired ones back: gems are kept and overwritten by later
 * copies, other pieces are freed.
 */
#include "battle/board/rules/core/BlockPool.h"

#include "battle/board/rules/battle/DWGameBlock.h"

PZGameBlock& BlockPool::Copy(const PZGameBlock& model, PZGame& game) {
    const bool isGem = model.blockTemplate->blockType == BlockType::Gem;
    PZGameBlock* block = nullptr;
    if (isGem && !spareGems.empty()) {
        block = spareGems.back();
        spareGems.pop_back();
        // The cast is unchecked, so every template of type `Gem` must make a `DWGameBlock`.
        static_cast<DWGameBlock&>(*block) = static_cast<const DWGameBlock&>(model);
    } else {
        block = (isGem ? gems : others).emplace_back(model.blockTemplate->blockClass.copy(model)).get();
    }
    block->game = &game;
    return *block;
}

void BlockPool::Recycle() {
    for (PZGameBlock* block : retired) {
        if (block->blockTemplate->blockType == BlockType::Gem) {
            spareGems.push_back(block);
        } else {
            // `block` dangles from here on, so a piece may be retired only once.
            std::erase_if(others, [&](const auto& owned) { return owned.get() == block; });
        }
    }
    retired.clear();
}
