#include "store/tiles/StoreTiles.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "engine/base/WhenDone.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/tiles/CharacterRewardItem.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/RecipeData.h"
#include "resources/loading/ShowPicture.h"
#include "store/Checkout.h"
#include "store/SampleStore.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersDataManager.h"
#include "store/offers/OffersManager.h"
#include "store/tables/CashContractData.h"
#include "store/tables/StoreData.h"
#include "store/tiles/OfferHero.h"
#include "store/tiles/SaleLabels.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

using SaleLabels::ShowOnParent;

/// A card lists no more goods than this. Its dialog has them all.
constexpr size_t goodsOnCard = 3;

/// What the package that this one replaces would give, if that is less; otherwise 0.
int GetAmountBeforeSale(const StoreOrder& order) {
    const StoreData* replaced = StoreDataManager::Instance().GetData(order.package->ReplacePackageID, AllowNull);
    return !order.offer && replaced && replaced->CurrencyCountTo < order.amount ? replaced->CurrencyCountTo : 0;
}

std::string DescribePromotion(const StoreOrder& order) {
    if (order.offer && !order.offer->StoreItemPromotion.empty()) return order.offer->StoreItemPromotion;
    // The dialog of a conversion says its text.
    if (!order.offer && order.IsForMoney() && !order.package->UpsellText.empty()) return order.package->UpsellText;
    if (const int before = GetAmountBeforeSale(order)) return FillText("!!STORE_SALE_FREE", {order.amount - before});
    const int percent = static_cast<int>(std::lround(order.package->ConversionBonusPercent));
    return percent > 0 ? FillText("!!PERCENT_BONUS", {percent}) : "";
}

std::string WriteShortAmount(const RewardEntry& item) {
    return item.ItemRewarded.Boost ? ItemInfo::FormatCount(item)
                                   : EngineUtils::FormatTruncateLargeNum(item.GetItemCount());
}

std::string DescribeGoods(const std::vector<RewardEntry>& goods) {
    if (goods.size() == 1) {
        const CashContractData* contract = CashContractDataManager::Instance().GetFromCurrencyId(goods[0].GetItemID());
        if (contract) return FillText("!!CONTRACT_TOTAL", {contract->NumDrops()});
        return goods[0].ItemRewarded.Boost ? ItemInfo::FormatCount(goods[0])
                                           : FillText("{0}", {goods[0].GetItemCount()});
    }
    std::string text = "<size=75%>";
    for (size_t i = 0; i < std::min(goods.size(), goodsOnCard); ++i)
        text +=
            fmt::format("{}<sprite=\"{}\">{}", i == 0 ? "" : " ", goods[i].GetIconPath(), WriteShortAmount(goods[i]));
    if (goods.size() > goodsOnCard) text += fmt::format(" +{}", goods.size() - goodsOnCard);
    return text + "</size>";
}

const PosterData* FindPicturedPoster(const StoreOrder& order) {
    const std::string picture = order.GetPicture();
    return PosterDataManager::Instance().Find([&](const PosterData& row) { return row.PosterTexture == picture; });
}

bool IsOwned(const StoreOrder& shards) {
    const PosterData* poster = OfferHero::FindPoster(shards.GetGoods().at(0));
    return poster && GRResourceData::Current().OwnsWrestlerOf(*poster);
}

void FillOfferSample(StoreOfferTile& tile) {
    SampleStore::Ensure();
    tile.Setup(StoreOrder::Of(OffersDataManager::Instance()->FindOffer("Storm")), 0);
}

void FillPackSample(StorePackTile& tile) {
    SampleStore::Ensure();
    tile.Setup(StoreOrder::Of(OffersDataManager::Instance()->FindOffer("Rookie")), 0);
}

void FillSeasonSample(StoreSeasonOfferTile& tile) {
    SampleStore::Ensure();
    tile.Setup(StoreOrder::Of(OffersManager::Instance()->seasonOffers.at(0)), 0);
}

}  // namespace

COMPONENT(SaleMarks);
SCREEN("store_offer_tile", StoreOfferTile, FillOfferSample);
SCREEN("store_pack_tile", StorePackTile, FillPackSample);
SCREEN("store_season_tile", StoreSeasonOfferTile, FillSeasonSample);

void StoreTile::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, title, buyButton, newBadge);
    ACTIONS(f, OnBuyButtonClicked, OnInfoButtonClick);
}

void StoreTile::Setup(const StoreOrder& newOrder, int index, const StoreSeller& newSeller) {
    order = newOrder;
    itemIndex = index;
    seller = newSeller;
    GetObject().SetName(order.offer ? order.offer->ID : order.package->ID);
    title->SetText(order.GetName());
    newBadge->SetActive(order.offer && order.offer->NewOffer && FindObstacle().empty());
    order.ShowPrice(*buyButton);
    Populate();
}

// The platform's store asks before it takes money. Nothing would ask before diamonds are spent, and a contract has
// terms to read.
void StoreTile::OnBuyButtonClicked() {
    Sell(order.IsForMoney() && !(order.offer && order.offer->OfferType == OfferTypeEnum::CashContract));
}

