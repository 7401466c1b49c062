#include "roster/screens/hub/HubHeader.h"

#include "core/text/QelLocalization.h"
#include "engine/ornaments/Bar.h"
#include "engine/ornaments/Stars.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Plate.h"
#include "icons/SharedSpritesHolder.h"
#include "loot/evolution/ActivatePromote.h"
#include "modes/pve/ItemFinder.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/RosterContext.h"
#include "roster/rules/ShardProgress.h"
#include "roster/screens/hub/EnhancePopup.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/cards/HealthInfoGroup.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/parts/CountUp.h"

COMPONENT(HubHeader);

namespace {

ShardProgress GetShards(const WrestlerItem& wrestler) {
    return ShardProgress(*wrestler.Form, wrestler.Owner());
}

}  // namespace

void HubHeader::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, wrestlerName, wrestlerTitle, rarityStars, talent, level, classIcon, className, health, skinBadge);
    FIELDS(f, ownedOnly, shardIcon, shardBar, shardCount, shardButton, maxRarityMark);
    ACTIONS(f, OnClickShardButton, OnClickShards, OnClickClass, OnClickSkin, OnClickPoster);
}

void HubHeader::Show(WrestlerPtr newWrestler) {
    const bool isSame = newWrestler == wrestler;
    wrestler = std::move(newWrestler);
    isSame ? talent->CountTo(wrestler->Talent()) : talent->Set(wrestler->Talent());
    isSame ? level->CountTo(wrestler->Level()) : level->Set(wrestler->Level());
    isSame ? health->Refresh() : health->Populate(wrestler);

    wrestlerName->SetText(wrestler->Form->Name());
    wrestlerTitle->SetText(wrestler->Form->SSGroup->Title);
    SetRarityStars(*rarityStars, wrestler->Form->Rarity);
    classIcon->SetSprite(SharedSpritesHolder::Instance()->GetClassIcon(wrestler->GetMainGemType()));
    className->SetText(WrestlerClass::GetClassName(wrestler->GetMainGemType()));
    for (const Ref<SceneObject> part : ownedOnly) part->SetActive(wrestler->IsPlayerOwned());
    ShowShards();
    ShowNewSkins();
}

void HubHeader::ShowShards() {
    const ShardProgress shards = GetShards(*wrestler);
    const bool canPromote = wrestler->CanPromote();
    shardBar->SetFillAmount(canPromote ? shards.GetFraction() : 1);
    shardCount->SetText(canPromote ? shards.GetText() : QelLocalization::GetFormattedNumber(shards.held));

    const CurrencyData* shard = wrestler->Form->ShardType;
    shardIcon->GetObject().GetParent()->SetActive(shard != nullptr);
    if (shard && shard != std::exchange(shownShard, shard)) ShowPicture(shard->IconTexture, shardIcon);

    maxRarityMark->SetActive(!canPromote);
    shardButton->SetActive(canPromote);
    Plate& plate = *shardButton->GetComponentInChildren<Plate>();
    plate.SetStyle(shards.IsComplete() ? "green" : "teal");
    plate.SetCaption(shards.IsComplete() ? "!!BUTTON_EVO" : "!!GEAR_SLOT_LABEL_FIND");
}

void HubHeader::ShowNewSkins() {
    const auto isNew = [](const std::string& skinId) {
        return NewSkinsStackManager::Instance()->GetStackType(skinId) == SkinStackType::New;
    };
    skinBadge->SetCount(static_cast<int>(std::ranges::count_if(wrestler->acquiredSkinIDs, isNew)));
}

void HubHeader::OnClickShardButton() {
    if (ActivatePromote::RefuseIfBooked(*wrestler)) return;
    if (GetShards(*wrestler).IsComplete()) {
        ActivatePromote::Show(ActivatePromoteMode::Promote, wrestler->Form->ID);
    } else {
        FindShards();
    }
}

void HubHeader::FindShards() {
    const CurrencyData* shard = wrestler->Form->ShardType;
    if (shard) ItemFinder::OpenFindPopup(shard->ID);
}

void HubHeader::OnClickShards() {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return;
    OpenEnhancePopup(wrestler,
                     wrestler->CanPromote() ? GetSSEnhanceInfoAtNextRarity(*wrestler) : std::vector<EnhanceInfo>());
}

void HubHeader::OnClickClass() {
    UIManager::Instance()->QueuePush("frontEnd_ss_class_info", ScreenInfo().Add("wrestler", wrestler));
}

void HubHeader::OnClickSkin() {
    UIManager::Instance()->QueuePush("frontEnd_roster_skin_select", ScreenInfo().Add("wrestler", wrestler));
}

void HubHeader::OnClickPoster() {
    ScreenInfo info = ScreenInfo().Add("wrestler", wrestler).Add("showDetails", true).Add("showCurrent", true);
    const std::string lootId = Neighbour<RosterContext>().GetLootIDForGetInLoot(wrestler->Form->SSGroupID);
    if (!lootId.empty()) info.Add("loot_id", lootId);
    UIManager::Instance()->QueuePush("frontEnd_poster_detail", info);
}
