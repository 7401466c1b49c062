#include "store/tiles/FurtherWays.h"

#include "core/gates/FeatureSwitches.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "loot/bags/GrabBagManager.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "profile/SamplePlayer.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "services/platform/IAdverts.h"
#include "store/tiles/SaleLabels.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

/// A bag for a currency. Its own popup sells it.
class StoreGrabBagTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, title, ground, picture, description, stockText, timer, buyButton);
        ACTIONS(f, OnClickBag);
    }

    void SetupGrabBag(const GrabBag& offer) {
        bag = offer.Data;
        GetObject().SetName(bag->ID);
        title->SetText(QelLocalization::Get(bag->DisplayName));
        description->SetText(QelLocalization::Get(bag->DescriptionStore));
        ShowPicture(bag->BackgroundTexture, ground);
        ShowPicture(bag->BagTextureStore, picture);
        stockText->SetText(GrabBagPopup::DescribeStock(offer));
        SaleLabels::ShowCountdown(*timer, offer.Sale.end);
        GrabBagPopup::ShowPrice(*bag, *buyButton);
    }

private:
    void OnClickBag() { GrabBagPopup::ShowOffer(*bag); }

    Ref<Image> ground, picture;
    Ref<Label> title, description, stockText;
    Ref<Countdown> timer;
    Ref<PricePlate> buyButton;
    const GrabBagData* bag = nullptr;
};

/// Offers a rewarded video. Its plate is grey until one has been loaded.
class StoreAdTile : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, title, picture, openButton);
        ACTIONS(f, TileClicked);
    }

    void Setup(std::string newPlacement) {
        placement = std::move(newPlacement);
        title->SetTemplateText("!!STORE_AD_VIDEO");
        picture->SetSprite(Sprite::Load("UI/SidebarLinks/Video_Button"));
    }

    void OnEnable() override { StartRoutine(KeepVideoLoaded()); }

    void OnFrame() override {
        const int wait = GRPlayerData::Current().Adverts.GetAdvertAvailableRewardTime(placement);
        openButton->SetInteractable(IsAvailable() && wait <= 0);
    }

private:
    Routine KeepVideoLoaded() {
        constexpr float secondsBetweenTries = 5;
        // The placement is set after the tile has been switched on.
        co_await NextFrame();
        while (true) {
            Neighbour<IAdverts>().LoadRewardedVideo(placement);
            co_await RealSeconds(secondsBetweenTries);
        }
    }

    bool IsAvailable() const { return Neighbour<IAdverts>().IsRewardedVideoAvailable(placement); }

    void TileClicked() {
        IsAvailable() ? Neighbour<IAdverts>().ShowRewardedVideo(placement) : Screens::Refuse("!!STORE_AD_NONE");
    }

    Ref<Label> title;
    Ref<Image> picture;
    Ref<Button> openButton;
    std::string placement;
};

void FillBagSample(StoreGrabBagTile& tile) {
    MakeSamplePlayer();
    GrabBag bag(GrabBagDataManager::Instance().GetData("FanBag"), false);
    bag.Sale.end = QZUtils::ServerTimeUtc() + std::chrono::hours(53);
    tile.SetupGrabBag(bag);
}

void FillAdSample(StoreAdTile& tile) {
    MakeSamplePlayer();
    tile.Setup("Store");
}

}  // namespace

SCREEN("store_bag_tile", StoreGrabBagTile, FillBagSample);
SCREEN("store_ad_tile", StoreAdTile, FillAdSample);

// Bags that have run out stay until they are restocked; a tap asks the server first.
void FurtherWays::AddGrabBags(TileList& list) {
    std::vector<GrabBag> bags;
    for (const auto& [id, bag] : GrabBagManager::Instance()->purchaseableGrabBags) {
        if (!bag.useToken && bag.Data->ShowInStore) bags.push_back(bag);
    }
    list.Add<StoreGrabBagTile>(bags, &StoreGrabBagTile::SetupGrabBag, {"!!STORE_SHELF_BAGS", 2});
}

void FurtherWays::AddAdverts(TileList& list) {
    std::vector<std::string> placements;
    const bool isOffered = GRPlayerData::Current().Adverts.IsAdPlacementActiveOrOnCooldown("Store");
    if (FeatureSwitches::AdVideo_Active() && isOffered) placements.push_back("Store");
    list.Add<StoreAdTile>(placements, &StoreAdTile::Setup, {"!!STORE_SHELF_FREE", 3});
}
