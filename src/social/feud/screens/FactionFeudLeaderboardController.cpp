#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"
#include "resources/bundles/ODLMiscData.h"
#include "resources/loading/ShowPicture.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tables/FactionFeudLeaderboardData.h"
#include "social/feud/tables/FactionFeudTrophyData.h"
#include "social/feud/tiles/FeudScoreTiles.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/parts/Countdown.h"

namespace {

using Show = FactionFeudManager::Show;

/// The standings of the running feud or else of the last one: the best factions, or the members of the player's own.
class FactionFeudLeaderboardController : public UIScreen {
public:
    void Describe(Fields& f) override {
        UIScreen::Describe(f);
        FIELDS(f, val_FeudTitle, val_Timer, headerArt, Trophy0ODL, tabTop100, FactionScroller, button_prizes);
        ACTIONS(f, OnToggleTab, OnClickHelp, OnClickPrizes);
    }

    Routine PushRoutine(ScreenInfo info) override {
        FactionFeudManager::Instance()->changed.Connect(this, &FactionFeudLeaderboardController::RedrawFactionFeudData);
        RedrawFactionFeudData();
        co_await UIScreen::PushRoutine(info);
    }

    void OnFocus() override {
        UIScreen::OnFocus();
        ShowFeudEndOnce();
    }

private:
    static constexpr size_t mostFactions = 100;

    void RedrawFactionFeudData() {
        const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
        button_prizes->SetActive(feud && feud->leaderboard);
        val_FeudTitle->SetText(QelLocalization::Get(feud ? feud->Name : "!!FF_LEADERBOARD_PREVIOUS"));
        ShowPicture(feud ? feud->battleHubOTAArt : "", headerArt);
        ShowPicture(FindFirstTrophyArt(feud.get()), Trophy0ODL);
        ShowTime(feud.get());
        tabTop100->IsOn() ? ShowFactions() : ShowMembers();
    }

    static std::string FindFirstTrophyArt(const FactionFeudData* feud) {
        const FactionFeudLeaderboardTierData* tier =
            feud && feud->leaderboard ? feud->leaderboard->FindTier(1) : nullptr;
        const FactionFeudTrophyData* trophy =
            tier ? FactionFeudTrophyDataManager::Instance().GetData(tier->trophyReward, AllowNull) : nullptr;
        return trophy && !trophy->trophyArt.empty()
                   ? trophy->trophyArt
                   : ODLMiscDataManager::Instance().GetODLPath("GenericFactionFeudTrophy");
    }

    void ShowTime(const FactionFeudData* feud) {
        const DateTime now = QZUtils::ServerTimeUtc();
        const bool isAhead = feud && now < feud->startTime;
        const bool isOver = !feud || now >= feud->endTime;
        val_Timer->pattern = isAhead ? "!!FF_STARTS_IN_TIME" : "!!FF_TIME_LEFT";
        const Callback<> redraw(this, &FactionFeudLeaderboardController::RedrawFactionFeudData);
        val_Timer->Start(!feud ? now : isAhead ? feud->startTime : feud->endTime, isOver ? Callback<>() : redraw);
    }

    void ShowFactions() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        std::vector<FactionFeudLeaderboardEntryData> factions = feuds->GetLeaderboard();
        factions.resize(std::min(factions.size(), mostFactions));
        FactionScroller->emptyText = "!!FF_LEADERBOARD_NO_FACTIONS";
        FactionScroller->Show<FactionFeudFactionTileScript>(
            factions, [own = feuds->GetMyFactionRank()](FactionFeudFactionTileScript& tile,
                                                        const FactionFeudLeaderboardEntryData& entry) {
                tile.PopulateLeaderboard(entry, entry.rank == own);
            });
    }

    void ShowMembers() {
        FactionScroller->emptyText = "!!FF_LEADERBOARD_NO_MEMBERS";
        FactionScroller->Show<FeudMemberScoreTile>(FactionFeudManager::Instance()->GetMemberLeaderboard(),
                                                   &FeudMemberScoreTile::Populate);
    }

    void ShowFeudEndOnce() {
        if (FactionFeudManager::Instance()->HasUnseenResult())
            UIManager::Instance()->QueuePush("frontEnd_factionFeud_warAnims", ScreenInfo().Add("show", Show::FeudEnd));
    }

    void OnToggleTab(bool isOn) {
        if (isOn) RedrawFactionFeudData();
    }

    void OnClickHelp() { UIManager::Instance()->QueuePush("frontEnd_factionfeud_modals"); }
    void OnClickPrizes() { UIManager::Instance()->QueuePush("frontEnd_factionfeud_prizepopup"); }

    Ref<Label> val_FeudTitle;
    Ref<Countdown> val_Timer;
    Ref<Image> headerArt, Trophy0ODL;
    Ref<Toggle> tabTop100;
    Ref<TileList> FactionScroller;
    Ref<SceneObject> button_prizes;
};

ScreenInfo MakeFeudLeaderboardSample() {
    MakeSampleFeud(FactionFeudManager::State::Active);
    return {};
}

}  // namespace

SCREEN("frontEnd_factionfeud_leaderboard", FactionFeudLeaderboardController, MakeFeudLeaderboardSample);
