#include "server/profile/StoredPlayer.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "inventory/tables/BoostData.h"
#include "inventory/tables/ConsumableData.h"
#include "loot/rules/RewardEntry.h"
#include "loot/rules/ShardUnlocks.h"
#include "profile/rules/ItemDataStrings.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "server/frame/Call.h"
#include "server/frame/Deeds.h"
#include "server/profile/Collection.h"
#include "server/profile/WonBoosts.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/XPTableData.h"
#include "superstars/tables/looks/SkinData.h"

namespace {

using Category = InventoryUpdate::Category;

/// Each weapon is a record of its own, so one reward may not bring any number of them.
constexpr int mostWeaponsAtOnce = 1000;

int GetBankSize(const CurrencyData& currency) {
    return currency.ID == CurrencyIds::HealthPack ? MiscParams::HealthPackBankMax() : currency.RegenerationMax;
}

int AddUpTo(int amount, int64_t change) {
    return static_cast<int>(std::min<int64_t>(amount + change, StoredPlayer::largestAmount));
}

}  // namespace

StoredPlayer& StoredPlayer::Of(Call& call) {
    return call.Use<StoredPlayer>();
}

StoredPlayer::StoredPlayer(Call& call) : call(call), holdings(call.State<Holdings>()) {
    UpdateRankLevel();
    for (const CurrencyData* currency : CurrencyDataManager::Instance().GetDatabase()) Regenerate(*currency);
}

StoredPlayer::~StoredPlayer() = default;

const GRAnalyticsTransaction& StoredPlayer::BeginTransaction(GRAnalyticsTransaction action) {
    return transaction = std::move(action);
}

const GRAnalyticsTransaction& StoredPlayer::BeginTransaction(std::string type, std::string description) {
    return BeginTransaction(GRAnalyticsTransaction(std::move(type), std::move(description)));
}

int StoredPlayer::GetCurrencyAmount(std::string_view currencyId) const {
    const auto held = holdings.amounts.find(std::string(currencyId));
    return held == holdings.amounts.end() ? 0 : held->second;
}

bool StoredPlayer::HasInfiniteHearts() const {
    const auto& runs = call.State<WonBoosts>().runs;
    const auto hearts = runs.find(MiscParams::InfiniteHeartsBoostID());
    return hearts != runs.end() && hearts->second.end > QZUtils::EpochTime();
}

bool StoredPlayer::OwnsSkin(std::string_view skinId) const {
    return std::ranges::count(holdings.skins, skinId) > 0;
}

RegenerationTimersMessage StoredPlayer::GetTimers() const {
    RegenerationTimersMessage timers{.times = holdings.regenerationTimes};
    for (const auto& [currencyId, time] : timers.times) timers.amounts[currencyId] = GetCurrencyAmount(currencyId);
    return timers;
}

// The timer runs exactly while the bank is not full. It moves on by whole periods, so no part of one is lost.
void StoredPlayer::Regenerate(const CurrencyData& currency) {
    const int64_t period = int64_t{60} * currency.RegenerationTimeInMin;
    if (period <= 0) return;
    const int64_t now = QZUtils::EpochTime();
    uint32_t& time = holdings.regenerationTimes[currency.ID];
    const int held = GetCurrencyAmount(currency.ID);
    const int missing = std::max(GetBankSize(currency) - held, 0);

    const int64_t since = time == 0 ? now : std::min<int64_t>(time, now);
    const auto grown = static_cast<int>(std::min<int64_t>((now - since) / period, missing));
    if (grown > 0) changes.Note(Category::Currency, currency.ID, holdings.amounts[currency.ID] = held + grown, 0);
    const auto newTime = static_cast<uint32_t>(grown == missing ? 0 : since + grown * period);
    hasTimerChanged |= std::exchange(time, newTime) != newTime;
}

int StoredPlayer::ChangeAmount(std::string_view currencyId, int64_t change) {
    int& amount = holdings.amounts[std::string(currencyId)];
    const int before = std::exchange(amount, AddUpTo(amount, change));
    changes.Note(Category::Currency, currencyId, amount, amount - before);
    if (const CurrencyData* currency = CurrencyDataManager::Instance().GetData(currencyId, AllowNull))
        Regenerate(*currency);
    return amount;
}

void StoredPlayer::Charge(std::string_view currencyId, int64_t amount) {
    if (amount < 0) Refuse(ErrorCode::BadRequest);
    if (amount > GetCurrencyAmount(currencyId)) Refuse(ErrorCode::TooLittleCurrency);
    if (amount > 0) ChangeAmount(currencyId, -amount);
}

void StoredPlayer::Charge(std::span<const ItemDataStrings> prices) {
    for (const ItemDataStrings& price : prices) Charge(price.CurrencyID, price.CurrencyAmount);
}

