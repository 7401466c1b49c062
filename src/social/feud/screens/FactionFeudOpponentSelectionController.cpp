#include "battle/GameStateData.h"
#include "engine/templates/Fields.h"
#include "profile/account/GRPlayerData.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "social/feud/SampleFeud.h"
#include "social/feud/tiles/FeudMemberCard.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/popups/PopupContentScreen.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// Compares the player's line-ups with those of each opponent who can still be fought, beginning with "memberID". If
/// the parameter "picksWrestler" is set, it instead lets him choose, among the superstars of the opponent whom he has
/// claimed, against whom the pending battle will be.
class FactionFeudOpponentSelectionController : public PopupContentScreen {
public:
    void Describe(Fields& f) override {
        PopupContentScreen::Describe(f);
        FIELDS(f, playerCard, opponentCard, cycleButtons, selectButton, nextTween, prevTween);
        ACTIONS(f, CycleOpponent, onClickSelect);
    }

    Routine PushRoutine(ScreenInfo info) override {
        picksWrestler = info.TryGet<bool>("picksWrestler");
        curOppId = info.TryGet<std::string>("memberID");
        titleString = picksWrestler ? "!!FF_SELECT_OPP_SUPERSTAR" : "!!FF_SELECT_OPP_LINEUP";
        lastKnownState = FactionFeudManager::Instance()->GetState();
        playerCard->GetObject().SetActive(!picksWrestler);
        selectButton->SetActive(!picksWrestler);
        cycleButtons->SetActive(false);
        const std::vector<std::string> available = GetAvailableMembers();
        if (std::ranges::count(available, curOppId) == 0) curOppId = available.empty() ? "" : available.front();
        FactionFeudManager::Instance()->changed.Connect(this,
                                                        &FactionFeudOpponentSelectionController::RedrawFactionFeudData);
        ShowCards();
        co_await PopupContentScreen::PushRoutine(info);
        RedrawFactionFeudData();
    }

private:
    /// The ids of those of whom a line-up can still be claimed.
    static std::vector<std::string> GetAvailableMembers() {
        std::vector<std::string> available;
        const FeudMatchupPtr opponents = FactionFeudManager::Instance()->GetOpponentTeam();
        if (!opponents) return available;
        for (const FactionFeudMember& member : opponents->members) {
            if (member.CanBeClaimed() && !member.name.empty()) available.push_back(member.ID);
        }
        return available;
    }

    const FactionFeudMember* FindShownOpponent() const {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        if (picksWrestler) return feuds->GetClaimedMember();
        return feuds->GetOpponentTeam() ? feuds->GetOpponentTeam()->GetMemberByID(curOppId) : nullptr;
    }

    void ShowCards() {
        const FactionFeudMember* opponent = FindShownOpponent();
        if (!opponent) return;
        playerCard->Populate(FactionFeudManager::Instance()->GetPlayerRoster());
        if (picksWrestler) {
            FactionFeudMember claimed = *opponent;
            claimed.lineups = {*opponent->FindLineupClaimedBy(GRPlayerData::Current().ID)};
            opponentCard->Populate(claimed, {this, &FactionFeudOpponentSelectionController::onClickWrestler});
        } else {
            opponentCard->Populate(*opponent);
            cycleButtons->SetActive(GetAvailableMembers().size() > 1);
        }
    }

    /// Nothing stays open that the feud has left behind.
    void RedrawFactionFeudData() {
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const std::vector<std::string> available = GetAvailableMembers();
        const bool hasOpponent = picksWrestler ? feuds->GetClaimedMember() != nullptr : !available.empty();
        if (feuds->GetState() != lastKnownState || !hasOpponent || feuds->GetPlayerRoster().IsDefeated())
            return CloseScreen();
        if (!picksWrestler && std::ranges::count(available, curOppId) == 0) {
            if (!SimplePopupController::Instance()->IsActive())
                SimplePopupController::Instance()->ShowMessage("!!FF_ERROR_OPP_CLAIMED", "!!FF_ERROR_OPP_CLAIMED_DESC");
            return CycleOpponent(true);
        }
        ShowCards();
    }

    /// Goes round and round in the order of the other team, also from somebody who can no longer be claimed.
    void CycleOpponent(bool isNext) {
        const FeudMatchupPtr opponents = FactionFeudManager::Instance()->GetOpponentTeam();
        if (!opponents) return;
        const int count = static_cast<int>(opponents->members.size());
        const auto current = std::ranges::find(opponents->members, curOppId, &FactionFeudMember::ID);
        const int start = static_cast<int>(current - opponents->members.begin());
        for (int step = 1; step <= count; ++step) {
            const FactionFeudMember& member = opponents->members[(start + (isNext ? step : 2 * count - step)) % count];
            if (!member.CanBeClaimed() || member.name.empty()) continue;
            if (std::exchange(curOppId, member.ID) == member.ID) return;
            ShowCards();
            return (isNext ? nextTween : prevTween)->Play();
        }
    }

    void onClickSelect() {
        const FactionFeudMember* opponent = FindShownOpponent();
        if (!opponent) return;
        const auto free = std::ranges::find_if(opponent->lineups, &FactionFeudMember::Lineup::CanBeClaimed);
        if (free == opponent->lineups.end()) return RedrawFactionFeudData();
        UIManager::Instance()->QueuePush("frontEnd_factionfeud_offensive", ScreenInfo().Add("feudOppTeamId", free->id));
        CloseScreen();
    }

    void onClickWrestler(Ref<WrestlerTileScript> tile) {
        if (tile->Wrestler->isDefeatedFF()) return;
        GameStateData& battle = GameStateData::Current();
        battle.OpponentWrestler = battle.OpponentWrestlers[0] = tile->Wrestler;
        CloseScreen();
    }

    Ref<FeudMemberCard> playerCard, opponentCard;
    Ref<SceneObject> cycleButtons, selectButton;
    Ref<UITweenController> nextTween, prevTween;

    bool picksWrestler = false;
    std::string curOppId;
    FactionFeudManager::State lastKnownState = FactionFeudManager::State::Inactive;
};

ScreenInfo MakeOpponentSelectionSample() {
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    GRPlayerData::Current().MultiplayerPlayerName = "Ringside Rita";
    return {};
}

}  // namespace

SCREEN("frontEnd_factionFeud_opponentSelection", FactionFeudOpponentSelectionController, MakeOpponentSelectionSample);
