#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/tiles/RewardList.h"
#include "profile/account/GRPlayerData.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "social/feud/tiles/FeudMemberCard.h"
#include "social/feud/tiles/FeudScoreTiles.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/CountUp.h"
#include "ui/parts/Countdown.h"

namespace {

using Show = FactionFeudManager::Show;

/// Shows once what has happened in the feud: an opponent was found, a brawl is over, or the feud is. The parameter
/// "show" says which. A tap first goes to the end of the show, and then closes it.
class FactionFeudWarAnimsScript : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, FactionBlockRoot, MembersBlockRoot, ScorePlateBlockRoot, WinnerBlockRoot, RewardsBlockRoot,
               FactionTileTimerRoot, TapToContinueRoot, val_Title, FactionTile, memberGrid, memberTileTemplate,
               memberCardTemplate);
        FIELDS(f, val_TotalWarScore, val_BrawlPageTimer, TophyArt, val_TrophyPlace, val_TrophyDesc, rewards);
        FIELDS(f, ShowTitleTween, ShowFactionTileTween, HideFactionTileTween, ShowScorePlateBlockTween,
               ShowWinnerBlockTween, ShowRewardsBlockTween);
        ACTIONS(f, OnClickTap);
    }

    Routine PushRoutine(ScreenInfo info) override {
        show = info.Get<Show>("show");
        for (const Ref<SceneObject>& part : {FactionBlockRoot, MembersBlockRoot, ScorePlateBlockRoot, WinnerBlockRoot,
                                             RewardsBlockRoot, FactionTileTimerRoot, TapToContinueRoot})
            part->SetActive(false);
        co_await UIScreen::PushRoutine(info);
        KeepWhatIsShown();
        const std::string id = GetShownId();
        if (id.empty()) {
            CloseScreen();
            co_return;
        }
        FactionFeudManager::MarkSeen(show, id);
        playing = StartRoutine(Play());
    }

