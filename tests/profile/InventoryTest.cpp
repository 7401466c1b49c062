#include "battle/board/tables/LevelData.h"
#include "battle/fight/MatchKind.h"
#include "loot/evolution/ActivatePromoteNoticeNode.h"
#include "loot/evolution/RosterOrder.h"
#include "loot/rules/RewardEntry.h"
#include "net/api/MessageToken.h"
#include "net/api/YKMultiplayer.h"
#include "profile/StackCountManager.h"
#include "profile/inventory/ActivationOffers.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "profile/inventory/NewSkinsStackManager.h"
#include "profile/rules/MoveSlots.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/tables/PosterData.h"
#include "support/LogCapture.h"
#include "support/ProfileTest.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Returns the offer that waits for the home screen as "mode form", and forgets it.
std::string TakeOffer() {
    const auto notice = std::exchange(HeldActivatePromoteOffer::Instance()->notice, nullptr);
    return notice ? fmt::format("{} {}", GetEnumName(notice->mode), notice->wrestlerID) : "";
}

class InventoryTest : public ProfileTest {
protected:
    /// Returns the rewards as "id:amount".
    std::vector<std::string> Receive(std::string_view update) {
        std::vector<std::string> rewards;
        const InventoryUpdate parsed = InventoryUpdate::FromJson(ParseJson(update)->as_object());
        for (const RewardEntry& reward : inventory.ProcessUpdateInventory(parsed, {})) {
            rewards.push_back(fmt::format("{}:{}", reward.GetItemID(), reward.Amount));
        }
        return rewards;
    }

    std::vector<std::string> GetRosterIds() const {
        std::vector<std::string> ids;
        for (const WrestlerPtr& wrestler : inventory.Wrestlers) ids.push_back(wrestler->Form->ID);
        return ids;
    }

    Object listener;
};

TEST_F(InventoryTest, AnUpdateSetsTotalsAndReturnsTheChanges) {
    ReceiveRoster({"CH_comet"});
    Give("HardCurrency", 3);
    account.RankXP = 40;
    EXPECT_THAT(
        Receive(R"({"Currency": {"SoftCurrency": [500, 200], "SimTicket": 7, "HardCurrency": [-5, -3], "XP_Small": 0},
        "None": {"RankXP": [1200, 50], "TP_Color_Red": 4}, "Skins": {"Skin_comet_Gala": [1, 1], "Skin_yeti_Gala": [0, -1]},
        "Weapons": {"Weapon_Chair_1": [0, 2, {"UniqueID": "w1", "ID": "Weapon_Chair_1"}]}, "Mystery": {"SimTicket": [1, 1]}})"),
        ElementsAre("SoftCurrency:200", "HardCurrency:-3", "Skin_comet_Gala:1", "Skin_yeti_Gala:-1",
                    "Weapon_Chair_1:2"));
    EXPECT_EQ(inventory.CurrencyInventory,
              (GRResourceData::Amounts{{"SoftCurrency", 500}, {"SimTicket", 7}, {"HardCurrency", 0}}));
    EXPECT_EQ(account.RankXP, 1200);
    EXPECT_EQ(account.PreMatchRankXP, 40);
    EXPECT_EQ(inventory.Skins.size(), 1);
    EXPECT_THAT(inventory.Wrestlers[0]->acquiredSkinIDs, ElementsAre("Skin_comet_Gala"));
    EXPECT_EQ(inventory.GetFirstWeapon("Weapon_Chair_1"), inventory.FindWeapon("w1"));
    EXPECT_EQ(inventory.Weapons.size(), 1);
}

TEST_F(InventoryTest, AnItemThatCannotBeReadDoesNotCostTheRest) {
    const LogCapture log;
    EXPECT_THAT(Receive(R"({"Currency": {"Tomorrow": [2, 2], "SimTicket": "many", "SoftCurrency": [9, 9]},
        "Weapons": {"Gone": [0, 1, {"UniqueID": "w", "ID": "Gone"}]}, "Skins": {"Gone": [1, 1]}})"),
                ElementsAre("SoftCurrency:9"));
    EXPECT_EQ(inventory.GetCurrencyAmount("Tomorrow"), 2);
    EXPECT_THAT(log.errors, IsEmpty());
}

