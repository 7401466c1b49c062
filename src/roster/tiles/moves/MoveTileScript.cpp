/*
 * Draws a move as a full card or a mini tile and handles taps on it. On the full card, each
 * Populate ends in ShowForm, which sets picture, frame and tappability and then has RefreshOverlay
 * rebuild the marks from the card's type, move and wrestler. Type and wrestler therefore have to
 * be set before Populate, and marks set by hand last only until the next refresh. Equip taps
 * change the wrestler's slots and battle taps go to the move tray, while the mini tile leaves its
 * marks to its owner.
 */
#include "roster/tiles/moves/MoveTileScript.h"

#include "battle/fight/hud/moves/MoveTray.h"
#include "engine/canvas/Image.h"
#include "engine/effects/Effect.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/MoveSlots.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/TileButton.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/PosterData.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// It takes more than this many copies of more than this many posters to swap them for a higher one.
constexpr int postersToKeep = 3;

// A colour that no class has gets the black card.
void ShowCardColor(Image& card, GemType color) {
    const SharedSpritesHolder& sprites = *SharedSpritesHolder::Instance();
    const SpritePtr frame = sprites.GetCardFrame(color);
    card.SetSprite(frame ? frame : sprites.GetCardFrame(GemType::Black));
}

// Without a form the picture is hidden and the frame is that for GemType::None. A form without a
// texture also hides the picture, but keeps its own colour.
void ShowMove(Image& card, Image& icon, const AbilityData* form) {
    const bool hasPicture = form && !form->MoveCardIconTexture.empty();
    icon.GetObject().SetActive(hasPicture);
    if (hasPicture) icon.SetSprite(Sprite::Load(form->MoveCardIconTexture));
    ShowCardColor(card, form ? form->CostType : GemType::None);
}

void FillCardSample(MoveTileScript& card) {
    card.Wrestler = SampleRoster::GetWrestler("SS_oma");
    card.CardType = MoveCardType::Manage;
    card.Populate(card.Wrestler->moves.InnateCards[0]);
}

void FillMiniSample(MoveMiniTileScript& tile) {
    tile.Populate(SampleRoster::GetWrestler("SS_oma")->moves.InnateCards[1]);
    tile.SetEquipStatus(true);
}

}  // namespace

SCREEN("all_move_card", MoveTileScript, FillCardSample);
SCREEN("all_move_mini", MoveMiniTileScript, FillMiniSample);

Color GetGemColorForText(GemType color) {
    // Yellow and green take a larger share of the dark violet than the other colours do, 0.42
    // against 0.2.
    const float shade = color == GemType::Yellow || color == GemType::Green ? 0.42f : 0.2f;
    return Mix(SharedSpritesHolderDW::Instance()->GetGemColor(color), Color{0.13f, 0.07f, 0.17f}, shade);
}

// The count is not looked at, so the caller has to check whether the player holds any copies of
// the result.
const PosterData* MoveTileScript::FindPosterToSkillUpThisCard(const AbilityItem& move) {
    const GRResourceData& inventory = GRResourceData::Current();
    const WrestlerPtr current = inventory.GetCurrentWrestler();
    if (!current) return nullptr;
    for (const auto& [poster, count] : inventory.Posters) {
        if (poster->WrestlerToRecruit == current->Form && poster->AbilityColor == move.Form->CostType) return poster;
    }
    return nullptr;
}

std::vector<const PosterData*> MoveTileScript::FindLowPostersToSwap(const PosterData& target) {
    std::vector<const PosterData*> spare;
    for (const auto& [poster, count] : GRResourceData::Current().Posters) {
        // For a target of rarity 4 this takes posters of rarity 3, with four copies or more; three
        // copies are not enough.
        if (poster->Rarity == target.Rarity - 1 && count > postersToKeep) spare.push_back(poster);
    }
    return spare;
}

void MoveTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, CardType, card, icon, gemIcon, shade, padlock, highlight, readyMark, upgradeArrow, maxBanner);
    FIELDS(f, levelBadge, costBadge, slotBadge, levelText, costText, slotText, levelUpTween);
    ACTIONS(f, OnClickTile);
}

void MoveTileScript::Populate(AbilityPtr move, int slot) {
    AItem = std::move(move);
    Slot = slot;
    ShowForm(AItem ? AItem->Form : nullptr);
}

