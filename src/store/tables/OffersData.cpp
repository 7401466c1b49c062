#include "store/tables/OffersData.h"

#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/Tolerating.h"
#include "loot/rules/ShardUnlocks.h"
#include "profile/tables/CurrencyData.h"
#include "store/tables/StoreData.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"

using namespace QZUtils;

namespace {

std::optional<DateTime> LoadUnixTime(const JsonObject& row, std::string_view key) {
    const int64_t seconds = LoadLong(row, key);
    return seconds == 0 ? std::nullopt : std::optional(DateTime(std::chrono::seconds(seconds)));
}

OfferTypeEnum ParseType(std::string_view text) {
    for (int value = static_cast<int>(OfferTypeEnum::None); value <= static_cast<int>(OfferTypeEnum::PiggyBank);
         ++value) {
        const auto type = static_cast<OfferTypeEnum>(value);
        if (EqualsIgnoringCase(text, GetEnumName(type))) return type;
    }
    return OfferTypeEnum::Standard;
}

}  // namespace

void OffersData::Populate(const JsonObject& row) {
    ID = LoadString(row, "OffersID", "");
    OfferType = ParseType(LoadString(row, "OfferType", ""));
    hardCurrencyPackageID = LoadString(row, "HardCurrencyPackageID", "");
    stock = LoadInt(row, "StockQuantity", 0);
    stockMax = LoadInt(row, "StockMax", 0);
    priority = LoadInt(row, "Priority", lowestPriority);
    NewOffer = !LoadBool(row, "IsClicked", true);
    MagnetOffer = LoadBool(row, "Magnet", false);
    FillRatePerLevel = LoadInt(row, "BaseFillRate", 0);
    CurrentFill = LoadInt(row, "CurrentFill", 0);
    ReadGoods(row);
    ReadTexts(row);
    ReadTimes(row);
}

// The server may know items that these tables do not.
void OffersData::ReadGoods(const JsonObject& row) {
    for (int number = 1;; ++number) {
        const auto key = [number](std::string_view name) { return fmt::format("{}{}", name, number); };
        const std::string reward = LoadString(row, key("Bonus"), "");
        if (reward.empty()) break;
        const RewardOverrides overrides{LoadString(row, key("BonusName"), ""), LoadString(row, key("BonusIcon"), ""),
                                        LoadInt(row, key("BonusCount"), -1)};
        if (auto bonus = RewardEntry::TryMake(reward, overrides)) bonuses.push_back(std::move(*bonus));
    }
    const JsonObject* amounts = TryLoadDict(row, "Gifts");
    if (!amounts) return;
    for (const auto& entry : *amounts) {
        if (auto gift = RewardEntry::TryMake(entry.key(), LoadInt(*amounts, entry.key())))
            gifts.push_back(std::move(*gift));
    }
}

void OffersData::ReadTexts(const JsonObject& row) {
    cardTemplate = LoadString(row, "Prefab", "");
    EventCarouselID = LoadString(row, "EventCarousel_ID", "");
    showStock = LoadBool(row, "ShowStock", false);
    featured = LoadBool(row, "Featured", false);
    ShowInStore = LoadBool(row, "ShowInStore", true);
    StoreItemName = LoadLocalizedString(row, "StoreItemName", "");
    StoreItemTagline = LoadLocalizedString(row, "StoreItemTagline", "");
    StoreItemDescription = LoadLocalizedString(row, "StoreItemDescription", "");
    StoreItemPromotion = LoadLocalizedString(row, "StoreItemPromotion", "");
    StoreItemSlashOutPrice = LoadBool(row, "StoreItemSlashOutPrice", false);
    StoreItemOriginalPrice = LoadInt(row, "StoreItemOriginalPrice", 0);
    StoreItemImage = LoadString(row, "StoreItemImage", "");
}

void OffersData::ReadTimes(const JsonObject& row) {
    dates = {LoadDateTimeOrNull(row, "StartDate"), LoadDateTimeOrNull(row, "EndDate")};
    schedules = Schedule::LoadList(row, "schedules");
    DurationInMin = LoadInt(row, "Duration", 0);
    OfferInteractedDate = LoadUnixTime(row, "SeenTime");
    OfferLastPurchaseDate = LoadUnixTime(row, "LastPurchaseTime");
    if (const JsonObject* trial = TryLoadDict(row, "TrialItemsUsed"))
        TryBeforeYouBuyUsedDate = LoadUnixTime(*trial, "FirstUsage");
    if (const int64_t seconds = LoadLong(row, "OfferExpiresSecondsFromNow"); seconds > 0)
        OfferExpiresDate = ServerTimeUtc() + std::chrono::seconds(std::min<int64_t>(seconds, INT32_MAX));
}

const StoreData* OffersData::GetPackage() const {
    return StoreDataManager::Instance().GetData(hardCurrencyPackageID, AllowNull);
}

