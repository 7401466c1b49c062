#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/MenuScreens.h"
#include "inventory/tiles/ItemTileScript.h"
#include "modes/fightcards/FightCardManager.h"
#include "modes/fightcards/tables/FightCardRewardsData.h"
#include "modes/fightcards/tiles/ClassCounts.h"
#include "modes/lineup/LineupHubScreen.h"
#include "modes/lineup/PreMatch.h"
#include "modes/lineup/rules/LineupAutoFill.h"
#include "modes/lineup/tiles/CardEmblem.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/CurrencyManager.h"
#include "profile/PlayerInfoScript.h"
#include "profile/rules/CountdownTexts.h"
#include "profile/tables/CurrencyData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "services/segmentation/SegmentationEvents.h"
#include "store/PurchasePrompt.h"
#include "store/tables/StoreData.h"
#include "superstars/HealingManager.h"
#include "superstars/rules/WrestlerItem.h"
#include "tutorial/PopupTipsController.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr char ticketPackage[] = "HC_to_FightCardGenericTicket";
/// The saved list of tips has this once the player has read the rules.
constexpr char rulesTip[] = "FightCardRules";

int GetTickets() {
    return GRResourceData::Current().FightCardGenericCurrency();
}

void Tell(std::string title, std::string body) {
    SimplePopupController::PlayErrorSound();
    SimplePopupController::Instance()->ShowMessage(std::move(title), std::move(body));
}

/// The hub of a fight card. It takes "FightCard" (a `FightCardPtr`), or shows the first that is running. The player
/// puts a line-up together, enters, and from then on goes to the matches from here, until there is nothing left to win
/// or nobody left to fight.
class FightClubController : public LineupHubScreen {
public:
    void Describe(Fields& f) override {
        LineupHubScreen::Describe(f);
        FIELDS(f, emblem, timerText, bookingTimer, classNumHelpText, oppClassNumHelpText, tierText);
        FIELDS(f, headCountText, bestPrize, rewardAnchor, ticketCountText, openGroup, joinedGroup, joinGroup,
               joinButton);
        FIELDS(f, healGroup, healButton, heartCountText, isJoinHiddenUntilReady);
        ACTIONS(f, OnClickJoin, OnClickHeal, OnClickContinue, OnClickQuit, OnClickHelp, OnClickViewRewards,
                OnClickTicketHelp);
    }

    Routine PushRoutine(ScreenInfo info) override {
        card = info.TryGet<FightCardPtr>("FightCard");
        if (!card) card = FightCardManager::Instance()->GetCards().at(0);
        screenTitle = card->data.League->Name;
        Begin(card->slots, card->IsJoined()
                               ? card->GetLineup()
                               : LineupAutoFill(card->slots, GRResourceData::Current().GetWrestlers()).lineup);
        emblem->Show(card->data.BattleHubImageOTA, card->data.PrimaryColor_1, card->data.PrimaryColor_2,
                     card->data.SecondaryColor_1, card->data.SecondaryColor_2);
        ShowPicture(card->data.CardHubImageOTA, OTAEdge);
        // The hub of a card that has ended shows the results as soon as it is up.
        const bool isOver = card->GetTimeRemaining() == 0;
        const Callback<> end(this, &FightClubController::OnCardEnded);
        timerText->Start(QZUtils::EpochToDateTime(card->ends), isOver ? Callback<>() : end);
        bookingTimer->Start(QZUtils::EpochToDateTime(card->ends));
        UpdateOppClassCount();
        ShowLineup();
        GRResourceData::Current().onWrestlerUpdated.Connect(this, &FightClubController::OnWrestlerUpdated);
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_fight_card");
        co_await UIScreen::PushRoutine(info);
    }

    void PostPush() override {
        UIScreen::PostPush();
        ShowResultsIfOver();
        if (PopupTipsController::IsViewed(rulesTip)) return;
        PopupTipsController::ViewPopupTip(rulesTip);
        OnClickHelp();
    }

    void OnFocus() override {
        if (card->IsJoined()) lineup = card->GetLineup();
        LineupHubScreen::OnFocus();
        // A jump that closes the results must not meet them again.
        if (!hasShownResults) ShowResultsIfOver();
    }

    MatchMode GetMatchMode() const override { return MatchMode::FC; }
    bool IsJoined() const override { return card->IsJoined(); }

private:
    bool IsOpen() const override { return !card->IsJoined(); }

