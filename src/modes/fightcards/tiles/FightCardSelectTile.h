#pragma once

#include "modes/fightcards/FightCard.h"
#include "modes/pve/tiles/ModeSelectTiles.h"

class CardEmblem;
class Image;

/// A fight card among the events of mode select, and the daily one on the hub of all fights. A tap opens its own hub.
/// Until the player enters, it tells the stars that he has won there in all runs, since these allow him to skip
/// matches.
class FightCardSelectTile : public ModeSelectPVETile {
public:
    static Ref<FightCardSelectTile> Create(SceneObject& parent);

    void Describe(Fields& f) override;

    void Populate(FightCardPtr shown);
    const LeagueData* GetLeague() const override { return card->data.League; }
    void OnClickTile() override;

private:
    void OnTimeOver();
    /// The next run of a daily card begins as this one ends.
    Routine ShowNextRun();

    Ref<Button> button;
    Ref<Label> eventTitleText, eventDescText, joinedText, starCountText;
    Ref<Countdown> timerText;
    Ref<CardEmblem> emblem;
    /// The card's own pictures on the tile: one that fills it, and one at its right edge.
    Ref<Image> OTAImage, OTAEdge;
    Ref<SceneObject> joinedObject, newStackObject, starGroup;

    FightCardPtr card;
};
