#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/base/WhenDone.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "frontend/navigation/BottomMenuController.h"
#include "frontend/navigation/MenuButton.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/fightcards/IFightCards.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/LimitedTimeLeagueManager.h"
#include "modes/pve/QuestScreens.h"
#include "modes/pve/screens/ModeSelectPVEController.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "modes/pve/tiles/LeaguePostcard.h"
#include "modes/pve/tiles/ModeSelectTiles.h"
#include "modes/pvp/IPvp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/SamplePlayer.h"
#include "profile/account/UserSuspensionManager.h"
#include "resources/loading/ShowPicture.h"
#include "services/segmentation/SegmentationEvents.h"
#include "social/names/PlayerName.h"
#include "superstars/stage/CharacterLoader.h"
#include "ui/framework/menus/MenuType.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

using Mode = ModeSelectPVEController::Mode;

const QuestData* FindQuickNavQuest() {
    const QuestData* quest = Campaign::FindNextMatch();
    const bool isInTutorialLeague = quest && quest->League->ID == LeagueData::tutorialLeagueId;
    if (!isInTutorialLeague || !Neighbour<ITutorial>().IsFTUEComplete()) return quest;
    Campaign::Progress().LastActiveQuest = QuestData::FIRST_QUEST_ID;
    return QuestDataManager::GetDataWithDifficulty(QuestData::FIRST_QUEST_ID, 0);
}

/// The first event that is open, or else a fight card, or else the next of both to open, or null.
const LeagueData* FindFeaturedEvent() {
    LeagueDataManager::List leagues = LeagueDataManager::Instance().GetLeagues(QuestLineEnum::Event);
    for (const LeagueData* card : LeagueDataManager::Instance().GetLeagues(QuestLineEnum::FightCard))
        leagues.push_back(card);
    const LeagueData* next = nullptr;
    for (const LeagueData* league : leagues) {
        if (!league->IsLimitedTime()) continue;
        if (league->IsActive()) return league;
        const int64_t wait = league->GetTimeUntilStart();
        if (wait > 0 && (!next || wait < next->GetTimeUntilStart())) next = league;
    }
    return next;
}

/// Returns when the league closes. There is none for a null or closed league.
std::optional<DateTime> GetEnd(const LeagueData* league) {
    if (!league || !league->IsActive()) return std::nullopt;
    const std::optional<IFightCards::Standing> card = Neighbour<IFightCards>().GetStanding(league->ID);
    return card ? card->ends : QZUtils::EpochToDateTime(league->GetEndTimestamp());
}

/// The tournament's tile on the hub. The `MenuButton` beside it gives it its lock and its badge.
class PvpHubTile : public Component {
public:
    /// Raised when the server has told whether there is a tournament.
    Event<> refreshed;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, PvPTournamentArt, PvPTournamentName, PvPTournamentTimer, NotorietyAmountText, standing, menuButton,
               kind);
        ACTIONS(f, OnClickPVP);
    }

    void OnEnable() override { Refresh(); }

    /// Returns when the running tournament ends. There is none for a player who may not enter it yet.
    std::optional<DateTime> GetEnd() const {
        const std::optional<IPvp::Tournament> tournament = Neighbour<IPvp>().GetActiveTournament();
        if (!tournament || !BottomMenuController::IsMenuUnlocked(MenuType::PVPHub)) return std::nullopt;
        return tournament->end;
    }

    /// It shows what is known at once, and again when the server has answered.
    void Refresh() {
        Populate();
        if (IsActiveAndEnabled() && !refreshing.IsActive()) refreshing = StartRoutine(PVPRefresh());
    }

