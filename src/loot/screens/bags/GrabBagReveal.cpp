/*
 * Plays the opening of a bag: it drops in, waits for a tap, opens, and gives out its prizes one by
 * one before a summary shows them together. Play drives the sequence, and Run and WaitForTap are
 * its two kinds of pause. Taps and skips reach them through shared state, namely the running
 * tween, the tap flag and the skip flag. PrepareTiles must come first, since the later steps find
 * the tiles by the index of their reward.
 */
#include "loot/screens/bags/GrabBagReveal.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/layout/LayoutElement.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/rules/RewardLists.h"
#include "loot/tables/GrabBagData.h"
#include "profile/tiles/PrizeGrid.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(GrabBagReveal);

namespace {

/// So many prizes fit into one row of the tray, which leaves the room of a second row to the stage.
constexpr size_t slotsInRow = 5;
constexpr size_t mostRows = 3;
constexpr float slotHeight = 92;
constexpr float slotSpacing = 8;

/// For a duplicate it is what that was turned into.
std::string DescribeAmount(const RewardEntry& reward) {
    // A converted prize has its own text with the icon and count of the replacement; a single
    // ordinary prize shows no amount.
    if (const RewardEntry* converted = reward.ConvertedToItem.get())
        return FillText("!!GRAB_BAG_CONVERTED", {converted->GetIconPath(), ItemInfo::FormatCount(*converted)});
    return reward.Amount > 1 ? ItemInfo::FormatCount(reward) : "";
}

/// Shows the first `count` prizes, or the latest of them if there are more than the tray has room for.
void FillTray(const SceneObject& tray, size_t count) {
    // The rows are rounded up, and whole rows are dropped from the front. With 17 prizes there are
    // 4 rows, one too many, so the first 5 are hidden and 12 remain; 15 prizes still fit.
    const size_t rows = (count + slotsInRow - 1) / slotsInRow;
    const size_t first = rows > mostRows ? (rows - mostRows) * slotsInRow : 0;
    for (size_t i = 0; i < count; ++i) tray.GetChildren()[i]->SetActive(i >= first);
}

}  // namespace

void GrabBagReveal::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stage, BagImage, BagImageOpen, nextBag, closedBag, openBag, prizeSpot, prizes, BagRevealItemName,
           BagRevealAmount, BagRevealCount, hint, haul, bigStageRoom, tray, countMedal, skipButton, tapArea, summary,
           prizeGrid, slotTemplate, BagDropTween, QuickBagDropTween, wobbleTween, BagOpenTween, ItemRevealTween,
           RemovePrizeTween, summaryTween);
    ACTIONS(f, OnClickNextPrize, SkipAll);
}

void GrabBagReveal::ShowBag(const GrabBagData& bag) {
    ShowPicture(bag.BagTexture, BagImage);
    ShowPicture(bag.BagTextureOpen, BagImageOpen);
    ShowPicture(bag.BagTexture, nextBag);
    SetOpen(false);
    // MakeRoom enlarges the stage for the show, and the closed bag is shown at its plain size
    // again.
    stage->GetTransform().SetLocalScale(Vec3(1));
    stage->SetActive(true);
    haul->SetActive(false);
    summary->SetActive(false);
}

void GrabBagReveal::MakeRoom(size_t prizeCount) {
    const bool fitsRow = prizeCount <= slotsInRow;
    stage->GetTransform().SetLocalScale(Vec3(fitsRow ? 1.5f : 1.2f));
    stage->SetActive(true);
    bigStageRoom->SetActive(fitsRow);
    // Two rows need 2 * 92 + 8 = 192. A third row has no room reserved here.
    tray->GetComponent<LayoutElement>()->SetMin(Vertical, fitsRow ? slotHeight : 2 * slotHeight + slotSpacing);
    haul->SetActive(true);
    summary->SetActive(false);
}

void GrabBagReveal::SetOpen(bool isOpen) {
    closedBag->SetActive(!isOpen);
    openBag->SetActive(isOpen);
}

