#include "battle/level/controller/GRGame.h"
#include "battle/level/screens/LevelScreens.h"
#include "battle/level/tiles/GoalRow.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/routines/PlayersAnswer.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileSimple.h"
#include "modes/events/ILiveEvents.h"
#include "modes/events/IWinStreak.h"
#include "profile/PlayerInfoScript.h"
#include "profile/tables/CurrencyData.h"
#include "services/segmentation/SegmentationEvents.h"
#include "store/Upsell.h"
#include "store/tables/ItemParams.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr std::string_view outOfMovesName = "OutOfMoves";
constexpr float gapOfLostItems = 8;

struct BonusItem {
    const char* name;
    const char* picture;
};

BonusItem GetLook(BasicDropItem item) {
    if (item == BasicDropItem::Rocket) return {"!!CLEAR_LINE", "gems/power-column"};
    if (item == BasicDropItem::Bomb) return {"!!CLEAR_AREA", "gems/power-area"};
    return {"!!CLEAR_COLOR", "gems/power-color-purple"};
}

std::string DescribeOffer(const BuyMoveBonusEntry& bonus) {
    const auto stress = [](int number) { return fmt::format("<color=#A3122E>{}</color>", number); };
    const std::string moves = stress(MiscParams::BuyMoveValue());
    const auto& items = bonus.CumulativeDropItems;
    if (items.size() != 1) return FillText(items.empty() ? "!!ADD_MOVE_NO_BOOST" : "!!ADD_MOVE_MULTI_BOOST", {moves});
    const auto [item, count] = items.front();
    return FillText("!!ADD_MOVE_ONE_BOOST", {moves, stress(count), QelLocalization::Get(GetLook(item).name)});
}

void ReportLoss() {
    if (const Ref<GRGame> battle = GRGame::Instance()) battle->UpdateServerWithEndLevelLoss(GameEndType::none);
}

/// Sells more moves to a player who has run out. If he gives up with something at stake, it shows that and asks again.
class UiOutOfMoves : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, addMoveText, bonusItems, movesValue, battleGoals, objectivesCount, buyButton, availableCurrency,
               giveUpHeart, purchaseUpsellArea, begToKeepPlayingArea, dropLostRewards, beggingTween);
        ACTIONS(f, OnBuyMoves, OnGiveUp);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const Ref<GRGame> battle = GRGame::Instance();
        offer = ItemParams::GetBuyMoveCost(battle ? battle->Continues : info.TryGet<int>("Continues"));
        ShowOffer();
        ShowPrice();
        const GoalRow::Progress goals = battleGoals->ShowMissing();
        objectivesCount->SetText(FillText("!!OUT_OF_MOVES_GOALS", {goals.completed, goals.total}));
        giveUpHeart->SetActive(LevelScreens::IsHeartAtStake());
        co_await UIScreen::PushRoutine(info);
    }

    void Back() override { OnGiveUp(); }

private:
    void ShowOffer() {
        addMoveText->SetText(fmt::format("+{}", MiscParams::BuyMoveValue()));
        movesValue->SetText(DescribeOffer(offer.bonusItems));
        std::string items;
        for (const auto& [item, count] : offer.bonusItems.CumulativeDropItems)
            items +=
                fmt::format("<sprite=\"{}\">{} ", GetLook(item).picture, count > 1 ? fmt::format("×{}", count) : "");
        bonusItems->SetText(items);
    }

    void ShowPrice() {
        buyButton->GetObject().SetActive(offer.cost.has_value());
        if (!offer.cost) return;
        buyButton->SetPrice(offer.cost->GetItemID(), offer.cost->Amount, CanPay());
        availableCurrency->SetText(FillText("!!OUT_OF_MOVES_BALANCE", {offer.cost->GetIconPath(), GetBalance()}));
    }

    int GetBalance() const { return GRResourceData::Current().GetCurrencyAmount(offer.cost->GetItemID()); }
    bool CanPay() const { return GetBalance() >= offer.cost->Amount; }

    Routine OnBuyMoves() {
        if (IsClosing() || isBuying) co_return;
        isBuying = true;
        const Hold buying([this] { isBuying = false; });
        const bool usedIAP = !CanPay();
        if (usedIAP) {
            const UpsellJob job{offer.cost->GetItemID(), offer.cost->Amount};
            co_await PlayersAnswer([&](Completion bought) { job.Start(bought); });
        }
        Outcome outcome = Outcome::Failed;
        const Ref<GRGame> battle = GRGame::Instance();
        if (battle && CanPay())
            co_await Answer([&](Completion continued) { battle->BuyLevelMoves(usedIAP, continued); }, &outcome);
        outcome == Outcome::Done ? CloseScreen() : ShowPrice();
    }

    void OnGiveUp() {
        if (IsClosing() || isBuying) return;
        if (!std::exchange(areTheySure, true) && ShowWhatIsLost()) return;
        CloseScreen();
        Analytics::TriggerInterstitialForRemoteVars(
            "trigger.interstitial_level_restart_prompt",
            {{"lp.player_level", std::to_string(GRPlayerData::Current().currentLevel)}});
        ReportLoss();
    }

    /// Returns false if giving up loses nothing.
    bool ShowWhatIsLost() {
        const std::optional<IWinStreak::WinStreak> streak = Neighbour<IWinStreak>().GetRunningWinStreak();
        if (streak && !streak->tierIcon.empty()) AddLostItem(std::string(streak->tierIcon), 0);
        for (const std::string& icon : Neighbour<ILiveEvents>().GetPointLossIcons()) AddLostItem(icon, 0);
        for (const RewardEntry& drop : LevelScreens::GetDropsAtStake()) AddLostItem(drop.GetIconPath(), drop.Amount);
        if (dropLostRewards->GetChildren().empty()) return false;
        PackCards(*dropLostRewards, gapOfLostItems, 0.5f);

        purchaseUpsellArea->SetActive(false);
        begToKeepPlayingArea->SetActive(true);
        beggingTween->Play();
        return true;
    }

    void AddLostItem(const std::string& picture, int amount) {
        ItemTileSimple::CreateItemTileSimple(dropLostRewards)->Populate(picture, amount, true, false);
    }

    Ref<Label> addMoveText, bonusItems, movesValue;
    Ref<GoalRow> battleGoals;
    Ref<Label> objectivesCount;
    Ref<PricePlate> buyButton;
    Ref<Label> availableCurrency;
    Ref<SceneObject> giveUpHeart;
    Ref<SceneObject> purchaseUpsellArea, begToKeepPlayingArea;
    Ref<SceneObject> dropLostRewards;
    Ref<UITweenController> beggingTween;

    ItemParams::BuyMoveOffer offer;
    bool areTheySure = false;
    bool isBuying = false;
};

/// A plainer second question before giving up, which a button of the out-of-moves screen may open.
class UiOutOfMovesLose : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        ACTIONS(f, OnQuitToDefeat);
    }

private:
    void OnQuitToDefeat() {
        ReportLoss();
        CloseScreen();
        if (const Ref<UIScreen> offer = UIManager::Instance()->GetScreen(outOfMovesName)) offer->Close();
    }
};

ScreenInfo MakeOutOfMovesSample() {
    return LevelScreens::MakeSample().Add("Continues", 4);
}

}  // namespace

SCREEN("OutOfMoves", UiOutOfMoves, MakeOutOfMovesSample);
SCREEN("OutOfMoves_LoseRewards", UiOutOfMovesLose);
