#pragma once

#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class CanvasGroup;
class Image;
class Label;
class LineupRow;

/// An opponent among whom the player chooses, as his card shows him.
struct OpponentCard {
    /// Tells the cards apart.
    std::string id;
    std::string name;
    /// The picture beside his name.
    std::string icon = {};
    int score = 0;
    // The rank points that a match against him moves. The second is negative.
    int winDelta = 0;
    int loseDelta = 0;
    std::vector<WrestlerPtr> team = {};
};

/// The card of an opponent: his name and score, what a match against him is worth, and his team.
class PVPOpponentMatchTileScript : public Component {
public:
    void Describe(Fields& f) override;
    /// All but the team fades with the card's distance from the middle of the screen.
    void OnFrame() override;

    /// The team's details open under `popupParent`.
    void Populate(OpponentCard newCard, Ref<SceneObject> popupParent);
    const OpponentCard& GetCard() const { return card; }

private:
    Ref<Label> OpponentName, OpponentElo, winDelta, loseDelta;
    Ref<Image> leagueIcon;
    Ref<CanvasGroup> InfoRoot;
    /// It is hidden for a match that moves no rank points.
    Ref<SceneObject> worth;
    Ref<LineupRow> team;

    OpponentCard card;
};