    void OnWrestlerUpdated(const WrestlerPtr&) { ShowLineup(); }

    // The map may cover the hub, and so may the results of a card that was won before.
    void OnCardEnded() {
        if (!UIManager::Instance()->IsOpen("frontEnd_fight_card_results")) ShowResultsIfOver();
    }

    void ShowResultsIfOver() {
        if (!card->IsJoined() || card->CanGoOn()) return;
        hasShownResults = true;
        FightCardManager::ShowResults(card, false);
    }

    void UpdateOppClassCount() {
        std::vector<WrestlerPtr> opponents;
        for (const QuestData* quest : card->data.League->GetQuests(0)) {
            for (const WrestlerPtr& opponent : card->GetOpponents(*quest)) opponents.push_back(opponent);
        }
        oppClassNumHelpText->Show(opponents);
    }

    void ShowLineup() override {
        LineupHubScreen::ShowLineup();
        classNumHelpText->Show(GetMembers());
        openGroup->SetActive(!card->IsJoined());
        joinedGroup->SetActive(card->IsJoined());
        ticketCountText->SetText(FillText("{0}", {GetTickets()}));
        ShowTier();
        if (card->HasFreePlay()) {
            joinButton->SetPriceText(FillText("!!FC_FREEPLAYS", {card->GetFreePlaysLeft()}));
        } else {
            joinButton->SetPrice(CurrencyIds::FightCardGenericTicket, card->data.TicketCost,
                                 GetTickets() >= card->data.TicketCost);
        }
    }

    /// Nobody enters hurt, so healing them comes first.
    void ShowHealing(bool isTeamComplete) {
        const int packs = isTeamComplete ? PreMatch::CountPacksToHeal(lineup) : 0;
        healGroup->SetActive(packs > 0);
        joinButton->GetObject().SetActive(packs == 0);
        if (HealingManager::IsFree()) {
            healButton->SetPriceText("");
            heartCountText->SetText("");
        } else {
            const int hearts = HealingManager::GetPacksAtHand();
            healButton->SetPrice(CurrencyIds::HealthPack, packs, hearts >= packs);
            heartCountText->SetText(FillText("!!HEARTS_HELD", {hearts}));
        }
    }

    /// The best prize of the tier is that of the last match.
    void ShowTier() {
        const FightCardRewardsData* tier = GetTier();
        const int missing = card->data.MinSuperstarsRequired - static_cast<int>(GetMembers().size());
        tierText->SetText(tier ? FillText("!!FC_TIER", {tier->Tier}) : "");
        headCountText->SetText(card->IsJoined() ? FillText("!!FC_MATCHES_WON", {card->GetNextMatch()})
                               : missing > 0    ? FillText("!!FC_ADD_MORE_VORNS", {missing})
                                                : QelLocalization::Get("!!FC_REQUIREMENTS_MET"));
        joinGroup->SetActive(missing < 1 || !isJoinHiddenUntilReady);
        joinButton->GetComponent<Button>()->SetInteractable(missing < 1);
        ShowHealing(missing < 1);
        const auto prizes = tier ? card->data.GetPrizes(*tier) : std::span<const RewardEntry>();
        bestPrize->SetActive(!prizes.empty());
        if (!prizes.empty())
            rewardAnchor->Populate(prizes.back(), ItemNumberOrientation::Overlapping,
                                   {.onClick = {this, [this](Ref<SceneObject>) { OnClickViewRewards(); }}});
    }

    const FightCardRewardsData* GetTier() const {
        return card->data.FindTier(card->IsJoined() ? card->GetLockedTalent() : GetCurrentTotalTalent());
    }

    void OnClickJoin() {
        if (card->GetTimeRemaining() == 0) {
            Tell("!!LEAGUE_END", "!!FC_EVENT_ENDED_DESC");
        } else if (std::ssize(GetMembers()) < card->data.MinSuperstarsRequired) {
            Tell("!!FC_MIN_SUPERSTARS_REQUIRED_TITLE",
                 FillText("!!FC_MIN_SUPERSTARS_REQUIRED_DESC", {card->data.MinSuperstarsRequired}));
        } else {
            const int missing = card->HasFreePlay() ? 0 : card->data.TicketCost - GetTickets();
            missing > 0 ? BuyTickets(missing) : Join();
        }
    }

    void OnClickHeal() {
        // Time heals too, so the price may be out of date.
        ShowLineup();
        PreMatch::HealTeam(lineup, {this, &FightClubController::ShowLineup});
    }

