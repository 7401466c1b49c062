#pragma once

#include <memory>
#include <vector>

#include "battle/board/rules/core/GemType.h"
#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class AbilityData;
class AbilityItem;
class Image;
class Label;
class PosterData;
class UITweenController;

using AbilityPtr = std::shared_ptr<AbilityItem>;

enum class MoveCardType {
    /// A tap equips the move or takes it off.
    Equip,
    /// It hints at an upgrade for which the player has the posters.
    Innate,
    DisplayOnly,
    /// It stands in a fight's move tray, where a tap selects it.
    BattleCard,
    /// It shows level, cost and whether an upgrade can be paid.
    Manage,
    /// A tap goes to `OnClickRefresh`.
    PrepDisplay,
};
ENUM_NAMES(MoveCardType, Equip, Innate, DisplayOnly, BattleCard, Manage, PrepDisplay);

/// The colour of a move's gems, made dark enough to be read on paper.
Color GetGemColorForText(GemType color);

/// A move's picture on a card of its colour: `{"use": "screens/all_move_card"}`, 84 x 84. Its owner sets `Wrestler` and
/// `CardType` and then calls `Populate`, which takes all earlier marks away. On a type without a tap of its own, the
/// tap goes to whatever lies around the card.
class MoveTileScript : public Component {
public:
    WrestlerPtr Wrestler;
    MoveCardType CardType = MoveCardType::DisplayOnly;
    /// This is null on a card that shows a bare row, or nothing.
    AbilityPtr AItem;
    /// The move's slot in a fight, or -1.
    int Slot = -1;
    Callback<Ref<MoveTileScript>> OnClickRefresh;

    /// The first poster in the inventory that recruits the current wrestler and has the move's colour, or null.
    static const PosterData* FindPosterToSkillUpThisCard(const AbilityItem& move);
    /// The posters one rarity below the target of which the player has more than three.
    static std::vector<const PosterData*> FindLowPostersToSwap(const PosterData& target);

    void Describe(Fields& f) override;

    void Populate(AbilityPtr move, int slot = -1);
    void Populate(const AbilityData& form);
    void RefreshOverlay();

    void SetMoveColor(GemType color);
    void ShowUpgradeReady(bool shown);
    void ShowLevelMax(bool shown);
    void ShowLevel(bool shown, int level);
    /// A locked card shows neither level nor cost.
    void SetLockedGroup(bool locked);
    void SetIconOnly();
    void SetHighlight(bool shown);
    void StartLevelupVfx();

    void OnClickTile();

private:
    void ShowForm(const AbilityData* form);
    void ShowEquipMarks();
    void ShowInnateMarks();
    void ShowBattleMarks();
    void ShowCost();
    void ToggleEquipped();

    Ref<Image> card, icon, gemIcon;
    Ref<SceneObject> shade, padlock, highlight, readyMark, upgradeArrow, maxBanner, levelBadge, costBadge, slotBadge;
    Ref<Label> levelText, costText, slotText;
    Ref<UITweenController> levelUpTween;
};

/// A move's picture in a small frame, for trainers: `{"use": "screens/all_move_mini"}`, 56 x 56.
class MoveMiniTileScript : public Component {
public:
    AbilityPtr Ability;
    /// While this is empty, a tap goes to whatever lies around the tile. Set it before `Populate`.
    Callback<Ref<MoveMiniTileScript>> OnClickRefresh;

    void Describe(Fields& f) override;

    /// The tile starts unselected, unequipped and unlocked.
    void Populate(AbilityPtr move);
    bool IsSelected() const { return highlight->IsActiveSelf(); }
    bool EquipStatus() const { return equipMark->IsActiveSelf(); }
    void SetSelectStatus(bool selected) { highlight->SetActive(selected); }
    void SetEquipStatus(bool equipped) { equipMark->SetActive(equipped); }
    void SetLockedStatus(bool locked) { padlock->SetActive(locked); }
    void PlayUpgradeTween();
    void PlayUnlockTween();

    void OnClick();

private:
    Ref<Image> card, icon;
    Ref<SceneObject> highlight, equipMark, padlock;
    Ref<UITweenController> upgradeTween, unlockTween;
};
