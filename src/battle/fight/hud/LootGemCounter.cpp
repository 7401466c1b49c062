/*
 * Turns two gem counts into a label, a glow and a row of trunks. The destroyed count drives the
 * label and the glow, while the count that has flown here fills the trunks and plays the check's
 * tween, so the trunks may lag behind the label. A number of earned rewards doubles as the index
 * of the tier to earn next, in the label's goal as in the choice of a gem's target.
 */
#include "battle/fight/hud/LootGemCounter.h"

#include "battle/fight/rules/LootTiers.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr int glowingTiers = 2;

void FillSample(LootGemCounter& counter) {
    const int almostAll = LootTiers::GetRequiredLootGemCount(LootTiers::count - 1) - 2;
    counter.Show(almostAll, almostAll);
}

}  // namespace

COMPONENT(LootGemIcon);
SCREEN("battle_loot_counter", LootGemCounter, FillSample);

void LootGemIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, lootGemFill, check, checkTween);
}

void LootGemIcon::Show(float progress) {
    lootGemFill->SetFillAmount(progress);
    const bool isEarned = progress >= 1;
    // The check's own active state remembers what was shown last, so the tween plays on reaching 1
    // and not on each later call.
    if (check->IsActiveSelf() == isEarned) return;
    check->SetActive(isEarned);
    if (isEarned) checkTween->Play();
}

void LootGemCounter::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, lootGemIcons, counterLabel, countGlow, tooltipConfig);
    ACTIONS(f, OnTapLoot);
}

void LootGemCounter::Show(int lootGemCount, int displayedLootGemCount) {
    const int earned = LootTiers::GetEarnedLootCountForNumDestroyedLootGems(lootGemCount);
    // Tiers count from 0: with one reward earned, tier 1 sets the goal.
    const int next = LootTiers::GetRequiredLootGemCount(earned);
    counterLabel->SetText(lootGemCount < next ? fmt::format("{}/{}", lootGemCount, next)
                                              : QelLocalization::Get("!!MAX"));
    countGlow->SetActive(earned >= glowingTiers);
    for (int tier = 0; tier < std::ssize(lootGemIcons); ++tier) {
        lootGemIcons[tier]->Show(LootTiers::GetProgress(tier, displayedLootGemCount));
    }
}

Ref<LootGemIcon> LootGemCounter::GetNextLootGemTarget(int lootGemCount) const {
    const int earned = LootTiers::GetEarnedLootCountForNumDestroyedLootGems(lootGemCount);
    return earned < std::ssize(lootGemIcons) ? lootGemIcons[earned] : nullptr;
}

void LootGemCounter::OnTapLoot() {
    UIToolTipController::Config config = tooltipConfig;
    UIToolTipController::Instance()->Show(GetObject(), config, QelLocalization::Get("!!BATTLE_LOOT_TIP"));
}
