#pragma once

#include <span>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "engine/templates/TemplateRef.h"
#include "superstars/rules/IWrestlerOwner.h"

class Button;
class CharacterBladeScript;
class Image;
class Label;
class MovesTooltipItemScript;
class Stars;

// The parts of "frontEnd_preMatch". They report taps to the screen and decide nothing.

/// One slot of the team: its card, the talent, and plates to improve and to drop the wrestler.
class PreMatchCharacterTileScript : public Component {
public:
    Callback<> actionOnClickCharacterTile, actionOnDropCharacterTile;

    void Describe(Fields& f) override;
    /// The wrestler may be null.
    void Populate(const WrestlerPtr& character, int slotIndex);
    void SelectTile(bool isSelected);

private:
    void OnDropCharacterTile() { actionOnDropCharacterTile(); }
    void OnClickImprove();

    Ref<CharacterBladeScript> card;
    Ref<Label> val_Power;
    Ref<SceneObject> selected_Root, playerButtons;
};

/// The selected wrestler's name, title, rarity and gear level, with the plate that unfolds his loadout.
class PreMatchCharacterInfoBar : public Component {
public:
    Callback<> actionOnClickLoadout;

    void Describe(Fields& f) override;
    /// The wrestler may be null.
    void Populate(const WrestlerItem* character);
    void SetLoadoutButtonExpanded(bool isExpanded);

private:
    void OnClickLoadout() { actionOnClickLoadout(); }

    Ref<SceneObject> info_Root, loadoutArrow;
    Ref<Label> val_CharacterName, val_ClassName, val_GearLevel;
    Ref<Stars> characterRarityStars;
    Ref<Button> button_Loadout;
};

/// A wrestler's loadout: the weapon, the equipped moves and the passives.
class PreMatchCharacterInfoBlock : public Component {
public:
    Callback<> actionOnClickWeapon;

    void Describe(Fields& f) override;
    /// The wrestler may be null.
    void Populate(const WrestlerItem* character);

private:
    void OnClickWeapon() { actionOnClickWeapon(); }

    Ref<Image> val_WeaponImage;
    Ref<Label> val_WeaponName;
    Ref<Stars> weaponRarityStars;
    Ref<SceneObject> moveList;
    TemplateRef<MovesTooltipItemScript> moveTemplate;
};

/// All opponents of a quest who have the same form.
struct EnemyListItem {
    WrestlerPtr first;
    int Count = 0;
    int MaxPower = 0;
    int MinPower = 0;

    /// The result is in the order of their first appearance.
    static std::vector<EnemyListItem> Summarise(std::span<const std::vector<WrestlerPtr>> waves);
};

/// Shows one kind of opponent with its talent, or with the range of their talents.
class PreMatchOpponentTileScript : public Component {
public:
    void Describe(Fields& f) override;
    void Populate(const EnemyListItem& data);

private:
    Ref<Image> imgPortrait;
    Ref<Label> val_OppPower;
};
