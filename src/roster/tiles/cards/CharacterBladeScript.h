#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/base/Callback.h"
#include "engine/base/Color.h"
#include "engine/scene/Component.h"
#include "roster/LineupHost.h"
#include "roster/rules/FightCardSlotRequirement.h"

class HealthInfoGroup;
class Image;
class Label;
class Stars;
class UITweenController;

/// The tall card of one slot in a line-up. It shows its wrestler with class, moves, gear and health or, while it is
/// empty, what the slot requires. It reaches the screen around it as a `LineupHost`.
///
/// Its templates are "screens/frontEnd_characterBlade_" and `hero`, `opponent`, `mini`, `postMatch` or
/// `postMatchDefeat`.
class CharacterBladeScript : public Component {
public:
    enum class TintState { Normal, Dim, Red };

    /// It is null for an empty slot.
    WrestlerPtr Wrestler;
    int Slot = 0;
    bool IsOpponent = false;
    WrestlerSlotMode SlotMode = WrestlerSlotMode::PrepScreen;
    FightCardSlotRequirement fightCardReqData;
    Color heroColor, opoColor;
    Ref<HealthInfoGroup> healthInfoGroup;

    /// A tap goes to the first of these two that is set, or else to `DefaultClick` if that is enabled.
    Callback<> onClickBlade;
    Callback<Ref<CharacterBladeScript>, WrestlerPtr> onClickWrestler;
    bool isDefaultClickEnabled = true;
    /// Hears a tap on the class.
    Callback<> onClickRPS;
    /// Hears the picker's choice in place of `FightCardSetWrestler`.
    Callback<Ref<CharacterBladeScript>, WrestlerPtr> onFightCardWrestlerSelect;

    void Describe(Fields& f) override;

    /// The mini mode takes the small portrait. The marks that a screen has added are taken away: those of the colour
    /// advantage, the rim, the straps and the portrait's tint.
    void Populate(WrestlerPtr wrestler, bool isOpponent, int slotNum, bool isMiniMode = false,
                  FightCardSlotRequirement requirement = {});
    /// Adds a membership, a rarity or a wrestler to what an empty card asks for.
    void ShowRequiredInfo(std::string_view stableOrWrestlerID, bool reset);

    /// Counts the opponents whose class the wrestler beats, and those who beat his. Places may be empty.
    void ShowRPSBuffAndNerf(std::span<const WrestlerPtr> opponents);
    void ShowRPSBoost(bool isOn);
    void ShowRPSPopup();

    /// Gives the card a rim of this colour.
    void RecolorFrame(Color color);
    /// Shows the straps that tie the card to its tag-team partners.
    void RecolorSlices(bool showLeft, bool showRight);
    /// This multiplies with the tint that follows the wrestler's health.
    void SetPortraitTint(Color color);
    /// While this is off, no part of the card answers a tap, which goes to whatever lies around it.
    void SetButtonsInteractable(bool interactable);
    /// Lets a row of cards appear one after another within `totalTime`.
    void StaggerReveal(float initialDelay, float totalTime, int siblingIndex, int numSiblings);

    void OnClickButton();
    /// An empty card opens the picker, and a filled one offers to replace or to manage its wrestler.
    void DefaultClick();
    void OnClickReplace();
    void OnClickManage();
    void OnClickWeapon();
    void OnClickMovesInfo();
    void OnClickBoostInfo();
    void OnClickRPS() { onClickRPS(); }

    // CharacterBladeScript.FightCard.cpp

    bool CanSetWrestler(const WrestlerPtr& wrestler) const;
    /// Opens the picker or, if the player has nobody whom the slot admits, offers the loot.
    void FightCardSelectWrestler();
    /// Puts the wrestler into this slot of the fight card and into no other; null empties the slot. A hurt one is
    /// offered healing first. It is false for a wrestler whom the slot does not admit, or who is in it already.
    bool FightCardSetWrestler(WrestlerPtr wrestler, bool forceSet, bool forceRefresh);
    void OnRosterWrestlerSelect(WrestlerPtr wrestler);

private:
    void ClearMarks();
    void ShowWrestler();
    void ShowMovePips();
    void ShowEmptySlot();
    void ShowRequiredWrestler(const std::string& portraitPath);
    void UpdateTintState();
    void OnWrestlerUpdated(const WrestlerPtr& updated);
    bool HasCandidate() const;
    std::string GetRequirementNames() const;

    Ref<SceneObject> SetGroup, UnsetGroup, plusMark, ClassIconBoost, RPSBuffIcon, RPSNerfIcon, BoostedIcon;
    Ref<SceneObject> weaponIcon, FeudsDeadGroup;
    Ref<Image> portrait, requiredPortrait, border, rim, leftSlice, rightSlice, ClassIcon;
    std::vector<Ref<Image>> RequirmentIcons, MovePips;
    Ref<Stars> stars, requiredStars;
    Ref<Label> nameLabel, val_GearLevel, RPSBuffNumText, RPSNerfNumText;
    Ref<UITweenController> revealTween;

    bool IsMiniMode = false;
    TintState tintState = TintState::Normal;
    int requirementIconsSet = 0;
    std::string boostDescription;
};