TEST_F(InventoryTest, AWrestlersRecordThatCannotBeReadDoesNotCostTheOthers) {
    ReceiveRoster({"CH_comet", "CH_yeti"});
    const LogCapture log;
    inventory.ProcessUpdateWrestlers(
        ParseJson(R"([null, {"ID": "CH_comet", "Xp": "many"}, {"ID": "CH_yeti", "Xp": 70}])")->as_array());
    EXPECT_EQ(inventory.GetWrestler("CH_yeti")->Xp, 70);
}

TEST_F(InventoryTest, ALocalCostStopsAtZeroAndPostersAreOnlyTakenWhole) {
    Give("SoftCurrency", 4);
    inventory.ConsumeCurrencyFromInventoryLocal("SoftCurrency", -3, {});
    EXPECT_EQ(inventory.SoftCurrency(), 4);
    inventory.ConsumeCurrencyFromInventoryLocal("SoftCurrency", 10, {});
    EXPECT_EQ(inventory.SoftCurrency(), 0);

    const RewardEntry posters("Poster_yeti:2");
    EXPECT_FALSE(GRResourceData::IsInventoryItemAlreadyCollected(posters));
    inventory.AddRewardInventoryItemLocal(posters, {}, true);
    EXPECT_TRUE(GRResourceData::IsInventoryItemAlreadyCollected(posters));
    inventory.RemovePosterLocal(*posters.ItemRewarded.Poster, 3, {});
    EXPECT_EQ(inventory.GetTotalPosterCount(), 2);

    inventory.SetPosterToInventory("Poster_yeti", 0, {});
    EXPECT_THAT(inventory.GetRecruitablePosters(), IsEmpty());
    EXPECT_EQ(StackCountManager::Instance()->Get(StackCountType::Stack_Roster), 1) << "The entry stays, and counts";
}

TEST_F(InventoryTest, TheRosterBadgeCountsPromotionsAndNotUpgrades) {
    ReceiveRoster({"CH_comet"});
    int shown = 0;
    StackCountManager::Instance()->SubscribeToChanged(StackCountType::Stack_Roster,
                                                      {&listener, [&](int count) { shown = count; }});
    Receive(R"({"Currency": {"SoftCurrency": [5000, 5000]}})");
    EXPECT_GT(inventory.Wrestlers[0]->GetAvailableMoveUpgrades(), 0);
    EXPECT_EQ(shown, 0);
    Receive(R"({"Currency": {"Shard_comet": [15, 15]}})");
    EXPECT_EQ(shown, 1);
    Receive(R"({"Currency": {"Shard_comet": [14, -1]}})");
    EXPECT_EQ(shown, 0);
}

TEST_F(InventoryTest, TheServersRosterChangesTheSuperstarsInPlace) {
    const LogCapture log;
    ReceiveRoster({"CH_comet", "CH_yeti", "CH_diva"});
    const WrestlerPtr comet = inventory.Wrestlers[0], yeti = inventory.Wrestlers[1];
    inventory.SetCurrentWrestler(comet, 0);
    inventory.SetCurrentWrestler(yeti, 1);
    std::vector<std::string> changes;
    inventory.Wrestlers.added.Connect(&listener, [&](const WrestlerPtr& w) { changes.push_back("+" + w->Form->ID); });
    inventory.Wrestlers.removed.Connect(&listener, [&](const WrestlerPtr& w) { changes.push_back("-" + w->Form->ID); });

    inventory.DeserializeWrestlers({MakeRecord("CH_chef"), MakeRecord("CH_diva"), JsonObject{{"ID", "CH_tomorrow"}},
                                    JsonObject{{"ID", 5}}, MakeRecord("CH_comet_2")});
    EXPECT_THAT(GetRosterIds(), ElementsAre("CH_chef", "CH_diva", "CH_comet_2"));
    EXPECT_THAT(changes, ElementsAre("-CH_yeti", "+CH_chef"));
    EXPECT_EQ(comet->Form->ID, "CH_comet_2");
    EXPECT_FALSE(yeti->IsPlayerOwned());
    EXPECT_EQ(inventory.GetCurrentWrestler(), comet);
    EXPECT_THAT(player.StateData.PlayerWrestlers, ElementsAre(comet, nullptr, nullptr, nullptr, nullptr));

    ReceiveRoster({});
    EXPECT_EQ(inventory.Wrestlers.size(), 3);
}

