#pragma once

#include <optional>

#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"
#include "loot/rules/RewardEntry.h"
#include "profile/rules/ItemDataStrings.h"

class Image;
class ItemTileScript;
class PricePlate;
class UITweenController;

/// One star of a won fight with its loot box. An earned star opens the box, and without it enough loot gems do. Any
/// other box stays locked, and the player may pay to open it.
class PostMatchVictoryStarLootScript : public Component {
public:
    void Describe(Fields& f) override;

    /// The box of the first star is 0. It may have no reward yet. Without a price as well, the star has no box at all.
    void Populate(int index, std::optional<RewardEntry> content, std::optional<ItemDataStrings> price);
    void ShowWonStar(bool isHurried);
    void ShowLostStar(bool isHurried);
    void ShowUnlockButtonIfLocked();

private:
    Routine OpenBox(float delay);
    void OnClickUnlockButton();
    Routine PayToOpen();

    Ref<SceneObject> star, lock, shine;
    Ref<Image> box;
    SpritePtr openedImageSprite, openedImageGoldSprite, unopenedImageGoldSprite;
    Ref<ItemTileScript> rewardTile;
    Ref<PricePlate> unlockButton;
    Ref<UITweenController> ShowWonStarTween, ShowLostStarTween, ShowOpenBoxTween, ShowUnlockButtonTween;
    AudioClip starSound, openSound;

    int lootIndex = 0;
    bool isLocked = false;
    std::optional<RewardEntry> reward;
    std::optional<ItemDataStrings> unlockCurrency;
    RoutineHandle paying;
};
