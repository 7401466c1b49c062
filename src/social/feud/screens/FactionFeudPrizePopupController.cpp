#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// What a faction wins with some rank, and its trophy, if there is one.
class FactionFeudLeaderboardTrophyTileScript : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, MyFactionFlagRoot, trophyRoot, trophyArt, val_trophyName, val_trophyInfo, PrizeGridRoot);
    }

    void Populate(const FactionFeudLeaderboardData& prizes, const FactionFeudLeaderboardTierData& tier, bool isMyRank) {
        const FactionFeudTrophyData* trophy =
            FactionFeudTrophyDataManager::Instance().GetData(tier.trophyReward, AllowNull);
        MyFactionFlagRoot->SetActive(isMyRank);
        trophyRoot->SetActive(trophy != nullptr);
        ShowPicture(trophy ? trophy->trophyArt : "", trophyArt);
        val_trophyName->SetText(prizes.GetPlaceText(tier));
        val_trophyInfo->SetText(trophy ? trophy->DescribeBoosts("!!FF_TROPHY_INFO") : "");
        PrizeGridRoot->Clear();
        for (const RewardEntry& reward : tier.seasonEndRewards) PrizeGridRoot->Add(reward);
    }

private:
    Ref<SceneObject> MyFactionFlagRoot, trophyRoot;
    Ref<Image> trophyArt;
    Ref<Label> val_trophyName, val_trophyInfo;
    Ref<RewardList> PrizeGridRoot;
};

/// Lists what the factions of the feud win, rank by rank.
class FactionFeudPrizePopupController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, TrophyScrollerGrid, rewardTemplate);
    }

    Routine PushRoutine(ScreenInfo info) override {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const std::shared_ptr<const FactionFeudData> feud = feuds->GetFeud();
        if (feud && feud->leaderboard) {
            const FactionFeudLeaderboardTierData* own = feud->leaderboard->FindTier(feuds->GetMyFactionRank());
            for (const FactionFeudLeaderboardTierData& tier : feud->leaderboard->tiers)
                rewardTemplate.Instantiate(TrophyScrollerGrid)->Populate(*feud->leaderboard, tier, &tier == own);
        }
        co_await PopupContentScreen::PushRoutine(info);
        if (!feud) CloseScreen();
    }

private:
    Ref<SceneObject> TrophyScrollerGrid;
    TemplateRef<FactionFeudLeaderboardTrophyTileScript> rewardTemplate;
};

ScreenInfo MakeFeudPrizesSample() {
    MakeSampleFeud(FactionFeudManager::State::Active);
    return {};
}

void FillTrophyTileSample(FactionFeudLeaderboardTrophyTileScript& tile) {
    MakeSampleFeud(FactionFeudManager::State::Active);
    const FactionFeudLeaderboardData& prizes = *FactionFeudManager::Instance()->GetFeud()->leaderboard;
    tile.Populate(prizes, prizes.tiers.front(), true);
}

}  // namespace

SCREEN("frontEnd_factionfeud_prizepopup", FactionFeudPrizePopupController, MakeFeudPrizesSample);
SCREEN("frontEnd_factionfeud_trophy_tile", FactionFeudLeaderboardTrophyTileScript, FillTrophyTileSample);
