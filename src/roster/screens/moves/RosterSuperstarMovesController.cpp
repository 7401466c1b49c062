/*
 * Runs a tab where one of a wrestler's moves is selected and a panel shows how to upgrade, equip
 * or unlock it. Refresh builds the tiles and then fills the panel through SetSwapping and
 * ShowSelected. The selection is kept as a move id, because the tiles themselves are replaced on
 * each Refresh. A click on a tile selects it or, during a swap, names the equipped move to give
 * up. Swaps and upgrades wait for the server, and only success leads to the animation and a
 * rebuilt tab. Tutorials can look up the tiles by keyword.
 */
#include "roster/screens/moves/RosterSuperstarMovesController.h"

#include <algorithm>

#include "battle/level/rules/tables/PowerData.h"
#include "battle/rules/tables/AbilityData.h"
#include "core/params/MiscParams.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "icons/SharedSpritesHolderDW.h"
#include "loot/bags/GrabBagPopup.h"
#include "loot/tables/GrabBagData.h"
#include "modes/pve/ItemFinder.h"
#include "profile/SamplePlayer.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/rules/MoveSlots.h"
#include "resources/audio/SoundEffect.h"
#include "resources/loading/ShowPicture.h"
#include "roster/UpgradePrompts.h"
#include "roster/UpgradeRequests.h"
#include "roster/rules/MoveRules.h"
#include "roster/tiles/NeededItemTile.h"
#include "roster/tiles/moves/MoveTileScript.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"
#include "tutorial/TutorialTargets.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/layout/PackCards.h"
#include "ui/framework/overlays/BannerController.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"
#include "ui/parts/PricePlate.h"

namespace {

constexpr int tokenKinds = 9;
constexpr float bannerSeconds = 2;

void FindToken(const std::string& tokenId) {
    std::vector<std::string> allTokens;
    // The number is padded to two digits, so the ids run from "AbilityUpgrade_Token_01" to
    // "AbilityUpgrade_Token_09".
    for (int kind = 1; kind <= tokenKinds; ++kind) allTokens.push_back(fmt::format("AbilityUpgrade_Token_{:02}", kind));
    ItemFinder::OpenFindPopup(tokenId, allTokens);
}

// May return null. ShowButtons tests for that before it shows the button that leads to
// OnClickGetMore, which uses the result without a test.
const GrabBagData* GetUpsellBag(const AbilityUpgradeCostData& cost) {
    return GrabBagDataManager::Instance().GetData(cost.ContextualUpsellBag, AllowNull);
}

std::vector<BuffData> GetGearBuffs(const WrestlerItem& wrestler) {
    std::vector<BuffData> buffs;
    for (const BoostItem* boost : wrestler.PersistentBuffs()) buffs.emplace_back(*boost);
    return buffs;
}

ScreenInfo MakeRosterSuperstarMovesSample() {
    const WrestlerPtr oma = MakeSamplePlayer().GetWrestler("CH_oma");
    oma->SetLevel(9);
    // Writes to the first slot directly, so the sample wrestler must have a move there.
    oma->moves.AbilitySet[0]->storedLevel = 3;
    return ScreenInfo().Add("wrestler", oma);
}

TutorialTargets::Things FindMoves(const std::function<bool(const RosterMovesTileScript&)>& isMeant) {
    TutorialTargets::Things moves;
    for (const Ref<RosterMovesTileScript> tile : FindAll<RosterMovesTileScript>()) {
        // A tile has no move until it is populated. Testing that first lets the conditions passed
        // in use mAbility freely.
        if (tile->mAbility && isMeant(*tile)) moves.push_back(tile->GetObject());
    }
    return moves;
}

// Goes by the profile's current wrestler, not by the one a tab was opened with. If there is none,
// no tile matches.
TutorialTargets::Things FindUpgradableMoves(std::string_view) {
    const WrestlerPtr wrestler = GRResourceData::Current().GetCurrentWrestler();
    return FindMoves([&](const RosterMovesTileScript& tile) {
        return wrestler && tile.unlockRarity == 0 && wrestler->IsMoveUpgradeAvailable(*tile.mAbility);
    });
}

TutorialTargets::Things FindPassiveMoves(std::string_view) {
    return FindMoves([](const RosterMovesTileScript& tile) { return tile.mAbility->isPassive; });
}

const TutorialTargetKeywords moveTargets{
    {"find_upgradable_ability", FindUpgradableMoves},
    {"find_passive_ability_tile", FindPassiveMoves},
};

}  // namespace

