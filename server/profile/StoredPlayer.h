#pragma once

#include "net/protocol/InventoryRecords.h"
#include "server/profile/Holdings.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "superstars/rules/IWrestlerOwner.h"

class Call;
class Collection;
class CurrencyData;
class ItemDataStrings;
class PosterData;
class RewardEntry;
class SkinData;
class WeaponData;
class WrestlerData;

/// What the player of a call owns, for the length of one request. Every handler charges and grants through it:
///
///     StoredPlayer& player = StoredPlayer::Of(call);
///     player.BeginTransaction("buy", "Buy");
///     player.Charge("HardCurrency", belt.cost);
///     player.Grant(belt.reward);
///
/// When the handler returns, the changes are stored and an inventory update joins the reply. Where the player cannot
/// have something, an operation refuses the whole request, which undoes all that came before. Superstars and weapons
/// are changed in place and stored too; the handler sends their records itself.
class StoredPlayer : public IWrestlerOwner {
public:
    /// No amount grows beyond this, so that sums of amounts cannot overflow.
    static constexpr int largestAmount = 1'000'000'000;

    static StoredPlayer& Of(Call& call);
    /// It first lets the regenerating currencies catch up with the clock.
    explicit StoredPlayer(Call& call);
    ~StoredPlayer() override;

    /// Names the action for the client's analytics. Without this call the changes are not reported there.
    const GRAnalyticsTransaction& BeginTransaction(GRAnalyticsTransaction action);
    const GRAnalyticsTransaction& BeginTransaction(std::string type, std::string description);

    // Amounts
    int GetCurrencyAmount(std::string_view currencyId) const override;
    const AmountsById& GetAmounts() const { return holdings.amounts; }
    int GetRankXP() const { return holdings.rankXP; }
    int GetRankLevel() const override { return rankLevel; }
    /// Levels and healing then take no heart.
    bool HasInfiniteHearts() const;
    const AmountsById& GetPosters() const { return holdings.posters; }
    bool OwnsSkin(std::string_view skinId) const;
    /// The timers and amounts of all currencies that grow back.
    RegenerationTimersMessage GetTimers() const;

    /// Both refuse with `TooLittleCurrency`.
    void Charge(std::string_view currencyId, int64_t amount);
    void Charge(std::span<const ItemDataStrings> prices);
    /// It refuses with `NotOwned`.
    void TakePoster(const PosterData& poster);
    /// Returns what the player really got, with its balance: a poster or skin that the player has already is turned
    /// into what its row says. A boost starts at once, and its amount is the seconds that it lasts. Shards that
    /// complete a superstar without a fee become his poster.
    RewardEntry Grant(const RewardEntry& reward);
    /// It refuses with `UnknownId`.
    RewardEntry Grant(std::string_view itemId, int amount);
    /// For a reward that was granted before, whose answer may have been lost: tells the amount again.
    void RepeatAmount(const RewardEntry& reward);

    // Superstars and weapons
    std::span<const WrestlerPtr> GetWrestlers() const override;
    /// Both refuse with `NotOwned`.
    WrestlerItem& RequireWrestler(std::string_view wrestlerId) const;
    WeaponPtr RequireWeapon(std::string_view uniqueId) const;
    /// It refuses with `LimitReached` when the player has a superstar of that group.
    WrestlerItem& AddWrestler(const WrestlerData& form);
    WeaponPtr FindWeapon(std::string_view uniqueId) const override;
    /// Whoever carries it loses it.
    void RemoveWeapon(WeaponPtr weapon);
    JsonArray GetWrestlerRecords() const;
    JsonArray GetWeaponRecords() const;

    /// For a handler whose own reply tells the changes so far: they will not be sent a second time.
    InventoryUpdateMessage TakeUpdate();
    /// The frame calls this after the handler.
    void Finish();

private:
    void Regenerate(const CurrencyData& currency);
    /// These two return the new total.
    int ChangeAmount(std::string_view currencyId, int64_t change);
    int GrantCurrency(const CurrencyData& currency, int amount);
    void CompletePoster(const CurrencyData& shard);
    /// Tells whether the player has neither the poster nor its superstar.
    bool IsNew(const PosterData& poster) const;
    void GrantPoster(RewardEntry& reward);
    void GrantSkin(RewardEntry& reward);
    void HandOverSkins(WrestlerItem& wrestler) const;
    void GrantWeapons(const WeaponData& weapon, int count);
    void Convert(RewardEntry& duplicate, const CurrencyData* currency, int64_t amount);
    void UpdateRankLevel();
    /// Superstars and weapons are read only for the requests that ask about them.
    Collection& GetCollection() const;

    Call& call;
    Holdings& holdings;
    mutable std::unique_ptr<Collection> collection;
    int rankLevel = 0;
    InventoryUpdate changes;
    bool hasTimerChanged = false;
    GRAnalyticsTransaction transaction = GRAnalyticsTransaction::IGNORE;
};
