#include "battle/GameStateData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "modes/lineup/AttackPrepScreen.h"
#include "modes/lineup/PreMatch.h"
#include "modes/lineup/tables/FightCardSlotTemplateData.h"
#include "modes/lineup/tiles/OpponentCarousel.h"
#include "net/transport/QZServerOp.h"
#include "profile/account/GRPlayerData.h"
#include "roster/tiles/cards/LineupRow.h"
#include "social/factions/tables/AllianceLogoData.h"
#include "social/feud/FeudMatch.h"
#include "social/feud/SampleFeud.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using FeudLineupPtr = const FactionFeudMember::Lineup*;

/// Where the player chooses a fight of the brawl: one of his line-ups against one of the other team that nobody fights
/// yet. The fight begins as soon as the server has let him claim it. The parameter "feudOppTeamId" brings a line-up to
/// the front.
class FeudOffensiveSSController : public AttackPrepScreen {
public:
    void Describe(Fields& f) override {
        AttackPrepScreen::Describe(f);
        FIELDS(f, FeudTeamSelectObj, FeudCurrentTeamText, noOpponentsNotice);
        ACTIONS(f, OnClickSquadSelect, OnClickMatchMake);
    }

    Routine PushRoutine(ScreenInfo info) override {
        Neighbour<IBottomBar>().HideMenuIfShowing();
        OnClickSquadSelect(true);
        carousel->turned.Connect(this, &FeudOffensiveSSController::ShowButtons);
        carousel->settled.Connect(this, &FeudOffensiveSSController::ShowTeams);
        ShowOpponents(info.TryGet<std::string>("feudOppTeamId"));
        FactionFeudManager::Instance()->changed.Connect(this, &FeudOffensiveSSController::OnFeudChanged);
        co_await AttackPrepScreen::PushRoutine(info);
    }

    void OnFocus() override {
        AttackPrepScreen::OnFocus();
        OnFeudChanged();
    }

    MatchMode GetMatchMode() const override { return MatchMode::FF; }
    int GetSlotCount() const override { return static_cast<int>(GetSquad().size()); }
    int GetSelectedSlot() const override { return 0; }
    std::vector<WrestlerPtr> GetLineup() const override { return GetSquad(); }
    std::vector<WrestlerPtr> GetOpponents() const override {
        const FeudLineupPtr rival = FindRival();
        return rival ? rival->GetUninjured() : std::vector<WrestlerPtr>();
    }

private:
    // The player's side.

    /// Goes on to the next line-up of his that can still fight, round and round.
    void OnClickSquadSelect(bool next) {
        const FactionFeudMember player = FactionFeudManager::Instance()->GetPlayerRoster();
        const int count = static_cast<int>(player.lineups.size());
        for (int step = 1; step <= count; ++step) {
            const int index = (currentPlayerTeamIndex + (next ? step : 2 * count - step)) % count;
            if (player.lineups[index].IsDefeated()) continue;
            currentPlayerTeamIndex = index;
            break;
        }
        const auto canFight = [](const auto& lineup) { return !lineup.IsDefeated(); };
        FeudTeamSelectObj->SetActive(std::ranges::count_if(player.lineups, canFight) > 1);
        playerRow->CreateBlades(GetSlotCount());
        ShowTeams();
    }

    /// It is empty if all of the player's line-ups are beaten.
    FactionFeudMember::Lineup GetPlayerLineup() const {
        const FactionFeudMember player = FactionFeudManager::Instance()->GetPlayerRoster();
        const bool isChosen = currentPlayerTeamIndex >= 0 && currentPlayerTeamIndex < std::ssize(player.lineups);
        return isChosen ? player.lineups[currentPlayerTeamIndex] : FactionFeudMember::Lineup();
    }

    std::vector<WrestlerPtr> GetFighters() const override { return GetPlayerLineup().GetUninjured(); }

    std::vector<WrestlerPtr> GetSquad() const {
        std::vector<WrestlerPtr> squad = GetPlayerLineup().wrestlers;
        std::erase(squad, nullptr);
        return squad;
    }

    // The other side.

    /// The line-up in the middle, as the server has last told of it.
    FeudLineupPtr FindRival() const {
        const OpponentCard* chosen = carousel->GetChosen();
        const FeudMatchupPtr& rivals = FactionFeudManager::Instance()->GetOpponentTeam();
        return chosen && rivals ? rivals->FindLineup(chosen->id) : nullptr;
    }

    /// A line-up that the player has claimed already stays open to him.
    static bool CanFight(const FactionFeudMember::Lineup& lineup) {
        const bool isTaken = lineup.claim && lineup.claim->memberId != GRPlayerData::Current().ID;
        return !isTaken && !lineup.IsDefeated();
    }

    static std::vector<OpponentCard> MakeCards() {
        std::vector<OpponentCard> cards;
        const FeudMatchupPtr rivals = FactionFeudManager::Instance()->GetOpponentTeam();
        if (!rivals) return cards;
        const std::string crest = AllianceLogoDataManager::Instance().GetPicture(rivals->factionLogo);
        for (const FactionFeudMember* member : rivals->GetMembersByTalent()) {
            for (const FactionFeudMember::Lineup& lineup : member->lineups) {
                if (!CanFight(lineup)) continue;
                cards.push_back({.id = lineup.id,
                                 .name = member->name,
                                 .icon = crest,
                                 .score = member->warScore,
                                 .team = lineup.wrestlers});
                std::erase(cards.back().team, nullptr);
            }
        }
        return cards;
    }

