#include "modes/pvp/tiles/PVPLeagueTileScript.h"

#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "modes/pvp/tables/PVPRewardData.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Ramp.h"

namespace {

/// The plate has no room for more.
constexpr size_t mostRewards = 3;
constexpr float beyondTheEdge = 680;
constexpr float slideSeconds = 0.25;

void FillLeagueTileSample(PVPLeagueTileScript& tile) {
    MakeSampleTournament();
    const auto& entries = PVPHubController::Instance()->ActiveTournament->LeaderboardReward->LeaderboardEntries;
    tile.Populate(*entries.back().LeaderboardLeague, entries.back().RewardEntries);
    tile.SetOwn(true);
}

}  // namespace

SCREEN("pvp_league_tile", PVPLeagueTileScript, FillLeagueTileSample);

void PVPLeagueTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, LeagueName, FameRange, LeagueIcon, LeagueNameBG, tint, rewardList, YouObject);
}

void PVPLeagueTileScript::Populate(const PVPLeaderboardData& league, const std::vector<RewardEntry>& rewards) {
    LeagueName->SetText(QelLocalization::Get(league.LeagueName));
    FameRange->SetText(league.GetRangeText());
    tint->SetColor(league.GemColor);
    ShowPicture(league.IconTexture, LeagueIcon);
    ShowPicture(league.GemTexture, LeagueNameBG);
    rewardList->Clear();
    for (size_t i = 0; i < std::min(rewards.size(), mostRewards); ++i) rewardList->Add(rewards[i]);
}

void PVPLeagueTileScript::SetOwn(bool isOwn) {
    YouObject->SetActive(isOwn);
}

void PVPLeagueTileScript::Enter() {
    sliding.Stop();
    sliding = StartRoutine(SlideIn());
}

Routine PVPLeagueTileScript::SlideIn() {
    const Callback<float> move(this, [this](float x) { card->SetAnchoredPosition({x, 0}); });
    co_await Ramp(-beyondTheEdge, 0, slideSeconds, move);
}