private:
    /// The brawl or the feud may end while the show runs.
    void KeepWhatIsShown() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        feud = feuds->GetFeud();
        ownTeam = show == Show::BrawlEnd ? feuds->GetPreviousTeam() : feuds->GetTeam();
        rivals = show == Show::BrawlEnd ? feuds->GetPreviousOpponentTeam() : feuds->GetOpponentTeam();
    }

    /// Of the brawl or the feud. It is empty if there is nothing to show.
    std::string GetShownId() const {
        if (show != Show::FeudEnd) return ownTeam && rivals ? ownTeam->brawlID : "";
        return feud && FactionFeudManager::Instance()->GetMyFactionRank() > 0 ? feud->ID : "";
    }

    Routine Play() {
        ShowTitleTween->Play();
        switch (show) {
        case Show::OpponentFound:
            val_Title->SetText(QelLocalization::Get("!!FF_OPP_FOUND"));
            co_await Seconds(0.4);
            ShowTeam(*rivals);
            co_await Seconds(1.2);
            break;
        case Show::BrawlEnd:
            val_Title->SetText(QelLocalization::Get("!!FF_BRAWL_ENDED"));
            co_await Seconds(0.4);
            ShowTeam(*rivals);
            co_await Seconds(5);
            co_await HideFactionTileTween->PlayAndWait();
            ShowTeam(*ownTeam);
            co_await Seconds(0.8);
            break;
        default:
            val_Title->SetText(QelLocalization::Get("!!FF_FEUD_OVER"));
            co_await Seconds(0.4);
            ShowStanding();
            co_await Seconds(1);
            ShowTrophy();
            co_await Seconds(0.5);
        }
        ShowEnd();
    }

    /// All that stands on the screen at last. What is there already is not shown again.
    void ShowEnd() {
        if (show == Show::OpponentFound) {
            if (!FactionBlockRoot->IsActiveSelf()) ShowTeam(*rivals);
            FactionTileTimerRoot->SetActive(true);
            val_BrawlPageTimer->Start(rivals->endTime);
        } else if (show == Show::BrawlEnd) {
            if (shownFactionId != ownTeam->factionID) ShowTeam(*ownTeam);
            const int ownScore = ownTeam->GetBrawlWarScore();
            ShowWinner(ownScore, rivals->GetBrawlWarScore());
            ScorePlateBlockRoot->SetActive(true);
            val_TotalWarScore->Set(0);
            val_TotalWarScore->CountTo(ownScore);
            ShowScorePlateBlockTween->Play();
        } else {
            if (!FactionBlockRoot->IsActiveSelf()) ShowStanding();
            if (!WinnerBlockRoot->IsActiveSelf()) ShowTrophy();
            ShowRewards();
        }
        TapToContinueRoot->SetActive(true);
    }

    /// After a draw, the title stays as it is.
    void ShowWinner(int ownScore, int rivalScore) {
        if (ownScore == rivalScore) return;
        val_Title->SetText(QelLocalization::Get(ownScore > rivalScore ? "!!FIGHT_VICTORY" : "!!FIGHT_DEFEAT"));
        ShowTitleTween->Play();
    }

    void OnClickTap() {
        if (!playing.IsActive()) return CloseScreen();
        playing.Stop();
        ShowEnd();
    }

    /// Before the brawl, the members show whom they bring. Afterwards they stand in the order of their scores.
    void ShowTeam(const FactionFeudMatchup& team) {
        shownFactionId = team.factionID;
        FactionBlockRoot->SetActive(true);
        FactionTile->PopulateTeam(team);
        ShowFactionTileTween->Play();
        MembersBlockRoot->SetActive(false);
        memberGrid->DestroyChildren();
        if (show == Show::OpponentFound) {
            for (const FactionFeudMember& member : team.members)
                memberCardTemplate.Instantiate(memberGrid)->Populate(member);
        } else {
            ShowScores(team);
        }
        MembersBlockRoot->SetActive(true);
    }

    void ShowScores(const FactionFeudMatchup& team) {
        std::vector<FactionFeudLeaderboardMemberEntryData> members;
        for (const FactionFeudMember& member : team.members)
            members.push_back({.name = member.name, .score = member.warScore});
        std::ranges::stable_sort(members, std::greater(), &FactionFeudLeaderboardMemberEntryData::score);
        for (size_t i = 0; i < members.size(); ++i) {
            members[i].rank = static_cast<int>(i + 1);
            memberTileTemplate.Instantiate(memberGrid)->Populate(members[i]);
        }
    }

    void ShowStanding() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const auto own = std::ranges::find(feuds->GetLeaderboard(), feuds->GetMyFactionRank(),
                                           &FactionFeudLeaderboardEntryData::rank);
        if (own == feuds->GetLeaderboard().end()) return;
        FactionBlockRoot->SetActive(true);
        FactionTile->PopulateLeaderboard(*own, true);
        ShowFactionTileTween->Play();
    }

    const FactionFeudLeaderboardTierData* FindTier() const {
        const int rank = FactionFeudManager::Instance()->GetMyFactionRank();
        return feud->leaderboard ? feud->leaderboard->FindTier(rank) : nullptr;
    }

    /// Only the first places win one.
    void ShowTrophy() {
        const FactionFeudLeaderboardTierData* tier = FindTier();
        const FactionFeudTrophyData* trophy =
            tier ? FactionFeudTrophyDataManager::Instance().GetData(tier->trophyReward, AllowNull) : nullptr;
        if (!trophy) return;
        WinnerBlockRoot->SetActive(true);
        ShowPicture(trophy->trophyArt, TophyArt);
        val_TrophyPlace->SetText(feud->leaderboard->GetPlaceText(*tier));
        val_TrophyDesc->SetText(FillText("!!FF_TROPHY_INFO", {trophy->DescribeBoosts()}));
        ShowWinnerBlockTween->Play();
    }

    /// Only members who have scored get them.
    void ShowRewards() {
        const FactionFeudLeaderboardTierData* tier = FindTier();
        const bool hasScored = FactionFeudManager::Instance()->GetPlayerWarScore() > 0;
        if (!tier || tier->seasonEndRewards.empty() || !hasScored) return;
        RewardsBlockRoot->SetActive(true);
        rewards->Clear();
        for (const RewardEntry& reward : tier->seasonEndRewards) rewards->Add(reward);
        ShowRewardsBlockTween->Play();
    }

    Ref<SceneObject> FactionBlockRoot, MembersBlockRoot, ScorePlateBlockRoot, WinnerBlockRoot, RewardsBlockRoot;
    Ref<SceneObject> FactionTileTimerRoot, TapToContinueRoot, memberGrid;
    Ref<Label> val_Title, val_TrophyPlace, val_TrophyDesc;
    Ref<FactionFeudFactionTileScript> FactionTile;
    TemplateRef<FeudMemberScoreTile> memberTileTemplate;
    TemplateRef<FeudMemberCard> memberCardTemplate;
    Ref<CountUp> val_TotalWarScore;
    Ref<Countdown> val_BrawlPageTimer;
    Ref<Image> TophyArt;
    Ref<RewardList> rewards;
    Ref<UITweenController> ShowTitleTween, ShowFactionTileTween, HideFactionTileTween, ShowScorePlateBlockTween,
        ShowWinnerBlockTween, ShowRewardsBlockTween;

    Show show = Show::OpponentFound;
    std::shared_ptr<const FactionFeudData> feud;
    FeudMatchupPtr ownTeam, rivals;
    std::string shownFactionId;
    RoutineHandle playing;
};

ScreenInfo MakeWarAnimsSample() {
    MakeSampleFeud(FactionFeudManager::State::Inactive);
    return ScreenInfo().Add("show", Show::FeudEnd);
}

}  // namespace

SCREEN("frontEnd_factionFeud_warAnims", FactionFeudWarAnimsScript, MakeWarAnimsSample);
