#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/templates/TemplateRef.h"
#include "engine/text/Label.h"
#include "engine/widgets/Slider.h"
#include "inventory/tiles/ItemInfo.h"
#include "inventory/tiles/ItemTileScript.h"
#include "loot/RewardEvents.h"
#include "loot/rules/RewardLists.h"
#include "loot/tables/GachaWeightTable.h"
#include "loot/tiles/RewardTileScript.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/screens/map/PVEQuestInfoTileScript.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/CampaignRecords.h"
#include "profile/CurrencyManager.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/tables/CurrencyData.h"
#include "resources/audio/SoundEffect.h"
#include "services/segmentation/SegmentationEvents.h"
#include "store/PurchasePrompt.h"
#include "store/tables/StoreData.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

using enum LootInfoMode;
using WeightTables = std::vector<const GachaWeightTable*>;

constexpr float secondsPerPrize = 0.2f;

RewardRangeList ListRewards(const WeightTables& tables) {
    RewardRangeList list;
    for (const GachaWeightTable* table : tables) {
        for (const RewardEntry& reward : table->AllPossibleRewards) list.AddRewardToList(reward);
    }
    list.SortRewardList();
    return list;
}

/// One line for each item, with the rank's experience last.
RewardRangeList SumUp(const std::vector<RewardEntry>& rewards) {
    RewardCombine sums;
    sums.AddRewards(rewards);
    RewardRangeList list;
    for (const RewardEntry& sum : sums.GetList()) list.AddRewardToList(sum);
    list.SortRewardList();
    std::ranges::stable_partition(
        list.entries, [](const RewardRangeEntry& line) { return line.Entry.GetItemID() != CurrencyIds::PlayerRankXP; });
    return list;
}

/// The popup that lists what a quest can give, and skips the fight for tickets. It takes "quest" (a `const QuestData*`)
/// and "mode".
class LootInfoController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, battleNameText, lootGroup, oneTimeGroup, oneTimeTile, oneTimeCheckMark, rewardGrid, rewardGridLoot);
        FIELDS(f, simGroup, simNotAvailableGroup, simRewardsGroup, simGroupHeaderText, ticketsCountText, sliderGroup);
        FIELDS(f, selectionSlider, simButton, unlockGroup, unlockButton, refreshTimer, buttonGetMoreObj, infoButton);
        FIELDS(f, rewardsTitleText, prizeLayoutGrid, simAgainButton, tileTemplate, prizeTemplate, prizeSound);
        FIELDS(f, initialPresentationWait);
        ACTIONS(f, OnPressSliderStep, OnSliderValueChanged, OnPressSim, OnPressSimAgain, OnPressUnlock, OnPressGetMore,
                OnPressInfo);
    }

    Routine PushRoutine(ScreenInfo info) override {
        Quest = info.Get<const QuestData*>("quest");
        const LootInfoMode mode = info.Get<LootInfoMode>("mode");
        SetTitle(mode == SIM_AVAILABLE ? "!!SIM_POPUP_TITLE" : "!!LOOT_INFO");
        std::string name = fmt::format("{} · {}", QelLocalization::Get(Quest->League->Name), Quest->LevelNo);
        if (!Quest->League->IsFightCard)
            name = FillText("!!NAME_WITH_NOTE", {name, Campaign::GetDifficultyName(Quest->Difficulty)});
        battleNameText->SetText(std::move(name));
        PopulateOneTimeReward();
        PopulateGrid();
        ShowMode(mode);
        co_await PopupContentScreen::PushRoutine(info);
    }

    Routine PopRoutine() override {
        if (Mode == SIM_COMPLETE && Quest->IsBoss) Neighbour<IFightCards>().DisplayResultsScreen(Quest->League->ID);
        co_await PopupContentScreen::PopRoutine();
    }

