/*
 * Shows one of three rankings and switches between them by toggles. A toggle starts FetchBoard for
 * its type, and ShowBoard fills the list from the reply and notes the type in `shownBoard`. When a
 * request fails or the player has no faction, KeepShownBoard puts the toggle back to that type, so
 * toggles and list agree. The player's own board also shows his league and opens near his line.
 */
#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"
#include "frontend/navigation/BottomMenuController.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tiles/PVPLeagueTileScript.h"
#include "net/transport/QZServerOp.h"
#include "social/factions/IFactions.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/overlays/ContextMenu.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

/// The lines that stand above the player's own when the list opens at it.
constexpr int linesAboveOwn = 3;

/// A line of the leaderboard. A tap shows whose it is.
class PVPLeaderboardTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, UserRank, UserName, UserAlliance, UserRankPoint, MySelfGroup, NotSelfGroup);
        ACTIONS(f, OnClick);
    }

    void Populate(const GRLeaderboardEntry& newEntry, bool isMyself) {
        // Kept for OnClick, which needs the player id after the list has been filled.
        entry = newEntry;
        UserRank->SetText(TextValue(entry.rank).text);
        UserName->SetText(entry.playername);
        UserAlliance->SetText(entry.alliancename);
        UserRankPoint->SetText(TextValue(entry.rankpoint).text);
        MySelfGroup->SetActive(isMyself);
        NotSelfGroup->SetActive(!isMyself);
    }

private:
    void OnClick() { Neighbour<IFactions>().ShowPlayerMenu(GetObject(), entry.playerId, {}); }

    Ref<Label> UserRank, UserName, UserAlliance, UserRankPoint;
    Ref<SceneObject> MySelfGroup, NotSelfGroup;

    GRLeaderboardEntry entry;
};

/// The ranking of the running tournament: its best, those around the player, or his faction.
class PVPLeaderboardController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, leagueTile, boards, list, SeasonTimeLeft);
        ACTIONS(f, OnToggleBoard, OnClickPrizes);
    }

    Routine PushRoutine(ScreenInfo info) override {
        Neighbour<IBottomBar>().HideMenuIfShowing();
        // The league belongs to the player's own board, so it stays hidden until ShowBoard turns
        // it on.
        leagueTile->GetObject().SetActive(false);
        leagueTile->SetOwn(false);
        if (const auto& tournament = PVPHubController::Instance()->ActiveTournament)
            SeasonTimeLeft->Start(tournament->TournamentEndTime);
        // A board handed in is shown at once as the player's own, without a request. Otherwise the
        // global one is fetched.
        if (info.KeyExists("Leaderboard")) {
            ShowBoard(LeaderboardType::User, info.Get<GRLeaderboard>("Leaderboard"));
        } else {
            loading = StartRoutine(FetchBoard<LeaderboardType::Global>());
        }
        co_await UIScreen::PushRoutine(info);
    }

