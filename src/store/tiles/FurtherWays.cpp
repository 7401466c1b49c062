#include "store/tiles/FurtherWays.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "services/platform/IAdverts.h"
#include "services/platform/IOfferWall.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr char placement[] = "Store";

/// A bag for a currency. Its own popup sells it.
class StoreGrabBagTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, title, picture, stockText, buyButton);
        ACTIONS(f, OnClickBag);
    }

    void SetupGrabBag(const GrabBag& offer) {
        bag = offer.Data;
        GetObject().SetName(bag->ID);
        title->SetText(QelLocalization::Get(bag->DisplayName));
        ShowPicture(bag->BagTextureStore, picture);
        stockText->SetText(FillText("{0}/{1}", {offer.Stock, bag->Stock}));
        const bool canPay = GRResourceData::Current().GetCurrencyAmount(bag->Currency->ID) >= bag->Cost;
        buyButton->SetPrice(bag->Currency->ID, bag->Cost, canPay);
    }

private:
    void OnClickBag() { GrabBagPopup::ShowOffer(*bag); }

    Ref<Label> title;
    Ref<Image> picture;
    Ref<Label> stockText;
    Ref<PricePlate> buyButton;
    const GrabBagData* bag = nullptr;
};

enum class Advert { Video, OfferWall };

/// Leads to an advert that pays. Its plate is grey until that has been loaded.
class StoreAdTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, title, picture, openButton);
        ACTIONS(f, TileClicked);
    }

    void Setup(Advert shownAdvert) {
        isVideo = shownAdvert == Advert::Video;
        title->SetTemplateText(isVideo ? "!!STORE_AD_VIDEO" : "!!STORE_AD_WALL");
        picture->SetSprite(Sprite::Load(isVideo ? "UI/SidebarLinks/Video_Button" : "UI/SidebarLinks/Event_Button"));
        isVideo ? Neighbour<IAdverts>().LoadRewardedVideo(placement) : Neighbour<IOfferWall>().LoadOfferWall();
    }

    void OnFrame() override { openButton->SetInteractable(IsAvailable()); }

private:
    bool IsAvailable() const {
        return isVideo ? Neighbour<IAdverts>().IsRewardedVideoAvailable(placement)
                       : Neighbour<IOfferWall>().IsOfferWallAvailable();
    }

    void TileClicked() {
        if (!IsAvailable()) return Screens::Refuse("!!STORE_AD_NONE");
        isVideo ? Neighbour<IAdverts>().ShowRewardedVideo(placement) : Neighbour<IOfferWall>().ShowOfferWall(placement);
    }

    Ref<Label> title;
    Ref<Image> picture;
    Ref<Button> openButton;
    bool isVideo = false;
};

void FillBagSample(StoreGrabBagTile& tile) {
    MakeSamplePlayer();
    tile.SetupGrabBag(GrabBag(GrabBagDataManager::Instance().GetData("FanBag"), false));
}

void FillAdSample(StoreAdTile& tile) {
    tile.Setup(Advert::OfferWall);
}

}  // namespace

SCREEN("store_bag_tile", StoreGrabBagTile, FillBagSample);
SCREEN("store_ad_tile", StoreAdTile, FillAdSample);

void FurtherWays::AddGrabBags(TileList& list) {
    std::vector<GrabBag> bags;
    for (const auto& [id, bag] : GrabBagManager::Instance()->purchaseableGrabBags) {
        if (!bag.useToken && bag.Data->ShowInStore && bag.Sale.IsOpen()) bags.push_back(bag);
    }
    list.Add<StoreGrabBagTile>(bags, &StoreGrabBagTile::SetupGrabBag, {"!!STORE_SHELF_BAGS", 3});
}

void FurtherWays::AddAdverts(TileList& list) {
    std::vector<Advert> adverts;
    if (HasNeighbour<IAdverts>()) adverts.push_back(Advert::Video);
    if (HasNeighbour<IOfferWall>()) adverts.push_back(Advert::OfferWall);
    list.Add<StoreAdTile>(adverts, &StoreAdTile::Setup, {"!!STORE_SHELF_FREE", 3});
}