TEST_F(InventoryTest, WeaponsStayTheSameObjectsAndLoseTheirMarksWhenGone) {
    const auto weapon = [](const char* uniqueId, int xp) {
        return JsonObject{{"UniqueID", uniqueId}, {"ID", "Weapon_Pan_1"}, {"Xp", xp}};
    };
    inventory.DeserializeWeapons({weapon("1", 0), weapon("2", 0)});
    const WeaponPtr held = inventory.FindWeapon("1");
    account.Trackers.SetWeaponNotNewStatus("1");
    account.Trackers.SetWeaponNotNewStatus("2");

    const LogCapture log;
    inventory.DeserializeWeapons({weapon("1", 70), 5, weapon("3", 0)});
    EXPECT_EQ(held->Xp, 70);
    EXPECT_FALSE(inventory.FindWeapon("2"));
    EXPECT_FALSE(account.Trackers.IsWeaponNew("1"));
    EXPECT_TRUE(account.Trackers.IsWeaponNew("2"));
}

TEST_F(InventoryTest, SortingTellsMovesFromWhichAScreenCanFollow) {
    ReceiveRoster({"CH_comet", "CH_owl", "CH_yeti_2", "CH_diva_5"});
    std::vector<std::string> shown = GetRosterIds();
    inventory.Wrestlers.moved.Connect(&listener, [&](int from, int to) {
        const std::string id = shown[from];
        shown.erase(shown.begin() + from);
        shown.insert(shown.begin() + to, id);
    });
    inventory.WrestlerSorts = {{SortTypeEnum::Talent}};
    inventory.SortWrestlerInventory();
    EXPECT_THAT(GetRosterIds(), ElementsAre("CH_diva_5", "CH_owl", "CH_yeti_2", "CH_comet"));
    EXPECT_EQ(shown, GetRosterIds());
    EXPECT_EQ(inventory.GetHighestTalentSS(), inventory.Wrestlers[0]);
}

TEST_F(InventoryTest, ASuperstarHoldsOneSlotAndSteppingWrapsAround) {
    EXPECT_FALSE(inventory.GetNextWrestler());
    ReceiveRoster({"CH_comet", "CH_yeti", "CH_diva"});
    const WrestlerPtr comet = inventory.Wrestlers[0], yeti = inventory.Wrestlers[1], diva = inventory.Wrestlers[2];
    EXPECT_EQ(inventory.GetPrevWrestler(), diva);

    inventory.SetCurrentWrestler(diva, 2);
    inventory.SetCurrentWrestler(yeti, 1);
    inventory.SetCurrentWrestler(player.StateData.PlayerWrestlers[2], 0);
    EXPECT_THAT(player.StateData.PlayerWrestlers, ElementsAre(diva, yeti, nullptr, nullptr, nullptr));
    EXPECT_EQ(inventory.GetNextWrestler(), comet);

    EXPECT_FALSE(GRResourceData::IsWrestlerSetInStateData(*yeti));
    player.StateData.Kind = std::make_shared<MatchKind>(MatchMode::PVP);
    EXPECT_TRUE(GRResourceData::IsWrestlerSetInStateData(*yeti));
}