std::vector<RewardEntry> OffersData::GetGoods() const {
    std::vector<RewardEntry> goods = bonuses;
    const StoreData* package = GetPackage();
    if (goods.empty() && package) {
        if (auto currency = RewardEntry::TryMake(package->CurrencyConvertTo, package->CurrencyCountTo))
            goods.push_back(std::move(*currency));
    }
    goods.insert(goods.end(), gifts.begin(), gifts.end());
    return goods;
}

bool OffersData::ContainsItemIdWithAmount(std::string_view itemId, int amount) const {
    const auto matches = [&](const RewardEntry& entry) {
        return entry.HasItem() && entry.GetItemID() == itemId && entry.Amount >= amount;
    };
    return std::ranges::any_of(bonuses, matches) || std::ranges::any_of(gifts, matches);
}

std::vector<RewardEntry> OffersData::GetConsumablesInOffer() const {
    std::vector<RewardEntry> goods = GetGoods();
    std::erase_if(goods,
                  [](const RewardEntry& item) { return !item.IsCurrencyType(CurrencyCategoryEnum::Consumable); });
    return goods;
}

bool OffersData::SellsWrestlerOf(const IWrestlerOwner& player) const {
    return std::ranges::any_of(GetGoods(), [&](const RewardEntry& item) {
        const PosterData* own = item.ItemRewarded.Poster;
        const PosterData* poster = own ? own : ShardUnlocks::FindPoster(item.GetItemID());
        return poster && poster->WrestlerToRecruit && player.FindWrestlerOfGroup(poster->WrestlerToRecruit->SSGroupID);
    });
}

std::string OffersData::GetFeaturedItem() const {
    return !bonuses.empty() && bonuses.front().HasItem() ? bonuses.front().rewardAsString : hardCurrencyPackageID;
}

int OffersData::FullAmount() const {
    return OfferType == OfferTypeEnum::PiggyBank && !bonuses.empty() ? bonuses.front().Amount : 0;
}

int OffersData::GetBankSecondsLeft() const {
    const DateTime now = ServerTimeUtc();
    return static_cast<int>(
        std::chrono::duration_cast<std::chrono::seconds>(OfferExpiresDate.value_or(now) - now).count());
}

int OffersData::Priority() const {
    const int64_t drop = IsOfferInteracted() ? MiscParams::OfferPriorityDropCountWhenSeen() : 0;
    return priority == lowestPriority ? priority : static_cast<int>(std::min<int64_t>(priority + drop, lowestPriority));
}

void OffersData::SetInteractedTime() {
    if (!OfferInteractedDate) OfferInteractedDate = ServerTimeUtc();
}

OffersData::Window OffersData::GetWindow() const {
    for (const Schedule& schedule : schedules) {
        if (const std::optional<Schedule> open = schedule.FindOccurrence(ServerTimeUtc()))
            return {open->start, open->end};
    }
    return dates;
}

bool OffersData::IsInWindow() const {
    const DateTime now = ServerTimeUtc();
    const Window window = GetWindow();
    return now >= window.start.value_or(now) && now <= window.end.value_or(now) &&
           (!OfferExpiresDate || now < *OfferExpiresDate);
}

bool OffersData::IsTimerRunning() const {
    return IsOfferInteracted() && ServerTimeUtc() <= GetTimerEnd();
}

bool OffersData::IsActive(bool isListed) const {
    const bool isAvailable = OfferType == OfferTypeEnum::SeasonStore || stock > 0;
    if (!isAvailable || !IsInWindow()) return MagnetOffer && IsTimerRunning();
    return LimitedTimeOffer() && IsOfferInteracted() ? IsTimerRunning() : isListed;
}

std::optional<OffersData::Window> OffersData::GetStartEndTime() const {
    if (stock < 1) return std::nullopt;
    if (IsInWindow()) return GetWindow();
    return MagnetOffer && IsTimerRunning() ? std::optional(Window{OfferInteractedDate, GetTimerEnd()}) : std::nullopt;
}

std::optional<DateTime> OffersData::GetExpirationTime() const {
    if (OfferExpiresDate) return OfferExpiresDate;
    const std::optional<DateTime> end = GetWindow().end;
    if (!LimitedTimeOffer() || !IsOfferInteracted()) return end;
    return MagnetOffer ? GetTimerEnd() : std::min(GetTimerEnd(), end.value_or(GetTimerEnd()));
}

int64_t OffersData::GetTimeLeftInSec() const {
    const std::optional<DateTime> end = GetExpirationTime();
    return end ? std::chrono::duration_cast<std::chrono::seconds>(*end - ServerTimeUtc()).count() : 0;
}

std::vector<OfferPtr> ReadOffers(std::span<const JsonValue> records) {
    std::vector<OfferPtr> offers;
    for (const JsonValue& record : records) {
        Tolerating("One of the server's offers", [&] {
            const auto offer = std::make_shared<OffersData>();
            offer->Populate(record.as_object());
            offers.push_back(offer);
        });
    }
    return offers;
}