COMPONENT(RosterMovesTileScript);
SCREEN("frontEnd_roster_moveTabScreen", RosterSuperstarMovesController, MakeRosterSuperstarMovesSample);

void RosterMovesTileScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, card, replaceMark, pullDownTween, pushUpTween);
}

void RosterMovesTileScript::Populate(const WrestlerPtr& wrestler, AbilityPtr move, int rarityToUnlock) {
    mAbility = move;
    // Zero stands for a move that can be used now; a higher number is the rarity that unlocks it.
    // The rest of the tab tests for locked moves through this value.
    unlockRarity = rarityToUnlock;
    GetObject().SetName(move->Form->ID);
    // The card gets its wrestler and type before the move, so both are in place when it is
    // populated.
    card->Wrestler = wrestler;
    card->CardType = MoveCardType::Manage;
    card->Populate(move);
    card->SetLockedGroup(unlockRarity > 0);
}

void RosterSuperstarMovesController::Describe(Fields& f) {
    WrestlerTab::Describe(f);
    FIELDS(f, moveTileTemplate, tokenTemplate, equippedMovesGrid, otherMovesGrid, otherMovesRoot, tokenGrid,
           upgradeMoveBlock, moveMaxedOutBlock, lockedBlock, swapBlock, selectedMoveName, selectedMoveDesc, nextLevel,
           damageGain, talentGain, requirements, moveIcon, moveRays, powerIcon, powerButton, unlockStars, equipButton,
           cancelButton, getMoreButton, upgradeButton, lockedSound);
    ACTIONS(f, OnClickRosterMoveTile, OnClickEquipMove, OnClickCancelEquipMove, OnClickUpgradeMove, OnUpgradeRefused,
            OnClickGetMore, OnClickManage, OnClickPower);
}

// Rebuilds everything from the wrestler's present state. All tile references from before this call
// are outdated afterwards, so callers have to look their tiles up again.
void RosterSuperstarMovesController::Refresh() {
    equippedMovesGrid->DestroyChildren();
    otherMovesGrid->DestroyChildren();
    allMoveTiles.clear();
    const auto addTile = [this](Ref<SceneObject> grid, const AbilityPtr& move, int unlockRarity) {
        allMoveTiles.push_back(moveTileTemplate.Instantiate(grid));
        allMoveTiles.back()->Populate(wrestler, move, unlockRarity);
    };
    for (const AbilityPtr& move : wrestler->moves.AbilitySet) {
        if (move) addTile(equippedMovesGrid, move, 0);
    }
    // Copied at this point because only the equipped moves have been added so far. SwapMove may
    // replace just these, and SetSwapping marks just these.
    moveTileList = allMoveTiles;
    for (const auto& other : MoveRules::GetOtherMoves(*wrestler, MiscParams::AbilityRevealRarityMax()))
        addTile(otherMovesGrid, other.ability, other.unlocked ? 0 : other.unlock_rarity);
    // With four equipped moves and three others this compares 7 with 4 and shows the section. With
    // no others it is 4 against 4, and the heading goes too.
    otherMovesRoot->SetActive(allMoveTiles.size() > moveTileList.size());

    const PowerData* power = wrestler->Form->MossbedPower;
    powerButton->SetActive(power);
    if (power) ShowPicture(power->Icon, powerIcon);

    // The steps below need a selected tile, so a wrestler without moves leaves the panel
    // untouched.
    if (allMoveTiles.empty()) return;
    // The selection survives a rebuild as long as its move is still listed. Otherwise it falls to
    // the first tile, which is an equipped move if there is one.
    if (!FindTile(selectedMoveId)) selectedMoveId = allMoveTiles.front()->mAbility->Form->ID;
    // Ends a swap that was under way and fills the panel, because SetSwapping calls ShowSelected.
    SetSwapping(false);
}

Ref<RosterMovesTileScript> RosterSuperstarMovesController::FindTile(std::string_view moveId) const {
    for (const Ref<RosterMovesTileScript>& tile : allMoveTiles) {
        if (tile->mAbility->Form->ID == moveId) return tile;
    }
    return nullptr;
}

// Null has two meanings: the move is locked, or MoveRules has no further upgrade for it.
// ShowSelected tells them apart by the unlock rarity.
const AbilityUpgradeCostData* RosterSuperstarMovesController::GetSelectedCost() const {
    return GetSelected().unlockRarity > 0 ? nullptr : MoveRules::GetUpgradeCost(*GetSelected().mAbility);
}

