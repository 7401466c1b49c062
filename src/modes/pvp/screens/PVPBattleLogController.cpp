/*
 * Shows the player's matches in two tabs and lets him answer an attack. The controller copies the
 * hub's battle log, keeps the half that belongs to the chosen tab and hands each entry to a tile.
 * The tile rebuilds both teams through StoredLineUp to get portraits and talent, and its revenge
 * button asks the server for the opponent before the line-up screen opens. A refusal of that
 * request can end in OnRevengeRefused.
 */
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "net/api/YKMultiplayer.h"
#include "net/transport/QZServerOp.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/CountdownTexts.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The opponents' cards show what a match is worth in the same colours.
constexpr std::string_view gainColor = "8CE58A", lossColor = "FF9C9C";

void ShowPortraits(const std::vector<WrestlerPtr>& team, const std::vector<Ref<Image>>& places) {
    // The loop runs over the places, not the team, so places beyond a short team are given an
    // empty picture name and show no earlier portrait when a tile is filled again.
    for (size_t i = 0; i < places.size(); ++i)
        ShowPicture(i < team.size() ? team[i]->PortraitTexture() : "", places[i]);
}

void ShowLeague(std::string_view leagueId, Ref<Image> icon) {
    if (leagueId.empty()) leagueId = PVPLeaderboardData::unrankedId;
    // A league that the table lacks yields null here and ends as an empty picture name.
    const auto* league = PVPLeaderboardDataManager::Instance().GetData(leagueId, AllowNull);
    ShowPicture(league ? league->IconTexture : "", icon);
}

void OnRevengeRefused(const YKMessageResponse& refusal) {
    const int64_t shieldEnd = refusal.Read<OpponentShieldedMessage>().shieldEnd;
    // Zero means that the refusal carries no shield, so the plain error is shown. Otherwise the
    // shield's end is an epoch time, and the message tells how long it still lasts.
    if (shieldEnd == 0) return YKMultiplayer::ShowRefusal(refusal.errorCode);
    const std::string wait = CountdownTexts::BuildSeasonDaysString(static_cast<int>(shieldEnd - QZUtils::EpochTime()));
    SimplePopupController::PlayErrorSound();
    SimplePopupController::Instance()->ShowMessage("!!OPPONENT_SHIELDED_TITLE",
                                                   FillText("!!OPPONENT_SHIELDED_REVENGE", {wait}));
}
REFUSAL_HANDLER(OpponentShieldedMessage, OnRevengeRefused);

/// A match of the log, with both teams. If the player may take revenge, he does it right here.
class PVPBattleLogTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, WinGroup, LoseGroup, RevengeButton, BattleDayTime, PlayerName, Talent, RankPoint, UserTalent);
        FIELDS(f, PointDelta, UserTalentObject, UserRankPoint, LeagueIcon, UserLeagueIcon, opponentPortraits,
               userPortraits);
        ACTIONS(f, OnClickRevenge);
    }

    void Populate(const GRBattleLogEntry& newEntry) {
        // The tile keeps its own copy, because the list it came from is local to the controller's
        // Populate, while OnClickRevenge needs the revenge id later.
        entry = newEntry;
        const GROpponentData& opponent = entry.opponent;
        WinGroup->SetActive(entry.win);
        LoseGroup->SetActive(!entry.win);
        RevengeButton->SetActive(!entry.revengeId.empty());
        BattleDayTime->SetText(
            CountdownTexts::BuildTimeAgoString(QZUtils::ParseDateTime(entry.battleTime, zeroDateTime)));
        PlayerName->SetText(opponent.playerName);
        const std::vector<WrestlerPtr> opponents = StoredLineUp::BuildAll(opponent.wrestlerData);
        // Without a stored total, the talent is summed over the rebuilt team, which lacks the
        // wrestlers that the tables do not know.
        Talent->SetText(TextValue(opponent.talent > 0 ? opponent.talent : GRResourceData::SumTalent(opponents)).text);
        RankPoint->SetText(TextValue(opponent.elo).text);
        UserTalentObject->SetActive(entry.totalplayertalent > 0);
        UserTalent->SetText(TextValue(entry.totalplayertalent).text);
        // The plus sign has to be added by hand, while a minus comes with the number: 12 gives
        // "+12", 0 gives "0" and -8 gives "-8". Zero shares the colour of the losses.
        PointDelta->SetText(entry.rankpointdelta < 1 ? TextValue(entry.rankpointdelta).text
                                                     : FillText("+{0}", {entry.rankpointdelta}));
        PointDelta->SetColor(EngineUtils::ColorFromHex(entry.rankpointdelta < 1 ? lossColor : gainColor));
        UserRankPoint->SetText(TextValue(entry.elosnapshot).text);
        ShowLeague(opponent.leagueID, LeagueIcon);
        ShowLeague(entry.currentLeagueName, UserLeagueIcon);
        ShowPortraits(opponents, opponentPortraits);
        std::vector<GROpponentWrestlerData> own;
        // For the player's own team the log holds ids alone. Records with nothing else filled in
        // are enough to find the portraits.
        for (const std::string& id : entry.wrestlers) own.push_back({.ID = id});
        ShowPortraits(StoredLineUp::BuildAll(own), userPortraits);
    }