void StoredPlayer::TakePoster(const PosterData& poster) {
    int& copies = holdings.posters[poster.ID];
    if (copies < 1) Refuse(ErrorCode::NotOwned);
    changes.Note(Category::Poster, poster.ID, --copies, -1);
}

RewardEntry StoredPlayer::Grant(std::string_view itemId, int amount) {
    const std::optional<RewardEntry> reward = RewardEntry::TryMake(itemId, amount);
    if (!reward || !reward->HasItem()) Refuse(ErrorCode::UnknownId);
    return Grant(*reward);
}

RewardEntry StoredPlayer::Grant(const RewardEntry& reward) {
    if (reward.Amount < 0) Refuse(ErrorCode::BadRequest);
    RewardEntry granted = reward;
    InventoryItem& item = granted.ItemRewarded;
    if (reward.Amount == 0) return granted;
    Deeds::Tell(call, {"obtainItem", {reward.GetItemID()}, reward.Amount});
    if (item.Poster) Deeds::Tell(call, {"poster", {item.Poster->ID}, reward.Amount});

    if (const CurrencyData* currency = item.Consumable ? item.Consumable->ConsumableCurrency : item.Currency) {
        item.Balance = GrantCurrency(*currency, reward.Amount);
        CompletePoster(*currency);
    } else if (item.Poster) {
        GrantPoster(granted);
    } else if (item.Skin) {
        GrantSkin(granted);
    } else if (item.Weapon) {
        GrantWeapons(*item.Weapon, reward.Amount);
    } else if (item.Boost) {
        call.State<WonBoosts>().Start(item.Boost->ID, QZUtils::EpochTime(), reward.Amount);
    }
    return granted;
}

void StoredPlayer::RepeatAmount(const RewardEntry& reward) {
    const InventoryItem& item = reward.ItemRewarded;
    if (const CurrencyData* currency = item.Consumable ? item.Consumable->ConsumableCurrency : item.Currency)
        ChangeAmount(currency->ID, 0);
}

int StoredPlayer::GrantCurrency(const CurrencyData& currency, int amount) {
    if (currency.ID != CurrencyIds::PlayerRankXP) return ChangeAmount(currency.ID, amount);
    const int before = std::exchange(holdings.rankXP, AddUpTo(holdings.rankXP, amount));
    changes.Note(Category::None, InventoryUpdate::rankXP, holdings.rankXP, holdings.rankXP - before);
    UpdateRankLevel();
    Deeds::Tell(call, {"playerXP", {}, amount});
    return holdings.rankXP;
}

// Shards of a superstar with a fee stay as they are, until the player agrees to pay it.
void StoredPlayer::CompletePoster(const CurrencyData& shard) {
    const PosterData* poster = ShardUnlocks::FindPoster(shard.ID);
    if (!poster || !ShardUnlocks::RecruitsByItself(*poster) || !IsNew(*poster)) return;
    const int needed = RecipeDataManager::Instance().GetRecipeFromCurrency(shard.ID).shardCount;
    if (GetCurrencyAmount(shard.ID) < needed) return;
    Charge(shard.ID, needed);
    Grant(poster->ID, 1);
}

bool StoredPlayer::IsNew(const PosterData& poster) const {
    const auto held = holdings.posters.find(poster.ID);
    if (held != holdings.posters.end() && held->second > 0) return false;
    return !poster.WrestlerToRecruit || !FindWrestlerOfGroup(poster.WrestlerToRecruit->SSGroupID);
}

// The player keeps the one copy that recruits. A poster that says nothing about further copies keeps those too.
void StoredPlayer::GrantPoster(RewardEntry& reward) {
    const PosterData& poster = *reward.ItemRewarded.Poster;
    const WrestlerData* recruit = poster.WrestlerToRecruit;
    int& copies = holdings.posters[poster.ID];
    const bool isNew = IsNew(poster);
    const CurrencyData* shard = recruit && poster.DupeValue > 0 ? recruit->ShardType : nullptr;
    const int kept = !shard ? reward.Amount : isNew ? 1 : 0;

    if (kept > 0) changes.Note(Category::Poster, poster.ID, copies = AddUpTo(copies, kept), kept);
    reward.ItemRewarded.PosterUsage = isNew ? PosterUsageType::New : PosterUsageType::Dupe;
    reward.ItemRewarded.Balance = copies;
    Convert(reward, shard, int64_t{reward.Amount - kept} * poster.DupeValue);
}

void StoredPlayer::GrantSkin(RewardEntry& reward) {
    const SkinData& skin = *reward.ItemRewarded.Skin;
    int duplicates = reward.Amount;
    if (!OwnsSkin(skin.ID)) {
        --duplicates;
        holdings.skins.push_back(skin.ID);
        changes.Note(Category::Skins, skin.ID, 1, 1);
        if (const WrestlerPtr wrestler = FindWrestlerOfGroup(skin.SSGroupID)) HandOverSkins(*wrestler);
    }
    reward.ItemRewarded.Balance = 1;
    Convert(reward, skin.DuplicateRewardCurrency, int64_t{duplicates} * skin.DuplicateRewardValue);
}