void RosterSuperstarMovesController::ShowSelected() {
    const RosterMovesTileScript& selected = GetSelected();
    const AbilityItem& move = *selected.mAbility;
    const AbilityUpgradeCostData* cost = GetSelectedCost();
    const bool isLocked = selected.unlockRarity > 0;
    // Goes through all tiles, so that the one selected before loses its highlight.
    for (const Ref<RosterMovesTileScript>& tile : allMoveTiles) tile->card->SetHighlight(tile.Get() == &selected);

    moveRays->SetColor(SharedSpritesHolderDW::Instance()->GetGemColor(move.Form->CostType));
    moveIcon->GetObject().SetActive(!move.Form->MoveCardIconTexture.empty());
    // Reads back the state set above, so no sprite is loaded for an empty texture name.
    if (moveIcon->GetObject().IsActiveSelf()) moveIcon->SetSprite(Sprite::Load(move.Form->MoveCardIconTexture));
    selectedMoveName->SetText(
        FillText(isLocked ? "!!MOVES_NAME_LOCKED" : "!!MOVES_NAME_AND_LEVEL", {move.Form->Name, move.AbilityLevel()}));
    selectedMoveDesc->SetText(move.GetParsedPreviewDescriptionR15(GetGearBuffs(*wrestler), cost != nullptr));
    unlockStars->SetStars(selected.unlockRarity);
    swapBlock->SetActive(isSwapping);
    lockedBlock->SetActive(isLocked);
    // A swap hides this block and the upgrade block. Outside a swap, an unlocked move without a
    // cost counts as maxed out.
    moveMaxedOutBlock->SetActive(!isSwapping && !isLocked && !cost);
    upgradeMoveBlock->SetActive(!isSwapping && cost);
    if (cost) ShowUpgrade(*cost);
    ShowButtons();
}

void RosterSuperstarMovesController::ShowUpgrade(const AbilityUpgradeCostData& cost) {
    const AbilityItem& move = *GetSelected().mAbility;
    nextLevel->SetText(FillText("!!MOVES_UPGRADE_MOVE_LV", {move.AbilityLevel() + 1}));
    // Works on a copy, so the level can be raised for the comparison without changing the
    // wrestler's own move. A move at level 3 is compared with the same move at 4.
    AbilityItem next = move;
    next.storedLevel = move.AbilityLevel() + 1;
    const std::vector<BuffData> buffs = GetGearBuffs(*wrestler);
    // The line is hidden when the next level adds no damage.
    damageGain->GetObject().SetActive(next.Damage() > move.Damage());
    damageGain->SetText(FillText("!!MOVES_DAMAGE_GAIN", {move.ReplaceTokensR15("<damage>", buffs, false),
                                                         next.ReplaceTokensR15("<damage>", buffs, false)}));
    const bool isEquipped = MoveSlots::IsCardEquiped(wrestler->moves, GetSelected().mAbility);
    talentGain->SetText(FillText(isEquipped ? "!!GEAR_TALENT_GAIN" : "!!MOVES_TALENT_GAIN_BENCHED",
                                 {MoveRules::GetTalentGain(*wrestler, move)}));
    requirements->SetText(DescribeRequirements(cost));

    tokenGrid->DestroyChildren();
    for (const ItemDataStrings& token : cost.RequireTokens) {
        Callback<> find;
        // The handler stays empty for a token the player has enough of, so only lacking ones lead
        // to the search. The id is copied because the click comes after this loop.
        if (!wrestler->Owner().CanPay({&token, 1})) find = {this, [id = token.CurrencyID] { FindToken(id); }};
        tokenTemplate.Instantiate(tokenGrid)->Show(token.CurrencyID, token.CurrencyAmount, find);
    }
    // Has to follow the loop, since it measures and counts the tiles just made.
    PackTokens();

    const ItemDataStrings& price = cost.UpgradeCost;
    // A price below 1 is shown as free and skips the check of what the player can pay.
    if (price.CurrencyAmount < 1) return upgradeButton->SetPriceText("!!FREE");
    upgradeButton->SetPrice(price.CurrencyID, price.CurrencyAmount, wrestler->Owner().CanPay({&price, 1}));
}

