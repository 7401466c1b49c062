#include "profile/inventory/GRResourceData.h"
#include "engine/base/Log.h"
#include "engine/base/Tolerating.h"
#include "loot/rules/RewardEntry.h"
#include "modes/events/IAchievements.h"
#include "net/protocol/RosterRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/FreshNews.h"
#include "profile/inventory/InventoryBadges.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "profile/tables/CurrencyData.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/looks/SkinData.h"

namespace {

using Category = InventoryUpdate::Category;

GRMultiplayerData& GetLineUps() {
    return Saved<GRMultiplayerData>();
}

/// The server may know rows that this client's tables lack. Such a record is left out, not the whole message.
template <class Table>
auto FindRowOf(const JsonObject& record) {
    const std::string id = QZUtils::LoadString(record, "ID", "");
    const auto* row = Table::Instance().GetData(id, AllowNull);
    if (!row) Log::Warning("The server has sent a record of \"{}\", which the tables do not know", id);
    return row;
}

/// Takes each record of a list by itself.
void ForEachRecord(const JsonArray& records, std::string_view what,
                   const std::function<void(const JsonObject&)>& take) {
    for (const JsonValue& record : records) Tolerating(what, [&] { take(record.as_object()); });
}

// The list of skins travels in the save. If the save after a new skin was lost, the server's record still has it.
void RecoverSkins(const WrestlerItem& wrestler, std::vector<const SkinData*>& skins) {
    for (const std::string& skinId : wrestler.acquiredSkinIDs) {
        const SkinData* skin = SkinDataManager::Instance().GetData(skinId, AllowNull);
        if (skin && std::ranges::count(skins, skin) == 0) skins.push_back(skin);
    }
}

void ApplyExperience(const InventoryUpdate::Item& item, const GRAnalyticsTransaction& transaction) {
    if (item.id == InventoryUpdate::rankXP) {
        GRPlayerData& account = GRPlayerData::Current();
        account.PreMatchRankXP = account.RankXP;
        account.SetPlayerRankXP(item.total, transaction);
    } else if (item.id == InventoryUpdate::factionXP) {
        Analytics::TrackGameTransaction(item.id, item.id, item.change, item.total, transaction);
    }
}

}  // namespace

std::vector<RewardEntry> GRResourceData::ProcessUpdateInventory(const InventoryUpdate& update,
                                                                const Transaction& transaction) {
    std::vector<RewardEntry> rewards;
    bool hasPosters = false;
    isRosterBadgeStale = false;
    for (const InventoryUpdate::Item& item : update.items) {
        Tolerating("The server's " + item.id, [&] { ApplyItem(item, transaction); });
        hasPosters |= item.category == Category::Poster && item.total > 0;
        if (item.change == 0 || item.category == Category::None || item.category == Category::Unknown) continue;
        if (auto reward = RewardEntry::TryMake(item.id, item.change)) rewards.push_back(std::move(*reward));
    }
    // The first upgrades of a move cost nothing but coins.
    const bool hasCoins = std::ranges::count(update.items, CurrencyIds::SoftCurrency, &InventoryUpdate::Item::id) > 0;
    if (std::exchange(isRosterBadgeStale, false) || hasCoins) InventoryBadges::UpdateHangerStackCount();
    if (hasPosters) PlayerInfoScript::Instance()->UnlockCharacters();
    return rewards;
}

void GRResourceData::ApplyItem(const InventoryUpdate::Item& item, const Transaction& transaction) {
    const bool isAmount = item.category != Category::Skins && item.category != Category::Weapons;
    if (isAmount && !FreshNews::IsFresh(item.id)) return;
    switch (item.category) {
    case Category::Currency: return SetCurrencyToInventoryLocal(item.id, item.total, transaction);
    case Category::Poster: return SetPosterToInventory(item.id, item.total, transaction);
    case Category::Skins:
        if (item.change >= 0) AddSkinsLocal({SkinDataManager::Instance().GetData(item.id, AllowNull)}, transaction);
        return;
    case Category::Weapons: {
        const WeaponData* weapon = WeaponDataManager::Instance().GetData(item.id, AllowNull);
        Analytics::TrackGameTransaction(item.id, weapon ? weapon->Name : item.id, item.change, 0, transaction);
        for (const JsonObject& record : item.weapons) StoreWeapon(record);
        return;
    }
    case Category::None: return ApplyExperience(item, transaction);
    case Category::Unknown: return;
    }
}