private:
    Routine PVPRefresh() {
        co_await Answer([](Completion loaded) { Neighbour<IPvp>().RefreshTournamentAndStanding(loaded); });
        Populate();
        refreshed.Raise();
    }

    void Populate() {
        const IPvp& pvp = Neighbour<IPvp>();
        const std::optional<IPvp::Tournament> tournament = pvp.GetActiveTournament();
        PvPTournamentName->SetText(
            QelLocalization::Get(tournament ? tournament->seasonName : "!!NO_ACTIVE_TOURN_TITLE"));
        standing->SetActive(tournament && Neighbour<ITutorial>().IsFTUEComplete());
        // The player has not looked at the running season yet.
        const bool isNew = tournament && tournament->isNew;
        menuButton->DrawAttention(isNew);
        kind->SetTemplateText(isNew && tournament->isNewSeason ? "!!PVP_NEW_SEASON" : "!!PVP_TITLE");
        // Without a banner, the tile wears the emblem of the gold league.
        const std::string banner = tournament ? tournament->bannerArt : "";
        ShowPicture(banner.empty() ? "UI/PVPLeague/gold" : banner, PvPTournamentArt);
        if (!tournament) return;
        NotorietyAmountText->SetText(FillText("{0}", {pvp.GetStanding().value_or(IPvp::Standing()).elo}));
        PvPTournamentTimer->Start(tournament->end);
    }

    void OnClickPVP() {
        // If it has just ended, the hub finds the next one.
        if (!Neighbour<IPvp>().GetActiveTournament()) {
            SimplePopupController::Instance()->ShowMessage("!!NO_ACTIVE_TOURN_TITLE", "!!NO_ACTIVE_TOURN_DESC");
        } else if (UserSuspensionManager::BlockTournamentAccessIfRequested()) {
            PlayerName::Require(
                WhenDone(this, [] { UIManager::Instance()->QueuePush(MenuScreens::GetTemplateID(MenuType::PVPHub)); }));
        }
    }

    Ref<Image> PvPTournamentArt;
    Ref<Label> PvPTournamentName, NotorietyAmountText;
    Ref<Countdown> PvPTournamentTimer;
    /// It holds the rank points and the timer.
    Ref<SceneObject> standing;
    Ref<MenuButton> menuButton;
    Ref<Label> kind;
    RoutineHandle refreshing;
};

/// The hub of all ways to fight a team: the campaign with its next match, the limited-time events, the tournament and
/// the daily fight card. With "fightCard", the id of that card's league, it goes on into the card.
class FightModeSelectController_R3 : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, postcard, opponent, leagueName, bookName, CompRateRoadStarsText, QuickNavParent, QuestName);
        FIELDS(f, eventsButton, eventPostcard, eventKind, eventName, eventTimer, eventBadge, pvpTile, fightCardRoot);
        ACTIONS(f, OnClickPVE, OnClickQuickNav, OnClickEvents);
    }

    Routine PushRoutine(ScreenInfo info) override {
        MenuShowFunc();
        Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_battle_hub");
        co_await UIScreen::PushRoutine(info);
        if (dailyTile && dailyTile->GetLeague()->ID == info.TryGet<std::string>("fightCard")) dailyTile->OnClickTile();
    }

    void OnFocus() override {
        UIScreen::OnFocus();
        MenuShowFunc();
    }

