/*
 * Puts the player's local profile into the state that belongs to a step of the first-time tutorial
 * and leads on to the battle or the front end. InitializePlayerDataWhile_FTUE_V2 is the core: it
 * resets the balances and replays, in table order, the seed of each tutorial block that is
 * complete. The start functions choose wrestlers and quest around that, and the seeding has to be
 * done before a scene loads.
 */
#include "profile/FirstTimeBootstrap.h"

#include "core/params/MiscParams.h"
#include "engine/routines/Waits.h"
#include "inventory/ConsumableSelectionManager.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/ProfileRecords.h"
#include "net/transport/QZServerOp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/account/UserSuspensionManager.h"
#include "profile/tables/CurrencyData.h"
#include "profile/tables/PlayerRankRewardsData.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/rules/GRAnalyticsTransaction.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/LevelCurve.h"
#include "ui/framework/scenes/Homecoming.h"
#include "ui/framework/scenes/SceneFlowManager.h"
#include "ui/framework/screens/ITutorial.h"

namespace FirstTimeBootstrap {
namespace {

using CurrencyIds::HardCurrency;
using CurrencyIds::SoftCurrency;

constexpr char firstQuest[] = "Q_FTUE_000";
constexpr char secondQuest[] = "Q_FTUE_001";
constexpr char thirdQuest[] = "Q_FTUE_002";
constexpr char fourthQuest[] = "Q_FTUE_003";
constexpr char firstCampaignQuest[] = "Q_Book_1_A_001";

// These are the results with which a quest is recorded.
constexpr int unlocked = -1;
constexpr int entered = 0;
constexpr int threeStars = 3;

constexpr int trainedLevel = 5;

GRResourceData& LocalInventory() {
    return GRResourceData::Current();
}

// The first-time flow plays all its quests at the normal difficulty.
void RecordQuest(std::string_view questId, int result) {
    Campaign::RecordResult(QuestDataManager::GetDataWithDifficulty(questId, 0), result);
}

void StageQuest(std::string_view questId) {
    if (const QuestData* quest = QuestDataManager::GetDataWithDifficulty(questId, 0)) Campaign::StageQuest(*quest);
}

void SetNextQuest(std::string questId) {
    GameStateData::Current().NextQuests = {std::move(questId)};
}

bool IsComplete(std::string_view blockId) {
    return Neighbour<ITutorial>().IsBlockComplete(blockId);
}

// Set overwrites a balance, while Add and Consume work from the present one. The seeds mix both,
// so their order matters.
void Set(const std::string& currencyId, int amount) {
    LocalInventory().SetCurrencyToInventoryLocal(currencyId, amount, GRAnalyticsTransaction::IGNORE);
}

void Add(const std::string& currencyId, int amount) {
    LocalInventory().AddCurrencyToInventoryLocal(currencyId, amount, GRAnalyticsTransaction::IGNORE);
}

void Consume(const std::string& currencyId, int amount) {
    LocalInventory().ConsumeCurrencyFromInventoryLocal(currencyId, amount, GRAnalyticsTransaction::IGNORE);
}

void AddRankXP(int xp) {
    GRPlayerData::Current().AddPlayerRankXP(xp, GRAnalyticsTransaction::IGNORE);
}

void EnterQuest(const std::string& questId) {
    Campaign::LastActiveQuest() = questId;
    RecordQuest(questId, entered);
}

void WinQuest(std::string_view questId) {
    RecordQuest(questId, threeStars);
    const Campaign::QuestReward reward = Campaign::GetQuestReward(questId);
    Add(reward.itemId, reward.amount);
    AddRankXP(reward.rankXP);
}

// The lesson hands out one kind of XP item. Should the player hold several, only the last one counts.
void SpendXPItemsOn(const WrestlerPtr& wrestler) {
    int xp = 0;
    for (const auto& [currencyId, amount] : GRResourceData::Amounts(LocalInventory().CurrencyInventory)) {
        const CurrencyData* currency = CurrencyDataManager::Instance().GetData(currencyId, AllowNull);
        if (amount < 1 || !currency || currency->CurrencyCategory != CurrencyCategoryEnum::CharacterXPCurrency)
            continue;
        xp = VornXPCurrencyValuesDataManager::Instance().CalcXPValue(currencyId, amount);
        Consume(currencyId, amount);
    }
    // The items and the soft currency are used up even when there is no wrestler. If no XP item
    // was held, xp is still 0 and the wrestler's XP is set to 0.
    if (wrestler) wrestler->Xp = xp;
    Consume(SoftCurrency, VornLevelDataManager::Instance().CalcSCCostForXP(0, xp));
}

// Unlike WinQuest, this gives the reward's item without recording three stars or adding rank XP.
void SeedFight1() {
    RecordQuest(secondQuest, unlocked);
    const Campaign::QuestReward reward = Campaign::GetQuestReward(firstQuest);
    Add(reward.itemId, reward.amount);
    ConsumableSelectionManager::CleanSelectedConsumables();
}

void SeedMeta1() {
    EnterQuest(secondQuest);
    const WrestlerData* recruit = WrestlerDataManager::Instance().GetData(MiscParams::FtueCharacter2(), AllowNull);
    // If the tables lack the recruit, there is no price to take and soft currency stays as it is;
    // the 500 hard currency goes regardless.
    if (recruit) Consume(SoftCurrency, recruit->UnlockSCCost);
    Consume(HardCurrency, 500);
    TutorialEquipConsumable();
    SetNextQuest(thirdQuest);
}

void SeedFight2() {
    Consume("ConsumableCurrency_GenerateLoot_3", 1);
    // SeedMeta1 equipped consumables for this fight; now that it is over, the selection is emptied
    // again.
    ConsumableSelectionManager::CleanSelectedConsumables();
    WinQuest(secondQuest);
    RecordQuest(thirdQuest, unlocked);
}

void SeedMeta2() {
    EnterQuest(thirdQuest);
    Add(SoftCurrency, 6000);
    AddRankXP(150);
    // The rank rewards come before SpendXPItemsOn, so that XP items among them are found and spent
    // on the wrestler.
    AddPlayerRankRewards(2);
    SpendXPItemsOn(LocalInventory().GetWrestler(MiscParams::FtueCharacter2()));
    SetNextQuest(firstCampaignQuest);
}

void SeedFight3() {
    WinQuest(thirdQuest);
    Set(SoftCurrency, 15000);
}

void SeedMeta3() {
    EnterQuest(thirdQuest);
    // Soft currency, hard currency and rank XP are set outright, so the amounts from the earlier
    // seeds no longer count for them.
    Set(SoftCurrency, MiscParams::EndingAmountSoftCurrency());
    Set(HardCurrency, MiscParams::EndingAmountHardCurrency());
    GRPlayerData::Current().SetPlayerRankXP(MiscParams::EndingAmountXP(), GRAnalyticsTransaction::IGNORE);
    const Campaign::QuestReward reward = Campaign::GetQuestReward(thirdQuest);
    Consume(reward.itemId, reward.amount);
}

// The order is part of the logic, since the seeds build on those before them. Meta2 adds 6000 soft
// currency and Fight3 then sets the balance to 15000; the other way round, the 6000 would come on
// top. The IDs are the ones by which the tutorial is asked whether a block is complete.
constexpr std::pair<std::string_view, void (*)()> blocks[] = {
    {"Fight1_v2", SeedFight1}, {"Meta1_v2", SeedMeta1},   {"Fight2_v2", SeedFight2},
    {"Meta2_v2", SeedMeta2},   {"Fight3_v2", SeedFight3}, {"Meta3_v2", SeedMeta3},
};

/// Null when the tables lack the superstar or the player has it already.
WrestlerPtr Lend(const std::string& wrestlerId) {
    const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerId, AllowNull);
    if (!form || LocalInventory().GetWrestler(wrestlerId)) return nullptr;
    const auto wrestler = std::make_shared<WrestlerItem>(*form);
    // The roster and the caller share this object, so what AddDefaultWrestlers_V2 changes
    // afterwards also holds for the roster.
    LocalInventory().Wrestlers.Add(wrestler);
    return wrestler;
}

void Train(const std::string& wrestlerId) {
    const WrestlerPtr wrestler = LocalInventory().GetWrestler(wrestlerId);
    if (!wrestler) return;
    wrestler->SetLevel(trainedLevel);
    wrestler->RestoreFullHealth();
}

void SetTeam(const std::string& leaderId, const std::string& partnerId) {
    LocalInventory().SetCurrentWrestler(leaderId);
    GameStateData::Current().PlayerWrestlers[1] = LocalInventory().GetWrestler(partnerId);
}

// True from BlockOnlyIfPermaBanned means that the player may go on; otherwise no scene is loaded.
void GoToFrontEnd() {
    if (UserSuspensionManager::BlockOnlyIfPermaBanned()) SceneFlowManager::Instance()->LoadFrontEndScene();
}

void SeedAndGoToFrontEnd() {
    InitializePlayerDataWhile_FTUE_V2();
    GoToFrontEnd();
}

void SeedAndFight(std::string_view questId) {
    StageQuest(questId);
    InitializePlayerDataWhile_FTUE_V2();
    SceneFlowManager::Instance()->LoadBattleScene(false, false);
}

}  // namespace

