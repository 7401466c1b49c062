#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/routines/Waits.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "loot/RewardPresentation.h"
#include "mail/SampleMail.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tiles/FeudMemberCard.h"
#include "social/feud/tiles/FeudPrizeGiving.h"
#include "social/feud/tiles/FeudScoreTiles.h"
#include "ui/framework/screens/UIScreen.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/Countdown.h"

namespace {

using Show = FactionFeudManager::Show;

/// Shows once what has happened in the feud: an opponent was found, a brawl is over, or the feud is. The parameter
/// "show" says which. A tap first goes to the end of the show, and then closes it.
class FactionFeudWarAnimsScript : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, FactionBlockRoot, MembersBlockRoot, ScorePlateBlockRoot, RewardsBlockRoot, FactionTileTimerRoot,
               TapToContinueRoot, CollectButton, skipArea, val_Title, FactionTile, memberGrid, memberTileTemplate,
               memberCardTemplate);
        FIELDS(f, ownSide, rivalSide, val_BrawlPageTimer, prizeGiving);
        FIELDS(f, ShowTitleTween, ShowFactionTileTween, HideFactionTileTween, ShowScorePlateBlockTween);
        ACTIONS(f, OnClickSkip, OnClickTap);
    }

    Routine PushRoutine(ScreenInfo info) override {
        show = info.Get<Show>("show");
        for (const Ref<SceneObject>& part : {FactionBlockRoot, MembersBlockRoot, ScorePlateBlockRoot, RewardsBlockRoot,
                                             FactionTileTimerRoot, TapToContinueRoot, CollectButton, skipArea})
            part->SetActive(false);
        co_await UIScreen::PushRoutine(info);
        KeepWhatIsShown();
        const std::string id = GetShownId();
        if (id.empty()) {
            CloseScreen();
            co_return;
        }
        FactionFeudManager::MarkSeen(show, id);
        skipArea->SetActive(true);
        playing = StartRoutine(Play());
    }

private:
    /// The brawl may end while the show runs, and the next feud may begin.
    void KeepWhatIsShown() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        result = feuds->GetLastResult();
        ownTeam = show == Show::BrawlEnd ? feuds->GetPreviousTeam() : feuds->GetTeam();
        rivals = show == Show::BrawlEnd ? feuds->GetPreviousOpponentTeam() : feuds->GetOpponentTeam();
    }

    /// Of the brawl or the feud. It is empty if there is nothing to show.
    std::string GetShownId() const {
        if (show != Show::FeudEnd) return ownTeam && rivals ? ownTeam->brawlID : "";
        return result.rank > 0 ? result.feud->ID : "";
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
            co_await Seconds(0.8);
            ShowOutcome();
            ShowTeam(*rivals);
            co_await Seconds(5);
            co_await HideFactionTileTween->PlayAndWait();
            ShowTeam(*ownTeam);
            co_await Seconds(0.8);
            break;
        default:
            RewardsBlockRoot->SetActive(true);
            prizeGiving->Show(result);
            co_await prizeGiving->Play();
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
            if (!ScorePlateBlockRoot->IsActiveSelf()) ShowOutcome();
            if (shownFactionId != ownTeam->factionID) ShowTeam(*ownTeam);
        } else {
            prizeGiving->SkipToEnd();
        }
        skipArea->SetActive(false);
        const bool hasPrizes = show == Show::FeudEnd && !FindPrizes().empty();
        CollectButton->SetActive(hasPrizes);
        TapToContinueRoot->SetActive(!hasPrizes);
    }

    /// After a draw, the title stays as it is.
    void ShowOutcome() {
        ScorePlateBlockRoot->SetActive(true);
        ownSide->Show(*ownTeam);
        rivalSide->Show(*rivals);
        ShowScorePlateBlockTween->Play();
        const int ownScore = ownTeam->GetBrawlWarScore(), rivalScore = rivals->GetBrawlWarScore();
        if (ownScore == rivalScore) return;
        val_Title->SetText(QelLocalization::Get(ownScore > rivalScore ? "!!FIGHT_VICTORY" : "!!FIGHT_DEFEAT"));
        ShowTitleTween->Play();
    }

    void OnClickSkip() {
        playing.Stop();
        ShowEnd();
    }

    Routine OnClickTap() {
        if (show == Show::FeudEnd) co_await CollectPrizes();
        CloseScreen();
    }

    /// What the player has won lies in a letter. He may have emptied it before he came home.
    std::vector<MailPtr> FindPrizes() const {
        std::vector<MailPtr> letters = MailManager::Instance()->GetGifts();
        std::erase_if(letters, [this](const MailPtr& letter) {
            return letter->mailbox != MailboxNames::Feuds || letter->GetDate() < result.feud->endTime;
        });
        return letters;
    }

    /// They stay in the letter if the server refuses.
    Routine CollectPrizes() {
        const auto taken = std::make_shared<std::vector<RewardEntry>>();
        co_await MailManager::Instance()->ClaimRewards(FindPrizes(), taken);
        if (!taken->empty()) RewardPresentation::Start(*taken);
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

    Ref<SceneObject> FactionBlockRoot, MembersBlockRoot, ScorePlateBlockRoot, RewardsBlockRoot, FactionTileTimerRoot;
    Ref<SceneObject> TapToContinueRoot, CollectButton, skipArea, memberGrid;
    Ref<Label> val_Title;
    Ref<FactionFeudFactionTileScript> FactionTile;
    TemplateRef<FeudMemberScoreTile> memberTileTemplate;
    TemplateRef<FeudMemberCard> memberCardTemplate;
    Ref<FeudSideScore> ownSide, rivalSide;
    Ref<Countdown> val_BrawlPageTimer;
    Ref<FeudPrizeGiving> prizeGiving;
    Ref<UITweenController> ShowTitleTween, ShowFactionTileTween, HideFactionTileTween, ShowScorePlateBlockTween;

    Show show = Show::OpponentFound;
    FactionFeudManager::Result result;
    FeudMatchupPtr ownTeam, rivals;
    std::string shownFactionId;
    RoutineHandle playing;
};

ScreenInfo MakeWarAnimsSample() {
    MakeSampleFeud(FactionFeudManager::State::Inactive);
    const int64_t now = QZUtils::EpochTimeMillis();
    SampleMail::Fill()->NewMail({.mailbox = MailboxNames::Feuds,
                                 .mailId = std::to_string(now),
                                 .date = now,
                                 .customData = JsonObject{{"rewards", {"SoftCurrency:500"}}}});
    return ScreenInfo().Add("show", Show::FeudEnd);
}

}  // namespace

SCREEN("frontEnd_factionFeud_warAnims", FactionFeudWarAnimsScript, MakeWarAnimsSample);