private:
    /// A quest of a fight card is won only once.
    bool IsOneTime() const { return Quest->League->IsFightCard; }

    void PopulateOneTimeReward() {
        const std::optional<RewardEntry> prize = QuestScreens::GetGuaranteedReward(*Quest);
        oneTimeGroup->SetActive(prize.has_value());
        if (prize) oneTimeTile->Populate(*prize, ItemNumberOrientation::Overlapping);
        oneTimeCheckMark->SetActive(Campaign::Progress().GetQuestStarCount(Quest->Difficulty, Quest) > 0);
    }

    void PopulateGrid() {
        const QuestScreens::LootTables tables = QuestScreens::GetLootTables(*Quest);
        rewardGrid->DestroyChildren();
        rewardGridLoot->DestroyChildren();
        for (const RewardRangeEntry& range : ListRewards(tables.base).entries) AddTile(tileTemplate, rewardGrid, range);
        rewardsLoot = ListRewards(tables.boxes);
        std::vector<RewardRangeList> boxes;
        for (const GachaWeightTable* table : tables.boxes) boxes.push_back(ListRewards({table}));
        for (const RewardRangeEntry& range : rewardsLoot.entries) {
            std::vector<bool> isInBox;
            for (const RewardRangeList& box : boxes) isInBox.push_back(box.IsContainsID(range.Entry.GetItemID()));
            AddTile(tileTemplate, rewardGridLoot, range, isInBox);
        }
    }

    static Ref<SimRewardTileScript> AddTile(const TemplateRef<SimRewardTileScript>& pattern, Ref<SceneObject> grid,
                                            const RewardRangeEntry& range, const std::vector<bool>& isInBox = {}) {
        const Ref<SimRewardTileScript> tile = pattern.Instantiate(grid);
        const Ref<ItemTileScript> item = ItemTileScript::CreateItemTile(tile->rewardAttachNode);
        item->noRedirect = true;
        item->Populate(range.Entry, ItemNumberOrientation::Overlapping);
        if (range.min != range.max)
            item->OverrideCountDisplay(ItemInfo::FormatAmount(range.min) + "–" + ItemInfo::FormatAmount(range.max));
        if (!isInBox.empty()) item->ShowLootCrates(isInBox);
        return tile;
    }

    void ShowMode(LootInfoMode mode) {
        Mode = mode;
        const bool showsResult = mode == SIM_RESULT || mode == SIM_COMPLETE;
        lootGroup->SetActive(!showsResult);
        simGroup->SetActive(mode == SIM_AVAILABLE);
        simNotAvailableGroup->SetActive(mode == SIM_NOT_AVAILABLE);
        simRewardsGroup->SetActive(showsResult);
        simAgainButton->SetActive(mode == SIM_RESULT);
        if (mode != SIM_AVAILABLE) return;
        UpdateSimState();
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_sim");
    }

    void UpdateSimState() {
        const int tickets = GRResourceData::Current().SimTicketCurrency();
        const auto limit = Campaign::Progress().GetLimitedPlayInfo(Quest->Difficulty, Quest);
        const bool isExhausted = limit && limit->remaining < 1;
        const int most = std::min(
            {tickets, limit ? limit->remaining : tickets, IsOneTime() ? 1 : SimulateMatchRequest::mostMatches});
        ticketsCountText->SetText(FillText("!!SIM_TICKETS_HELD", {tickets}));
        simGroupHeaderText->SetTemplateText(isExhausted ? "!!PVE_BATTLE_LOCKED"
                                            : most < 1  ? "!!SIM_GET_TICKETS_DESC"
                                                        : "!!SIM_SLIDER_DESC");
        unlockGroup->SetActive(isExhausted);
        buttonGetMoreObj->SetActive(!isExhausted && most < 1);
        sliderGroup->SetActive(most > 1);
        simButton->GetObject().SetActive(most > 0);
        selectionSlider->SetRange(1, std::max(most, 2));
        selectionSlider->SetValueWithoutNotify(1);
        OnSliderValueChanged(1);
        if (!isExhausted) return;
        unlockButton->SetPrice(CurrencyIds::HardCurrency, Quest->RefreshCost);
        // Some servers don't tell when the plays come back.
        refreshTimer->GetObject().SetActive(limit->refreshTime > 0);
        refreshTimer->Start(QZUtils::EpochToDateTime(limit->refreshTime), {this, &LootInfoController::UpdateSimState});
    }

    void OnSliderValueChanged(float value) {
        skipCount = std::lround(value);
        simButton->SetPrice(SimulateMatchRequest::ticketId, skipCount);
    }

    void OnPressSliderStep(int step) { selectionSlider->SetValue(skipCount + step); }
    void OnPressSimAgain() { ShowMode(SIM_AVAILABLE); }
    void OnPressInfo() { ToolTip::Explain(*infoButton, "!!SIM_HELP_TIP"); }

    void OnPressUnlock() {
        PVEQuestInfoTileScript::ProcessClickUnlockNode(*Quest, {this, &LootInfoController::UpdateSimState});
    }

    void OnPressGetMore() {
        const StoreData* package = StoreDataManager::Instance().GetData(MiscParams::Upsell_SimTicket(), AllowNull);
        if (!package) return;
        const Completion bought(this, [this](Outcome) { UpdateSimState(); });
        const int cost = package->CurrencyCountFrom;
        const CurrencyData& price = *CurrencyDataManager::Instance().GetData(CurrencyIds::HardCurrency);
        const PurchasePrompt prompt{
            .title = "!!SIM_GET_TICKETS_TITLE",
            .question = FillText("!!SIM_GET_TICKETS_PURCHASE_DESC", {{"cost", cost},
                                                                     {"count", package->CurrencyCountTo},
                                                                     {"currency", price.CurrencyName(cost)},
                                                                     {"cost2", package->CurrencyCountTo},
                                                                     {"currency2", package->GetCurrencyName()}}),
            .cost = cost,
            .actionText = "!!CURRENCY_CASH_SIM_TICKET_PURCHASE",
            .analytics = {ProposalLocationType::roster, "revive"}};
        prompt.Show([=] { CurrencyManager::ConvertCurrency(package->ID, bought); });
    }

    void OnPressSim() {
        if (!Quest->League->IsActive()) return Screens::Refuse("!!MAP_LEAGUE_CLOSED");
        Analytics::StartSimBattle(
            {Quest->ID, skipCount, Quest->Difficulty, IsOneTime(), Quest->League->IsLimitedTime(), rewardsLoot});
        Campaign::SimulateMatch(*Quest, skipCount, {this, &LootInfoController::OnSkipped});
    }

    void OnSkipped(const std::vector<RewardEntry>& rewards) {
        rewardsTitleText->SetText(FillText("!!SIM_REWARDS_TITLE", {skipCount}));
        PopulateOneTimeReward();
        ShowMode(IsOneTime() ? SIM_COMPLETE : SIM_RESULT);
        presentation.Stop();
        presentation = StartRoutine(Present(SumUp(rewards)));
    }

    /// All slots are there from the start, so the popup keeps its size while they fill.
    Routine Present(RewardRangeList prizes) {
        prizeLayoutGrid->DestroyChildren();
        std::vector<Ref<SimRewardTileScript>> tiles;
        for (const RewardRangeEntry& prize : prizes.entries)
            tiles.emplace_back(AddTile(prizeTemplate, prizeLayoutGrid, prize))->rewardAttachNode->SetActive(false);
        co_await RealSeconds(initialPresentationWait);
        for (const Ref<SimRewardTileScript>& tile : tiles) {
            if (!simRewardsGroup->IsActiveSelf()) break;
            tile->rewardAttachNode->SetActive(true);
            tile->revealTween->Play();
            PlaySoundEffect(prizeSound);
            co_await RealSeconds(secondsPerPrize);
        }
    }

    Ref<Label> battleNameText, simGroupHeaderText, ticketsCountText, rewardsTitleText;
    Ref<SceneObject> lootGroup, oneTimeGroup, oneTimeCheckMark, rewardGrid, rewardGridLoot;
    Ref<SceneObject> simGroup, simNotAvailableGroup, sliderGroup, unlockGroup, buttonGetMoreObj, infoButton;
    Ref<SceneObject> simRewardsGroup, prizeLayoutGrid, simAgainButton;
    Ref<ItemTileScript> oneTimeTile;
    Ref<Slider> selectionSlider;
    Ref<PricePlate> simButton, unlockButton;
    Ref<Countdown> refreshTimer;
    TemplateRef<SimRewardTileScript> tileTemplate, prizeTemplate;
    AudioClip prizeSound;
    float initialPresentationWait = 1;

    const QuestData* Quest = nullptr;
    LootInfoMode Mode = LOOT;
    int skipCount = 1;
    /// What the loot boxes can hold.
    RewardRangeList rewardsLoot;
    RoutineHandle presentation;
};

ScreenInfo MakeLootInfoSample() {
    GRResourceData& inventory = MakeSamplePlayer();
    inventory.CurrencyInventory["SimTicket"] = 7;
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, 0);
    Campaign::Progress().AddQuestToCompList(0, quest, 3);
    return ScreenInfo().Add("quest", quest).Add("mode", SIM_AVAILABLE);
}

}  // namespace

SCREEN("frontEnd_loot_info", LootInfoController, MakeLootInfoSample);
