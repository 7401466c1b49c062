#pragma once

#include <map>

#include "core/json/Json.h"
#include "engine/base/Completion.h"
#include "net/protocol/InventoryUpdate.h"
#include "profile/inventory/RegenerationTimers.h"
#include "profile/inventory/Roster.h"
#include "superstars/rules/IWrestlerOwner.h"

class GRAnalyticsTransaction;
class PosterData;
class RewardEntry;
class SkinData;
struct SortEntry;
enum class CurrencyCategoryEnum;

/// The inventory part of the profile: amounts, posters, skins, weapons and the roster. The server owns all of it.
/// Its messages change the objects here in place; the `...Local` operations only show a result before it confirms.
class GRResourceData : public IWrestlerOwner {
public:
    using Amounts = std::map<std::string, int, std::less<>>;
    using Transaction = GRAnalyticsTransaction;

    struct HeldPoster {
        const PosterData* poster;
        /// It may have dropped to 0.
        int count;
    };

    /// That of the profile owner, which must exist.
    static GRResourceData& Current();

    GRResourceData();
    ~GRResourceData() override;

    /// Change it through the operations below, which keep badges and analytics in step.
    Amounts CurrencyInventory;
    RegenerationTimers Timers;
    std::vector<HeldPoster> Posters;
    std::vector<const SkinData*> Skins;
    /// By unique id.
    std::map<std::string, WeaponPtr, std::less<>> Weapons;
    Roster Wrestlers{*this};
    /// The first is the primary one.
    std::vector<SortEntry> WrestlerSorts;
    int PosterInventorySpace = 5;
    int WeaponInventorySpace = 0;

    /// The amounts that the top bar showed last, from which it counts up; -1 until they are recorded.
    int LastHardCurrency = -1;
    int LastSoftCurrency = -1;
    int LastStarCurrency = -1;
    /// What `TrackCurrentShardAmounts` noted; -1 for the shards of a superstar that was already owned.
    Amounts LastShardCurrencies;

    // What the screens before a battle have chosen.
    std::vector<std::string> SelectedPreMatchConsumabelIDs;
    std::vector<std::string> SelectedInMatchConsumabelIDs;
    std::vector<std::string> TryBeforeYouBuyTrialOffers;
    /// The selected superstar while a trial lends another.
    std::string PreviouslySelectedWrestler;
    /// Hearts from other players that the home screen has not announced yet.
    int DonatedHeartCount = 0;

    /// A request may say here what it is about, for the analytics of the next inventory update.
    std::string OnGoingTransactionSubType;
    /// The id of the latest inventory update's transaction, which the events of the same action quote.
    std::string OnGoingTransactionID;

    /// Raised for each superstar whose record came from the server.
    Event<const WrestlerPtr&> onWrestlerUpdated;
    Event<> onGetAllWrestlers;
    /// Raised after an inventory update, with whether it was a partial one, and then with what it gave and took.
    Event<bool> onProcessInventoryUpdate;
    Event<const std::vector<RewardEntry>&> onInventoryUpdateCallbackForPresentation;

    // GRResourceData.cpp: amounts, posters, skins.
    int GetCurrencyAmount(std::string_view currencyId) const override;
    int SoftCurrency() const { return GetCurrencyAmount("SoftCurrency"); }
    int HardCurrency() const { return GetCurrencyAmount("HardCurrency"); }
    int PVPCurrency() const { return GetCurrencyAmount("PVPCurrency"); }
    int FightCardGenericCurrency() const { return GetCurrencyAmount("FightCardGenericTicket"); }
    int SimTicketCurrency() const { return GetCurrencyAmount("SimTicket"); }
    int AllianceCurrency() const { return GetCurrencyAmount("AllianceCurrency"); }
    int HealthPack() const { return GetCurrencyAmount("HealthPack"); }
    int WrestlerInventorySpace() const { return GetCurrencyAmount("WrestlerInventorySlot"); }
    int GetXPValueOfAllXPCurrencies() const;
    int GetAmountOfCategory(CurrencyCategoryEnum category) const;
    int GetGachaTokenCount() const;
    static int GetHealthPackCapacity();
    bool IsHealthPackBankMax() const { return HealthPack() >= GetHealthPackCapacity(); }
    bool IsFightTicketBankMax() const;
    bool IsWrestlerInventorySpaceFull() const { return Wrestlers.size() >= WrestlerInventorySpace(); }
    bool IsWeaponCacheFull() const { return std::ssize(Weapons) > WeaponInventorySpace; }

    void ReplaceCurrencyInventory(Amounts amounts);
    void SetCurrencyToInventoryLocal(const std::string& currencyId, int amount, const Transaction& transaction);
    /// Both ignore a `delta` below 1. No amount drops below 0.
    void AddCurrencyToInventoryLocal(const std::string& currencyId, int delta, const Transaction& transaction);
    void ConsumeCurrencyFromInventoryLocal(const std::string& currencyId, int delta, const Transaction& transaction);
    void UpdateLastCurrencies(bool forceUpdate);
    /// Notes how many of the recipes' consumables and shards the player holds, before a battle or a reveal.
    void TrackCurrentShardAmounts();

    int GetPosterCount(const PosterData* poster) const;
    /// It counts only posters that recruit a superstar.
    int GetTotalPosterCount() const;
    const PosterData* GetPosterDataByWresterId(std::string_view wrestlerId) const;
    /// Whether the player owns the poster's superstar, at any rarity.
    bool OwnsWrestlerOf(const PosterData& poster) const;
    /// The posters held whose superstar the player lacks.
    std::vector<const PosterData*> GetRecruitablePosters() const;
    /// It also makes an entry for 0 copies, and reports nothing.
    void LoadPosterCount(const PosterData& poster, int count);
    void SetPosterToInventory(std::string_view posterId, int count, const Transaction& transaction);
    void AddPosterLocal(const PosterData& poster, int count);
    /// It does nothing when fewer are held.
    void RemovePosterLocal(const PosterData& poster, int count, const Transaction& transaction);

