#include "profile/inventory/GRResourceData.h"

#include "core/params/MiscParams.h"
#include "loot/rules/RewardEntry.h"
#include "modes/events/IAchievements.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/ActivationOffers.h"
#include "profile/inventory/InventoryBadges.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/save/Saved.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/RecipeData.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/tables/LevelCurve.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"

namespace {

const CurrencyData* FindCurrency(std::string_view currencyId) {
    return CurrencyDataManager::Instance().GetData(currencyId, AllowNull);
}

/// The posters that the player has ever been rewarded.
struct CollectedPosters {
    static constexpr std::string_view saveKey = "PVEProgressionData";

    std::vector<std::string> ids;

    void Describe(WireFields& f) { f("AlreadyCollectedItems", ids); }
};

void TrackSkin(const SkinData& skin, bool isGained, const GRAnalyticsTransaction& transaction) {
    Analytics::TrackGameTransaction(skin.ID, skin.SkinVisual->SkinName.GetKey(), isGained ? 1 : -1, isGained ? 1 : 0,
                                    transaction);
}

}  // namespace

GRResourceData& GRResourceData::Current() {
    return PlayerInfoScript::Instance()->SaveData.ResourcesData;
}

GRResourceData::GRResourceData() = default;

GRResourceData::~GRResourceData() {
    for (const auto& [uniqueId, weapon] : Weapons) weapon->owner = nullptr;
}

int GRResourceData::GetCurrencyAmount(std::string_view currencyId) const {
    const auto held = CurrencyInventory.find(currencyId);
    return held == CurrencyInventory.end() ? 0 : held->second;
}

int GRResourceData::GetXPValueOfAllXPCurrencies() const {
    return VornXPCurrencyValuesDataManager::Instance().GetXPValueOfAllXPCurrencies(*this);
}

int GRResourceData::GetAmountOfCategory(CurrencyCategoryEnum category) const {
    int64_t sum = 0;
    for (const auto& [currencyId, amount] : CurrencyInventory) {
        const CurrencyData* currency = FindCurrency(currencyId);
        if (currency && currency->CurrencyCategory == category) sum += amount;
    }
    return static_cast<int>(std::min<int64_t>(sum, std::numeric_limits<int>::max()));
}

int GRResourceData::GetGachaTokenCount() const {
    return GetAmountOfCategory(CurrencyCategoryEnum::GachaToken);
}

int GRResourceData::GetHealthPackCapacity() {
    return MiscParams::HealthPackBankMax();
}

bool GRResourceData::IsFightTicketBankMax() const {
    return FightCardGenericCurrency() >= MiscParams::FightCardTicketMax();
}

void GRResourceData::ReplaceCurrencyInventory(Amounts amounts) {
    CurrencyInventory = std::move(amounts);
    InventoryBadges::UpdateInventoryRelatedStackCounts();
}

void GRResourceData::SetCurrencyToInventoryLocal(const std::string& currencyId, int amount,
                                                 const Transaction& transaction) {
    const int total = std::max(amount, 0);
    const int change = total - GetCurrencyAmount(currencyId);
    if (change == 0) return;
    CurrencyInventory[currencyId] = total;
    OnAmountChanged(currencyId, change, transaction);
}

void GRResourceData::AddCurrencyToInventoryLocal(const std::string& currencyId, int delta,
                                                 const Transaction& transaction) {
    if (delta < 1) return;
    int& amount = CurrencyInventory[currencyId];
    amount += std::min(delta, std::numeric_limits<int>::max() - amount);
    OnAmountChanged(currencyId, delta, transaction);
}

void GRResourceData::ConsumeCurrencyFromInventoryLocal(const std::string& currencyId, int delta,
                                                       const Transaction& transaction) {
    const auto held = CurrencyInventory.find(currencyId);
    if (delta < 1 || held == CurrencyInventory.end() || !FindCurrency(currencyId)) return;
    held->second = std::max(held->second - delta, 0);
    OnAmountChanged(currencyId, -delta, transaction);
}

