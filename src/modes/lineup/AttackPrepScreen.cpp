#include "modes/lineup/AttackPrepScreen.h"

#include "battle/GameStateData.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "inventory/BoostController.h"
#include "modes/lineup/tiles/FaceOff.h"
#include "modes/lineup/tiles/OpponentCarousel.h"
#include "roster/tiles/cards/LineupRow.h"
#include "superstars/LinkBonusController.h"
#include "ui/framework/menus/IBottomBar.h"

namespace {

/// Whoever finds no place in the ring, such as the sixth of a line-up that a server has sent, stays at home.
void Fill(GameStateData::Team& team, std::span<const WrestlerPtr> wrestlers) {
    team = {};
    std::ranges::copy(wrestlers.first(std::min(wrestlers.size(), team.size())), team.begin());
}

}  // namespace

void AttackPrepScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, faceOff, carousel, playerRow, matchButton);
}

void AttackPrepScreen::OnFocus() {
    isInTransition = false;
    Neighbour<IBottomBar>().HideMenuIfShowing();
    ShowTeams();
    UIScreen::OnFocus();
}

void AttackPrepScreen::Back() {
    if (!playerRow->CloseSSInfo()) UIScreen::Back();
}

void AttackPrepScreen::ShowTeams() {
    const std::vector<WrestlerPtr> lineup = GetLineup();
    const std::vector<WrestlerPtr> opponents = GetOpponents();
    const std::vector<WrestlerPtr> fighters = GetFighters();
    std::vector<WrestlerPtr> members = lineup;
    std::erase(members, nullptr);
    // Whoever is already beaten has no share in a link.
    if (const Ref<LinkBonusController> links = LinkBonusController::Instance())
        links->UpdateLinkBonuses(fighters, opponents);
    BoostController::Instance()->UpdatePreviewBoosts(members, opponents);
    playerRow->Show(lineup, opponents);
    // The opponents' captain steps in once they have ridden past.
    const bool hasCaptain = !opponents.empty() && !carousel->IsRiding();
    faceOff->Show(fighters.empty() ? nullptr : fighters.front(), hasCaptain ? opponents.front() : nullptr);
    ShowButtons();
}

void AttackPrepScreen::StageTeams(std::span<const WrestlerPtr> opponents) const {
    GameStateData& battle = GameStateData::Current();
    Fill(battle.PlayerWrestlers, GetFighters());
    Fill(battle.OpponentWrestlers, opponents);
    battle.OpponentWrestler = battle.OpponentWrestlers.front();
}