// More than three shrink, because the gains stand beside them.
void RosterSuperstarMovesController::PackTokens() {
    constexpr float gap = 8;
    constexpr int countAtFullSize = 3;
    const auto& tokens = tokenGrid->GetChildren();
    tokenGrid->SetActive(!tokens.empty());
    // Nothing can be measured without a first tile, so the hidden grid keeps its old size.
    if (tokens.empty()) return;
    const Vec2 token = tokens.front()->GetRect().GetSize();
    const int columns = std::min<int>(tokens.size(), countAtFullSize);
    // The last column needs no gap after it. Tiles 100 wide give 108 * 2 - 8 = 208 for two tokens.
    // Five tokens count as three columns, so the grid stays at 316 and PackCards has to fit them
    // in.
    tokenGrid->GetRect().SetSize({(token.x + gap) * columns - gap, token.y});
    PackCards(*tokenGrid, gap, 0.5f);
}

// Sorts the single conditions into met and open ones, then writes each group back as text that
// UnlockCondition can parse. This way each group gets one line with its own wording.
std::string RosterSuperstarMovesController::DescribeRequirements(const AbilityUpgradeCostData& cost) const {
    std::string met;
    std::string open;
    for (const auto& [key, minimum] : cost.Unlocks.GetConditionDict()) {
        std::string& list = cost.Unlocks.IsUnlocked(wrestler->GetUnlockSubject(), key) ? met : open;
        // Conditions are joined by commas: a level of 10 and a key "x" of 3 become "level:10,x:3"
        // if both are in the same group.
        list += fmt::format("{}{}:{}", list.empty() ? "" : ",", key, minimum);
    }
    std::string lines;
    if (!met.empty()) lines = FillText("!!MOVES_REQUIREMENT_MET", {UnlockCondition(met).GetConditionText()});
    if (!met.empty() && !open.empty()) lines += '\n';
    if (!open.empty()) lines += FillText("!!MOVES_REQUIREMENT_OPEN", {UnlockCondition(open).GetConditionText()});
    return lines;
}

void RosterSuperstarMovesController::ShowButtons() {
    const RosterMovesTileScript& selected = GetSelected();
    // Leaving the cost out during a swap hides both the upgrade button and the offer below.
    const AbilityUpgradeCostData* cost = isSwapping ? nullptr : GetSelectedCost();
    const bool hasTokens = cost && wrestler->Owner().CanPay(cost->RequireTokens);
    // The bag is offered only when tokens are lacking and the cost names a bag that exists. It
    // then takes the place of the upgrade button, so the two are not shown together.
    const bool offersBag = cost && !hasTokens && GetUpsellBag(*cost);
    const bool isSpare = selected.unlockRarity == 0 && !MoveSlots::IsCardEquiped(wrestler->moves, selected.mAbility);
    equipButton->SetActive(isSpare && !isSwapping);
    cancelButton->SetActive(isSwapping);
    getMoreButton->SetActive(offersBag);
    upgradeButton->GetObject().SetActive(cost && !offersBag);
    // Tokens and conditions decide this, but not the price, which OnClickUpgradeMove hands to
    // WhenAffordable. Since hasTokens is false without a cost, the pointer is not followed when it
    // is null.
    upgradeButton->GetComponent<Button>()->SetInteractable(hasTokens &&
                                                           cost->Unlocks.IsUnlocked(wrestler->GetUnlockSubject()));
}

void RosterSuperstarMovesController::OnClickRosterMoveTile(Ref<RosterMovesTileScript> tile) {
    if (isSwapping) {
        // Only an equipped move can be given up. A click on another tile is ignored and the swap
        // goes on.
        if (std::ranges::count(moveTileList, tile) > 0) StartRoutine(SwapMove(tile->mAbility));
        return;
    }
    selectedMoveId = tile->mAbility->Form->ID;
    // A locked move makes a sound but is selected all the same, so the panel can show how to
    // unlock it.
    if (tile->unlockRarity > 0) PlaySoundEffect(lockedSound);
    ShowSelected();
}

// The table may bring a move of the present form with a later level.
void RosterSuperstarMovesController::OnClickEquipMove() {
    const AbilityItem& move = *GetSelected().mAbility;
    // Equipping does not happen here: this only starts the choice of the move to give up. If the
    // wrestler's level is too low, a tip names the one needed, built from a condition such as
    // "level:12".
    if (wrestler->IsInnateCardUnlocked(move)) return SetSwapping(true);
    const UnlockCondition level(fmt::format("level:{}", wrestler->GetInnateCardUnlockLevel(move)));
    ToolTip::Explain(*equipButton, UpgradePrompts::DescribeNeed(level));
}