private:
    void MenuShowFunc() {
        PopulatePVE();
        pvpTile->refreshed.Connect(this, &FightModeSelectController_R3::SortWays);
        pvpTile->Refresh();
        const std::vector<Ref<ModeSelectPVETile>> dailies =
            Neighbour<IFightCards>().ShowCardTiles(*fightCardRoot, true);
        dailyTile = dailies.empty() ? nullptr : dailies.front();
        fightCardRoot->SetActive(!dailies.empty());
        PopulateEvents();
    }

    /// What ends first stands on top, and what is not open at the foot.
    void SortWays() {
        struct Way {
            Ref<SceneObject> plate;
            std::optional<DateTime> end;
        };
        std::array ways{Way{eventsButton->GetObject(), GetEnd(FindFeaturedEvent())},
                        Way{pvpTile->GetObject(), pvpTile->GetEnd()},
                        Way{fightCardRoot, GetEnd(dailyTile ? dailyTile->GetLeague() : nullptr)}};
        std::ranges::stable_sort(ways, {}, [](const Way& way) { return way.end.value_or(DateTime::max()); });
        for (const Way& way : ways) way.plate->SetAsLastSibling();
    }

    void PopulatePVE() {
        const StarProgress stars = CircuitTileCell::CountCampaignStars(Campaign::Progress());
        CompRateRoadStarsText->SetText(FillText("{0} / {1}", {stars.CurrentStars, stars.TotalStars}));
        quickNavQuest = FindQuickNavQuest();
        QuickNavParent->SetActive(quickNavQuest != nullptr);
        if (!quickNavQuest) return;
        const LeagueData& league = *quickNavQuest->League;
        postcard->ShowBook(league);
        bookName->SetText(QelLocalization::Get(league.BookName));
        leagueName->SetText(QelLocalization::Get(league.Name));
        QuestName->SetText(QuestScreens::GetMatchNameWithDifficulty(*quickNavQuest));
        if (const QuestLoadoutData* first = quickNavQuest->GetSetLoadout())
            opponent->Load(*first->BuildOpponentWrestler());
    }

    void PopulateEvents() {
        const LeagueData* event = FindFeaturedEvent();
        eventsButton->GetObject().SetActive(event != nullptr);
        SortWays();
        if (!event) return;
        const bool isOpen = event->IsActive();
        eventsButton->SetInteractable(isOpen);
        eventPostcard->ShowBook(*event);
        eventKind->SetTemplateText(event->QuestLine == QuestLineEnum::Event ? "!!FIGHT_KIND_EVENT"
                                                                            : "!!FIGHT_KIND_CARD");
        eventName->SetText(QelLocalization::Get(event->IsBook() ? event->BookName : event->Name));
        eventBadge->SetActive(LimitedTimeLeagueManager::GetUpdateValue(QuestLineEnum::Event) > 0);
        eventTimer->pattern = isOpen ? "!!CAMPAIGN_EVENT_ENDS" : "!!CAMPAIGN_EVENT_OPENS";
        const int64_t change = QZUtils::EpochTime() + (isOpen ? event->GetTimeLeft() : event->GetTimeUntilStart());
        eventTimer->Start(QZUtils::EpochToDateTime(change), {this, &FightModeSelectController_R3::PopulateEvents});
    }

    void OnClickPVE() {
        const ITutorial& tutorial = Neighbour<ITutorial>();
        if (tutorial.IsBlockActive("Meta2_v2") || tutorial.IsBlockActive("Meta3_v2")) return;
        const LeagueData* league = quickNavQuest ? quickNavQuest->League : nullptr;
        UIManager::Instance()->QueuePush(Campaign::modeSelectName,
                                         ScreenInfo().Add("mode", Mode::PVE).Add("focusLeague", league));
    }

    // The campaign's difficulty may be one that the event has not opened yet.
    void OnClickEvents() {
        if (!Campaign::Progress().IsLeagueUnlocked(GRPlayerData::Current().SelectedDifficulty, FindFeaturedEvent()))
            Campaign::SelectDifficulty(0);
        UIManager::Instance()->QueuePush(Campaign::modeSelectName, ScreenInfo().Add("mode", Mode::LTE));
    }

    void OnClickQuickNav() {
        if (!quickNavQuest || !Campaign::IsLeagueActive(quickNavQuest->League)) return;
        Campaign::Progress().ClearAllUnlockFeatures();
        ModeSelectPVEController::ProceedToCylinderMap(*quickNavQuest->League, quickNavQuest->Difficulty, quickNavQuest);
    }

    Ref<LeaguePostcard> postcard, eventPostcard;
    Ref<CharacterLoader> opponent;
    Ref<Label> leagueName, bookName, CompRateRoadStarsText, QuestName, eventKind, eventName;
    Ref<SceneObject> QuickNavParent, eventBadge, fightCardRoot;
    Ref<Button> eventsButton;
    Ref<Countdown> eventTimer;
    Ref<PvpHubTile> pvpTile;

    const QuestData* quickNavQuest = nullptr;
    Ref<ModeSelectPVETile> dailyTile;
};

ScreenInfo MakeFightModeSelectSample() {
    MakeSamplePlayer();
    const LeagueData* league = LeagueDataManager::Instance().GetLeagues(QuestLineEnum::Main).front();
    for (const QuestData* quest : league->GetQuests(0)) Campaign::Progress().AddQuestToCompList(0, quest, 2);
    return ScreenInfo();
}

}  // namespace

COMPONENT(PvpHubTile);
SCREEN("frontEnd_battle", FightModeSelectController_R3, MakeFightModeSelectSample);
MENU(FightModal, "frontEnd_battle");
