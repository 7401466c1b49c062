/*
 * Shows a rarity as a row of stars, or by switching big star tiles on and off.
 */
#include "roster/tiles/RarityStars.h"

#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(RarityStarTileScript);

void RarityStarTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, MainStar, EvoStar, EvolveTween, GlowTween, PulseTween, AmbientTween, FadeOutTween);
}

void SetRarityStars(Stars& stars, int rarity) {
    stars.SetStars(rarity, rarityRowLength);
}

void SetEarnedStars(Stars& stars, int rarity) {
    // With rarity 3 the row is three long, so no blanks are left, while rarity 7 still gets five
    // places.
    stars.SetStars(rarity, std::min(rarity, rarityRowLength));
}

int SetRarityStars(const WrestlerItem& wrestler, std::span<const Ref<RarityStarTileScript>> stars) {
    const int rarity = wrestler.IsEvoed() ? wrestler.Form->Rarity : wrestler.StartedRarity;
    for (int index = 0; index < std::ssize(stars); ++index) stars[index]->GetObject().SetActive(index < rarity);
    // Rarity 6 over five tiles lights all five and returns 5.
    return std::min(rarity, static_cast<int>(stars.size()));
}