    /// Both also tell the skin's superstar and `NewSkinsStackManager`, and save.
    void AddSkinsLocal(const std::vector<const SkinData*>& skins, const Transaction& transaction);
    void RemoveSkinsLocal(const std::vector<std::string>& skinIds, const Transaction& transaction);

    /// It applies posters, currencies and skins; other kinds of reward change nothing.
    void AddRewardInventoryItemLocal(const RewardEntry& entry, const Transaction& transaction, bool addToCollectedList);
    /// The list holds posters only; a currency always counts as collected.
    static void AddInventoryItemToCollectedList(const RewardEntry& entry);
    static bool IsInventoryItemAlreadyCollected(const RewardEntry& entry);

    // GRResourceData.Roster.cpp. A look-up gives the first match, or null.
    int GetRankLevel() const override;
    std::span<const WrestlerPtr> GetWrestlers() const override { return Wrestlers.GetAll(); }
    WeaponPtr FindWeapon(std::string_view uniqueId) const override;
    WrestlerPtr GetWrestler(std::string_view wrestlerId) const;
    WrestlerPtr GetWrestlerBySSGroupID(std::string_view groupId) const { return FindWrestlerOfGroup(groupId); }
    WrestlerPtr GetWrestlerWithWeapon(const WeaponItem* weapon) const;
    /// The first whose id is not among `usedWrestlerIds`.
    WrestlerPtr GetNthWrestler(const std::vector<std::string>& usedWrestlerIds) const;
    /// The owned one of the same form as `wrestler`, or else of its group, so that a promotion does not lose it.
    WrestlerPtr FindOwnedCounterpart(const WrestlerPtr& wrestler) const;
    WeaponPtr GetFirstWeapon(std::string_view weaponId) const;
    std::vector<std::string> GetEquippedWeaponUniqueIds() const;
    WrestlerPtr GetHighestTalentSS() const;
    /// Empty places add nothing.
    static int SumTalent(std::span<const WrestlerPtr> team);
    int GetTotalTalentOfAllWrestlers() const { return SumTalent(GetWrestlers()); }
    void SortWrestlerInventory();

    /// The selected superstar, or else the first.
    WrestlerPtr GetCurrentWrestler() const;
    bool IsWrestlerSelected(const WrestlerItem& wrestler) const;
    WrestlerPtr GetPrevWrestler() const { return StepFromCurrent(-1); }
    WrestlerPtr GetNextWrestler() const { return StepFromCurrent(1); }

    /// Puts the superstar into that slot of the pending battle and into no other. Slot 0 also selects it.
    void SetCurrentWrestler(WrestlerPtr wrestler, int slot);
    void SetCurrentWrestler(std::string_view wrestlerId) { SetCurrentWrestler(GetWrestler(wrestlerId), 0); }
    /// After a promotion, this makes the selection and the pending battle follow the new form.
    void OverwritePlayerWrestlers(const WrestlerPtr& wrestler);
    static bool IsWrestlerSetInStateData(const WrestlerItem& wrestler);
    static int GetTotalTalentOfWrestlersOnTeam(bool isPlayer);

    // GRResourceData.Updates.cpp: what the server sends.
    /// Returns what was gained and lost.
    std::vector<RewardEntry> ProcessUpdateInventory(const InventoryUpdate& update, const Transaction& transaction);
    void DeserializeWeapons(const JsonArray& records);
    /// The roster becomes that of `records`. An empty list changes nothing.
    void DeserializeWrestlers(const JsonArray& records);
    /// Until the server has sent a roster with somebody in it, nothing may be concluded from who is missing.
    bool IsRosterKnown() const { return hasRosterArrived && !Wrestlers.empty(); }
    /// Both give null for a record of an unknown superstar.
    WrestlerPtr ProcessUnlockWrestler(const JsonObject& record);
    WrestlerPtr ProcessRecruitWrestler(const JsonObject& record, const Transaction& transaction);
    /// The superstar of the record's group takes the new form in place.
    WrestlerPtr ProcessEvoWrestler(const JsonObject& record);
    /// These three are for any reply with changed superstars.
    void ProcessUpdateWrestler(const JsonObject& record);
    void ProcessUpdateWrestler(const JsonObject& record, const WrestlerPtr& wrestler);
    void ProcessUpdateWrestlers(const JsonArray& records);
    void ProcessRemoveWrestler(const JsonObject& record, const Transaction& transaction);
    /// Adds a superstar that only this client knows, such as one that a trial lends.
    void AddWrestlerLocal(WrestlerPtr wrestler, const Transaction& transaction);

    /// Both block input until the server has answered. The cost is for the analytics.
    void UnlockWrestler(const std::string& wrestlerId, int cost, Completion answered = {});
    static void RecruitWrestler(const std::string& posterId, int cost, Completion answered = {});

private:
    void OnAmountChanged(const std::string& currencyId, int change, const Transaction& transaction);
    WrestlerPtr StepFromCurrent(int steps) const;
    void ApplyItem(const InventoryUpdate::Item& item, const Transaction& transaction);
    WeaponPtr StoreWeapon(const JsonObject& record);
    WrestlerPtr ReadWrestler(const JsonObject& record);
    void RelinkTeams();
    void ReportRosterSize() const;

    /// A shard or a move token has changed during the current inventory update.
    bool isRosterBadgeStale = false;
    bool hasRosterArrived = false;
};
