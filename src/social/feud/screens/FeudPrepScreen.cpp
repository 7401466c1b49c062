#include "battle/GameStateData.h"
#include "core/text/FillText.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "modes/lineup/TeamPrepScreen.h"
#include "modes/lineup/tiles/FaceOff.h"
#include "profile/account/GRPlayerData.h"
#include "roster/tiles/cards/LineupRow.h"
#include "social/feud/FeudMatch.h"
#include "social/feud/SampleFeud.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/Screens.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The screen before a fight of one against one in the brawl of a feud. It needs a claim: the player chooses one of the
/// superstars whom he has claimed, and one of the line-up with which he has done so.
class FeudPrepScreen : public TeamPrepScreen {
public:
    void Describe(Fields& f) override {
        TeamPrepScreen::Describe(f);
        FIELDS(f, faceOff, playerRow, opponentRow, val_FeudSuperStars, startButton);
        ACTIONS(f, OnClickFactionFeudLineup, SelectNextPrevFeudWrestler);
    }

    Routine PushRoutine(ScreenInfo info) override {
        co_await TeamPrepScreen::PushRoutine(info);
        if (!HasOpponent()) OnClickFactionFeudLineup();
    }

    void OnFocus() override {
        Stage();
        TeamPrepScreen::OnFocus();
    }

    void Back() override {
        if (!playerRow->CloseSSInfo()) TeamPrepScreen::Back();
    }

private:
    void ReadParameters(const ScreenInfo& info) override {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        screenTitle = feuds->GetFeud() ? feuds->GetFeud()->Name : "";
        GameStateData::Current().OpponentWrestler = info.TryGet<WrestlerPtr>("factionFeudWrestler");
        feuds->changed.Connect(this, &FeudPrepScreen::RedrawFactionFeudData);
    }

    static const FactionFeudMember::Lineup* FindClaimedLineup() {
        const FactionFeudMember* member = FactionFeudManager::Instance()->GetClaimedMember();
        return member ? member->FindLineupClaimedBy(GRPlayerData::Current().ID) : nullptr;
    }

    /// The opponent stays the same with the health that he has now, and goes once he is beaten.
    void Stage() override {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const FactionFeudMember::Lineup* claimed = FindClaimedLineup();
        const FactionFeudMember player = feuds->GetPlayerRoster();
        const auto* own = claimed ? player.FindLineup(claimed->claim->lineupId) : nullptr;
        rules = {.mode = MatchMode::FF, .entrants = own ? own->GetUninjured() : std::vector<WrestlerPtr>()};

        GameStateData& battle = GameStateData::Current();
        battle.SetActiveQuest(BattleQuest{.format = XvYMatchType::SINGLE});
        WrestlerPtr opponent;
        for (const WrestlerPtr& wrestler : claimed ? claimed->GetUninjured() : std::vector<WrestlerPtr>()) {
            if (battle.OpponentWrestler && wrestler->Form == battle.OpponentWrestler->Form) opponent = wrestler;
        }
        battle.OpponentWrestlers = {opponent};
        battle.OpponentWrestler = opponent;
        if (!claimed) return;
        const FeudMatchupPtr& rivals = feuds->GetOpponentTeam();
        battle.Kind = std::make_shared<FeudMatch>(
            FeudMatch::Rival{rivals->factionName, feuds->GetClaimedMember()->name}, rivals->endTime);
    }

    static bool HasOpponent() { return GameStateData::Current().OpponentWrestler != nullptr; }

    void ShowFight() override {
        playerRow->CreateBlades(1);
        opponentRow->CreateBlades(1);
    }

    void ShowLineups() override {
        const std::array opponents{GameStateData::Current().OpponentWrestler};
        playerRow->Show(GetTeam(), opponents);
        opponentRow->Show(opponents, GetTeam());
        faceOff->Show(GetTeam().front(), opponents.front());
        if (const FactionFeudMember* member = FactionFeudManager::Instance()->GetClaimedMember())
            val_FeudSuperStars->SetText(FillText(
                "!!FF_SUPERSTARS_LEFT", {member->GetUninjuredWrestlerCount(), member->GetTotalWrestlerCount()}));
        startButton->SetInteractable(HasOpponent() && GetTeam().front());
    }

    void RedrawFactionFeudData() {
        if (!FindClaimedLineup()) return CloseScreen();
        Stage();
        Refresh();
    }

    bool RefuseStart() const override {
        const bool isReady = HasOpponent() && rules.Check(GetTeam()) == LineupRules::Fault::None;
        if (!isReady) Screens::Refuse("!!FF_SELECT_OPP_SUPERSTAR");
        return !isReady;
    }

    void OnClickFactionFeudLineup() {
        UIManager::Instance()->QueuePush("frontEnd_factionFeud_opponentSelection",
                                         ScreenInfo().Add("picksWrestler", true));
    }

    void SelectNextPrevFeudWrestler(bool isNext) {
        const FactionFeudMember::Lineup* claimed = FindClaimedLineup();
        if (!claimed) return;
        FactionFeudMember others;
        others.lineups = {*claimed};
        GameStateData& battle = GameStateData::Current();
        battle.OpponentWrestler = others.GetNextPrevAvailableWrestler(battle.OpponentWrestler.get(), isNext);
        RedrawFactionFeudData();
    }

    Ref<FaceOff> faceOff;
    Ref<LineupRow> playerRow, opponentRow;
    Ref<Label> val_FeudSuperStars;
    Ref<Button> startButton;
};

ScreenInfo MakeFeudPrepSample() {
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    const FactionFeudMember* claimed = FactionFeudManager::Instance()->GetClaimedMember();
    return ScreenInfo().Add("factionFeudWrestler", claimed->GetWrestlers().front());
}

}  // namespace

SCREEN("frontEnd_factionfeud_event", FeudPrepScreen, MakeFeudPrepSample);
