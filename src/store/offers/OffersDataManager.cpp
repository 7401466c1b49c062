#include "store/offers/OffersDataManager.h"

#include "app/session/SessionManager.h"
#include "core/gates/FeatureSwitches.h"
#include "core/time/ServerClock.h"
#include "engine/scene/ComponentClass.h"
#include "frontend/carousel/EventCarousel.h"
#include "frontend/sidebar/SidebarLinks.h"
#include "loot/rules/ShardUnlocks.h"
#include "mail/notifications/IReminders.h"
#include "net/protocol/StoreRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/StackCountManager.h"
#include "profile/save/Saved.h"
#include "profile/tables/RecipeData.h"
#include "services/segmentation/GameSegmentationManager.h"
#include "store/StoreEvents.h"
#include "store/contracts/CashContracts.h"
#include "store/rules/StoreSaveData.h"
#include "store/tables/StoreData.h"
#include "superstars/tables/PosterData.h"

COMPONENT(OffersDataManager);

namespace {

bool IsListed(const OffersData& offer) {
    return GameSegmentationManager::Instance().IsOfferActive(offer.ID);
}

// Another offer or some shards may have brought its wrestler or outfit since the server made the offer.
bool SellsWhatIsOwned(const OffersData& offer) {
    const GRResourceData& player = GRResourceData::Current();
    if (offer.OfferType == OfferTypeEnum::Character) return offer.SellsWrestlerOf(player);
    return offer.OfferType == OfferTypeEnum::Skins &&
           std::ranges::any_of(offer.GetGoods(), [&](const RewardEntry& item) {
               return std::ranges::count(player.Skins, item.ItemRewarded.Skin) > 0;
           });
}

bool CanBeSold(const OffersData& offer) {
    return !SellsWhatIsOwned(offer) && offer.GetPackage() &&
           (offer.OfferType == OfferTypeEnum::SeasonStore || offer.stock > 0) &&
           GRCashContractOffers::Current().IsOfferValid(offer) && OffersDataManager::IsActive(offer);
}

bool IsSoldForMoney(const OffersData& offer) {
    return !offer.GetPackage()->ProductID_Google.empty();
}

void Post(const auto& request) {
    if (!SessionManager::IsLoggedIn()) return;
    const auto op = MakeOp(request);
    op->isOptional = true;
    op->ExecuteQuietly();
}

void UpdateBadges() {
    const Ref<StackCountManager> badges = StackCountManager::Instance();
    if (!badges) return;
    using enum StackCountType;
    for (const auto badge :
         {Stack_StoreOffer_Friends, Stack_StoreOffer_Bundles, Stack_StoreOffer_Support, Stack_StoreOffer})
        badges->UpdateStackBubble(badge);
}

template <StoreTabType... tabs>
int CountNewOffers() {
    return (OffersDataManager::Instance()->GetStackCountForTab(tabs) + ...);
}
BADGE(Stack_StoreOffer_Friends, CountNewOffers<StoreTabType::Friends>);
BADGE(Stack_StoreOffer_Bundles, CountNewOffers<StoreTabType::Bundles>);
BADGE(Stack_StoreOffer_Support, CountNewOffers<StoreTabType::Support>);
BADGE(Stack_StoreOffer, (CountNewOffers<StoreTabType::Friends, StoreTabType::Bundles, StoreTabType::Support>));

void RemindOfBank(IReminders& reminders) {
    const OfferPtr bank = OffersDataManager::Instance()->GetRunningBankOffer();
    if (!bank || bank->CurrentFill <= 0) return;
    reminders.Add(bank->GetBankSecondsLeft() - IReminders::day, DisableNotificationType::PiggyBank,
                  bank->IsOfferFull() ? "!!LOCAL_PIGGYBANK_END_FILLED" : "!!LOCAL_PIGGYBANK_END_FILLING");
}
REMINDERS(RemindOfBank);

}  // namespace