    void BuyTickets(int count) {
        const StoreData* package = StoreDataManager::Instance().GetData(ticketPackage, AllowNull);
        if (!package) return Tell("!!FC_NOT_ENOUGH_TICKETS", FillText("!!FC_NOT_ENOUGH_TICKETS_NO_BUY", {count}));
        const Callback<> join(this, &FightClubController::Join);
        const PurchasePrompt prompt{.title = "!!FC_NOT_ENOUGH_TICKETS",
                                    .question = FillText("!!FC_BUY_TICKETS_PROMPT", {count}),
                                    .cost = package->GetFromAmount(count),
                                    .actionText = "!!FC_TICKETS_ACCESS",
                                    .analytics = {ProposalLocationType::battle, "continue"}};
        prompt.Show([join, count] {
            const Completion bought = WhenDone(join);
            CurrencyManager::ConvertCurrency(ticketPackage, bought, count);
        });
    }

    void Join() {
        std::vector<std::string> ids;
        for (const WrestlerPtr& place : lineup) ids.push_back(place ? place->Form->ID : "");
        const auto go = [this](Outcome outcome) {
            if (outcome != Outcome::Done) return;
            changesMade = false;
            lineup = card->GetLineup();
            ShowLineup();
            OnClickContinue();
        };
        FightCardManager::Instance()->Join(card, std::move(ids), isAutofill, Completion(this, go));
    }

    void OnClickContinue() {
        if (card->GetTimeRemaining() == 0) return Tell("!!LEAGUE_END", "!!FC_EVENT_ENDED_DESC");
        if (!card->CanGoOn()) return ShowResultsIfOver();
        QuestScreens::OpenMap(*card->data.League, 0, nullptr);
    }

    void OnClickQuit() { FightCardManager::OfferToQuit(card); }

    void OnClickHelp() { UIManager::Instance()->QueuePush("frontEnd_fight_card_rules"); }

    void OnClickViewRewards() {
        if (card->data.Rewards.empty()) return;
        ScreenInfo info = ScreenInfo().Add("currentFightCard", card);
        if (const FightCardRewardsData* tier = GetTier()) info.Add("tierPreview", tier->Tier);
        UIManager::Instance()->QueuePush("frontEnd_fight_card_rewards", info);
    }

    void OnClickTicketHelp() {
        const int64_t wait = QZUtils::EpochTime(MiscParams::FightCardTicketRestoreDate()) - QZUtils::EpochTime();
        ToolTip::Show(ticketCountText->GetObject(),
                      FillText(card->HasFreePlay() ? "!!FC_FREEPLAYS_HELP" : "!!FC_TICKETS_HELP",
                               {CountdownTexts::BuildSeasonDaysString(std::max<int64_t>(wait, 0))}));
    }

    Ref<CardEmblem> emblem;
    /// The time until the card ends, and for how long the line-up cannot fight elsewhere.
    Ref<Countdown> timerText, bookingTimer;
    Ref<ClassCounts> classNumHelpText, oppClassNumHelpText;
    Ref<Label> tierText, headCountText, ticketCountText;
    /// The frame around the tile.
    Ref<SceneObject> bestPrize;
    Ref<ItemTileScript> rewardAnchor;
    /// The first is there until the player joins, and the second from then on.
    Ref<SceneObject> openGroup, joinedGroup;
    /// The price and the tickets, which a template may hide until there are enough wrestlers.
    Ref<SceneObject> joinGroup;
    /// The second takes the place of the first while somebody in the line-up is hurt.
    Ref<PricePlate> joinButton, healButton;
    Ref<SceneObject> healGroup;
    Ref<Label> heartCountText;
    bool isJoinHiddenUntilReady = false;

    FightCardPtr card;
    bool hasShownResults = false;
};

ScreenInfo MakeFightCardHubSample() {
    SampleRoster::Ensure();
    PopupTipsController::ViewPopupTip(rulesTip);
    return ScreenInfo().Add("FightCard",
                            std::make_shared<FightCard>(*FightCardDataManager::Instance().GetData("Card_Laundry")));
}

}  // namespace

SCREEN("frontEnd_fight_card_hub", FightClubController, MakeFightCardHubSample);
// What a feature gate shows in its place: see Prefabs/prefabs_ui.json.
SCREEN("frontEnd_fight_card_hub_alt", FightClubController, MakeFightCardHubSample);
MENU(FightCardHub, "frontEnd_fight_card_hub");
