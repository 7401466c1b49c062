#pragma once

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "loot/rules/RewardEntry.h"

class GrabBagData;
class Image;
class Label;
class PrizeGrid;
class UITweenController;

/// The bag on its stage, and the show of what comes out of it. The bag drops in and opens at a tap; then each item
/// rises from it and goes to the tray at the next tap. A tap during a move ends that move. In the end the prizes take
/// the whole room.
class GrabBagReveal : public Component {
public:
    void Describe(Fields& f) override;

    /// Shows the closed bag and no items.
    void ShowBag(const GrabBagData& bag);
    /// Ends when all prizes are shown together. The second bag in a row drops in faster.
    Routine Play(std::vector<RewardEntry> rewards, bool isQuick);
    /// Goes on to the prizes, all at once.
    void SkipAll();

private:
    void OnClickNextPrize();
    void PrepareTiles(const std::vector<RewardEntry>& rewards);
    Routine ShowPrize(RewardEntry reward, Ref<SceneObject> tile);
    void Flash(const SceneObject& place);
    /// Waits for the tween, which a tap ends.
    Routine Run(Ref<UITweenController> tween);
    Routine WaitForTap(std::string hintKey);
    void SetOpen(bool isOpen);
    /// Sizes the stage and the tray for so many prizes.
    void MakeRoom(size_t prizeCount);
    void ShowTogether(const std::vector<RewardEntry>& rewards);

    Ref<Image> BagImage, BagImageOpen, nextBag;
    Ref<SceneObject> stage, closedBag, openBag, prizes, prizeSpot;
    Ref<Label> BagRevealItemName, BagRevealAmount, BagRevealCount, hint;
    Ref<SceneObject> haul, bigStageRoom, tray, countMedal, skipButton, tapArea, summary;
    Ref<PrizeGrid> prizeGrid;
    TemplateRef<> slotTemplate;
    Ref<UITweenController> BagDropTween, QuickBagDropTween, wobbleTween, BagOpenTween, ItemRevealTween,
        RemovePrizeTween, summaryTween;

    Ref<UITweenController> running;
    bool mIsNextPriceClicked = false;
    bool isSkipping = false;
};