Routine AddDefaultCharacters() {
    // While the tutorial runs, the profile is saved and the answer awaited before the characters
    // are unlocked; after the tutorial, the unlocking starts at once.
    if (!Neighbour<ITutorial>().IsFTUEComplete()) {
        co_await Answer([](Completion saved) { PlayerInfoScript::SaveGR(std::move(saved)); });
    }
    co_await EndOf(PlayerInfoScript::Instance()->UnlockCharacters());
}

// With just Fight1_v2 and Meta1_v2 complete, two seeds run, and hard currency ends at the starting
// amount less 500, plus the first quest's reward if that is paid in it. Setting the starting
// amounts first keeps a second call from counting soft or hard currency twice.
void InitializePlayerDataWhile_FTUE_V2() {
    Set(SoftCurrency, MiscParams::StartingAmountSoftCurrency());
    Set(HardCurrency, MiscParams::StartingAmountHardCurrency());
    Set(MiscParams::TutorialConsumable(), 1);
    for (const auto& [blockId, seed] : blocks) {
        if (IsComplete(blockId)) seed();
    }
}

void AddPlayerRankRewards(int level) {
    const PlayerRankRewardsData* rank = PlayerRankRewardsDataManager::Instance().GetRewardData(level);
    if (!rank) return;
    for (const RewardEntry& reward : rank->Rewards) {
        LocalInventory().AddRewardInventoryItemLocal(reward, GRAnalyticsTransaction::IGNORE, false);
    }
}

