#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "modes/pvp/tiles/PVPLeagueTileScript.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

/// What the tournament pays in each league, the highest first. The list opens at the player's own, or at its parameter
/// "league".
class PVPLeaderboardRewardController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, LeagueIcon, LeagueName, RankPointRange, SeasonTimeLeft, list, toolTipRoot);
        ACTIONS(f, OnClickInfo);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const Ref<PVPHubController> tournaments = PVPHubController::Instance();
        const PVPLeaderboardData& own = tournaments->GetLeague();
        LeagueName->SetText(QelLocalization::Get(own.LeagueName));
        ShowPicture(own.IconTexture, LeagueIcon);
        RankPointRange->Set(tournaments->Player ? tournaments->Player->rankpoint : 0);
        if (tournaments->ActiveTournament) {
            SeasonTimeLeft->Start(tournaments->ActiveTournament->TournamentEndTime);
            ShowLeagues(*tournaments->ActiveTournament, own, info.TryGet<std::string>("league"));
        }
        co_await UIScreen::PushRoutine(info);
    }

private:
    void ShowLeagues(const PVPTournamentEntry& tournament, const PVPLeaderboardData& own, std::string_view wantedId) {
        if (!tournament.LeaderboardReward) return;
        std::vector<const PVPLeaderboardEntry*> leagues;
        for (const PVPLeaderboardEntry& entry : tournament.LeaderboardReward->LeaderboardEntries)
            leagues.insert(leagues.begin(), &entry);
        list->Show<PVPLeagueTileScript>(leagues, [&own](PVPLeagueTileScript& tile, const PVPLeaderboardEntry* entry) {
            tile.Populate(*entry->LeaderboardLeague, entry->RewardEntries);
            tile.SetOwn(entry->LeaderboardLeague == &own);
        });
        const PVPLeaderboardEntry* shown =
            tournament.LeaderboardReward->FindEntry(wantedId.empty() ? std::string_view(own.ID) : wantedId);
        const auto line = std::ranges::find(leagues, shown) - leagues.begin();
        if (shown) list->ScrollTo(std::max(static_cast<int>(line) - 1, 0));
    }

    void OnClickInfo() { ToolTip::Explain(*toolTipRoot, "!!PVP_TOURN_PRIZES_HELP"); }

    Ref<Image> LeagueIcon;
    Ref<Label> LeagueName;
    Ref<CountUp> RankPointRange;
    Ref<Countdown> SeasonTimeLeft;
    Ref<TileList> list;
    Ref<SceneObject> toolTipRoot;
};

ScreenInfo MakeLeagueRewardsSample() {
    MakeSampleTournament();
    return {};
}

}  // namespace

SCREEN("frontEnd_pvp_leaderboard_rewards", PVPLeaderboardRewardController, MakeLeagueRewardsSample);