void RosterSuperstarMovesController::OnClickManage() {
    UIManager::Instance()->QueuePush("frontEnd_roster_move_default", ScreenInfo().Add("wrestler", wrestler));
}

void RosterSuperstarMovesController::OnClickPower() {
    ToolTip::ShowTemplate(*powerButton, "frontEnd_power_description", ScreenInfo().Add("wrestler", wrestler));
}

void RosterSuperstarMovesController::SetSwapping(bool isOn) {
    isSwapping = isOn;
    for (const Ref<RosterMovesTileScript>& tile : moveTileList) tile->replaceMark->SetActive(isOn);
    ShowSelected();
}

// The selected move takes the place of the given one. The move is held by value, so its id can
// still be looked up after the server has answered and the tiles have been rebuilt.
Routine RosterSuperstarMovesController::SwapMove(AbilityPtr replaced) {
    const ServerOp op = UpgradeRequests::SwapMove(*wrestler, *replaced, *GetSelected().mAbility);
    // Held until the routine ends, which covers both the wait and the animations.
    const Hold frozen = KeepShown();
    // The marks and the cancel button go before the wait begins, so a failed swap leaves the tab
    // in its normal state.
    SetSwapping(false);
    co_await op->SendAndBlock();
    if (!op->succeeded) co_return;

    // The first tween is only started and the second one awaited, so the two tiles move down
    // together.
    FindTile(replaced->Form->ID)->pullDownTween->Play();
    co_await GetSelected().pullDownTween->PlayAndWait();
    // Comes between the two pairs of tweens: the old tiles must have finished moving before they
    // are destroyed, and the new ones are needed for moving up. That is why both are looked up
    // again below.
    Refresh();
    FindTile(replaced->Form->ID)->pushUpTween->Play();
    co_await GetSelected().pushUpTween->PlayAndWait();
}

void RosterSuperstarMovesController::OnClickUpgradeMove() {
    // Needs an upgrade cost, which holds because ShowButtons hides the button without one.
    const ItemDataStrings& price = GetSelectedCost()->UpgradeCost;
    UpgradePrompts::WhenAffordable(price.CurrencyID, price.CurrencyAmount,
                                   {this, [this] { StartRoutine(UpgradeMove()); }});
}

void RosterSuperstarMovesController::OnUpgradeRefused() {
    const UnlockCondition& condition = GetSelectedCost()->Unlocks;
    // The button is disabled for lacking tokens or for unmet conditions. If the conditions are
    // met, only the tokens can be the reason.
    ToolTip::Explain(upgradeButton->GetObject(), condition.IsUnlocked(wrestler->GetUnlockSubject())
                                                     ? "!!MOVES_TOKENS_LACKING"
                                                     : UpgradePrompts::DescribeNeed(condition));
}

void RosterSuperstarMovesController::OnClickGetMore() {
    GrabBagPopup::ShowOffer(*GetUpsellBag(*GetSelectedCost()));
}

Routine RosterSuperstarMovesController::UpgradeMove() {
    const ServerOp op = UpgradeRequests::UpgradeMove(*wrestler, *GetSelected().mAbility);
    const Hold frozen = KeepShown();
    co_await op->SendAndBlock();
    if (op->succeeded) co_await UpgradeMoveSequence();
}

Routine RosterSuperstarMovesController::UpgradeMoveSequence() {
    // Blocks input until the routine returns, so no click can change the selection in the middle
    // of it.
    const InputLock::Hold lock;
    const std::vector<Ref<NeededItemTile>> tokens = tokenGrid->GetComponentsInChildren<NeededItemTile>();
    for (const Ref<NeededItemTile>& token : tokens) {
        // The waits share half a second: two tokens are spent 0.25 seconds apart, five 0.1 seconds
        // apart. Without tokens the loop does not run, so there is no division by zero.
        co_await Seconds(0.5f / static_cast<float>(tokens.size()));
        token->PlaySpend();
    }
    co_await Seconds(0.5f);
    // Waits until the tokens have been seen to go, since this rebuilds their grid. The effect
    // below has to come later, because it belongs on the new card.
    Refresh();
    GetSelected().card->StartLevelupVfx();
    co_await Seconds(0.5f);
    BannerController::CreateAndShowBanner(GetObject().GetComponentInParents<Canvas>()->GetObject(), "!!LOC_MOVELEVELUP",
                                          bannerSeconds);
}