void StoreTile::OnInfoButtonClick() {
    Sell(false);
}

void StoreTile::Sell(bool directBuy) {
    if (order.offer) OffersDataManager::Instance()->OfferInteracted(*order.offer);
    newBadge->SetActive(false);
    if (const std::string obstacle = FindObstacle(); !obstacle.empty()) return Screens::Refuse(obstacle);

    const Completion bought = WhenDone(seller.onBought);
    const PurchaseOrigin origin{seller.context, itemIndex, GetObject()};
    directBuy ? Checkout::Buy(order, bought, origin) : StoreConfirmModals::Show(order, bought, origin);
}

void SaleMarks::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, promotion, originalPrice, stockText, timer, sharesPlace);
}

void SaleMarks::Show(const StoreOrder& order) {
    ShowOnParent(*promotion, DescribePromotion(order));
    ShowOnParent(*originalPrice, order.GetOriginalPriceText());

    const bool showsTimer = SaleLabels::ShowCountdown(*timer, SaleLabels::FindEnd(order));
    const bool hasOtherMark = showsTimer || !promotion->GetText().empty();
    ShowOnParent(*stockText, hasOtherMark && sharesPlace ? "" : order.DescribeStock());
}

void StoreOfferTile::Describe(Fields& f) {
    StoreTile::Describe(f);
    FIELDS(f, backdrop, backdrops, hero, goods, amounts, tagline, marks);
}

// A wrestler or a skin alone is shown by the hero, which leaves the room of the goods to the tagline.
void StoreOfferTile::Populate() {
    backdrop->SetSprite(backdrops.at(itemIndex % backdrops.size()));
    hero->Show(order);
    marks->Show(order);

    std::vector<RewardEntry> items = order.GetGoods();
    if (items.size() == 1 && !items[0].ItemRewarded.Currency) items.clear();
    ShowOnParent(*tagline, items.empty() ? order.offer->StoreItemTagline : "");
    // The last place stands for all goods that have none of their own.
    const size_t shown = items.size() > goods.size() ? goods.size() - 1 : items.size();
    for (size_t i = 0; i < goods.size(); ++i) {
        goods[i]->GetObject().GetParent()->SetActive(i < items.size());
        if (i < shown) {
            goods[i]->noRedirect = true;
            goods[i]->Populate(items[i], ItemNumberOrientation::None);
            amounts[i]->SetText(WriteShortAmount(items[i]));
        } else if (i < items.size()) {
            const Callback<Ref<SceneObject>> listAll(this, [this](Ref<SceneObject>) { OnInfoButtonClick(); });
            goods[i]->Populate(RewardEntry(), ItemNumberOrientation::None,
                               {.spriteOverride = Sprite::Load("icons/loot"), .onClick = listAll});
            amounts[i]->SetText(fmt::format("+{}", items.size() - shown));
        }
    }
}

void StorePackTile::Describe(Fields& f) {
    StoreTile::Describe(f);
    FIELDS(f, picture, portraitFrame, amount, marks);
}

// A card is too small for a wrestler at full length, and shows his portrait.
void StorePackTile::Populate() {
    const PosterData* poster = FindPicturedPoster(order);
    portraitFrame->SetActive(poster != nullptr);
    ShowPicture(poster ? poster->PortraitTexture : order.GetPicture(), picture);
    amount->SetText(DescribeGoods(order.GetGoods()));
    marks->Show(order);
}

void StoreSeasonOfferTile::Describe(Fields& f) {
    StoreTile::Describe(f);
    FIELDS(f, characterTile, amount, stockText);
}

void StoreSeasonOfferTile::Populate() {
    const RewardEntry shards = order.GetGoods().at(0);
    const std::string shardId = shards.GetItemID();
    const int needed = RecipeDataManager::Instance().GetRecipeFromCurrency(shardId).shardCount;
    isDisabled = false;
    characterTile->createdStatus = CharacterRewardItem::CreatedStatus::Store;
    characterTile->overrideCharacterData = CharacterRewardItem::CharacterData{
        .ID = shardId,
        .ShardsNeeded = needed,
        .ShardsOwned = IsOwned(order) ? needed : GRResourceData::Current().GetCurrencyAmount(shardId),
        .DeferProcessing = true};
    characterTile->Populate(shards);
    amount->SetText(FillText("+{0}", {shards.Amount}));
    UpdateTileState();
}

void StoreSeasonOfferTile::DisableTile() {
    isDisabled = true;
    UpdateTileState();
}

std::string StoreSeasonOfferTile::FindObstacle() const {
    if (isDisabled) return "!!REFRESHING";
    if (IsOwned(order)) return "!!SEASON_STORE_OWNED";
    return order.offer->stock < 1 ? "!!SEASON_STORE_SOLD_OUT" : "";
}

void StoreSeasonOfferTile::UpdateTileState() {
    const std::string obstacle = FindObstacle();
    buyButton->GetComponent<Button>()->SetInteractable(obstacle.empty());
    if (!obstacle.empty()) buyButton->SetPriceText(obstacle);
    ShowOnParent(*stockText, obstacle.empty() ? order.DescribeStock() : "");
}
