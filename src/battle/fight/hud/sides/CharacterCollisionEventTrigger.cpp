#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/scene/WrestlerFightController.h"
#include "engine/input/PointerEvent.h"
#include "engine/templates/Fields.h"

namespace {

/// Lies over the ring, and treats a tap or a hold on a wrestler's figure like one on his plate. A tap beside the
/// wrestlers closes the HUD's papers.
class CharacterCollisionEventTrigger : public Component, public IClickHandler, public IHoldHandler {
public:
    void OnPointerClick(PointerEvent& event) override { Forward(event, &BattleHudController::OnTapPortrait); }
    void OnPointerHold(PointerEvent& event) override { Forward(event, &BattleHudController::ShowCharacterInfo); }

private:
    void Forward(const PointerEvent& event, void (BattleHudController::*act)(const PlayerState&)) const {
        BattleHudController& hud = *GetComponentInParents<BattleHudController>();
        const std::optional<RingSeat> seat = WrestlerFightController::Instance()->FindWrestlerAt(event.position);
        const PlayerState* player = seat ? hud.FindPlayer(seat->side, seat->index) : nullptr;
        player ? (hud.*act)(*player) : hud.ClosePopups();
    }
};

}  // namespace

COMPONENT(CharacterCollisionEventTrigger);