// A bare form has no level and no owner's state, so the item is cleared and RefreshOverlay stops
// before the marks that need one.
void MoveTileScript::Populate(const AbilityData& form) {
    AItem = nullptr;
    Slot = -1;
    ShowForm(&form);
}

void MoveTileScript::ShowForm(const AbilityData* form) {
    ShowMove(*card, *icon, form);
    // These are the types for which OnClickTile has an action. The choice is made only here, so a
    // later change of CardType needs another Populate.
    SetTappable(*this, CardType == MoveCardType::Equip || CardType == MoveCardType::BattleCard ||
                           CardType == MoveCardType::PrepDisplay);
    RefreshOverlay();
}

void MoveTileScript::RefreshOverlay() {
    for (const Ref<SceneObject>& mark :
         {shade, padlock, highlight, readyMark, upgradeArrow, maxBanner, levelBadge, costBadge, slotBadge})
        mark->SetActive(false);
    // A battle card is judged by its slot alone, so it comes before the check for a move.
    if (CardType == MoveCardType::BattleCard) return ShowBattleMarks();
    if (!AItem) return;
    // Level and cost need only the move, so a Manage card shows them even without a wrestler.
    if (CardType == MoveCardType::Manage) {
        ShowLevel(true, AItem->AbilityLevel());
        ShowCost();
    }
    if (!Wrestler) return;
    switch (CardType) {
    case MoveCardType::Equip: return ShowEquipMarks();
    case MoveCardType::Innate: return ShowInnateMarks();
    case MoveCardType::DisplayOnly: return ShowLevelMax(AItem->IsAtMaxLevel());
    case MoveCardType::Manage: return ShowUpgradeReady(AItem->isUpgradeAvailable(*Wrestler));
    // PrepDisplay ends up here and shows no marks, as BattleCard has already returned above.
    default: return;
    }
}

void MoveTileScript::ShowEquipMarks() {
    const int slot = MoveSlots::GetEquipedSlotForCard(Wrestler->moves, AItem);
    const bool isLocked = !Wrestler->IsInnateCardUnlocked(*AItem);
    slotBadge->SetActive(slot >= 0);
    // Slots count from 0 but are shown from 1. An unequipped move has a negative slot, and its
    // badge is hidden anyway.
    slotText->SetText(std::to_string(slot + 1));
    padlock->SetActive(isLocked);
    // An unequipped move is also shaded when no slot is free, since ToggleEquipped would refuse
    // it. An equipped one stays bright unless it is locked, because it can still be taken off.
    shade->SetActive(isLocked || (slot < 0 && MoveSlots::GetAvailableSlot(Wrestler->moves) < 0));
}

void MoveTileScript::ShowInnateMarks() {
    const PosterData* poster = FindPosterToSkillUpThisCard(*AItem);
    // One copy of the matching poster is enough. Failing that, there must be at least four
    // different posters one rarity lower, each held at least four times.
    const bool hasPosters = poster && (GRResourceData::Current().GetPosterCount(poster) > 0 ||
                                       std::ssize(FindLowPostersToSwap(*poster)) > postersToKeep);
    const bool isLocked = !Wrestler->IsInnateCardUnlocked(*AItem);
    ShowLevelMax(AItem->IsAtMaxLevel());
    ShowUpgradeReady(hasPosters && !isLocked && !AItem->IsAtMaxLevel());
    padlock->SetActive(isLocked);
    shade->SetActive(isLocked);
}

// The tray's answer has three states: none shades the card, false leaves it plain, and true adds
// the ready mark. Without a tray there is no answer, so the check of `canUse` also protects the
// use of `tray` in the last line.
void MoveTileScript::ShowBattleMarks() {
    const Ref<MoveTray> tray = MoveTray::Instance();
    const std::optional<bool> canUse = tray ? tray->CanUseMove(Slot) : std::nullopt;
    shade->SetActive(!canUse.has_value());
    readyMark->SetActive(canUse.value_or(false));
    highlight->SetActive(canUse.has_value() && Slot == tray->GetSelectedSlot());
}

