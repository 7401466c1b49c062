/*
 * Reports gains, spending and roster changes along two paths: GRAnalyticsManager takes events and
 * user properties, and QelSegmentationManager takes attributes through
 * SetUserAttributeForRemoteVars. An attribute set with forceUpdate also schedules a delayed
 * refresh of the player's variables, which further calls during the wait share. The stats before
 * an upgrade, its price and the handle of that refresh live in the Pending that WorldService hands
 * out. Snapshot and price therefore have to be set before TrackCharacterProgression, which puts
 * them in its event and then reports the whole roster.
 */
#include "profile/EconomyEvents.h"

#include <fmt/core.h>

#include "core/platform/Platform.h"
#include "core/text/QelLocalization.h"
#include "core/util/QelCSUtils.h"
#include "engine/base/Clock.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "loot/rules/RewardEntry.h"
#include "net/transport/PrivateServer.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/quality/DeviceInfo.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "services/segmentation/QelSegmentationManager.h"
#include "services/segmentation/SegmentationEvents.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "ui/framework/screens/ITutorial.h"

namespace Analytics {
namespace {

// The wait gathers changes that come close together: attributes set at 0, 2 and 5 seconds lead to
// one refresh at 6.
constexpr double refreshDelaySeconds = 6;
constexpr int highestReportedTier = 12;

// Links a currency to the user property that carries its balance. With an empty attribute, the
// balance is sent as a property only, and a change of it asks for no refresh.
struct Balance {
    std::string_view currencyId;
    const char* property;
    std::string_view attribute = {};
};
constexpr Balance reportedBalances[] = {
    {CurrencyIds::SoftCurrency, "soft_currency_balance", "lp.sc"},
    {CurrencyIds::HardCurrency, "hard_currency_balance", "lp.hc"},
    {CurrencyIds::PVPGachaToken, "pvp_gacha_tokens"},
    {CurrencyIds::QuestGachaToken, "quest_gacha_tokens"},
    {CurrencyIds::PremiumGachaToken, "premium_gacha_tokens"},
    {CurrencyIds::SkinShardToken, "skin_mask_currency"},
};

// Snapshot and report both walk this table, so every stat the event reads was filled in before.
// Each stem gives two parameters: PWR goes out as red_before and red_after.
constexpr std::pair<const char*, WrestlerStat> statStems[] = {
    {"purple", WrestlerStat::CHT}, {"yellow", WrestlerStat::RES}, {"red", WrestlerStat::PWR},
    {"blue", WrestlerStat::AGI},   {"green", WrestlerStat::TEC},  {"black", WrestlerStat::ATK},
    {"health", WrestlerStat::HP},
};

// State kept between calls. statsBefore is empty unless a snapshot waits for its event, and that
// is what TrackCharacterProgression tests.
struct Pending {
    std::optional<PerStat<int>> statsBefore;
    int upgradeCost = 0;
    RoutineHandle variableRefresh;
};

// It ends once the update is asked for, without waiting for the answer. From then on
// UpdateSegmentationVariables can start another wait, so an attribute set during the fetch gets a
// refresh of its own.
Routine RefreshVariablesSoon() {
    co_await Seconds(refreshDelaySeconds);
    const double start = World::GetClock().GetRealTime();
    TrackSegmentationVarsEvent("begin_segmentation_force_refresh");
    // The start time is captured by value because the routine may be over when the answer comes.
    // The measured time leaves out the wait of 6 seconds, and an update that is not done sends no
    // end event.
    QelSegmentationManager::Instance().ForceContentUpdate(Completion([start](Outcome outcome) {
        if (outcome != Outcome::Done) return;
        const double elapsed = World::GetClock().GetRealTime() - start;
        TrackSegmentationVarsEvent("end_segmentation_force_refresh", {{"refresh_elapsed_time", elapsed}});
    }));
}

std::string GetClassName(const WrestlerItem& wrestler) {
    return std::string(GetEnumName(wrestler.GetMainGemType()));
}

void SetCharacterCounts(const Roster& roster) {
    std::map<std::string, int> byClass;
    // The entries for tier 1 keep both maps from being empty, so rbegin is valid even without
    // wrestlers. An empty roster then reports a count of 0 and an empty group list for tier 1.
    std::map<int, int> byRarity{{1, 0}};
    std::map<int, std::string> groupsByGear{{1, ""}};
    for (const WrestlerPtr& wrestler : roster) {
        ++byClass[ToLower(GetClassName(*wrestler))];
        ++byRarity[wrestler->Form->Rarity];
        std::string& groups = groupsByGear[wrestler->GearLevel];
        groups += (groups.empty() ? "" : ";") + wrestler->Form->SSGroupID;
    }
    for (const auto& [name, count] : byClass) SetUserAttributeForRemoteVars("lp.characters." + name, count, false);
    for (int gear = 1; gear <= std::min(groupsByGear.rbegin()->first, highestReportedTier); ++gear) {
        SetUserAttributeForRemoteVars(fmt::format("lp.characters.gear{}", gear), JsonValue(groupsByGear[gear]), false);
    }
    // Gaps are reported as well, as in the loop above: rarities 2, 2 and 4 give 0 for rarity1, 2
    // for rarity2, 0 for rarity3 and 1 for rarity4. The lookup inserts the missing keys, but these
    // lie below the largest, so the loop's bound does not move.
    for (int rarity = 1; rarity <= std::min(byRarity.rbegin()->first, highestReportedTier); ++rarity) {
        SetUserAttributeForRemoteVars(fmt::format("lp.characters.rarity{}", rarity), byRarity[rarity], false);
    }
}

}  // namespace

void TrackGameTransaction(std::string_view itemId, std::string_view itemName, double quantity, double balance,
                          const GRAnalyticsTransaction& transaction) {
    // Only the event is dropped here. TrackCurrencyTransaction still brings the balance's property
    // and attribute up to date for such a transaction.
    if (transaction.ignoreGameTransactions) return;
    // Both currency changes are in each event, with 0 where the item is another one: a quantity of
    // -200 soft currency gives changes of -200 and 0.
    JsonObject parameters{
        {"trans_type", transaction.type},
        {"trans_desc", transaction.description},
        {"item_id", itemId},
        {"item_name", QelLocalization::Get(itemName)},
        {"time", static_cast<double>(transaction.GetElapsedSeconds())},
        {"quantity", quantity},
        {"item_balance", balance},
        {"transaction_id", transaction.id},
        {"tickets", GRResourceData::Current().FightCardGenericCurrency()},
        {"soft_currency_change", itemId == CurrencyIds::SoftCurrency ? quantity : 0},
        {"hard_currency_change", itemId == CurrencyIds::HardCurrency ? quantity : 0},
    };
    if (!transaction.subType.empty()) parameters["subtype_id"] = transaction.subType;
    if (!Neighbour<ITutorial>().IsFTUEComplete()) parameters["context"] = "tutorial";
    const std::string name = fmt::format("sys.transaction.{}.{}", transaction.type, transaction.description);
    GRAnalyticsManager::Instance()->TrackEvent(name, std::move(parameters), "sys.transaction");
}

void TrackCurrencyTransaction(std::string_view currencyId, int change, int total,
                              const GRAnalyticsTransaction& transaction) {
    // A currency without a table row gets no event, since its name comes from there, but its
    // balance is reported below all the same.
    if (const CurrencyData* currency = CurrencyDataManager::Instance().GetData(currencyId, AllowNull)) {
        TrackGameTransaction(currencyId, currency->CurrencyNameUnlocalized, change, total, transaction);
    }
    const Balance* balance = std::ranges::find(reportedBalances, currencyId, &Balance::currencyId);
    if (balance == std::end(reportedBalances)) return;
    GRAnalyticsManager::Instance()->SetProperty(balance->property, total);
    if (!balance->attribute.empty()) SetUserAttributeForRemoteVars(balance->attribute, total, true);
}

void TrackStartingQuantities() {
    const GRAnalyticsTransaction transaction("rewards", "tutorial");
    for (const auto& [currencyId, amount] : GRResourceData::Current().CurrencyInventory) {
        // The amount serves as both the change and the total, as if the player had started from
        // nothing: 100 held is reported as 100 gained, leaving 100. Entries of 0 are skipped.
        if (amount > 0) TrackCurrencyTransaction(currencyId, amount, amount, transaction);
    }
}

void TrackGacha(std::string_view gachaId, const RewardEntry& reward, int packCount, bool usedToken,
                std::string_view transactionId) {
    const int rarity = reward.ItemRewarded.Rarity;
    JsonObject parameters{
        {"gacha_id", gachaId},
        {"transaction_id", transactionId},
        {"open_context", usedToken ? "reward" : "currency"},
        {"pack_size", packCount},
        {"item_id", reward.GetItemID()},
        {"item_name", reward.DisplayName()},
        {"item_quantity", reward.Amount},
        {"item_rarity", rarity >= 1 ? JsonValue(rarity) : JsonValue()},
    };
    GRAnalyticsManager::Instance()->TrackEvent("gacha_open", std::move(parameters));
}

void TrackWrestlerRecruitGameTransaction(const WrestlerItem& wrestler, const GRAnalyticsTransaction& transaction) {
    TrackGameTransaction(wrestler.Form->ID, wrestler.Form->Name(), 1, 1, transaction);
}

void TrackUnlockCharacter(std::string_view wrestlerId, int rosterSize) {
    GRAnalyticsManager::Instance()->TrackEvent("unlock_character",
                                               {{"character_id", wrestlerId}, {"num_now_unlocked", rosterSize}});
}

void TrackPlayerLevelup(int level, double secondsSinceLastLevelup) {
    GRAnalyticsManager::Instance()->TrackEvent(
        "level_up_player",
        {{"timebetweenlevelup", secondsSinceLastLevelup}, {"previous_level", level - 1}, {"level", level}});
}

// A snapshot that no event has used yet is replaced by a fresh one, so the latest call counts.
void TakeCharacterStatsSnapshot(const WrestlerItem& wrestler) {
    PerStat<int>& stats = WorldService<Pending>().statsBefore.emplace();
    for (const auto& [stem, stat] : statStems) stats[stat] = wrestler.GetStat(stat);
}

void SetCharacterUpgradeCost(int cost) {
    WorldService<Pending>().upgradeCost = cost;
}

// The wrestler has to be in the new state already, as the values after the change are read from it
// here. The price is given as a positive number and sent negated: 300 becomes -300.
void TrackCharacterProgression(const WrestlerItem& wrestler, std::string_view progressionType, int baseRarity,
                               std::string_view transactionId) {
    Pending& pending = WorldService<Pending>();
    // Without a snapshot the current stats stand in for the earlier ones, so before and after are
    // equal and the reads below never meet an empty optional.
    if (!pending.statsBefore) TakeCharacterStatsSnapshot(wrestler);
    JsonObject parameters{
        {"progression_type", progressionType},     {"character_base_rarity", baseRarity},
        {"transaction_id", transactionId},         {"character_id", wrestler.Form->ID},
        {"character_name", wrestler.Form->Name()}, {"character_rarity", wrestler.Form->Rarity},
        {"character_level", wrestler.Level()},     {"soft_currency", -pending.upgradeCost},
    };
    for (const auto& [stem, stat] : statStems) {
        parameters[fmt::format("{}_before", stem)] = pending.statsBefore->Get(stat);
        parameters[fmt::format("{}_after", stem)] = wrestler.GetStat(stat);
    }
    parameters["collection_max"] = SSGroupDataManager::Instance().GetDataCount();
    parameters["collection_size"] = GRResourceData::Current().Wrestlers.size();
    // Cleared so that the next progression does not compare against the stats of this one.
    pending.statsBefore.reset();
    GRAnalyticsManager::Instance()->TrackEvent("character_progression", std::move(parameters));
    TrackRemoteVarsRoster();
}

void TrackCharacterLevelup(const WrestlerItem& wrestler, std::string_view transactionId) {
    TrackCharacterProgression(wrestler, "Level Up Character", wrestler.Form->Rarity, transactionId);
}

void TrackCharacterGearEquip(const WrestlerItem& wrestler, std::string_view transactionId) {
    TrackCharacterProgression(wrestler, "Equip Character Gear", wrestler.Form->Rarity, transactionId);
}

void TrackCharacterGearLevelUpgrade(const WrestlerItem& wrestler, std::string_view transactionId) {
    TrackCharacterProgression(wrestler, "Level Up Character Gear", wrestler.Form->Rarity, transactionId);
}

void TrackCharacterPromote(const WrestlerItem& wrestler, std::string_view transactionId) {
    // The form is already the new one, so the old rarity is one less: a promotion to 4 reports a
    // base of 3.
    TrackCharacterProgression(wrestler, "Promote Character", wrestler.Form->Rarity - 1, transactionId);
}

void TrackCharacterActivate(const WrestlerItem& wrestler, std::string_view transactionId) {
    TrackCharacterProgression(wrestler, "Activate Character", wrestler.Form->Rarity, transactionId);
    // The roster report above has already asked for a refresh, so this attribute normally joins
    // the same wait.
    SetUserAttributeForRemoteVars("lp.character.activate", JsonValue(wrestler.Form->ID), true);
}

void UpdateSegmentationVariables() {
    RoutineHandle& refresh = WorldService<Pending>().variableRefresh;
    if (!refresh.IsActive()) refresh = World::StartRoutine(RefreshVariablesSoon());
}

// The value is set before the refresh is scheduled, so that the refresh finds it. A group of
// attributes needs true on just one of them.
void SetUserAttributeForRemoteVars(std::string_view name, JsonValue value, bool forceUpdate) {
    QelSegmentationManager::Instance().SetUserAttribute(name, std::move(value));
    if (forceUpdate) UpdateSegmentationVariables();
}

void SetDevicePropertiesForUser() {
    const Ref<GRAnalyticsManager> analytics = GRAnalyticsManager::Instance();
    const GRResourceData& inventory = GRResourceData::Current();
    const DeviceInfo& device = WorldService<DeviceInfo>();
    const bool isInternal = PrivateServer::Exists();
    analytics->SetProperty("player_id", JsonValue(GRPlayerData::Current().ID));
    analytics->SetProperty("player_level", GRPlayerData::Current().currentLevel);
    for (const Balance& balance : reportedBalances)
        analytics->SetProperty(balance.property, inventory.GetCurrencyAmount(balance.currencyId));
    analytics->SetProperty("posters_balance", inventory.GetTotalPosterCount());
    analytics->SetProperty("characters_owned", inventory.Wrestlers.size());
    analytics->SetProperty("internal_device", isInternal);
    analytics->SetProperty("gpu_name", device.hasGraphicsCard ? "Graphics card" : "Software");
    analytics->SetProperty("system_memory", device.memoryMB);
    analytics->SetProperty("graphics_memory", device.graphicsMemoryMB);
    analytics->SetProperty("push_enabled", QelCSUtils::IsPushNotificationsEnabled());

    SetUserAttributeForRemoteVars("filter_type", isInternal ? "Test" : "", true);
    SetUserAttributeForRemoteVars("iap_ignore_mode", Platform::iapIgnoreMode ? "enabled" : "disabled", true);
    ForceUpdateUserAttributeForRemoteVars();
}

void ForceUpdateUserAttributeForRemoteVars() {
    const GRResourceData& inventory = GRResourceData::Current();
    SetUserAttributeForRemoteVars("lp.hc", inventory.HardCurrency(), false);
    SetUserAttributeForRemoteVars("lp.sc", inventory.SoftCurrency(), false);
    SetUserAttributeForRemoteVars("lp.player_level", GRPlayerData::Current().currentLevel, false);
    SetUserAttributeForRemoteVars("lp.inventory.health_packs", inventory.HealthPack(), false);
    // The four calls above pass false because this one ends with a call that passes true, so that
    // one request covers them all.
    SetUserAttributeForRemoteVarsSS();
}

void SetUserAttributeForRemoteVarsSS() {
    const GRResourceData& inventory = GRResourceData::Current();
    // Null is possible here, and then lp.power.highest is not touched; the count is sent in any
    // case.
    if (const WrestlerPtr strongest = inventory.GetHighestTalentSS()) {
        SetUserAttributeForRemoteVars("lp.power.highest", JsonValue(strongest->Form->ID), false);
    }
    SetUserAttributeForRemoteVars("lp.characters.count", inventory.Wrestlers.size(), true);
}

void TrackRemoteVarsRoster() {
    const GRResourceData& inventory = GRResourceData::Current();
    const int talent = inventory.GetTotalTalentOfAllWrestlers();
    SetCharacterCounts(inventory.Wrestlers);
    std::string characters;
    for (const WrestlerPtr& wrestler : inventory.Wrestlers) {
        // An entry is r, the rarity, an underscore and the form's ID: rarity 3 with abc and rarity
        // 1 with def give "r3_abc;r1_def".
        characters +=
            fmt::format("{}r{}_{}", characters.empty() ? "" : ";", wrestler->Form->Rarity, wrestler->Form->ID);
    }
    SetUserAttributeForRemoteVars("lp.characters", JsonValue(characters), false);
    SetUserAttributeForRemoteVars("lp.characters.power.total", talent, false);
    // The max keeps an empty roster from dividing by zero. The division is between integers and
    // drops the fraction: 1000 over 3 wrestlers gives 333. As the last attribute of the group, it
    // also asks for the refresh.
    SetUserAttributeForRemoteVars("lp.characters.power.average", talent / std::max(inventory.Wrestlers.size(), 1),
                                  true);
}

void TrackRemoteVarsLastRecruite(const WrestlerItem& wrestler) {
    const std::string className = GetClassName(wrestler);
    // Recruits made during the tutorial send no event, but the attributes are set either way.
    if (Neighbour<ITutorial>().IsFTUEComplete()) {
        JsonObject parameters{{"class", className}, {"rarity", wrestler.Form->Rarity}};
        QelSegmentationManager::Instance().TrackCustomEvent({.name = "last_recruit", .parameters = parameters});
    }
    SetUserAttributeForRemoteVars("lp.last_recruit.class", JsonValue(className), false);
    SetUserAttributeForRemoteVars("lp.last_recruit.rarity", wrestler.Form->Rarity, false);
    TrackRemoteVarsRoster();
}

void TriggerSuperstarInterstitial(std::string name, const WrestlerItem& wrestler) {
    const WrestlerData& form = *wrestler.Form;
    JsonObject parameters{{"param.ssid", form.ID},
                          {"param.ssgid", form.SSGroupID},
                          {"param.class", GetEnumName(wrestler.GetMainGemType())},
                          {"param.tier_rarity", form.Rarity}};
    // A form without era data sends no param.era at all.
    if (const EraAndStableData* era = form.GetEraData()) parameters["param.era"] = era->ID;
    TriggerInterstitialForRemoteVars(std::move(name), std::move(parameters));
}

}  // namespace Analytics
