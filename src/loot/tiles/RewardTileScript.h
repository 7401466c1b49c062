#pragma once

#include <array>

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "loot/rules/RewardEntry.h"
#include "superstars/tables/XPLevelData.h"

class Bar;
class Image;
class ItemTileScript;
class Label;
class UITweenController;

enum class RewardTileMode { Currency, Looted, PrepDisplay, LootGemCounter, PostMatchRankPoint, PostMatchFamePoint };

/// One line of a fight's rewards, 420 x 92: an item with its name and amount. Rank experience and loot gems get a bar.
class RewardTileScript : public Component {
public:
    // The screen sets these before `Populate`.
    RewardTileMode TileMode = RewardTileMode::Looted;
    /// Without it, the bar shows the player's present rank.
    std::optional<XPLevelData> mLevelData;
    int MaxLootGemCount = 0;
    /// The experience or the loot gems that were gained. `Populate` sets it to 0; set it, then call `UpdateFillBar`.
    int RewardAdded = 0;
    /// It takes the place of the usual answer to a tap, until the next `Populate`.
    Callback<const RewardEntry&> OnTap;

    void Describe(Fields& f) override;

    void Populate(const RewardEntry& entry, bool showWrestlerTPConversion = false);
    void UpdateFillBar();
    /// Marks on the bar how many loot gems each of the three loot boxes takes.
    void SetMilestoneTicks(const std::array<int, 3>& required);
    void SetAmountText(std::string text);
    void SetButtonInteractive(bool isInteractive);

private:
    void ShowRank();
    void ShowBar(float fill, std::string text);
    void OnClickButton();

    Ref<ItemTileScript> item;
    Ref<Label> itemName;
    Ref<Label> amount;
    Ref<Label> tpAmount;
    Ref<Label> rank;
    Ref<Bar> fillBar;
    Ref<Label> barText;
    std::array<Ref<Label>, 3> milestones;

    RewardEntry reward;
};

/// A reward on the campaign's map, on a round token that is ticked off once it has been collected.
class AwardTokenTile : public Component {
public:
    void Describe(Fields& f) override;

    /// The token starts out as not collected.
    void Populate(const RewardEntry& reward);
    void SetCollected(bool isCollected);
    /// Ticks it off with a pop.
    void Collect();
    void SetTint(Color color);

private:
    Ref<Image> tileBackground;
    Ref<Image> awardIcon;
    Ref<SceneObject> collectedIcon;
    Ref<Label> amountText;
    Ref<UITweenController> collectTween;
};

/// Holds the item's tile of one possible drop in the campaign's loot popup.
class SimRewardTileScript : public Component {
public:
    Ref<SceneObject> rewardAttachNode;
    Ref<UITweenController> revealTween;

    void Describe(Fields& f) override;
};
