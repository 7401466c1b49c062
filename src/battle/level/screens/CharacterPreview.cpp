#include "battle/level/screens/CharacterPreview.h"

#include "battle/level/rules/tables/PowerData.h"
#include "battle/level/screens/LevelScreens.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolderDW.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/RecipeData.h"
#include "roster/tiles/Portraits.h"
#include "store/tables/OffersData.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(CharacterPreview);

void CharacterPreview::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stage, nobodyRoot, nameRoot, abilityRoot, boostsRoot, advertRoot, lockedRoot, characterName,
           characterNameLockedIcon, showTween, abilityIcon, abilityMatchIcon, abilityNameText, abilityDescriptionText,
           abilityMatchText, unlockTips, lockedCharacterItemRoot, purchaseBtn, tryBeforeYouBuyBtn);
}

void CharacterPreview::Show(const CharacterSlots::Slot* slot, bool allowsTrial, std::span<const GemType> colors) {
    const PosterData* poster = slot ? slot->FindPoster() : nullptr;
    const WrestlerPtr owned = poster ? slot->FindOwned() : nullptr;
    nobodyRoot->SetActive(!poster);
    nameRoot->SetActive(poster);
    abilityRoot->SetActive(poster);
    boostsRoot->SetActive(owned != nullptr);
    advertRoot->SetActive(owned != nullptr);
    lockedRoot->SetActive(poster && !owned);
    lockedCharacterItemRoot->DestroyChildren();

    CharacterLoader& figure = *stage->GetComponentInChildren<CharacterLoader>();
    if (!poster) return figure.Clear();
    owned ? figure.Load(*owned) : figure.LoadWrestler(slot->form->ID);
    characterName->SetText(QelLocalization::Get(poster->Name));
    characterNameLockedIcon->SetActive(!owned);
    const WrestlerData& form = owned ? *owned->Form : *slot->form;
    SetPower(PowerDataManager::Instance().GetData(form.PowerID, AllowNull), LevelScreens::CanCharge(form, colors));
    if (!owned) ShowWayToUnlock(*slot, allowsTrial);
    showTween->Play();
}

void CharacterPreview::SetPower(const PowerData* power, bool canCharge) {
    abilityRoot->SetActive(power);
    if (!power) return;
    ShowPortrait(abilityIcon, power->Icon);
    abilityNameText->SetText(QelLocalization::Get(power->Name));
    abilityDescriptionText->SetText(
        QelLocalization::Get(canCharge ? power->Description : "!!PREBATTLE_POWER_CANNOT_CHARGE"));
    abilityMatchIcon->SetEffect(canCharge ? PictureEffect::None : PictureEffect::Grey);
    abilityMatchIcon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(power->ChargeGemType));
    abilityMatchText->SetText(std::to_string(power->Cost));
}

void CharacterPreview::ShowWayToUnlock(const CharacterSlots::Slot& slot, bool allowsTrial) {
    purchaseBtn->SetActive(slot.offer != nullptr);
    tryBeforeYouBuyBtn->SetActive(slot.offer && allowsTrial && !slot.offer->TryBeforeYouBuyUsedDate);
    unlockTips->GetObject().SetActive(!slot.offer);
    if (slot.offer) return;
    unlockTips->SetText(QelLocalization::Get(slot.FindPoster()->LockedTip));
    ShowShards(*slot.FindPoster());
}

void CharacterPreview::ShowShards(const PosterData& poster) {
    const std::string shardId = poster.ConvertToShardId();
    const int needed = RecipeDataManager::Instance().GetRecipeFromCurrency(shardId).shardCount;
    if (needed == 0) return;
    CharacterRewardItem::CreateCharacterRewardItemTile(lockedCharacterItemRoot,
                                                       CharacterRewardItem::CreatedStatus::Repopulated)
        ->Populate({.ID = shardId,
                    .Name = poster.Name,
                    .Portrait_ODLPath = poster.PortraitTexture,
                    .ShardsNeeded = needed,
                    .ShardsOwned = GRResourceData::Current().GetCurrencyAmount(shardId)});
}