WeaponPtr GRResourceData::StoreWeapon(const JsonObject& record) {
    if (!FindRowOf<WeaponDataManager>(record)) return nullptr;
    const auto read = std::make_shared<WeaponItem>(record, this);
    const auto [stored, isNew] = Weapons.emplace(read->UniqueID, read);
    if (!isNew) stored->second->Deserialize(record);
    return stored->second;
}

void GRResourceData::DeserializeWeapons(const JsonArray& records) {
    decltype(Weapons) listed;
    ForEachRecord(records, "One of the server's weapons", [&](const JsonObject& record) {
        if (const WeaponPtr weapon = StoreWeapon(record)) listed[weapon->UniqueID] = weapon;
    });
    for (const auto& [uniqueId, weapon] : Weapons) {
        if (!listed.contains(uniqueId)) weapon->owner = nullptr;
    }
    Weapons = std::move(listed);
    std::erase_if(GRPlayerData::Current().Trackers.NewWeaponTracker,
                  [this](const auto& seen) { return !Weapons.contains(seen.first); });
}

// The owned superstar of the record's group takes the record over, so whoever holds it holds the living one.
WrestlerPtr GRResourceData::ReadWrestler(const JsonObject& record) {
    const WrestlerData* form = FindRowOf<WrestlerDataManager>(record);
    if (!form) return nullptr;
    WrestlerPtr wrestler = GetWrestlerBySSGroupID(form->SSGroupID);
    if (wrestler) {
        wrestler->Deserialize(record);
    } else {
        wrestler = std::make_shared<WrestlerItem>(record, this);
    }
    RecoverSkins(*wrestler, Skins);
    return wrestler;
}

void GRResourceData::DeserializeWrestlers(const JsonArray& records) {
    std::vector<WrestlerPtr> roster;
    ForEachRecord(records, "One of the server's superstars", [&](const JsonObject& record) {
        const WrestlerPtr wrestler = ReadWrestler(record);
        if (wrestler && std::ranges::count(roster, wrestler) == 0) roster.push_back(wrestler);
    });
    hasRosterArrived = true;
    if (roster.empty()) return;

    Wrestlers.Become(roster);
    RelinkTeams();
    for (const WrestlerPtr& wrestler : roster) onWrestlerUpdated.Raise(wrestler);
}

void GRResourceData::RelinkTeams() {
    const auto relink = [this](std::span<WrestlerPtr> team) {
        for (WrestlerPtr& member : team) member = FindOwnedCounterpart(member);
    };
    relink(GameStateData::Current().PlayerWrestlers);
    relink(GetLineUps().OffensiveSS);
    relink(GetLineUps().DefensiveSS);

    std::string& selectedId = GRPlayerData::Current().SelectedWrestlerID;
    const WrestlerData* selected = WrestlerDataManager::Instance().GetData(selectedId, AllowNull);
    if (const WrestlerPtr owned = selected ? GetWrestlerBySSGroupID(selected->SSGroupID) : nullptr) {
        selectedId = owned->Form->ID;
    } else if (selectedId.empty()) {
        selectedId = Wrestlers[0]->Form->ID;
    }
}