void GRResourceData::OnAmountChanged(const std::string& currencyId, int change, const Transaction& transaction) {
    InventoryBadges::UpdateInventoryRelatedStackCounts();
    if (const CurrencyData* currency = FindCurrency(currencyId)) {
        const bool isShard = currency->CurrencyCategory == CurrencyCategoryEnum::CharacterShard;
        if (isShard || currency->CurrencyCategory == CurrencyCategoryEnum::AbilityToken) isRosterBadgeStale = true;
        if (isShard && change > 0) ActivationOffers::CheckForVornActivatePromote(*currency);
    }
    Analytics::TrackCurrencyTransaction(currencyId, change, GetCurrencyAmount(currencyId), transaction);
    Neighbour<IAchievements>().SetCurrencyAchievement(currencyId, change);
}

void GRResourceData::UpdateLastCurrencies(bool forceUpdate) {
    if (forceUpdate || LastHardCurrency < 0) LastHardCurrency = HardCurrency();
    if (forceUpdate || LastSoftCurrency < 0) LastSoftCurrency = SoftCurrency();
    if (forceUpdate || LastStarCurrency < 0) LastStarCurrency = GRPlayerData::Current().RankXP;
}

void GRResourceData::TrackCurrentShardAmounts() {
    LastShardCurrencies.clear();
    for (const RecipeData* recipe : RecipeDataManager::Instance().GetDatabase()) {
        for (const ItemDataStrings& input : recipe->Input) {
            const CurrencyData* currency = input.GetCurrencyData();
            if (!currency) continue;
            const int amount = GetCurrencyAmount(currency->ID);
            if (currency->CurrencyCategory == CurrencyCategoryEnum::Consumable)
                LastShardCurrencies[currency->ID] = amount;
            if (currency->CurrencyCategory != CurrencyCategoryEnum::CharacterShard) continue;
            for (const ItemDataStrings& output : recipe->Output) {
                const PosterData* poster = PosterDataManager::Instance().GetData(output.CurrencyID, AllowNull);
                if (poster) LastShardCurrencies[currency->ID] = OwnsWrestlerOf(*poster) ? -1 : amount;
            }
        }
    }
}

bool GRResourceData::OwnsWrestlerOf(const PosterData& poster) const {
    return poster.WrestlerToRecruit && GetWrestlerBySSGroupID(poster.WrestlerToRecruit->SSGroupID);
}

int GRResourceData::GetPosterCount(const PosterData* poster) const {
    const auto held = std::ranges::find(Posters, poster, &HeldPoster::poster);
    return held == Posters.end() ? 0 : held->count;
}

int GRResourceData::GetTotalPosterCount() const {
    int total = 0;
    for (const auto& [poster, count] : Posters) total += poster->WrestlerToRecruit ? count : 0;
    return total;
}

const PosterData* GRResourceData::GetPosterDataByWresterId(std::string_view wrestlerId) const {
    for (const auto& [poster, count] : Posters) {
        if (poster->WrestlerToRecruit && poster->WrestlerToRecruit->ID == wrestlerId) return poster;
    }
    return nullptr;
}

std::vector<const PosterData*> GRResourceData::GetRecruitablePosters() const {
    std::vector<const PosterData*> recruitable;
    for (const auto& [poster, count] : Posters) {
        if (count > 0 && poster->WrestlerToRecruit && !OwnsWrestlerOf(*poster)) recruitable.push_back(poster);
    }
    return recruitable;
}

void GRResourceData::LoadPosterCount(const PosterData& poster, int count) {
    auto held = std::ranges::find(Posters, &poster, &HeldPoster::poster);
    if (held == Posters.end()) held = Posters.insert(held, {&poster});
    held->count = std::max(count, 0);
}