TEST_F(InventoryTest, AMoveIsEquippedOnceAndTakenFromTheSlotThatHoldsIt) {
    WrestlerItem comet("CH_comet");
    const AbilityPtr first = comet.moves.AbilitySet[0], last = comet.moves.AbilitySet[2];
    MoveSlots::UnequipCard(comet.moves, last);
    EXPECT_EQ(MoveSlots::GetAvailableSlot(comet.moves), 2);
    MoveSlots::EquipCard(comet.moves, first, 2);
    EXPECT_EQ(MoveSlots::GetAvailableSlot(comet.moves), 2);
    MoveSlots::EquipCard(comet.moves, last, 0);
    EXPECT_EQ(MoveSlots::GetEquipedSlotForCard(comet.moves, last), 0);
    EXPECT_FALSE(MoveSlots::IsCardEquiped(comet.moves, first));
}

TEST_F(InventoryTest, EnoughShardsOfferToActivateOrPromote) {
    ReceiveRoster({"CH_comet"});
    inventory.AddPosterLocal(*PosterDataManager::Instance().GetData("Poster_boogie"), 1);
    Give("Shard_lobster", 29);
    Give("Shard_boogie", 99);
    // She takes no fee, so she joins without an offer.
    Give("Shard_diva", 99);
    EXPECT_EQ(TakeOffer(), "");

    Give("Shard_lobster", 1);
    EXPECT_EQ(TakeOffer(), "Activate CH_lobster");
    Give("Shard_comet", inventory.Wrestlers[0]->Form->PromotionShardCost);
    EXPECT_EQ(TakeOffer(), "Promote CH_comet");
    EXPECT_TRUE(ActivationOffers::CheckForVornActivateFromPoster("CH_boogie"));
    EXPECT_FALSE(ActivationOffers::CheckForVornActivateFromPoster("CH_lobster"));
    EXPECT_EQ(TakeOffer(), "PosterActivate CH_boogie");

    inventory.TrackCurrentShardAmounts();
    EXPECT_EQ(inventory.LastShardCurrencies["Shard_lobster"], 30);
    EXPECT_EQ(inventory.LastShardCurrencies["Shard_comet"], -1);
}

TEST_F(InventoryTest, AfterTheStoreTheOfferComesAgainOnlyIfItCanBePaidNow) {
    const WrestlerData* lobster = WrestlerDataManager::Instance().GetData("CH_lobster");
    const RosterOrder activation{ActivatePromoteMode::Activate, lobster};
    Give("Shard_lobster", lobster->UnlockShardCost);
    TakeOffer();
    activation.OfferIfAffordable();
    Give("SoftCurrency", 1500);
    RosterOrder{ActivatePromoteMode::Promote, lobster}.OfferIfAffordable();
    EXPECT_EQ(TakeOffer(), "");
    activation.OfferIfAffordable();
    EXPECT_EQ(TakeOffer(), "Activate CH_lobster");
}

TEST_F(InventoryTest, CountdownsRunFromTheServersTimes) {
    RegenerationTimers& timers = inventory.Timers;
    EXPECT_EQ(timers.GetTimeToRefillRegenerationCurrency("FactionToken", 60), 0);
    timers.RegenerationCurrencyTimers["FactionToken"] = timers.HealthPackLastUpdated = static_cast<uint32_t>(now - 100);
    EXPECT_EQ(timers.GetTimeToRefillRegenerationCurrency("FactionToken", 60), 3500);
    EXPECT_EQ(timers.GetTimeToRefillRegenerationCurrency("FactionToken", 1), -1);

    Give("HealthPack", 2);
    EXPECT_EQ(timers.GetTimeUntilMaxHealthPack(), 800 + 2 * 900);
    Give("HealthPack", 3);
    EXPECT_EQ(timers.GetTimeUntilMaxHealthPack(), -1);
}