// A bank's end comes as seconds from now. Rounded, it is the same in every list, and so starts no new bank in the save.
void OffersDataManager::SetOffers(std::vector<OfferPtr> newOffers, int seasonStoreTimeLeft) {
    offers = std::move(newOffers);
    if (seasonStoreTimeLeft >= 0)
        SeasonStoreResetTime = QZUtils::ServerTimeUtc() + std::chrono::seconds(seasonStoreTimeLeft);
    for (const OfferPtr& offer : offers) {
        Analytics::TrackOfferContents(*offer);
        if (offer->OfferType != OfferTypeEnum::PiggyBank || !offer->OfferExpiresDate) continue;
        const DateTime end = std::chrono::round<std::chrono::minutes>(*offer->OfferExpiresDate);
        Saved<PiggyBankSaveData>().UpdateBankData(end, offer->IsOfferFull());
    }
    CheckOffers();
    UpdateBadges();
    offersChanged.Raise();
}

OfferPtr OffersDataManager::FindOffer(std::string_view offerId) const {
    const auto found = std::ranges::find(offers, offerId, &OffersData::ID);
    return found == offers.end() || offerId.empty() ? nullptr : *found;
}

bool OffersDataManager::IsActive(const OffersData& offer) {
    return offer.IsActive(IsListed(offer));
}

bool OffersDataManager::IsFullyActive(const OffersData& offer) {
    if (offer.OfferType == OfferTypeEnum::PiggyBank) return offer.GetStartEndTime().has_value();
    if (SellsWhatIsOwned(offer)) return false;
    if (offer.MagnetOffer) return IsActive(offer);
    return IsActive(offer) && GRCashContractOffers::Current().IsOfferValid(offer) && IsListed(offer);
}

std::vector<OfferPtr> OffersDataManager::GetOfferList(std::span<const std::string> ids) const {
    std::vector<OfferPtr> list;
    const auto add = [&](const OfferPtr& offer) {
        if (offer && std::ranges::count(list, offer->ID, &OffersData::ID) == 0 && CanBeSold(*offer))
            list.push_back(offer);
    };
    for (const std::string& id : ids) add(FindOffer(id));
    for (const OfferPtr& offer : offers) {
        if (offer->MagnetOffer) add(offer);
    }
    std::ranges::stable_sort(list, {}, &OffersData::Priority);
    return list;
}

std::vector<OfferPtr> OffersDataManager::GetActiveOffers() const {
    return GetOfferList(GameSegmentationManager::Instance().allOfferIds);
}

OfferPtr OffersDataManager::GetRunningBankOffer() const {
    const auto found = std::ranges::find_if(offers, [](const OfferPtr& offer) {
        if (offer->OfferType != OfferTypeEnum::PiggyBank || offer->stock < 1 || offer->GetBankSecondsLeft() < 1)
            return false;
        const auto links = SidebarLinks::GetActiveLinks(SidebarLinkLocation::All, SidebarLinkType::Offer);
        return std::ranges::count(links, offer->ID, &SidebarLinkData::OfferId) > 0;
    });
    return found == offers.end() ? nullptr : *found;
}

OfferPtr OffersDataManager::FindOfferOfPoster(std::string_view posterId) const {
    const auto makesPoster = [posterId](const RewardEntry& item) {
        const ShardUnlock unlock = RecipeDataManager::Instance().GetRecipeFromCurrency(item.GetItemID());
        return item.GetItemID() == posterId || (unlock.outputId == posterId && item.Amount >= unlock.shardCount);
    };
    for (const OfferPtr& offer : GetActiveOffers()) {
        if (IsSoldForMoney(*offer) && std::ranges::any_of(offer->GetGoods(), makesPoster)) return offer;
    }
    return nullptr;
}

OfferPtr OffersDataManager::FindOfferOfSkin(std::string_view skinId) const {
    for (const OfferPtr& offer : GetActiveOffers()) {
        if (IsSoldForMoney(*offer) && offer->ContainsItemID(skinId)) return offer;
    }
    return nullptr;
}

int OffersDataManager::GetStackCountForTab(StoreTabType tab) const {
    const bool hasSeasonStore = !FeatureSwitches::SeparatedTicketStore();
    return static_cast<int>(std::ranges::count_if(GetActiveOffers(), [=](const OfferPtr& offer) {
        return offer->NewOffer && IsOnShelf(*offer) && GetOfferTabType(offer->OfferType) == tab &&
               (hasSeasonStore || offer->OfferType != OfferTypeEnum::SeasonStore);
    }));
}