// The hero is lent until the third fight is complete. Lend gives null if the player already has
// this wrestler, and the moves are then left alone; only a fresh loan gets them raised to their
// maximum level.
void AddDefaultWrestlers_V2() {
    if (const WrestlerPtr hero = IsComplete("Fight3_v2") ? nullptr : Lend(MiscParams::FtueCharacter1())) {
        for (const AbilityPtr& move : hero->moves.InnateCards) {
            if (move) move->storedLevel = move->Form->MaxLevel;
        }
    }
    if (IsComplete("Meta1_v2")) Lend(MiscParams::FtueCharacter2());
    // This follows the loans, so that a leader lent just above is in the roster when the team is
    // set.
    if (IsComplete("Fight2_v2")) SetTeam(MiscParams::FtueCharacter2(), "");
}

void TutorialEquipConsumable() {
    ConsumableSelectionManager::CleanSelectedConsumables();
    ConsumableSelectionManager::AutoEquipConsumables();
}

// Here a tutorial block is started and no battle scene is loaded, so SeedAndFight does not fit.
void FTUEV2_Start_Fight1() {
    if (!UserSuspensionManager::BlockOnlyIfPermaBanned()) return;
    LocalInventory().SetCurrentWrestler(MiscParams::FtueCharacter1());
    StageQuest(firstQuest);
    Neighbour<ITutorial>().StartTutorialBlock("Fight1_v2", false);
    InitializePlayerDataWhile_FTUE_V2();
}

void FTUEV2_Start_Fight2() {
    if (!UserSuspensionManager::BlockOnlyIfPermaBanned()) return;
    LocalInventory().SetCurrentWrestler(MiscParams::FtueCharacter2());
    SeedAndFight(secondQuest);
}

void FTUEV2_Start_Fight3() {
    if (!UserSuspensionManager::BlockOnlyIfPermaBanned()) return;
    Train(MiscParams::FtueCharacter1());
    SetTeam(MiscParams::FtueCharacter1(), MiscParams::FtueCharacter2());
    SeedAndFight(thirdQuest);
}

void FTUEV2_Start_Fight4() {
    if (!UserSuspensionManager::BlockOnlyIfPermaBanned()) return;
    Train(MiscParams::FtueCharacter2());
    SetTeam(MiscParams::FtueCharacter3(), MiscParams::FtueCharacter2());
    SeedAndFight(fourthQuest);
}

// The ban check comes at the end, in GoToFrontEnd, so the profile is seeded even when the check
// stops the player; the fights check first.
void FTUEV2_Start_Meta1() {
    SeedAndGoToFrontEnd();
}

void FTUEV2_Start_Meta2() {
    LocalInventory().SetCurrentWrestler(MiscParams::FtueCharacter2());
    SeedAndGoToFrontEnd();
}

void FTUEV2_Start_Meta3() {
    SeedAndGoToFrontEnd();
}

void FTUEV2_Start_Meta4() {
    SeedAndGoToFrontEnd();
}

void StartSkipAllTutorial_V2() {
    if (const QuestData* first = QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, 0))
        Campaign::UnlockLeague(first->League);
    Homecoming::Set({ReturnLocation::Map_FTUE_Backstage4});
    InitializePlayerDataWhile_FTUE_V2();
    GRAnalyticsManager::Instance()->StoreFirstPlayTime();
    // The handler ignores the reply's success flag, so it goes on to the front end whichever value
    // it gets, as long as the ban check lets the player through.
    MakeOp(ResetUserFromTutorialRequest{}, [](bool, const JsonObject&) { GoToFrontEnd(); })->ExecuteBlocking();
}

}  // namespace FirstTimeBootstrap
