#include "loot/tiles/RewardTileScript.h"

#include "engine/ornaments/Bar.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "profile/account/GRPlayerData.h"
#include "profile/tables/CurrencyData.h"
#include "roster/tiles/TileButton.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// An empty text switches the label off.
void ShowText(Label& label, std::string text) {
    label.GetObject().SetActive(!text.empty());
    label.SetText(std::move(text));
}

void FillSample(RewardTileScript& tile) {
    tile.TileMode = RewardTileMode::LootGemCounter;
    tile.MaxLootGemCount = 12;
    tile.Populate(RewardEntry(CurrencyIds::QuestGachaToken, 1));
    tile.RewardAdded = 7;
    tile.UpdateFillBar();
    tile.SetMilestoneTicks({3, 6, 10});
}

void FillTokenSample(AwardTokenTile& tile) {
    tile.Populate(RewardEntry(CurrencyIds::HardCurrency, 25));
    tile.SetCollected(true);
}

void FillDropSample(SimRewardTileScript& tile) {
    ItemTileScript::CreateItemTile(tile.rewardAttachNode)
        ->Populate(RewardEntry("Shard_owl", 3), ItemNumberOrientation::Overlapping);
    tile.revealTween->Play();
}

}  // namespace

SCREEN("reward_line_tile", RewardTileScript, FillSample);
SCREEN("reward_token_tile", AwardTokenTile, FillTokenSample);
SCREEN("reward_drop_tile", SimRewardTileScript, FillDropSample);

void RewardTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, item, itemName, amount, tpAmount, rank, fillBar, barText, milestones);
    ACTIONS(f, OnClickButton);
}

void RewardTileScript::Populate(const RewardEntry& entry, bool showWrestlerTPConversion) {
    reward = entry;
    RewardAdded = 0;
    OnTap = {};
    SetButtonInteractive(entry.HasItem());
    item->Populate(entry, ItemNumberOrientation::None, {.suppressInfo = true});
    itemName->SetText(entry.GetItemName());
    const PosterData* poster = entry.ItemRewarded.Poster;
    const bool showsDupeValue = showWrestlerTPConversion && poster && poster->DupeValue > 0;
    ShowText(*tpAmount, showsDupeValue ? fmt::format("+{}", poster->DupeValue) : "");
    for (const Ref<Label> milestone : milestones) milestone->GetObject().GetParent()->SetActive(false);
    UpdateFillBar();
}

void RewardTileScript::UpdateFillBar() {
    fillBar->GetObject().SetActive(false);
    rank->GetObject().GetParent()->SetActive(false);
    if (TileMode == RewardTileMode::Currency && reward.GetItemID() == CurrencyIds::PlayerRankXP) return ShowRank();
    if (TileMode == RewardTileMode::LootGemCounter) {
        SetAmountText("");
        return ShowBar(static_cast<float>(RewardAdded) / static_cast<float>(std::max(MaxLootGemCount, 1)),
                       fmt::format("{} / {}", RewardAdded, MaxLootGemCount));
    }
    const bool omitsSingle = TileMode == RewardTileMode::Currency || TileMode == RewardTileMode::PrepDisplay;
    const bool isShown = reward.HasItem() && !(omitsSingle && reward.Amount <= 1);
    SetAmountText(isShown ? ItemInfo::FormatAmount(reward.Amount) : "");
}

void RewardTileScript::ShowRank() {
    const XPLevelData level = mLevelData ? *mLevelData : GRPlayerData::Current().RankXpLevelData();
    rank->GetObject().GetParent()->SetActive(true);
    rank->SetText(std::to_string(level.mCurrentLevel));
    SetAmountText(fmt::format("+{}", RewardAdded));
    ShowBar(level.mPercentThroughCurrentLevel,
            fmt::format("{} / {}", level.mXPEarnedWithinCurrentLevel, level.mTotalXPInCurrentLevel));
}

void RewardTileScript::ShowBar(float fill, std::string text) {
    fillBar->GetObject().SetActive(true);
    fillBar->SetFillAmount(std::min(fill, 1.0f));
    barText->SetText(std::move(text));
}

void RewardTileScript::SetMilestoneTicks(const std::array<int, 3>& required) {
    if (MaxLootGemCount < 1) return;
    for (size_t i = 0; i < milestones.size(); ++i) {
        const Ref<SceneObject> tick = milestones[i]->GetObject().GetParent();
        const Vec2 anchor(std::min(static_cast<float>(required[i]) / static_cast<float>(MaxLootGemCount), 1.0f), 0);
        tick->SetActive(true);
        tick->GetRect().SetAnchors(anchor, anchor);
        milestones[i]->SetText(std::to_string(required[i]));
    }
}

void RewardTileScript::SetAmountText(std::string text) {
    ShowText(*amount, std::move(text));
}

void RewardTileScript::SetButtonInteractive(bool isInteractive) {
    SetTappable(*this, isInteractive);
}

void RewardTileScript::OnClickButton() {
    if (OnTap) return OnTap(reward);
    const PosterData* poster = reward.ItemRewarded.Poster;
    if (!poster || !poster->WrestlerToRecruit) return ItemInfo::Show(reward, GetObject());
    UIManager::Instance()->QueuePush("frontEnd_poster_detail",
                                     ScreenInfo().Add("poster", poster).Add("showCurrent", true));
}

void AwardTokenTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tileBackground, awardIcon, collectedIcon, amountText, collectTween);
}

void AwardTokenTile::Populate(const RewardEntry& reward) {
    ItemIcons::LoadTileIcon(awardIcon, reward);
    ShowText(*amountText, reward.Amount < 1 ? "" : "+ " + ItemInfo::FormatAmount(reward.Amount));
    SetTint(Color::White());
    SetCollected(false);
}

void AwardTokenTile::SetCollected(bool isCollected) {
    collectedIcon->SetActive(isCollected);
}

void AwardTokenTile::Collect() {
    SetCollected(true);
    collectTween->Play();
}

void AwardTokenTile::SetTint(Color color) {
    tileBackground->SetColor(color);
}

void SimRewardTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rewardAttachNode, revealTween);
}