void MoveTileScript::ShowCost() {
    costBadge->SetActive(true);
    costText->SetText(std::to_string(AItem->Cost1()));
    gemIcon->SetSprite(SharedSpritesHolderDW::Instance()->GetGemSprite(AItem->Form->CostType));
}

void MoveTileScript::SetMoveColor(GemType color) {
    ShowCardColor(*card, color);
}

// An Equip card never shows the arrow, whatever the caller asks for.
void MoveTileScript::ShowUpgradeReady(bool shown) {
    upgradeArrow->SetActive(shown && CardType != MoveCardType::Equip);
}

void MoveTileScript::ShowLevelMax(bool shown) {
    maxBanner->SetActive(shown);
}

void MoveTileScript::ShowLevel(bool shown, int level) {
    levelBadge->SetActive(shown);
    levelText->SetText(std::to_string(level));
}

// Call this after Populate, which clears these marks. Unlocking restores level and cost but not
// the upgrade arrow, which the caller has to set again. With no move to read them from, both
// badges stay hidden.
void MoveTileScript::SetLockedGroup(bool locked) {
    shade->SetActive(locked);
    padlock->SetActive(locked);
    if (locked) ShowUpgradeReady(false);
    if (locked || !AItem) return SetIconOnly();
    ShowLevel(true, AItem->AbilityLevel());
    ShowCost();
}

void MoveTileScript::SetIconOnly() {
    levelBadge->SetActive(false);
    costBadge->SetActive(false);
}

void MoveTileScript::SetHighlight(bool shown) {
    highlight->SetActive(shown);
}

void MoveTileScript::StartLevelupVfx() {
    levelUpTween->Play();
    Effect::Spawn("power-born", GetObject(), GetTransform().GetPosition());
}

void MoveTileScript::OnClickTile() {
    if (CardType == MoveCardType::PrepDisplay) return OnClickRefresh(this);
    if (CardType == MoveCardType::Equip && AItem && Wrestler) return ToggleEquipped();
    if (CardType != MoveCardType::BattleCard) return;
    const Ref<MoveTray> tray = MoveTray::Instance();
    // Only a slot without an answer is refused. One that answers false can still be selected,
    // though it has no ready mark.
    if (!tray || !tray->CanUseMove(Slot).has_value()) return SimplePopupController::PlayErrorSound();
    tray->SelectSlot(Slot);
}

// An equipped move can be taken off even when all slots are full or the move is locked. Equipping
// needs both a free slot and an unlocked move; otherwise the error sound plays and the slots stay
// as they are.
void MoveTileScript::ToggleEquipped() {
    WrestlerMoves& moves = Wrestler->moves;
    const int freeSlot = MoveSlots::GetAvailableSlot(moves);
    if (MoveSlots::IsCardEquiped(moves, AItem)) {
        MoveSlots::UnequipCard(moves, AItem);
    } else if (freeSlot >= 0 && Wrestler->IsInnateCardUnlocked(*AItem)) {
        MoveSlots::EquipCard(moves, AItem, freeSlot);
    } else {
        SimplePopupController::PlayErrorSound();
    }
    RefreshOverlay();
}

void MoveMiniTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, icon, highlight, equipMark, padlock, upgradeTween, unlockTween);
    ACTIONS(f, OnClick);
}

void MoveMiniTileScript::Populate(AbilityPtr move) {
    Ability = std::move(move);
    ShowMove(*card, *icon, Ability ? Ability->Form : nullptr);
    for (const Ref<SceneObject>& mark : {highlight, equipMark, padlock}) mark->SetActive(false);
    // Whether the tile takes taps is settled here, so a callback set later has no effect on it
    // until the next Populate.
    SetTappable(*this, static_cast<bool>(OnClickRefresh));
}

void MoveMiniTileScript::PlayUpgradeTween() {
    // The tile is switched on first, so the tween also brings up one that was hidden.
    GetObject().SetActive(true);
    upgradeTween->Play();
}

void MoveMiniTileScript::PlayUnlockTween() {
    GetObject().SetActive(true);
    unlockTween->Play();
}

void MoveMiniTileScript::OnClick() {
    // The tile is marked before the callback runs, so the listener sees it as selected and may
    // undo that. A second tap selects again and does not toggle.
    SetSelectStatus(true);
    OnClickRefresh(this);
}
