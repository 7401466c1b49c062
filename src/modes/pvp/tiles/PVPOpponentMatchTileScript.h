#pragma once

#include "engine/scene/Component.h"
#include "net/protocol/TournamentRecords.h"
#include "superstars/rules/IWrestlerOwner.h"

class CanvasGroup;
class Image;
class Label;
class LineupRow;

/// What the card of an opponent shows.
struct OpponentCard {
    GROpponentData data;
    /// The picture beside his name.
    std::string icon;
    std::vector<WrestlerPtr> team;

    /// Somebody in a tournament, with the icon of his league and his stored team.
    static OpponentCard ForTournament(const GROpponentData& opponent);
};

/// The card of an opponent: his name and rank points, what a match against him is worth, and his team.
class PVPOpponentMatchTileScript : public Component {
public:
    void Describe(Fields& f) override;
    /// All but the team fades with the card's distance from the middle of the screen.
    void OnFrame() override;

    /// The team's details open under `popupParent`.
    void Populate(OpponentCard newCard, Ref<SceneObject> popupParent);
    const GROpponentData& GetOpponent() const { return card.data; }
    /// It leaves out whom these tables do not know.
    const std::vector<WrestlerPtr>& GetTeam() const { return card.team; }

private:
    Ref<Label> OpponentName, OpponentElo, winDelta, loseDelta;
    Ref<Image> leagueIcon;
    Ref<CanvasGroup> InfoRoot;
    /// It is hidden for a match that moves no rank points.
    Ref<SceneObject> worth;
    Ref<LineupRow> team;

    OpponentCard card;
};
