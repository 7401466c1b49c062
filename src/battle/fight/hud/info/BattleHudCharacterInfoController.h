#pragma once

#include "battle/fight/rules/combat/StatusLine.h"
#include "engine/templates/TemplateRef.h"

class AbilityState;
class CombatantBuffs;
class FightDirector;
class HealthBarScript;
class Image;
class Label;
class PlayerState;
class Stars;
class StatusEffectListTileScript;
class StatusEffectRow;
class WrestlerItem;
struct CombatantInfo;
struct ShownCombatant;

/// The paper that shows one combatant at a glance: health, the damage of each colour, weapon, first move, passive and
/// status effects. It is the template battle/hud/character-info, and lies over the board.
class BattleHudCharacterInfoController : public Component {
public:
    /// His damage and boosts as the fight has them now.
    static CombatantInfo GatherInfo(const ShownCombatant& combatant, const FightDirector& fight);

    void Describe(Fields& f) override;

    /// `offersMore` shows the plate that leads on to all his moves and boosts.
    void Populate(const ShownCombatant& combatant, const FightDirector& fight, bool offersMore);
    const PlayerState* GetShowingPlayer() const { return mPlayer; }

private:
    /// A line about a weapon, a move or a passive.
    struct Entry {
        Ref<SceneObject> root;
        Ref<Image> picture;
        Ref<Label> title, state, description;

        void Describe(Fields& f);
        void Show(const AbilityState& move, const CombatantBuffs& buffs, std::string_view stateText) const;
    };

    void ShowWrestler(const CombatantInfo& info);
    void ShowWeapon(const WrestlerItem& wrestler);
    void ShowMoves(const ShownCombatant& combatant, const CombatantBuffs& buffs);
    /// The list of effects takes the place of the lines about weapon and moves.
    void PopulateStatusEffects(bool showList);
    void OnTapStatusEffectsButton();
    void OnClickMore();

    Ref<Image> charPortraite, classPiece;
    Ref<Label> charName, charTagline;
    Ref<Stars> rarityStars;
    Ref<HealthBarScript> healthBar;
    std::vector<Ref<Label>> gemDamages;
    Entry weapon, ability, passive;
    Ref<SceneObject> infoGroup_Layout_Root, statusList_Grid, statusButton_Root, moreButton;
    Ref<StatusEffectRow> statusIcons_Grid;
    Ref<Label> val_Status;
    TemplateRef<StatusEffectListTileScript> statusListTile_Template;

    const PlayerState* mPlayer = nullptr;
    std::vector<StatusLine> effects;
};
