#pragma once

#include <span>

#include "battle/fight/hud/moves/AbilityFillTileScript.h"
#include "engine/templates/TemplateRef.h"

class PlayerState;

/// A row with a plate for each move of one combatant, around a gap in its middle.
class AbilityTrayScript : public Component {
public:
    void Describe(Fields& f) override;

    /// `meters` is by slot; where it is too short, the moves' own are taken.
    void Populate(const PlayerState& owner, std::span<const MoveMeter> meters = {});
    /// They are in the order of their slots.
    std::span<const Ref<AbilityFillTileScript>> GetTiles() const { return TileScripts; }
    /// Empty for a slot without a move.
    Ref<AbilityFillTileScript> FindTile(int slot) const;
    /// -1 selects none.
    void Select(int slot);

private:
    void Arrange();

    TemplateRef<AbilityFillTileScript> FillTileTemplate;
    /// With a gap the plates stand on both sides of it, and these fill the free places. Without one they are centred.
    float gap = 0;
    std::vector<Ref<SceneObject>> studs;
    /// From one plate to the next; more than four plates shrink to fit the room of four.
    float spacing = 116;

    std::vector<Ref<AbilityFillTileScript>> TileScripts;
};
