/*
 * Shows the running tournament and leads on to its other screens. PushRoutine first enters the
 * tournament through PVPHubController, then fills the panel and listens for changes; PostPush
 * starts the shows, or closes the screen if the entry failed. The data stays in the controller and
 * the save, and PopulateHubPanel reads it afresh on entry, on focus and on changes. A page named
 * by a link waits in the controller's `pageToOpen` until the shows are over and the hub is on top.
 */
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Bar.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "frontend/navigation/MenuScreens.h"
#include "modes/pvp/FamePrizes.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/tables/PVPConfigData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "modes/pvp/tiles/FameAwardCellScript.h"
#include "modes/pvp/tiles/LeagueStanding.h"
#include "net/transport/QZServerOp.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/Saved.h"
#include "resources/loading/ShowPicture.h"
#include "roster/tiles/Portraits.h"
#include "services/segmentation/SegmentationEvents.h"
#include "social/factions/IFactions.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

// Attack and defence share this screen; the key "isDefensive" tells them apart.
constexpr std::string_view lineUpScreen = "frontEnd_pvp_offensive";

/// The home of the running tournament, which the player enters with it: the time left, his league, streak, fame and
/// defence, and the ways to the matches and the tournament's other screens.
class PVPHubPanel : public UIScreen {
public:
    /// One of the latest matches.
    struct LogLine {
        Ref<SceneObject> root, won, lost;
        Ref<Label> playerName, trophy;

        void Describe(Fields& f) { FIELDS(f, root, won, lost, playerName, trophy); }
    };

    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, BGArt, SeasonTimeLeft, UserNameText, UserFactionText, standing, FameText, FameFill);
        FIELDS(f, fameCells, WinStreakText, WinStreakTimerText, WinStreakNumShowTween, WinStreakMaxShowTween);
        FIELDS(f, WinStreakZeroShowTween, battleLog, noBattles, defenders, SetDefAttract, BattleAttract);
        ACTIONS(f, OnClickOffensiveSS, OnClickDefensiveSS, OnClickBattleLog, OnClickTournamentRules);
        ACTIONS(f, OnClickLeaderboard, OnClickLeaderboardReward, OnClickSeason);
    }

    // A sample passes "isEntered", because it has no server to ask.
    Routine PushRoutine(ScreenInfo info) override {
        Neighbour<IBottomBar>().HideMenuIfShowing();
        // Starts as Done, so that a sample, which skips the request below, counts as entered.
        Outcome outcome = Outcome::Done;
        if (!info.KeyExists("isEntered"))
            co_await Answer([](Completion done) { PVPHubController::Instance()->EnterTournament(done); }, &outcome);
        hasEntered = outcome == Outcome::Done;
        if (hasEntered) {
            PVPHubController::Instance()->RequestedOpponents.clear();
            PVPHubController::Instance()->MarkSeasonSeen();
            PopulateHubPanel();
            // Connected just after a successful entry. A hub that is about to close does not react
            // to changes.
            Tournaments().changed.Connect(this, &PVPHubPanel::OnTournamentChanged);
            Analytics::TriggerInterstitialForRemoteVars("trigger.interstitial_pvp");
        }
        co_await UIScreen::PushRoutine(info);
    }

    // The player has read why he cannot enter.
    void PostPush() override {
        // Closing waits until the push is through, and Present is never started, so `hasPresented`
        // stays false and no linked page opens.
        if (!hasEntered) return Close();
        UIScreen::PostPush();
        StartRoutine(Present());
    }

    void OnFocus() override {
        Neighbour<IBottomBar>().HideMenuIfShowing();
        // OnTournamentChanged ignores what happens while another screen is on top. This refill on
        // return makes up for it.
        PopulateHubPanel();
        UIScreen::OnFocus();
        OpenNextPage();
    }

