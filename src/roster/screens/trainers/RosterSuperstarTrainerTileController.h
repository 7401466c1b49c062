#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "roster/rules/TrainerChoices.h"

class Label;
class WrestlerTileScript;

/// One slot of the trainers tab. It has the player choose a trainer, and asks and pays before one is set or removed.
class RosterSuperstarTrainerTileController : public Component {
public:
    Ref<SceneObject> emptySlotButton;
    Ref<SceneObject> setButton;

    void Describe(Fields& f) override;

    /// `onChanged` hears of a new choice with false, and of a change that the server has made with true.
    void Populate(std::shared_ptr<TrainerChoices> slots, int slotIndex, Callback<bool> onChanged);

private:
    TrainerChanges GetChanges() const;
    void OnClickSlot();
    void OpenSelectScreen();
    void OnTrainerSelected(WrestlerPtr trainer);

    void OnClickSet();
    void WarnOfNoEffect();
    void OnClickUnset();
    void Pay();
    Routine Send();

    Ref<Label> title, cost;
    Ref<WrestlerTileScript> wrestlerTile;
    Ref<SceneObject> lockedSlot, unsetButton;

    std::shared_ptr<TrainerChoices> choices;
    int index = 0;
    Callback<bool> changed;
};
