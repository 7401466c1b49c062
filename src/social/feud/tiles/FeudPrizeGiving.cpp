#include "social/feud/tiles/FeudPrizeGiving.h"

#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "social/feud/tiles/FeudScoreTiles.h"
#include "social/feud/tiles/FeudStandings.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"

COMPONENT(FeudPrizeGiving);

void FeudPrizeGiving::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, ownFaction, trophyRoot, trophyArt, placeText, trophyText, podium, prizesRoot, playerScore, prizes,
           tweens);
}

void FeudPrizeGiving::Show(const FactionFeudManager::Result& result) {
    const FactionFeudLeaderboardData* leaderboard = result.feud->leaderboard;
    const FactionFeudLeaderboardTierData* tier = leaderboard ? leaderboard->FindTier(result.rank) : nullptr;
    const auto own = std::ranges::find(result.standings, result.rank, &FactionFeudLeaderboardEntryData::rank);
    if (own != result.standings.end()) ownFaction->PopulateLeaderboard(*own, true);
    // The podium names the best already.
    ownFaction->GetObject().SetActive(result.rank > std::ssize(podium));
    ShowTrophy(result, tier);
    ShowPodium(result);

    // Only members who have scored get prizes.
    prizesRoot->SetActive(result.playerScore > 0);
    playerScore->Set(result.playerScore);
    prizes->Clear();
    if (!tier || result.playerScore <= 0) return;
    for (const RewardEntry& prize : tier->seasonEndRewards) prizes->Add(prize);
}

/// Only the first places win one.
void FeudPrizeGiving::ShowTrophy(const FactionFeudManager::Result& result, const FactionFeudLeaderboardTierData* tier) {
    const FactionFeudTrophyData* trophy =
        tier ? FactionFeudTrophyDataManager::Instance().GetData(tier->trophyReward, AllowNull) : nullptr;
    trophyRoot->SetActive(trophy != nullptr);
    if (!trophy) return;
    ShowPicture(trophy->trophyArt, trophyArt);
    placeText->SetText(result.feud->leaderboard->GetPlaceText(*tier));
    trophyText->SetText(trophy->DescribeBoosts("!!FF_TROPHY_INFO"));
}

void FeudPrizeGiving::ShowPodium(const FactionFeudManager::Result& result) {
    constexpr std::array ranksFromLeft{2, 1, 3};
    for (size_t i = 0; i < podium.size(); ++i) {
        const auto entry =
            std::ranges::find(result.standings, ranksFromLeft.at(i), &FactionFeudLeaderboardEntryData::rank);
        const bool isTaken = entry != result.standings.end();
        podium[i]->GetObject().SetActive(isTaken);
        if (isTaken) podium[i]->Show(*entry, entry->rank == result.rank);
    }
}

Routine FeudPrizeGiving::Play() {
    for (const Ref<UITweenController> tween : tweens) tween->ResetToBeginning();
    for (const Ref<UITweenController> tween : tweens) {
        co_await tween->PlayAndWait();
        co_await Seconds(0.3);
    }
}

void FeudPrizeGiving::SkipToEnd() {
    for (const Ref<UITweenController> tween : tweens) tween->ForceEnd();
}
