#pragma once

#include <limits>
#include <memory>
#include <span>

#include "core/tables/LoadableData.h"
#include "core/time/Schedule.h"
#include "loot/rules/RewardEntry.h"

class IWrestlerOwner;
class StoreData;

enum class OfferTypeEnum {
    None = -1,
    Standard,
    CashContract,
    HardCurrency,
    StepUp,
    Character,
    Skins,
    Bundles,
    Support,
    SeasonStore,
    PiggyBank
};
ENUM_NAMES(OfferTypeEnum, None, Standard, CashContract, HardCurrency, StepUp, Character, Skins, Bundles, Support,
           SeasonStore, PiggyBank);

/// One offer as the server has made it to this player: a package of the store, the items that it brings, a stock and a
/// time. The server reads its own rows with this too, so both sides judge an offer alike. All times are the server's.
class OffersData : public LoadableData {
public:
    /// When an offer runs. Either end may be open.
    struct Window {
        std::optional<DateTime> start;
        std::optional<DateTime> end;
    };

    static constexpr int lowestPriority = std::numeric_limits<int>::max();

    OfferTypeEnum OfferType = OfferTypeEnum::Standard;
    /// The package that names its price.
    std::string hardCurrencyPackageID;
    std::vector<RewardEntry> bonuses;
    std::vector<RewardEntry> gifts;
    int stock = 0;
    int stockMax = 0;

    /// The short name of its card in the home screen's carousel; may be empty.
    std::string cardTemplate;
    std::string EventCarouselID;
    bool showStock = false;
    bool featured = false;
    bool ShowInStore = true;
    // These four are in the language in which the offer was read.
    std::string StoreItemName;
    std::string StoreItemTagline;
    std::string StoreItemDescription;
    std::string StoreItemPromotion;
    bool StoreItemSlashOutPrice = false;
    int StoreItemOriginalPrice = 0;
    std::string StoreItemImage;
    /// The sales popup presses its own buy button once, and clears this.
    bool AutoClickBuyButton = false;

    /// Once seen, it stays for the length of its personal timer, whatever its window and its stock.
    bool MagnetOffer = false;
    /// The length of the personal timer, which starts at `OfferInteractedDate`; 0 for none.
    int DurationInMin = 0;
    /// The player has not tapped it yet.
    bool NewOffer = false;
    std::optional<DateTime> OfferInteractedDate;
    std::optional<DateTime> OfferLastPurchaseDate;
    std::optional<DateTime> TryBeforeYouBuyUsedDate;

    // A piggy bank pays out its first bonus, and every won level fills it towards that.
    std::optional<DateTime> OfferExpiresDate;
    int FillRatePerLevel = 0;
    int CurrentFill = 0;

    void Populate(const JsonObject& row) override;

    /// It is null if the store's table lacks it.
    const StoreData* GetPackage() const;
    /// What a purchase grants: the bonuses, or without any the package's currency, and then the gifts.
    std::vector<RewardEntry> GetGoods() const;
    bool ContainsItemID(std::string_view itemId) const { return ContainsItemIdWithAmount(itemId, 0); }
    bool ContainsItemIdWithAmount(std::string_view itemId, int amount) const;
    std::vector<RewardEntry> GetConsumablesInOffer() const;
    /// Whether the player has a wrestler whose poster or shards are among the goods.
    bool SellsWrestlerOf(const IWrestlerOwner& player) const;
    std::string GetFeaturedItem() const;
    int FullAmount() const;
    /// It is negative after the end, and 0 for an offer that is no bank.
    int GetBankSecondsLeft() const;
    bool IsOfferFull() const { return FullAmount() > 0 && CurrentFill >= FullAmount(); }

    /// Lower comes first. An offer that has been seen sinks behind the others.
    int Priority() const;
    bool LimitedTimeOffer() const { return DurationInMin > 0; }
    bool IsOfferInteracted() const { return OfferInteractedDate.has_value(); }
    /// Starts the personal timer, unless it has been started.
    void SetInteractedTime();

    /// `isListed` tells whether the player's segment names the offer. The game asks `OffersDataManager::IsActive`.
    bool IsActive(bool isListed) const;
    /// The schedule that is open now, or else the offer's own dates.
    Window GetWindow() const;
    /// The window or the personal timer by which the offer can be bought now; none if it cannot.
    std::optional<Window> GetStartEndTime() const;
    std::optional<DateTime> GetExpirationTime() const;
    /// It is negative after the end, and 0 for an offer without one.
    int64_t GetTimeLeftInSec() const;

private:
    void ReadGoods(const JsonObject& row);
    void ReadTexts(const JsonObject& row);
    void ReadTimes(const JsonObject& row);
    bool IsInWindow() const;
    DateTime GetTimerEnd() const { return *OfferInteractedDate + std::chrono::minutes(DurationInMin); }
    bool IsTimerRunning() const;

    int priority = lowestPriority;
    Window dates;
    std::vector<Schedule> schedules;
};

/// A list from the server replaces all offers, and whoever still shows an old one keeps it.
using OfferPtr = std::shared_ptr<OffersData>;

/// Leaves out what is no object.
std::vector<OfferPtr> ReadOffers(std::span<const JsonValue> records);