TEST_F(InventoryTest, AConsumableIsLockedUntilItsLevelOrItsPurchase) {
    using namespace ConsumableAmounts;
    const std::string tile = "Consumable_InMatch_TileDestroy", row = "Consumable_InMatch_RowDestroy",
                      column = "Consumable_InMatch_ColumnDestroy", shuffle = "Consumable_InMatch_Shuffle";
    Give(row, 2);
    Give(shuffle, 4);
    EXPECT_EQ(GetConsumableBoostAmount(row), locked);
    EXPECT_EQ(GetConsumableBoostAmount("unknown"), locked);

    account.currentLevel = LevelDataManager::Instance().GetLevelToUnlock(row);
    account.AddPurchasedBoost(shuffle);
    EXPECT_THAT(GetConsumableInMatchBoostAmounts(),
                ElementsAre(Entry{tile, 0}, Entry{row, 2}, Entry{column, locked}, Entry{shuffle, 4}));
    EXPECT_THAT(GetAvailableInMatchConsumableIDs(true, true), ElementsAre(tile, row, shuffle));
    EXPECT_THAT(GetAvailableInMatchConsumableIDs(false, false), ElementsAre(row, shuffle));
}

TEST_F(InventoryTest, ALateMessageDoesNotTakeBackWhatANewerOneHasTold) {
    const auto receive = [](std::string_view messages, int64_t token) {
        const Hold isApplying = MessageToken::Set(token);
        YKMultiplayer::Instance()->UpdateMessagesHandler(ParseJson(messages).value());
    };
    receive(R"([["9000", 0, {"Currency": {"SoftCurrency": [500, 100]}, "None": {"RankXP": [90, 5]}}]])", 20);
    receive(R"([["3016", 0, {"SoftCurrency": 400, "HardCurrency": 7}], ["3050", 0, 85]])", 10);
    EXPECT_EQ(inventory.SoftCurrency(), 500);
    EXPECT_EQ(inventory.HardCurrency(), 7);
    EXPECT_EQ(account.RankXP, 90);
    receive(R"([["3015", 0, "SoftCurrency", 300]])", 30);
    EXPECT_EQ(inventory.SoftCurrency(), 300);
    receive(R"([["9000", 0, {"Currency": {"HealthPack": [4, -1]}}], ["3083", 0, {"HealthPack": 1000}]])", 40);
    receive(R"([["3083", 0, {"HealthPack": 0}]])", 35);
    EXPECT_EQ(inventory.Timers.HealthPackLastUpdated, 1000u);
}

TEST_F(InventoryTest, ANewSkinIsPresentedOnceAndStaysNewOverARestart) {
    Receive(R"({"Skins": {"Skin_yeti_Gala": [1, 1], "Skin_comet_Gala": [1, 1]}})");
    NewSkinsStackManager::Instance()->SetUnlockPresentationPlayed("Skin_yeti_Gala");
    Receive(R"({"Skins": {"Skin_yeti_Gala": 1}})");

    const Ref<NewSkinsStackManager> restarted = screen->AddComponent<NewSkinsStackManager>();
    EXPECT_THAT(restarted->GetSkinIDsForUnlockPresentation(""), ElementsAre("Skin_comet_Gala"));
    EXPECT_THAT(restarted->GetSkinIDsForUnlockPresentation("SS_yeti"), IsEmpty());
    EXPECT_EQ(restarted->GetNewSkinCount(), 2);

    const std::string player = std::exchange(account.ID, "another");
    EXPECT_EQ(restarted->GetNewSkinCount(), 0);
    account.ID = player;

    std::vector<SkinStackType> heard;
    restarted->GetChangedEvent("Skin_yeti_Gala").Connect(&listener, [&](SkinStackType type) { heard.push_back(type); });
    restarted->Remove("Skin_yeti_Gala");
    restarted->Remove("Skin_yeti_Gala");
    EXPECT_THAT(heard, ElementsAre(SkinStackType::None));
    EXPECT_EQ(restarted->GetStackType("Skin_yeti_Gala"), SkinStackType::None);
    EXPECT_EQ(restarted->GetStackType("Skin_diva_Gala"), SkinStackType::Locked);
}

}  // namespace
