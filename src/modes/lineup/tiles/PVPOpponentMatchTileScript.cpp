#include "modes/lineup/tiles/PVPOpponentMatchTileScript.h"

#include "core/text/FillText.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/cards/LineupRow.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

// The details are at full strength up to the first distance from the middle, and gone from the second on.
constexpr float fullStrengthWithin = 48;
constexpr float goneBeyond = 520;

void FillOpponentSample(PVPOpponentMatchTileScript& tile) {
    OpponentCard card{.id = "sample",
                      .name = "mattress_mia",
                      .icon = "UI/PVPLeague/bronze",
                      .score = 1260,
                      .winDelta = 38,
                      .loseDelta = -10};
    for (const char* id : {"SS_mothwing", "SS_oma", "SS_lobster", "SS_phantom", "SS_boogie"})
        card.team.push_back(SampleRoster::GetWrestler(id));
    tile.Populate(std::move(card), {});
}

}  // namespace

SCREEN("frontEnd_pvp_offensive_match_tile", PVPOpponentMatchTileScript, FillOpponentSample);

void PVPOpponentMatchTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, OpponentName, OpponentElo, winDelta, loseDelta, leagueIcon, InfoRoot, worth, team);
}

void PVPOpponentMatchTileScript::OnFrame() {
    const float distance = std::abs(GetTransform().GetPosition().x);
    const float strength = (goneBeyond - distance) / (goneBeyond - fullStrengthWithin);
    InfoRoot->SetAlpha(std::clamp(strength, 0.0f, 1.0f));
}

void PVPOpponentMatchTileScript::Populate(OpponentCard newCard, Ref<SceneObject> popupParent) {
    card = std::move(newCard);
    OpponentName->SetText(card.name);
    OpponentElo->SetText(FillText("{0}", {card.score}));
    worth->SetActive(card.winDelta != 0);
    winDelta->SetText(fmt::format("+{}", card.winDelta));
    loseDelta->SetText(fmt::format("−{}", std::abs(card.loseDelta)));
    ShowPicture(card.icon, leagueIcon);

    team->popupParent = popupParent;
    team->CreateBlades(card.team.size());
    team->Show(card.team, {});
}