Routine GrabBagReveal::Play(std::vector<RewardEntry> rewards, bool isQuick) {
    // The flag stays set after a skipped show, and the next bag would otherwise rush through as
    // well.
    isSkipping = false;
    SetOpen(false);
    PrepareTiles(rewards);
    BagRevealItemName->SetText("");
    BagRevealAmount->SetText("");
    BagRevealCount->SetText(FillText("{0}", {rewards.size()}));
    MakeRoom(rewards.size());
    for (const Ref<SceneObject> part : {tapArea, countMedal, skipButton}) part->SetActive(true);

    co_await Run(isQuick ? QuickBagDropTween : BagDropTween);
    // The wobble is not started through Run, so a tap during it opens the bag instead of merely
    // ending the tween.
    wobbleTween->Play();
    co_await WaitForTap("!!GRAB_BAG_TAP_OPEN");
    wobbleTween->StopAndReset();
    SetOpen(true);
    Flash(*openBag);
    co_await Run(BagOpenTween);

    for (size_t i = 0; i < rewards.size(); ++i) {
        // The count is of prizes still in the bag: for three prizes it goes 2, 1, 0, and the medal
        // disappears with the last one.
        const size_t left = rewards.size() - i - 1;
        BagRevealCount->SetText(FillText("{0}", {left}));
        countMedal->SetActive(left > 0);
        // After a skip the remaining prizes go straight into the tray, without a wait between
        // them.
        if (!isSkipping) co_await ShowPrize(rewards[i], *prizes->GetChildren()[i]);
        FillTray(*tray, i + 1);
    }
    ShowTogether(rewards);
}

void GrabBagReveal::ShowTogether(const std::vector<RewardEntry>& rewards) {
    for (const Ref<SceneObject> part : {countMedal, skipButton, tapArea, stage, haul}) part->SetActive(false);
    // The grid gets the combined list of what the player keeps, not the single prizes as they came
    // out.
    prizeGrid->Show(RewardCombine::SumKept(rewards));
    summary->SetActive(true);
    summaryTween->Play();
}

/// All pictures are loaded while the bag is still closed.
void GrabBagReveal::PrepareTiles(const std::vector<RewardEntry>& rewards) {
    prizes->DestroyChildren();
    tray->DestroyChildren();
    for (const RewardEntry& reward : rewards) {
        const Ref<ItemTileScript> tile = ItemTileScript::CreateItemTile(prizes);
        tile->Populate(reward, ItemNumberOrientation::None, {.suppressInfo = true});
        tile->GetObject().SetActive(false);
        const Ref<SceneObject> slot = slotTemplate.Instantiate(tray);
        // The stage shows the prize as drawn, while the tray shows what the player really keeps,
        // which differs for a converted duplicate.
        const RewardEntry& kept = reward.GetKept();
        slot->GetComponentInChildren<ItemTileScript>()->Populate(kept, ItemNumberOrientation::Below);
        slot->SetActive(false);
    }
}

Routine GrabBagReveal::ShowPrize(RewardEntry reward, Ref<SceneObject> tile) {
    BagRevealItemName->SetText(QelLocalization::Get(reward.GetItemName()));
    BagRevealAmount->SetText(DescribeAmount(reward));
    tile->SetActive(true);
    Flash(*prizeSpot);
    co_await Run(ItemRevealTween);
    co_await WaitForTap("!!GRAB_BAG_TAP_ON");
    co_await Run(RemovePrizeTween);
    tile->SetActive(false);
    BagRevealItemName->SetText("");
    BagRevealAmount->SetText("");
}

void GrabBagReveal::Flash(const SceneObject& place) {
    Effect::Spawn("power-born", GetObject(), place.GetTransform().GetPosition());
}

void GrabBagReveal::OnClickNextPrize() {
    // A tap during a tween just completes it. Another tap is needed to go on, so a hasty one does
    // not pass over a prize.
    if (running && running->IsPlaying()) return running->End();
    mIsNextPriceClicked = true;
}

void GrabBagReveal::SkipAll() {
    // The flag must be set before the tween is ended, so that the routine waiting for it finds the
    // skip when it goes on.
    isSkipping = true;
    skipButton->SetActive(false);
    if (running) running->End();
}

Routine GrabBagReveal::Run(Ref<UITweenController> tween) {
    // Once the player has skipped, no further tween starts, and the sequence runs through to the
    // summary.
    if (isSkipping) co_return;
    // The tween stays noted here after it has finished, which is why a tap asks whether it is
    // still playing.
    running = tween;
    co_await tween->PlayAndWait();
}

Routine GrabBagReveal::WaitForTap(std::string hintKey) {
    // A tap from before this wait is forgotten, so that each wait needs a new one.
    mIsNextPriceClicked = false;
    hint->SetTemplateText(hintKey);
    while (!mIsNextPriceClicked && !isSkipping) co_await NextFrame();
    hint->SetText("");
}
