#pragma once

#include <span>

#include "battle/fight/hud/sides/ShownCombatant.h"
#include "engine/base/Event.h"
#include "engine/base/Hold.h"
#include "engine/scene/Component.h"

class CanvasGroup;
class HeroPortraitScript;
class Label;
struct TeamInfo;

/// One side of the HUD: the plate of its wrestler in the ring, and below it those of his partners, the standing ones
/// first. It keeps the side's combatants as far as the show has come.
class HUDTeamController : public Component {
public:
    /// The plate below the partners was tapped.
    Event<> teamTapped;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Takes the team as the rules have it now.
    void Populate(const TeamInfo& team);
    /// Forgets the combatants, who are about to be destroyed. The plates keep their last look.
    void Release();

    std::span<const ShownCombatant> GetMembers() const { return members; }
    /// Both give null for somebody who is not on this side.
    ShownCombatant* Find(const PlayerState& player);
    Ref<HeroPortraitScript> GetHeroPortrait(const PlayerState& player) const;
    /// Null without a team.
    const PlayerState* GetActive() const { return active; }
    /// 0 for the wrestler in the ring, and on from 1 down the column of partners.
    int GetPlace(const PlayerState& player) const;
    Ref<HeroPortraitScript> GetActivePortrait() const { return portraits.front(); }

    /// Puts him onto the large plate.
    void SetActive(const PlayerState& player);
    /// Plays what has changed in the members.
    void SetupPortraits();
    /// Its plates fade, and stay away while the result is held.
    Hold StepBack();
    /// The turns until the side may tag again.
    void ShowCooldown(int turns);

private:
    void OnClickInactiveTeam() { teamTapped.Raise(); }

    Ref<CanvasGroup> group;
    /// The first is the large one.
    std::vector<Ref<HeroPortraitScript>> portraits;
    Ref<SceneObject> teamButton, CooldownDisplayObj;
    Ref<Label> CooldownText;

    std::vector<ShownCombatant> members;
    const PlayerState* active = nullptr;
    bool isSteppingBack = false;
};