    /// The place of the strongest line-up that is no stronger than the player's, or else of the weakest.
    ptrdiff_t FindFairMatch() const {
        const int limit = GetPlayerLineup().GetTalent();
        const auto rate = [&](const std::string& lineupId) {
            const int talent = FactionFeudManager::Instance()->GetOpponentTeam()->FindLineup(lineupId)->GetTalent();
            return std::pair(talent > limit, std::abs(talent - limit));
        };
        return std::ranges::min_element(shownLineupIds, {}, rate) - shownLineupIds.begin();
    }

    void ShowOpponents(std::string_view frontLineupId) {
        std::vector<OpponentCard> cards = MakeCards();
        shownLineupIds.clear();
        for (const OpponentCard& card : cards) shownLineupIds.push_back(card.id);
        noOpponentsNotice->SetActive(cards.empty());
        const auto front = std::ranges::find(shownLineupIds, frontLineupId);
        const auto index = front == shownLineupIds.end() ? FindFairMatch() : front - shownLineupIds.begin();
        carousel->Show(std::move(cards), static_cast<int>(index));
        if (!frontLineupId.empty()) carousel->EndRide();
    }

    /// Others have claimed somebody, or let go of him. Whoever is in the middle stays there. When the brawl is over,
    /// the screen closes, but not under the player's finger while he heals or buys something above it.
    void OnFeudChanged() {
        if (isInTransition || UIManager::Instance()->TopScreen() != this) return;
        if (FactionFeudManager::Instance()->GetState() != FactionFeudManager::State::Brawling) return CloseScreen();
        std::vector<std::string> lineupIds;
        for (const OpponentCard& card : MakeCards()) lineupIds.push_back(card.id);
        if (lineupIds == shownLineupIds) return;
        const OpponentCard* chosen = carousel->GetChosen();
        const std::string chosenId = chosen ? chosen->id : "";
        ShowOpponents(chosenId);
    }

    void ShowTeams() override {
        StageMatch();
        AttackPrepScreen::ShowTeams();
        const auto& feud = FactionFeudManager::Instance()->GetFeud();
        FeudCurrentTeamText->SetText(
            feud && !GetSquad().empty() ? QelLocalization::Get(feud->slots[currentPlayerTeamIndex]->Title) : "");
    }

    void ShowButtons() override {
        matchButton->SetInteractable(!carousel->IsRiding() && !GetOpponents().empty() &&
                                     !GetPlayerLineup().IsDefeated());
    }

    // The fight.

    /// Makes it the pending battle, which also decides which boosts the cards show.
    void StageMatch() {
        GameStateData& battle = GameStateData::Current();
        const std::vector<WrestlerPtr> opponents = GetOpponents();
        const FeudMatchupPtr& rivals = FactionFeudManager::Instance()->GetOpponentTeam();
        if (!rivals) return;
        const OpponentCard* chosen = carousel->GetChosen();
        battle.SetActiveQuest(
            BattleQuest{.format = {std::max<int>(GetFighters().size(), 1), {std::max<int>(opponents.size(), 1)}}});
        battle.Kind = std::make_shared<FeudMatch>(FeudMatch::Rival{rivals->factionName, chosen ? chosen->name : ""},
                                                  rivals->endTime);
        StageTeams(opponents);
    }

    Routine OnClickMatchMake() {
        if (!FindRival() || !BeginTransition()) co_return;
        const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
        const std::string lineupId = FindRival()->id;
        const auto op = FactionFeudManager::MakeChange(
            ClaimOpponentRequest{.opponentId = feuds->GetOpponentTeam()->FindMemberWithLineup(lineupId)->ID,
                                 .opponentLineupId = lineupId,
                                 .ownLineupId = GetPlayerLineup().id});
        co_await op->SendAndBlock();
        if (op->succeeded) {
            StageMatch();
            Outcome outcome = Outcome::Failed;
            co_await Answer([](Completion accepted) { PreMatch::StartBattle(accepted); }, &outcome);
            if (outcome != Outcome::Done) feuds->ReleaseClaim();
        }
        isInTransition = false;
        OnFeudChanged();
    }

    /// It is hidden if there is nothing to choose.
    Ref<SceneObject> FeudTeamSelectObj;
    Ref<Label> FeudCurrentTeamText;
    Ref<SceneObject> noOpponentsNotice;

    int currentPlayerTeamIndex = -1;
    /// In the order of the cards.
    std::vector<std::string> shownLineupIds;
};

ScreenInfo MakeFeudOffenceSample() {
    MakeSampleFeud(FactionFeudManager::State::Brawling);
    return {};
}

}  // namespace

SCREEN("frontEnd_factionfeud_offensive", FeudOffensiveSSController, MakeFeudOffenceSample);