int OffersDataManager::GetSeasonStoreStackCount() const {
    const GRResourceData& inventory = GRResourceData::Current();
    return static_cast<int>(std::ranges::count_if(offers, [&](const OfferPtr& offer) {
        if (offer->OfferType != OfferTypeEnum::SeasonStore || offer->stock < 1 || !CanBeSold(*offer)) return false;
        const StoreData& package = *offer->GetPackage();
        const PosterData* poster = ShardUnlocks::FindPoster(package.CurrencyConvertTo);
        return inventory.GetCurrencyAmount(package.CurrencyConvertFrom) >= package.CurrencyCountFrom &&
               package.CurrencyConvertToReward && !(poster && inventory.OwnsWrestlerOf(*poster));
    }));
}

int OffersDataManager::GetSeasonStoreResetTimeLeft() const {
    if (!SeasonStoreResetTime) return std::numeric_limits<int>::max();
    return static_cast<int>(
        std::chrono::duration_cast<std::chrono::seconds>(*SeasonStoreResetTime - QZUtils::ServerTimeUtc()).count());
}

void OffersDataManager::CheckOffers() {
    StoreOfferStateRequest request{.offerIds = {}, .isClicked = std::vector<bool>()};
    for (const OfferPtr& offer : offers) {
        if (offer->IsOfferInteracted() || !IsListed(*offer) || !IsActive(*offer)) continue;
        offer->SetInteractedTime();
        request.offerIds.push_back(offer->ID);
        request.isClicked->push_back(!offer->NewOffer);
    }
    if (request.offerIds.empty()) return;
    Post(request);
    Analytics::TrackRemoteVarsSeenOffer(false);
    Analytics::TrackRemoteVarsPurchasedOffer(false);
    Analytics::TrackRemoteVarsOfferStock(true);
}

// The season store shows copies of its own, so the catalogue's offer of that id is marked too.
void OffersDataManager::OfferInteracted(OffersData& offer) {
    if (!std::exchange(offer.NewOffer, false)) return;
    if (const OfferPtr listed = FindOffer(offer.ID)) listed->NewOffer = false;
    Post(StoreOfferStateRequest{.offerIds = {offer.ID}, .isClicked = std::vector{true}});
    UpdateBadges();
}

void OffersDataManager::DecrementStock(std::string_view offerId) {
    const OfferPtr offer = FindOffer(offerId);
    if (!offer) return;
    --offer->stock;
    Analytics::TrackOfferContents(*offer);
    UpdateBadges();
    offersChanged.Raise();
    EventCarousel::RefreshEventCarousel();
}

void OffersDataManager::FillPiggyBank() {
    const OfferPtr bank = GetRunningBankOffer();
    if (!bank) return;
    if (!bank->IsOfferFull()) {
        bank->CurrentFill = std::min(bank->CurrentFill + bank->FillRatePerLevel, bank->FullAmount());
        Analytics::TrackPiggyBankAction("progress");
    }
    if (!bank->IsOfferFull()) return;
    if (Saved<PiggyBankSaveData>().TimesHasBeenFull++ == 0) Analytics::TrackPiggyBankAction("complete");
    PlayerInfoScript::SaveGR();
}

std::vector<std::string> OffersDataManager::ListActiveIds(OfferTypeEnum type) const {
    std::vector<std::string> ids;
    for (const OfferPtr& offer : offers) {
        if (offer->OfferType == type && IsListed(*offer) && IsActive(*offer)) ids.push_back(offer->ID);
    }
    return ids;
}

void OffersDataManager::SetAllPiggyBankOffersFillCount(int fill) const {
    const std::vector<std::string> ids = ListActiveIds(OfferTypeEnum::PiggyBank);
    if (!ids.empty()) Post(StoreOfferStateRequest{.offerIds = ids, .fillAmount = fill});
}

void OffersDataManager::ResetAllOffersByType(OfferTypeEnum type) const {
    const std::vector<std::string> ids = ListActiveIds(type);
    if (!ids.empty()) Post(ResetOfferStateRequest{ids});
}
