#pragma once

#include <span>

#include "engine/scene/Component.h"
#include "roster/LineupHost.h"

class CharacterBladeScript;
class Label;

/// One position of a line-up as a wide row: the card beside the wrestler's name, level and buffs, or beside what the
/// position requires. It serves any `LineupHost` above it, whose boost previews must be up to date.
class PVEPrepScreenWrestlerSlot : public Component {
public:
    WrestlerSlotMode SlotMode = WrestlerSlotMode::PrepScreen;
    int Slot = 0;

    void Describe(Fields& f) override;

    /// The wrestler may be null.
    void Populate(WrestlerPtr wrestler, bool isOpponent);
    /// Marks the wrestler's class if it beats that of anybody on the other side. `Populate` takes the mark away.
    void UpdateRPSFX(std::span<const WrestlerPtr> otherSide);

private:
    void ShowWrestler();
    void ShowRequiredInfo();
    void ShowBuffs(const WrestlerItem& wrestler);
    void OnWrestlerUpdated(const WrestlerPtr& updated);
    void OnClickBook();
    void OnClickSuperstarInfo();

    Ref<CharacterBladeScript> card;
    Ref<SceneObject> WrestlerInfoGroup, BookButton, infoButton, BoostVFX, BuffVFX;
    Ref<Label> WrestlerName, WrestlerTitle, WrestlerLevel, RequiredInfo, BuffCountText;
};