private:
    template <LeaderboardType type>
    Routine FetchBoard() {
        // The request's type depends on the board, so the type is a template argument, and
        // OnToggleBoard maps the toggle's index to the matching instance.
        const auto op = MakeOp(GetLeaderboardRequest<type>());
        co_await op->SendAndBlock();
        op->succeeded ? ShowBoard(type, op->reply.leaderboard) : KeepShownBoard();
    }

    void ShowBoard(LeaderboardType type, const GRLeaderboard& board) {
        // Set just here, once there is a board to show. While a request runs, it still names the
        // old one, to which KeepShownBoard can return.
        shownBoard = type;
        const bool isOwn = type == LeaderboardType::User;
        leagueTile->GetObject().SetActive(isOwn);
        if (isOwn) {
            const PVPLeaderboardData& league = PVPHubController::Instance()->GetLeague();
            leagueTile->Populate(league, PVPHubController::Instance()->GetLeagueRewards(league));
            leagueTile->Enter();
        }
        // The own rank is copied into the lambda, which therefore does not refer to `board`. A
        // line is the player's if its rank equals that one.
        list->Show<PVPLeaderboardTileScript>(
            board.leaderboard, [own = board.myrank](PVPLeaderboardTileScript& tile, const GRLeaderboardEntry& entry) {
                tile.Populate(entry, entry.rank == own);
            });
        const auto own = std::ranges::find(board.leaderboard, board.myrank, &GRLeaderboardEntry::rank);
        // If the own rank is not on the board, the list opens at the top.
        const auto line = own == board.leaderboard.end() ? 0 : static_cast<int>(own - board.leaderboard.begin());
        // An own line at index 8 scrolls to 5, which leaves three lines above it. At index 2 the
        // result would be -1, so it is held at 0. The other boards start at the top.
        list->ScrollTo(isOwn ? std::max(line - linesAboveOwn, 0) : 0);
    }

    // Without the notice, OnToggleBoard does not run and the board that is already there is not
    // fetched again.
    void KeepShownBoard() { boards[static_cast<size_t>(shownBoard)]->SetOnWithoutNotify(true); }

    void OnToggleBoard(bool isOn) {
        // A switch also reports the toggle that goes off; acting on that too would start a second
        // request.
        if (!isOn) return;
        // The index of the toggle that is on becomes the board's type, so the order of `boards`
        // must match the enum.
        const auto chosen = std::ranges::find_if(boards, [](const Ref<Toggle>& toggle) { return toggle->IsOn(); });
        switch (static_cast<LeaderboardType>(chosen - boards.begin())) {
        case LeaderboardType::Global: loading = StartRoutine(FetchBoard<LeaderboardType::Global>()); break;
        case LeaderboardType::User: loading = StartRoutine(FetchBoard<LeaderboardType::User>()); break;
        case LeaderboardType::Faction:
            if (!Neighbour<IFactions>().GetPlayerAllianceID().empty()) {
                loading = StartRoutine(FetchBoard<LeaderboardType::Faction>());
            } else {
                // A player without a faction has no such board, so the toggle goes back before the
                // faction menu opens and the ranking is right when he returns.
                KeepShownBoard();
                BottomMenuController::Instance()->OnClickAllianceMenu();
            }
        }
    }

    void OnClickPrizes() { PVPHubController::Instance()->OnClickLeaderboardReward(); }

    Ref<PVPLeagueTileScript> leagueTile;
    /// In the order of `LeaderboardType`.
    std::vector<Ref<Toggle>> boards;
    Ref<TileList> list;
    Ref<Countdown> SeasonTimeLeft;

    LeaderboardType shownBoard = LeaderboardType::Global;
    RoutineHandle loading;
};

// Ranks 4 to 22 with the player at 12, so his line has index 8 and the list must really scroll.
// His points are 1500 - 20 * 12 = 1260, and ranks divisible by three, his own among them, have no
// faction, which shows the empty name.
GRLeaderboard MakeSampleLeaderboard() {
    GRLeaderboard board{.myrank = 12};
    for (int rank = 4; rank <= 22; ++rank) {
        const bool isMine = rank == board.myrank;
        board.leaderboard.push_back({.playername = isMine ? "Comet Fan" : "BreadAndButter",
                                     .rank = rank,
                                     .rankpoint = 1500 - 20 * rank,
                                     .currentleague = "League_Bronze",
                                     .playerId = "cast_1",
                                     .alliancename = rank % 3 == 0 ? "" : "The Ushers"});
    }
    return board;
}

ScreenInfo MakePvpLeaderboardSample() {
    MakeSampleTournament();
    // The key "Leaderboard" sends PushRoutine down the path without a request.
    return ScreenInfo().Add("Leaderboard", MakeSampleLeaderboard());
}

void FillPvpLeaderboardTileSample(PVPLeaderboardTileScript& tile) {
    // The tile shows rank 4 marked as the player's own, although the board's own rank is 12.
    tile.Populate(MakeSampleLeaderboard().leaderboard.front(), true);
}

}  // namespace

SCREEN("frontEnd_pvp_leaderboard", PVPLeaderboardController, MakePvpLeaderboardSample);
SCREEN("pvp_leaderboard_tile", PVPLeaderboardTileScript, FillPvpLeaderboardTileSample);
