#include "loot/reveal/GachaContainerTileScript.h"

#include "engine/templates/Fields.h"
#include "inventory/tiles/ItemTileScript.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(GachaContainerTileScript);

void GachaContainerTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, cover, itemTile, revealTween);
}

// An owned skin shows what the player got instead.
void GachaContainerTileScript::Populate(const RewardEntry& reward) {
    itemTile->Populate(reward.ItemRewarded.Skin ? reward.GetKept() : reward, ItemNumberOrientation::Overlapping,
                       {.suppressInfo = true});
}

void GachaContainerTileScript::RevealContent() {
    if (!cover->IsActiveSelf()) return;
    cover->SetActive(false);
    revealTween->Play();
}
