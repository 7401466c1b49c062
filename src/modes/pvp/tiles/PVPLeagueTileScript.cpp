/*
 * Fills a plate with one league's name, number, range, pictures and rewards, and can slide it in.
 * Populate sets everything but the mark of the player's own league, which SetOwn switches
 * separately, so a plate that is used again needs both calls. Enter moves only the card inside the
 * tile, not the tile itself.
 */
#include "modes/pvp/tiles/PVPLeagueTileScript.h"

#include "core/text/FillText.h"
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

/// The plate has no room for more. From the fourth on, all shrink.
constexpr size_t mostRewards = 4;
constexpr float scaleOfMany = 0.825f;
constexpr float beyondTheEdge = 680;
constexpr float slideSeconds = 0.25;

void FillLeagueTileSample(PVPLeagueTileScript& tile) {
    MakeSampleTournament();
    const auto& entries = PVPHubController::Instance()->ActiveTournament->LeaderboardReward->LeaderboardEntries;
    // A copy, because the sample adds a reward of its own and must not change the tournament's
    // entry.
    std::vector<RewardEntry> rewards = entries.back().RewardEntries;
    rewards.emplace_back("Shard_owl", 10);
    tile.Populate(*entries.back().LeaderboardLeague, rewards);
    tile.SetOwn(true);
}

}  // namespace

SCREEN("pvp_league_tile", PVPLeagueTileScript, FillLeagueTileSample);

void PVPLeagueTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, LeagueNumber, LeagueName, FameRange, LeagueIcon, LeagueNameBG, tint, rewardList, YouObject);
}

void PVPLeagueTileScript::Populate(const PVPLeaderboardData& league, const std::vector<RewardEntry>& rewards) {
    LeagueName->SetText(QelLocalization::Get(league.LeagueName));
    // GetNumber searches by address, so the league has to be the table's own object.
    LeagueNumber->SetText(FillText("!!PVP_LEAGUE_NUMBER", {PVPLeaderboardDataManager::Instance().GetNumber(league)}));
    FameRange->SetText(league.GetRangeText());
    tint->SetColor(league.GemColor);
    ShowPicture(league.IconTexture, LeagueIcon);
    ShowPicture(league.GemTexture, LeagueNameBG);
    rewardList->Clear();
    // Rewards after the fourth are left out without a notice, so the order of the list decides
    // which ones are seen.
    for (size_t i = 0; i < std::min(rewards.size(), mostRewards); ++i) rewardList->Add(rewards[i]);
    // Three rewards keep the full size, four or more get 0.825. The scale is set on each call, so
    // a plate that had many returns to full size with few.
    const float scale = rewards.size() < mostRewards ? 1 : scaleOfMany;
    rewardList->GetObject().GetTransform().SetLocalScale({scale, scale, 1});
}

void PVPLeagueTileScript::SetOwn(bool isOwn) {
    YouObject->SetActive(isOwn);
}

void PVPLeagueTileScript::Enter() {
    // Two slides at once would both set the card's position, so a running one ends before the next
    // begins.
    sliding.Stop();
    sliding = StartRoutine(SlideIn());
}

Routine PVPLeagueTileScript::SlideIn() {
    const Callback<float> move(this, [this](float x) { card->SetAnchoredPosition({x, 0}); });
    // The card starts 680 to the left of its place and reaches it after a quarter of a second.
    co_await Ramp(-beyondTheEdge, 0, slideSeconds, move);
}