private:
    /// Somebody may have attacked the player, or a link has named a page.
    void OnTournamentChanged() {
        if (UIManager::Instance()->TopScreen() != this) return;
        PopulateHubPanel();
        OpenNextPage();
    }

    static PVPHubController& Tournaments() { return *PVPHubController::Instance(); }
    static const GRMultiplayerData::LineUp& GetDefence() { return Saved<GRMultiplayerData>().DefensiveSS; }

    void PopulateHubPanel() {
        if (!Tournaments().ActiveTournament) return;
        const PVPTournamentEntry& tournament = *Tournaments().ActiveTournament;
        ShowPicture(tournament.BackgroundArt, BGArt);
        screenTitle = tournament.SeasonName.empty() ? "!!PVP_TITLE" : tournament.SeasonName;
        // Once true, the flag outlives later refills. A hub opened after the end leaves it false,
        // and OnTimeUp then stays silent.
        isRunning |= !IsOver();
        SeasonTimeLeft->Start(tournament.TournamentEndTime, {this, &PVPHubPanel::OnTimeUp});
        UserNameText->SetText(GRPlayerData::Current().Name);
        const std::string faction = Neighbour<IFactions>().GetPlayerAllianceName();
        UserFactionText->SetText(faction.empty() ? QelLocalization::Get("!!FACTION_NOT_IN_FACTION") : faction);
        ShowFame();
        ShowFameMilestones();
        ShowBattles();
        ShowDefence();
    }

    /// From then on the server tells of the next tournament, which would stand below the name of the last one.
    void OnTimeUp() {
        // The order of the tests matters: the exchange comes last, so the flag is spent just when
        // the message is really shown. If another screen covers the hub, the flag is kept.
        if (UIManager::Instance()->TopScreen() == this && IsOver() && std::exchange(isRunning, false)) TellEnd();
    }

    static bool IsOver() { return Tournaments().GetSecondsUntilTournamentEnd() < 1; }

    void TellEnd() {
        SimplePopupController::Instance()->ShowMessage("!!TOURNAMENT_END", "!!TOURNAMENT_END_BODY",
                                                       Callback<>(this, &PVPHubPanel::CloseScreen));
    }

    void ShowFame() {
        const int fame = Tournaments().Player ? Tournaments().Player->fame : 0;
        // Counting starts from the fame last shown, which the controller keeps beyond this screen.
        // With 120 shown and 150 now, the text starts at 120 and runs to 150; the next refill
        // starts and ends at 150. The first time there is no shown value, so the number stands
        // still.
        FameText->Set(Tournaments().shownFame.value_or(fame));
        FameText->CountTo(fame);
        Tournaments().shownFame = fame;
    }

    void ShowBattles() {
        const std::vector<GRBattleLogEntry>& entries = Tournaments().BattleLog;
        noBattles->SetActive(entries.empty());
        // The panel's lines set the limit: entries beyond them are not shown, and lines without an
        // entry are hidden before anything reads past the log.
        for (size_t line = 0; line < battleLog.size(); ++line) {
            const bool isUsed = line < entries.size();
            battleLog[line].root->SetActive(isUsed);
            if (!isUsed) continue;
            battleLog[line].won->SetActive(entries[line].win);
            battleLog[line].lost->SetActive(!entries[line].win);
            battleLog[line].playerName->SetText(entries[line].opponent.playerName);
            battleLog[line].trophy->SetText(FillText("{0}", {entries[line].opponent.elo}));
        }
    }

    void ShowDefence() {
        const GRMultiplayerData::LineUp& defence = GetDefence();
        for (size_t slot = 0; slot < defenders.size(); ++slot) {
            // A slot can lie beyond the saved line-up or be empty within it. Both are checked
            // before the portrait is read.
            const bool isFilled = slot < defence.size() && defence[slot];
            defenders[slot]->GetObject().SetActive(isFilled);
            if (isFilled) ShowPortrait(defenders[slot], *defence[slot]);
        }
        // A small roster lowers the goal: with three slots and two wrestlers, a defence of two is
        // complete. Otherwise the player would be urged to fill a place for which he has nobody.
        const size_t needed = std::min(defenders.size(), GRResourceData::Current().GetWrestlers().size());
        SetDefAttract->SetActive(defence.size() < needed);
        BattleAttract->SetActive(defence.size() >= needed);
    }

    // The shows. Each waits for the one before.

    Routine Present() {
        while (standing->IsCatchingUp()) co_await NextFrame();
        ShowWinStreak();
        // From here on OpenNextPage may act. Until then a linked page stays in the controller, so
        // that it does not cover the shows.
        hasPresented = true;
        OpenNextPage();
    }

    void ShowWinStreak() {
        const GRTournamentPlayerData player = Tournaments().Player.value_or(GRTournamentPlayerData());
        // A streak whose reset time has come counts as zero, even if the player data still holds
        // the old number.
        const int streak = player.winStreakResetTime > QZUtils::EpochTime() ? player.winStreak : 0;
        const bool isLongest = streak >= PVPConfigDataManager::Get().maxWinStreak;
        WinStreakText->SetText(isLongest ? QelLocalization::Get("!!MAX") + "!" : std::to_string(streak));
        (streak == 0 ? WinStreakZeroShowTween : isLongest ? WinStreakMaxShowTween : WinStreakNumShowTween)->Play();
        // The timer and the help text use the same object, so the countdown is stopped before the
        // label is written.
        WinStreakTimerText->Stop();
        if (streak == 0) {
            WinStreakTimerText->GetComponent<Label>()->SetTemplateText("!!PVP_WIN_STREAK_ZERO_HELP");
        } else {
            WinStreakTimerText->Start(QZUtils::EpochToDateTime(player.winStreakResetTime),
                                      {this, &PVPHubPanel::OnStreakLapsed});
        }
    }

    void OnStreakLapsed() {
        // The lapse is shown at once from the time alone, as the reset time is no longer ahead.
        // The request then fetches the player's data from the server.
        ShowWinStreak();
        MakeOp(GetTournamentPlayerRequest())->ExecuteQuietly();
    }

    // Fame.

    /// The rewards that wait come first, and then those ahead.
    void ShowFameMilestones() {
        const PVPMilestoneRewardData* milestones = Tournaments().GetMilestones();
        if (!milestones) {
            // Without a milestone table the cells are emptied, and the bar keeps its last fill.
            for (const Ref<FameAwardCellScript>& cell : fameCells) cell->Populate(nullptr);
            return;
        }
        const int paidFame = Tournaments().GetPaidFame();
        const FamePrizes::Letters letters = FamePrizes::Find();
        std::vector<const PVPMilestoneEntry*> waiting, ahead;
        for (const PVPMilestoneEntry& entry : milestones->MilestoneEntries) {
            // A milestone with a letter has a reward to collect. One without a letter, at or below
            // the paid fame, goes into neither list and disappears from the row.
            if (letters.contains(entry.FamePointRequired)) {
                waiting.push_back(&entry);
            } else if (entry.FamePointRequired > paidFame) {
                ahead.push_back(&entry);
            }
        }
        const size_t room = fameCells.size();
        // Waiting rewards take their cells first, and the milestones ahead get what is left: with
        // five cells, two waiting and four ahead, both waiting ones and the first three ahead are
        // shown.
        waiting.resize(std::min(waiting.size(), room));
        ahead.resize(std::min(ahead.size(), room - waiting.size()));

        // Near the end, the bar is full where no prize is left.
        std::vector<const PVPMilestoneEntry*> shown(room - waiting.size() - ahead.size());
        std::ranges::copy(waiting, std::back_inserter(shown));
        // Counts the empty cells in front as well as the waiting ones. With five cells, one
        // waiting and two ahead, two cells are empty and three count as reached; half the way to
        // the next milestone then fills (3 + 0.5) / 5 = 0.7 of the bar.
        const auto reached = static_cast<float>(shown.size());
        std::ranges::copy(ahead, std::back_inserter(shown));
        // With nothing ahead, the reached cells already make up the whole row, so a share on top
        // would push the fill beyond 1.
        const float share = ahead.empty() ? 0 : GetShareOfNextMilestone(*milestones);
        FameFill->SetFillAmount((reached + share) / static_cast<float>(room));
        for (size_t i = 0; i < room; ++i) {
            // Just the first waiting reward gets its letter; the later ones are shown without one
            // until they move to the front.
            const bool isNextToTake = !waiting.empty() && shown[i] == waiting.front();
            fameCells[i]->Populate(shown[i], isNextToTake ? letters.at(shown[i]->FamePointRequired) : nullptr);
            fameCells[i]->claimed.Connect(this, &PVPHubPanel::PlayClaimTweens);
        }
    }

    static float GetShareOfNextMilestone(const PVPMilestoneRewardData& milestones) {
        // The share is measured between two milestones. If these stand at 100 and 200, a fame of
        // 130 gives 30 / 100 = 0.3. Before the first milestone the start is 0, and with no next
        // one the share is 1.
        const PVPMilestoneEntry* next = milestones.GetNextMilestoneEntry(Tournaments().GetPaidFame());
        if (!next) return 1;
        const int fame = Tournaments().Player ? Tournaments().Player->fame : 0;
        const PVPMilestoneEntry* last = milestones.GetLastMilestoneEntry(fame);
        const int start = last ? last->FamePointRequired : 0;
        return static_cast<float>(fame - start) / static_cast<float>(next->FamePointRequired - start);
    }

    void PlayClaimTweens() { StartRoutine(MoveMilestonesUp()); }

    Routine MoveMilestonesUp() {
        for (const Ref<FameAwardCellScript>& cell : fameCells) cell->ShiftPositionTween->Play();
        // All tweens start together, and the last cell's tween decides when to go on.
        co_await Until([this] { return !fameCells.back()->ShiftPositionTween->IsPlaying(); });
        // The cells jump back and are refilled without a wait between the two, so the old rewards
        // are not drawn at their old places for a frame.
        for (const Ref<FameAwardCellScript>& cell : fameCells) cell->ShiftPositionTween->ResetToBeginning();
        ShowFameMilestones();
    }

    // The ways on.

    void OpenNextPage() {
        if (hasPresented && UIManager::Instance()->TopScreen() == this)
            OpenPage(std::exchange(Tournaments().pageToOpen, MenuType::None));
    }

    void OpenPage(MenuType page) {
        switch (page) {
        case MenuType::PVPLeaderboardReward: return Tournaments().OnClickLeaderboardReward();
        case MenuType::PVPLeaderboard: return Tournaments().OnClickLeaderboard();
        case MenuType::PVPMilestoneReward: return Tournaments().OnClickFameReward();
        case MenuType::PVPBattleLog: return OnClickBattleLog();
        // A link to the matches goes through the button's own handler and so meets the same checks
        // for the end and the defence.
        case MenuType::PVPVSScreen: return OnClickOffensiveSS();
        default: return;
        }
    }

    void OnClickOffensiveSS() {
        // The end is tested before the defence, so a player whose tournament is over is not asked
        // to set a team. A defence with at least one place passes, even if ShowDefence still calls
        // it incomplete.
        if (IsOver()) return TellEnd();
        if (GetDefence().empty())
            return void(
                SimplePopupController::Instance()->ShowMessage("!!PVP_DEFENSESET", "!!PVP_SET_DEFENSE_REMINDER"));
        UIManager::Instance()->QueuePush(std::string(lineUpScreen));
    }

    void OnClickDefensiveSS() {
        UIManager::Instance()->QueuePush(std::string(lineUpScreen), ScreenInfo().Add("isDefensive", true));
    }
    void OnClickBattleLog() { Tournaments().OnClickBattleLog(); }
    void OnClickLeaderboard() { Tournaments().OnClickLeaderboard(); }
    void OnClickLeaderboardReward() { Tournaments().OnClickLeaderboardReward(); }
    void OnClickSeason() {
        if (!Tournaments().ActiveTournament) return;
        const PVPTournamentEntry& tournament = *Tournaments().ActiveTournament;
        const int64_t now = QZUtils::EpochTime();
        // Whole days since the start, plus one, so that the first day is 1 and not 0: 90000
        // seconds after the start, 90000 / 86400 is 1 and the tip says day 2.
        const int64_t day = (now - QZUtils::EpochTime(tournament.SeasonStartTime)) / (24 * 60 * 60) + 1;
        // After the season's end the difference would be negative, so it stops at zero.
        const int64_t secondsLeft = std::max<int64_t>(QZUtils::EpochTime(tournament.SeasonEndTime) - now, 0);
        ToolTip::Explain(SeasonTimeLeft->GetObject(),
                         FillText("!!PVP_SEASON_DAY", {day, QZUtils::DurationToString(secondsLeft)}));
    }
    void OnClickTournamentRules() { UIManager::Instance()->QueuePush("frontEnd_pvp_tournament_rules"); }

    Ref<Image> BGArt;
    Ref<Label> UserNameText, UserFactionText, WinStreakText;
    Ref<Countdown> SeasonTimeLeft, WinStreakTimerText;
    Ref<LeagueStanding> standing;
    Ref<UITweenController> WinStreakNumShowTween, WinStreakMaxShowTween, WinStreakZeroShowTween;
    Ref<CountUp> FameText;
    Ref<Bar> FameFill;
    std::vector<Ref<FameAwardCellScript>> fameCells;
    std::vector<LogLine> battleLog;
    Ref<SceneObject> noBattles;
    std::vector<Ref<Image>> defenders;
    /// The one says that the defence is not complete, the other that everything is ready for a match.
    Ref<SceneObject> SetDefAttract, BattleAttract;

    bool hasEntered = false;
    bool hasPresented = false;
    /// The hub was open while its tournament ran. One that was over before, or has no end, can still be looked at.
    bool isRunning = false;
};

ScreenInfo MakeHubSample() {
    MakeSampleTournament();
    Saved<GRMultiplayerData>().DefensiveSS = PVPHubController::GetDefaultDefence();
    // The key makes PushRoutine skip the server and use the sample data set up here.
    return ScreenInfo().Add("isEntered", true);
}

}  // namespace

SCREEN("frontEnd_pvp_hub", PVPHubPanel, MakeHubSample);
MENU(PVPHub, "frontEnd_pvp_hub");
