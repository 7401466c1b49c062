/*
 * Shows an opponent with his points, the stakes of the match and his team, and fades the details
 * as the card moves sideways. ForTournament turns the server's record into an OpponentCard, and
 * Populate takes over any such card, whatever its source. The tile keeps the card, from which
 * GetOpponent and GetTeam answer later.
 */
#include "modes/pvp/tiles/PVPOpponentMatchTileScript.h"

#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/pvp/PVPHubController.h"
#include "modes/pvp/PvpSamples.h"
#include "modes/pvp/rules/StoredLineUp.h"
#include "modes/pvp/tables/PVPLeaderboardData.h"
#include "resources/loading/ShowPicture.h"
#include "roster/tiles/cards/LineupRow.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

// The details are at full strength up to the first distance from the middle, and gone from the second on.
constexpr float fullStrengthWithin = 48;
constexpr float goneBeyond = 520;

void FillOpponentSample(PVPOpponentMatchTileScript& tile) {
    MakeSampleTournament();
    tile.Populate(OpponentCard::ForTournament(PVPHubController::Instance()->RequestedOpponents.back()), {});
}

}  // namespace

SCREEN("frontEnd_pvp_offensive_match_tile", PVPOpponentMatchTileScript, FillOpponentSample);

void PVPOpponentMatchTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, OpponentName, OpponentElo, winDelta, loseDelta, leagueIcon, InfoRoot, worth, team);
}

void PVPOpponentMatchTileScript::OnFrame() {
    // The distance is measured from x = 0, on both sides alike.
    const float distance = std::abs(GetTransform().GetPosition().x);
    // At 48 this gives 1, at 284 it gives 236 / 472 = 0.5, and at 520 it gives 0. Nearer or
    // farther values leave that range, hence the clamp.
    const float strength = (goneBeyond - distance) / (goneBeyond - fullStrengthWithin);
    InfoRoot->SetAlpha(std::clamp(strength, 0.0f, 1.0f));
}

OpponentCard OpponentCard::ForTournament(const GROpponentData& opponent) {
    // A league that the table does not know leaves the icon's path empty instead of stopping the
    // whole card.
    const PVPLeaderboardData* league = PVPLeaderboardDataManager::Instance().GetData(opponent.leagueID, AllowNull);
    return {opponent, league ? league->IconTexture : "", StoredLineUp::BuildAll(opponent.wrestlerData)};
}

void PVPOpponentMatchTileScript::Populate(OpponentCard newCard, Ref<SceneObject> popupParent) {
    // From here on the values come from the member, since the parameter has been moved from.
    card = std::move(newCard);
    OpponentName->SetText(card.data.playerName);
    OpponentElo->SetText(FillText("{0}", {card.data.elo}));
    // The win alone decides: if it brings no points, the loss is hidden too.
    worth->SetActive(card.data.rankpointWinDelta != 0);
    winDelta->SetText(fmt::format("+{}", card.data.rankpointWinDelta));
    // The text brings its own minus sign, so the amount goes in without one: -12 and 12 both show
    // as a loss of 12.
    loseDelta->SetText(fmt::format("−{}", std::abs(card.data.rankpointLoseDelta)));
    ShowPicture(card.icon, leagueIcon);

    team->popupParent = popupParent;
    // The row gets as many blades as the team has members, so those left out of the team take no
    // place.
    team->CreateBlades(card.team.size());
    team->Show(card.team, {});
}
