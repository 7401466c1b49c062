// The wrestlers in the book of friends, and the choice of one of them as the player's own picture.

#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/base/WhenDone.h"
#include "engine/templates/Fields.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/GRPlayerData.h"
#include "social/factions/AllianceManager.h"
#include "social/factions/protocol/FactionRecords.h"
#include "store/SeasonStore.h"
#include "store/StoreConfirmModals.h"
#include "store/offers/OffersDataManager.h"
#include "store/rules/StoreTabs.h"
#include "story/compendium/CompendiumBadges.h"
#include "story/compendium/SampleCompendium.h"
#include "story/compendium/screens/FriendsItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// Shows those who can be chosen above the others. The title counts them.
void ShowFriends(TileList& list, std::string_view title, const std::vector<FriendInfo>& friends) {
    std::vector<FriendInfo> unlocked, locked;
    for (const FriendInfo& each : friends) (each.isUnlocked ? unlocked : locked).push_back(each);
    const std::string count = FillText("{0} {1}/{2}", {QelLocalization::Get(title), unlocked.size(), friends.size()});
    list.Show<FriendsItem>(std::move(unlocked), &FriendsItem::Show, {.title = count});
    list.Add<FriendsItem>(std::move(locked), &FriendsItem::Show, {.title = "!!FRIENDS_NOT_MET"});
}

/// Returns the offer that brings him, or else the one of his shards, or null.
OfferPtr FindOfferOf(const PosterData& poster) {
    const Ref<OffersDataManager> offers = OffersDataManager::Instance();
    if (const OfferPtr whole = offers->FindOfferOfPoster(poster.ID)) return whole;
    const std::string shard = poster.ConvertToShardId();
    for (const OfferPtr& offer : offers->GetActiveOffers()) {
        const bool isShown = IsOnShelf(*offer) && offer->OfferType != OfferTypeEnum::SeasonStore;
        if (isShown && (offer->ContainsItemID(poster.ID) || offer->ContainsItemID(shard))) return offer;
    }
    return SeasonStore::FindOfferOfShards(shard);
}

/// Everybody whom the player has met, and the shadows of those whom he has not.
class FriendsController : public UITabScreen {
public:
    void Describe(Fields& f) override {
        UITabScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickFriend);
    }

    void Populate(const ScreenInfo&) override {
        const std::vector<FriendInfo> friends = FriendInfo::CollectAll();
        ShowFriends(*list, "!!MY_FRIENDS", friends);
        std::vector<std::string> shownIds;
        for (const FriendInfo& each : friends) {
            if (each.isNew) shownIds.push_back(each.poster->ID);
        }
        CompendiumBadges::MarkFriendsSeen(shownIds);
    }

private:
    void OnClickFriend(Ref<FriendsItem> tile) {
        const FriendInfo& info = tile->GetInfo();
        tile->HideBadge();
        if (info.isUnlocked || info.shardAmount > 0) {
            UIManager::Instance()->QueuePush("frontEnd_compendium_friends_details",
                                             ScreenInfo()
                                                 .Add("posterData", info.poster)
                                                 .Add("shardMax", info.shardMax)
                                                 .Add("shardAmount", info.shardAmount));
        } else if (const OfferPtr offer = FindOfferOf(*info.poster)) {
            StoreConfirmModals::Show(StoreOrder::Of(offer), WhenDone(this, [this] { Populate({}); }));
        } else {
            ToolTip::Show(tile->GetObject(), info.poster->LockedTip);
        }
    }

    Ref<TileList> list;
};

/// Lets the player choose the picture that others see of him: a wrestler whom he has, or one of a few that everybody
/// may take.
class ProfileSelectViewController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list);
        ACTIONS(f, OnClickFriend);
    }

    void Setup() override {
        std::vector<FriendInfo> friends = FriendInfo::CollectAll();
        for (FriendInfo& each : friends) {
            each.isNew = false;
            each.isUnlocked |= std::ranges::count(MiscParams::DefaultProfilePictures(), each.poster->WrestlerID) > 0;
        }
        ShowFriends(*list, "!!GUILD_SELECT_PIC_CHOICE", friends);
    }

private:
    Routine OnClickFriend(Ref<FriendsItem> tile) {
        if (!tile->GetInfo().isUnlocked) {
            ToolTip::Show(tile->GetObject(), "!!GUILD_SELECT_PIC_BODY");
            co_return;
        }
        const std::string pictureId = tile->GetInfo().poster->WrestlerID;
        const auto op = MakeOp(SetPlayerProfilePictureRequest{pictureId});
        co_await op->SendAndBlock();
        if (op->succeeded) {
            if (const auto self = AllianceManager::Instance()->GetAllianceUserData(GRPlayerData::Current().ID))
                self->ProfilePicID = pictureId;
            AllianceManager::Instance()->changed.Raise();
        }
        CloseScreen();
    }

    Ref<TileList> list;
};

}  // namespace

SCREEN("frontEnd_compendium_friends", FriendsController, MakeCompendiumSample);
SCREEN("frontEnd_profile_select", ProfileSelectViewController, MakeCompendiumSample);
