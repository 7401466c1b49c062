/*
 * Runs one star of the victory screen together with its loot box. Populate sets the index, content
 * and price, then ShowWonStar opens the box, while ShowLostStar opens it only if it already has a
 * reward and otherwise locks it if it has a price. ShowUnlockButtonIfLocked then offers a locked
 * box for sale. Paying goes through an upsell and a server request, whose reward is stored before
 * OpenBox shows it.
 */
#include "battle/fight/screens/StarLoot.h"

#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/routines/Waits.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/rules/RewardRecords.h"
#include "net/protocol/FightRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/SoundEffect.h"
#include "store/Upsell.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

COMPONENT(PostMatchVictoryStarLootScript);

namespace {

// Indexes start at 0, so this is the third star's box. It has its own sprites, both closed and
// open.
constexpr int goldIndex = 2;
constexpr float openDelay = 0.25f;
/// Stars ring a major chord.
constexpr std::array starPitches{1.f, 1.26f, 1.5f};

bool CanPay(const ItemDataStrings& price) {
    return GRResourceData::Current().GetCurrencyAmount(price.CurrencyID) >= price.CurrencyAmount;
}

}  // namespace

void PostMatchVictoryStarLootScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, star, lock, shine, box, openedImageSprite, openedImageGoldSprite, unopenedImageGoldSprite, rewardTile,
           unlockButton, ShowWonStarTween, ShowLostStarTween, ShowOpenBoxTween, ShowUnlockButtonTween, starSound,
           openSound);
    ACTIONS(f, OnClickUnlockButton);
}

void PostMatchVictoryStarLootScript::Populate(int index, std::optional<RewardEntry> content,
                                              std::optional<ItemDataStrings> price) {
    lootIndex = index;
    reward = std::move(content);
    unlockCurrency = std::move(price);
    if (lootIndex == goldIndex) box->SetSprite(unopenedImageGoldSprite);
    box->GetObject().SetActive(reward || unlockCurrency);
}

void PostMatchVictoryStarLootScript::ShowWonStar(bool isHurried) {
    star->SetActive(true);
    ShowWonStarTween->Play();
    // Index 1 plays at 1.26. The remainder keeps the lookup in range, so an index of 3 would start
    // again at the first pitch.
    if (!isHurried) PlaySoundEffect(starSound, starPitches[lootIndex % starPitches.size()]);
    StartRoutine(OpenBox(isHurried ? 0 : openDelay));
}

void PostMatchVictoryStarLootScript::ShowLostStar(bool isHurried) {
    // A reward that is present despite the lost star opens the box. isLocked stays false, so no
    // unlock button follows.
    if (reward) {
        StartRoutine(OpenBox(isHurried ? 0 : openDelay));
        return;
    }
    // Leaving here before isLocked is set keeps a rule that the unlock code relies on: a locked
    // box has a price, so unlockCurrency can be read without a test.
    if (!unlockCurrency) return;
    isLocked = true;
    lock->SetActive(true);
    ShowLostStarTween->Play();
}

void PostMatchVictoryStarLootScript::ShowUnlockButtonIfLocked() {
    if (!isLocked) return;
    unlockButton->SetPrice(unlockCurrency->CurrencyID, unlockCurrency->CurrencyAmount, CanPay(*unlockCurrency));
    unlockButton->GetObject().SetActive(true);
    ShowUnlockButtonTween->Play();
}

Routine PostMatchVictoryStarLootScript::OpenBox(float delay) {
    if (delay > 0) co_await Seconds(delay);
    box->SetSprite(lootIndex == goldIndex ? openedImageGoldSprite : openedImageSprite);
    // The box is drawn open even when there is nothing in it; only the shine, tile and tween are
    // left out.
    if (!reward || !reward->HasItem()) co_return;
    shine->SetActive(true);
    rewardTile->GetObject().SetActive(true);
    rewardTile->Populate(reward->GetKept(), ItemNumberOrientation::Below);
    ShowOpenBoxTween->Play();
    // A delay of 0 also means hurried: the reward is shown, but without the effect and the sound.
    if (delay == 0) co_return;
    Effect::Spawn("power-born", GetObject(), box->GetTransform().GetPosition());
    PlaySoundEffect(openSound);
}

void PostMatchVictoryStarLootScript::OnClickUnlockButton() {
    const UpsellJob price{.currencyId = unlockCurrency->CurrencyID,
                          .amountCost = unlockCurrency->CurrencyAmount,
                          .actionText = "!!OPEN_LOOTBOX_PURPOSE_DESC"};
    price.Start(Completion(this, [this](Outcome outcome) {
        // Several clicks can start several upsells, and each may end in Done. The lock and the
        // running routine are checked so that only one request is under way and an opened box is
        // not paid for again.
        if (outcome == Outcome::Done && isLocked && !paying.IsActive()) paying = StartRoutine(PayToOpen());
    }));
}

Routine PostMatchVictoryStarLootScript::PayToOpen() {
    const auto op = MakeOp(OpenLockedLootBoxRequest{lootIndex, GRResourceData::GetTotalTalentOfWrestlersOnTeam(false)});
    co_await op->SendAndBlock();
    // After a failure the box stays locked and its button stays visible, so the player can try
    // again.
    if (!op->succeeded) co_return;
    const std::vector<RewardEntry> rewards = RewardRecords::ReadAll(op->reply.rewards);
    // A locked box had no reward of its own, so if the reply brings none either, OpenBox only
    // changes the sprite.
    if (!rewards.empty()) reward = rewards.front();
    isLocked = false;
    lock->SetActive(false);
    unlockButton->GetObject().SetActive(false);
    // Waiting for the box here keeps `paying` active until it has opened.
    co_await OpenBox(openDelay);
}