private:
    // The line-up screen takes over from here.
    Routine OnClickRevenge() {
        const auto op = MakeOp(RequestRevengeRequest{entry.revengeId});
        co_await op->SendAndBlock();
        // After a failed request the log stays open and no line-up screen is pushed.
        if (!op->succeeded) co_return;
        // The info is complete before the screen closes, so nothing after the close has to read
        // this tile's entry.
        const ScreenInfo info = ScreenInfo().Add("opponent", op->reply.opponent).Add("revenge", entry.revengeId);
        UIManager::Instance()->TopScreen()->CloseScreen();
        UIManager::Instance()->QueuePush("frontEnd_pvp_offensive", info);
    }

    Ref<SceneObject> WinGroup, LoseGroup, RevengeButton, UserTalentObject;
    Ref<Label> BattleDayTime, PlayerName, Talent, RankPoint, UserTalent, PointDelta, UserRankPoint;
    Ref<Image> LeagueIcon, UserLeagueIcon;
    std::vector<Ref<Image>> opponentPortraits, userPortraits;

    GRBattleLogEntry entry;
};

/// The player's last matches: those in which he was attacked, and his own attacks.
class PVPBattleLogController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, list, attackedTab);
        ACTIONS(f, OnToggleTab);
    }

    Routine PushRoutine(ScreenInfo info) override {
        Neighbour<IBottomBar>().HideMenuIfShowing();
        Populate();
        co_await UIScreen::PushRoutine(info);
    }

private:
    void Populate() {
        // This must be a copy: the filter below erases from it, and the other tab and the hub
        // still need the whole log.
        std::vector<GRBattleLogEntry> entries = PVPHubController::Instance()->BattleLog;
        std::erase_if(entries, [this](const GRBattleLogEntry& entry) { return entry.defender != attackedTab->IsOn(); });
        list->Show<PVPBattleLogTileScript>(entries, &PVPBattleLogTileScript::Populate);
        list->ScrollTo(0);
    }

    void OnToggleTab(bool isOn) {
        // The argument merely tells that a tab went on. Which half to show is read from
        // `attackedTab` in Populate, so the tab that goes off needs no work.
        if (isOn) Populate();
    }

    Ref<TileList> list;
    Ref<Toggle> attackedTab;
};

/// Explains the tournament.
class PVPTournamentRulesScript : public PopupContentScreen {};

ScreenInfo MakeBattleLogSample() {
    MakeSampleTournament();
    return {};
}

void FillBattleLogSample(PVPBattleLogTileScript& tile) {
    MakeSampleTournament();
    // The sample tournament has to be made first, since front() needs a log with at least one
    // match.
    tile.Populate(PVPHubController::Instance()->BattleLog.front());
}

}  // namespace

SCREEN("frontEnd_pvp_battle_log", PVPBattleLogController, MakeBattleLogSample);
SCREEN("pvp_battle_log_tile", PVPBattleLogTileScript, FillBattleLogSample);
SCREEN("frontEnd_pvp_tournament_rules", PVPTournamentRulesScript);
