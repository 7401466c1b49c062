#include "loot/tiles/RewardList.h"

#include "battle/board/tables/LevelData.h"
#include "battle/board/tables/SpawnItemsData.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/ItemIcons.h"
#include "inventory/tiles/ItemInfo.h"
#include "loot/rules/ShardUnlocks.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Returns the rarity of the poster that the reward's shards complete, or 0.
int GetShardRarity(const RewardEntry& reward) {
    const PosterData* poster = ShardUnlocks::FindPoster(reward.GetItemID());
    return poster ? poster->Rarity : 0;
}

void FillSample(RewardListItem& item) {
    item.Set(RewardEntry("Shard_owl", 10));
    item.SetCheck(true);
}

}  // namespace

SCREEN("reward_list_item", RewardListItem, FillSample);
COMPONENT(RewardList);
COMPONENT(LevelDropRewardList);

void RewardListItem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, rewardIcon, rewardCount, rewardNote, rarityStars, checkIcon, showTween, showCheckMarkTween);
    ACTIONS(f, OnClick);
}

void RewardListItem::Set(const RewardEntry& newReward) {
    reward = newReward;
    const InventoryItem& item = reward.ItemRewarded;
    const bool isCounted = item.Currency || item.Boost;
    rewardCount->SetText(isCounted ? ItemInfo::FormatCount(reward) : "");
    rewardCount->GetObject().SetActive(isCounted);
    ShowNote(ItemInfo::GetNote(reward));
    const int rarity = GetShardRarity(reward);
    rarityStars->SetStars(rarity);
    rarityStars->GetObject().SetActive(rarity > 0);
    checkIcon->SetActive(false);
    ItemIcons::LoadTileIcon(rewardIcon, reward);
    showTween->Play();
}

void RewardListItem::ShowNote(const std::string& note) {
    rewardNote->SetText(note);
    SceneObject& place = rewardNote->GetObject();
    if (place.IsActiveSelf() == !note.empty()) return;
    place.SetActive(!note.empty());
    const float width = place.GetRect().GetSize().x;
    GetRect().SetSizeDelta(GetRect().GetSizeDelta() + Vec2(note.empty() ? -width : width, 0));
}

void RewardListItem::SetCheck(bool isChecked) {
    checkIcon->SetActive(isChecked);
    if (isChecked) showCheckMarkTween->Play();
}

void RewardListItem::OnClick() {
    if (reward.HasItem()) ItemInfo::ShowTip(reward, GetObject());
}

void RewardList::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, shrinks, alignment);
}

Ref<RewardListItem> RewardList::Add(const RewardEntry& reward) {
    RewardListItem& prototype = UITemplates::RequireTemplateComponent<RewardListItem>("reward_list_item");
    items.push_back(Instantiate(prototype, GetObject()));
    items.back()->Set(reward);
    constexpr float gap = 8;
    if (shrinks) PackCards(GetObject(), gap, alignment);
    return items.back();
}

void RewardList::Clear() {
    for (const Ref<RewardListItem> item : std::exchange(items, {})) {
        if (item) Destroy(item->GetObject());
    }
}

void LevelDropRewardList::Describe(Fields& f) {
    RewardList::Describe(f);
    FIELDS(f, hideOnEmpty);
}

void LevelDropRewardList::Refresh(const LevelData& level, std::span<const int> collected) {
    Clear();
    GetObject().SetActive(!hideOnEmpty || !collected.empty());
    for (const int index : collected) {
        if (const auto* item = SpawnItemsData::GetSpawnItemAtIndex(level.LevelSpawnItems, index)) Add(item->reward);
    }
}