WrestlerPtr GRResourceData::ProcessUnlockWrestler(const JsonObject& record) {
    const WrestlerPtr wrestler = ReadWrestler(record);
    if (!wrestler) return nullptr;
    if (std::ranges::count(Wrestlers, wrestler) == 0) Wrestlers.Add(wrestler);
    Neighbour<IAchievements>().SetAchievement(AchievementConditionType::Roster_Size, Wrestlers.size());
    GRPlayerData::Current().Trackers.SetSSBadgeStackInfo(
        PlayerTrackers::SS_MOVE_BADGE_HEADER, wrestler->Form->SSGroupID, wrestler->GetAvailableMoveUpgrades());
    InventoryBadges::UpdateHangerStackCount();
    return wrestler;
}

WrestlerPtr GRResourceData::ProcessRecruitWrestler(const JsonObject& record, const Transaction& transaction) {
    const WrestlerPtr wrestler = ProcessUnlockWrestler(record);
    if (!wrestler) return nullptr;
    Analytics::TrackWrestlerRecruitGameTransaction(*wrestler, transaction);
    Analytics::TrackRemoteVarsLastRecruite(*wrestler);
    ReportRosterSize();
    Analytics::TrackUnlockCharacter(wrestler->Form->ID, Wrestlers.size());
    return wrestler;
}

WrestlerPtr GRResourceData::ProcessEvoWrestler(const JsonObject& record) {
    const WrestlerPtr wrestler = ProcessUnlockWrestler(record);
    if (!wrestler) return nullptr;
    OverwritePlayerWrestlers(wrestler);
    onWrestlerUpdated.Raise(wrestler);
    return wrestler;
}

void GRResourceData::ProcessUpdateWrestler(const JsonObject& record) {
    ProcessUpdateWrestler(record, GetWrestler(QZUtils::LoadString(record, "ID", "")));
}

void GRResourceData::ProcessUpdateWrestler(const JsonObject& record, const WrestlerPtr& wrestler) {
    if (!wrestler) return;
    wrestler->UpdateWrestler(record);
    onWrestlerUpdated.Raise(wrestler);
}

void GRResourceData::ProcessUpdateWrestlers(const JsonArray& records) {
    ForEachRecord(records, "An update of one of the player's superstars",
                  [this](const JsonObject& record) { ProcessUpdateWrestler(record); });
    // Some upgrades of moves wait for a level.
    InventoryBadges::UpdateHangerStackCount();
}

void GRResourceData::ProcessRemoveWrestler(const JsonObject& record, const Transaction& transaction) {
    const WrestlerPtr wrestler = GetWrestler(QZUtils::LoadString(record, "ID", ""));
    if (!wrestler) return;
    Wrestlers.Remove(wrestler);
    Analytics::TrackGameTransaction(wrestler->Form->ID, wrestler->Form->Name(), -1, 0, transaction);
    ReportRosterSize();
}

void GRResourceData::AddWrestlerLocal(WrestlerPtr wrestler, const Transaction& transaction) {
    if (wrestler->UniqueId.empty() || wrestler->UniqueId == "0") wrestler->AssignUniqueId();
    Wrestlers.Add(wrestler);
    Analytics::TrackWrestlerRecruitGameTransaction(*wrestler, transaction);
    ReportRosterSize();
}

void GRResourceData::ReportRosterSize() const {
    GRAnalyticsManager::Instance()->SetProperty("characters_owned", Wrestlers.size());
    Analytics::SetUserAttributeForRemoteVarsSS();
}

void GRResourceData::UnlockWrestler(const std::string& wrestlerId, int cost, Completion answered) {
    if (const WrestlerPtr owned = GetWrestler(wrestlerId)) Analytics::TakeCharacterStatsSnapshot(*owned);
    Analytics::SetCharacterUpgradeCost(cost);
    OnGoingTransactionSubType = wrestlerId;
    MakeOp(UnlockWrestlerRequest{wrestlerId}, std::move(answered))->ExecuteBlocking();
}

void GRResourceData::RecruitWrestler(const std::string& posterId, int cost, Completion answered) {
    Analytics::SetCharacterUpgradeCost(cost);
    MakeOp(RecruitWrestlerRequest{posterId}, std::move(answered))->ExecuteBlocking();
}
