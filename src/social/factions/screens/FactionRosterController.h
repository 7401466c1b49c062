#pragma once

#include "engine/scene/Component.h"
#include "social/factions/rules/AllianceData.h"

class FactionMemberTileController;
class TileList;

/// The members of a faction: the leader, and then whoever is furthest in the game. A tap on one opens a menu of what
/// the player may do with him.
class FactionRosterController : public Component {
public:
    void Describe(Fields& f) override;

    void RefreshRosterList(const AllianceData& faction);

private:
    void OnClickMemberTile(Ref<FactionMemberTileController> tile);

    Ref<TileList> list;
};