void StoredPlayer::HandOverSkins(WrestlerItem& wrestler) const {
    for (const SkinData* skin : SkinDataManager::Instance().FindAll(wrestler.Form->SSGroupID)) {
        if (OwnsSkin(skin->ID) && !wrestler.IsAcquiredSkin(*skin)) wrestler.acquiredSkinIDs.push_back(skin->ID);
    }
}

void StoredPlayer::Convert(RewardEntry& duplicate, const CurrencyData* currency, int64_t amount) {
    if (!currency || amount <= 0) return;
    const RewardEntry replacement(InventoryItem(currency), AddUpTo(0, amount));
    duplicate.ConvertedToItem = std::make_shared<RewardEntry>(Grant(replacement));
}

void StoredPlayer::GrantWeapons(const WeaponData& weapon, int count) {
    if (count > mostWeaponsAtOnce) Refuse(ErrorCode::LimitReached);
    Collection& owned = GetCollection();
    for (int i = 0; i < count; ++i) {
        const JsonObject record = owned.AddWeapon(weapon).ToDict(true);
        changes.Note(Category::Weapons, weapon.ID, owned.CountWeapons(weapon), 1).weapons.push_back(record);
    }
}

void StoredPlayer::UpdateRankLevel() {
    const XPTableData* ranks = XPTableDataManager::Instance().GetData("PlayerRank", AllowNull);
    rankLevel = ranks ? ranks->GetCurrentLevel(holdings.rankXP) : 0;
}

// The superstars ask their owner for weapons while they are read, so the collection must be in place before that.
Collection& StoredPlayer::GetCollection() const {
    if (!collection) {
        collection = std::make_unique<Collection>(call.State<StoredCollection>(), *this);
        collection->Read();
        const std::vector<std::string>& booked = call.State<FeudBooking>().groupIds;
        for (const WrestlerPtr& wrestler : collection->wrestlers) {
            wrestler->InFactionFeud = std::ranges::count(booked, wrestler->Form->SSGroupID) > 0;
            // Here only a booking locks a look, and that of the stored record may be over.
            wrestler->isLookLocked = false;
        }
    }
    return *collection;
}

std::span<const WrestlerPtr> StoredPlayer::GetWrestlers() const {
    return GetCollection().wrestlers;
}

WrestlerItem& StoredPlayer::RequireWrestler(std::string_view wrestlerId) const {
    for (const WrestlerPtr& wrestler : GetWrestlers()) {
        if (wrestler->Form->ID == wrestlerId) return *wrestler;
    }
    Refuse(ErrorCode::NotOwned);
}

WrestlerItem& StoredPlayer::AddWrestler(const WrestlerData& form) {
    if (FindWrestlerOfGroup(form.SSGroupID)) Refuse(ErrorCode::LimitReached);
    WrestlerItem& wrestler = GetCollection().AddWrestler(form);
    HandOverSkins(wrestler);
    return wrestler;
}

WeaponPtr StoredPlayer::FindWeapon(std::string_view uniqueId) const {
    const std::vector<WeaponPtr>& weapons = GetCollection().weapons;
    const auto found = std::ranges::find(weapons, uniqueId, &WeaponItem::UniqueID);
    return found == weapons.end() ? nullptr : *found;
}

WeaponPtr StoredPlayer::RequireWeapon(std::string_view uniqueId) const {
    const WeaponPtr weapon = FindWeapon(uniqueId);
    if (!weapon) Refuse(ErrorCode::NotOwned);
    return weapon;
}

void StoredPlayer::RemoveWeapon(WeaponPtr weapon) {
    std::erase(GetCollection().weapons, weapon);
    for (const WrestlerPtr& wrestler : GetWrestlers()) std::erase(wrestler->WeaponSet, weapon);
}

JsonArray StoredPlayer::GetWrestlerRecords() const {
    JsonArray records;
    for (const WrestlerPtr& wrestler : GetWrestlers()) records.push_back(wrestler->ToServerRecord());
    return records;
}

JsonArray StoredPlayer::GetWeaponRecords() const {
    JsonArray records;
    for (const WeaponPtr& weapon : GetCollection().weapons) records.push_back(weapon->ToDict(true));
    return records;
}

InventoryUpdateMessage StoredPlayer::TakeUpdate() {
    return {std::exchange(changes, {}).ToJson(), transaction.ToJson()};
}

void StoredPlayer::Finish() {
    if (collection) collection->Write();
    if (!changes.items.empty()) call.Send(TakeUpdate());
    if (hasTimerChanged) call.Send(RegenerationTimersMessage{.times = holdings.regenerationTimes});
}