void GRResourceData::SetPosterToInventory(std::string_view posterId, int count, const Transaction& transaction) {
    const PosterData* poster = PosterDataManager::Instance().GetData(posterId, AllowNull);
    if (!poster) return;
    const int change = std::max(count, 0) - GetPosterCount(poster);
    if (change > 0) AddPosterLocal(*poster, change);
    if (change < 0) RemovePosterLocal(*poster, -change, transaction);
}

void GRResourceData::AddPosterLocal(const PosterData& poster, int count) {
    LoadPosterCount(poster, GetPosterCount(&poster) + count);
    InventoryBadges::UpdateHangerStackCount();
}

void GRResourceData::RemovePosterLocal(const PosterData& poster, int count, const Transaction& transaction) {
    const int left = GetPosterCount(&poster) - count;
    if (count < 1 || left < 0) return;
    LoadPosterCount(poster, left);
    Analytics::TrackGameTransaction(poster.ID, poster.Name, -count, left, transaction);
    GRAnalyticsManager::Instance()->SetProperty("posters_balance", GetTotalPosterCount());
    InventoryBadges::UpdateHangerStackCount();
}

void GRResourceData::AddSkinsLocal(const std::vector<const SkinData*>& skins, const Transaction& transaction) {
    for (const SkinData* skin : skins) {
        if (!skin) continue;
        if (std::ranges::find(Skins, skin) == Skins.end()) {
            Skins.push_back(skin);
            TrackSkin(*skin, true, transaction);
        }
        const WrestlerPtr wrestler = GetWrestlerBySSGroupID(skin->SSGroupID);
        if (wrestler && !wrestler->IsAcquiredSkin(*skin)) wrestler->acquiredSkinIDs.push_back(skin->ID);
        NewSkinsStackManager::Instance()->Add(skin->ID);
        PlayerInfoScript::SaveGR();
    }
}

void GRResourceData::RemoveSkinsLocal(const std::vector<std::string>& skinIds, const Transaction& transaction) {
    for (const std::string& skinId : skinIds) {
        const SkinData* skin = SkinDataManager::Instance().GetData(skinId, AllowNull);
        if (!skin) continue;
        if (std::erase(Skins, skin) > 0) TrackSkin(*skin, false, transaction);
        const WrestlerPtr wrestler = GetWrestlerBySSGroupID(skin->SSGroupID);
        if (wrestler) std::erase(wrestler->acquiredSkinIDs, skin->ID);
        NewSkinsStackManager::Instance()->Remove(skin->ID);
        PlayerInfoScript::SaveGR();
    }
}

void GRResourceData::AddRewardInventoryItemLocal(const RewardEntry& entry, const Transaction& transaction,
                                                 bool addToCollectedList) {
    const InventoryItem& item = entry.ItemRewarded;
    if (item.Poster) {
        AddPosterLocal(*item.Poster, entry.Amount);
    } else if (item.Skin) {
        AddSkinsLocal({item.Skin}, transaction);
    } else if (item.Currency && item.Currency->ID == CurrencyIds::PlayerRankXP) {
        GRPlayerData::Current().AddPlayerRankXP(entry.Amount, transaction);
    } else if (item.Currency) {
        AddCurrencyToInventoryLocal(item.Currency->ID, entry.Amount, transaction);
    }
    if (addToCollectedList) AddInventoryItemToCollectedList(entry);
}

void GRResourceData::AddInventoryItemToCollectedList(const RewardEntry& entry) {
    if (entry.ItemRewarded.Poster && !IsInventoryItemAlreadyCollected(entry)) {
        Saved<CollectedPosters>().ids.push_back(entry.GetItemID());
    }
}

bool GRResourceData::IsInventoryItemAlreadyCollected(const RewardEntry& entry) {
    if (!entry.ItemRewarded.Poster) return entry.ItemRewarded.Currency != nullptr;
    return std::ranges::count(Saved<CollectedPosters>().ids, entry.GetItemID()) > 0;
}
