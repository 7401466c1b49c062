#include "store/tiles/OfferHero.h"

#include "battle/level/rules/tables/PowerData.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "resources/loading/ShowPicture.h"
#include "store/StoreOrder.h"
#include "store/tables/StoreData.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"

COMPONENT(OfferHero);
COMPONENT(OfferPowerSlot);

namespace {

const SkinVisualData* FindLook(const StoreOrder& order) {
    for (const RewardEntry& item : order.GetGoods()) {
        if (item.ItemRewarded.Skin) return item.ItemRewarded.Skin->SkinVisual;
        if (const PosterData* poster = OfferHero::FindPoster(item)) return poster->DefaultSkinData;
    }
    const std::string picture = order.GetPicture();
    const PosterData* shown =
        PosterDataManager::Instance().Find([&](const PosterData& poster) { return poster.PosterTexture == picture; });
    return shown ? shown->DefaultSkinData : nullptr;
}

const PowerData* FindPower(const StoreOrder& order) {
    for (const RewardEntry& item : order.GetGoods()) {
        const PosterData* poster = OfferHero::FindPoster(item);
        if (poster && poster->WrestlerToRecruit)
            return PowerDataManager::Instance().GetData(poster->WrestlerToRecruit->PowerID, AllowNull);
    }
    return nullptr;
}

}  // namespace

const PosterData* OfferHero::FindPoster(const RewardEntry& item) {
    return CharacterRewardItem::CharacterData{item.GetItemID()}.FindPoster();
}

void OfferHero::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, figure, picture);
}

void OfferHero::Show(const StoreOrder& order) {
    const SkinVisualData* look = FindLook(order);
    figure->GetObject().SetActive(look);
    picture->GetObject().SetActive(!look);
    if (look) return figure->LoadLook(look);
    ShowPicture(order.GetPicture(), picture, {.fadeInTime = 0.1f});
}

void OfferHero::Cheer() {
    if (figure->GetModel()) figure->SetTrigger("Cheer");
}

void OfferPowerSlot::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, title, description);
}

void OfferPowerSlot::Show(const StoreOrder& order) {
    const PowerData* power = FindPower(order);
    GetObject().SetActive(power);
    if (!power) return;
    ShowPicture(power->Icon, icon);
    title->SetText(QelLocalization::Get(power->Name));
    description->SetText(QelLocalization::Get(power->Description));
}
