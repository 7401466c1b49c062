/*
 * Fills a flyout with one wrestler's looks, health, gem damage, moves and boosts, then opens and
 * closes it. A fight hands Populate a ready CombatantInfo, while PopulateContent builds one from
 * the wrestler and the boosts in effect; both end in Fill. Fill lists moves and boosts before it
 * starts the scroller, because those lists decide which pages exist. Whether `charIndex` has a
 * value tells the two uses apart later, for the pointer and for taps on the flyout.
 */
#include "roster/tiles/info/BattleCharInfoPopupController.h"

#include "battle/fight/hud/moves/MoveTray.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/ornaments/Stars.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/BoostController.h"
#include "inventory/rules/BoostLists.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/Portraits.h"
#include "roster/tiles/RarityStars.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "roster/tiles/info/BattleCharInfoPopupScroller.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

// Pages are numbered among the active ones. Fill switches off only `P3Obj` and `P4Obj`, so these
// two numbers hold as long as both of those come after them in the content.
constexpr int movesPage = 0;
constexpr int boostsPage = 1;
constexpr int boostsOnFirstPage = 3;
constexpr int placesPerSide = 5;

void FillBoostSample(BattleSuperstarInfoBoostTileController& row) {
    row.Populate({"wrestlers/oma-portrait", "!!RPS_BENEFIT", 4});
}

// An eliminated opponent from the bench: place 1 becomes index 1 + 5 = 6, so he opens on his
// moves, with the grey portrait and the colour for the eliminated.
void FillSample(BattleCharInfoPopupController& popup) {
    const WrestlerPtr wrestler = SampleRoster::GetWrestler("SS_oma");
    popup.Populate({wrestler, PlayerType::Opponent, 1, 0, wrestler->HP(), true, {212, 188, 240, 176, 205, 418}});
    popup.Show();
}

}  // namespace

SCREEN("battle_boost_tile", BattleSuperstarInfoBoostTileController, FillBoostSample);
SCREEN("battle_char_info_popup", BattleCharInfoPopupController, FillSample);

void BattleSuperstarInfoBoostTileController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, BoostText, BoostIcon, stars);
}

void BattleSuperstarInfoBoostTileController::Populate(const Boost& boost) {
    // Rows without a picture or without a rarity hide that part, so no empty frame or row of blank
    // stars is left.
    BoostIcon->GetObject().SetActive(!boost.IconName.empty());
    if (!boost.IconName.empty()) ShowPortrait(BoostIcon, boost.IconName);
    BoostText->SetTemplateText(boost.BoostBenefit);
    stars->GetObject().SetActive(boost.Rarity > 0);
    SetEarnedStars(*stars, boost.Rarity);
}

void BattleCharInfoPopupController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, introTween, outroTween, charNameText, charTaglineText, statusGroupObj, movesGrid);
    FIELDS(f, passivesGrid, boostsGridP2, boostsGridP3, P3Obj, P4Obj, noBoostsMessageObj, bgImage, portrait, pointer);
    FIELDS(f, healthBar, gemDamageText, scroller, moveGridTile, boostsTile, playerBGColor, enemyBGColor, elimBGColor);
    FIELDS(f, pointerPlaces);
    ACTIONS(f, OnClickClose, OnClickPopup);
}

// The player sees the moves of his wrestler in the ring all the time, so that one opens on his boosts.
void BattleCharInfoPopupController::Populate(const CombatantInfo& combatant) {
    // The opponent's indices follow the player's five, so his wrestler in the ring is 5 and the
    // first on his bench 6. `pointerPlaces` is indexed in the same way.
    charIndex = combatant.place + (combatant.side == PlayerType::Opponent ? placesPerSide : 0);
    Fill(combatant, charIndex == 0 ? boostsPage : movesPage);
}

void BattleCharInfoPopupController::PopulateContent(WrestlerPtr wrestler, bool isOpponent) {
    // These are the wrestler's own health values, which stay in place if there is no
    // BoostController. `moveBuffs` and `allPlayersIndex` keep their defaults, so the moves get no
    // buffs and no meters.
    CombatantInfo info{.wrestler = wrestler,
                       .side = isOpponent ? PlayerType::Opponent : PlayerType::User,
                       .hp = wrestler->GetCurrentHP(),
                       .maxHP = wrestler->HP()};
    for (size_t stat = 0; stat < statColors.size(); ++stat)
        info.gemDamage[stat] = wrestler->GetStatForGemType(statColors[stat]);
    if (const auto boosts = BoostController::Instance()) {
        info.buffs = boosts->GetPreviewBuffs(info.side, *wrestler);
        // The boosts can change both the present and the full health, so the two are replaced
        // together.
        const BuffedHealth health = boosts->GetHealthInBattle(info.side, wrestler);
        info.hp = health.current;
        info.maxHP = health.max;
    }
    // Without an index, Show hides the pointer and OnClickPopup ignores taps.
    charIndex.reset();
    Fill(info, boostsPage);
}

void BattleCharInfoPopupController::Fill(const CombatantInfo& info, int startPage) {
    const bool isOpponent = info.side == PlayerType::Opponent;
    statusGroupObj->SetActive(info.isEliminated);
    // Being eliminated outweighs the side in the choice of colour.
    bgImage->SetColor(info.isEliminated ? elimBGColor : isOpponent ? enemyBGColor : playerBGColor);
    ShowPortrait(portrait, *info.wrestler);
    portrait->SetEffect(info.isEliminated ? PictureEffect::Grey : PictureEffect::None);
    charNameText->SetText(info.wrestler->Form->Name());
    charTaglineText->SetText(info.wrestler->Form->SSGroup->Title);
    charTaglineText->SetColor(GetGemColorForText(info.wrestler->GetMainGemType()));
    healthBar->isAlly = !isOpponent;
    healthBar->Init();
    ShowHealth(info.hp, info.maxHP);
    // Labels and numbers both follow the order of `statColors`. The template has to supply a label
    // for each of its entries, since `at` throws if one is short.
    for (size_t stat = 0; stat < statColors.size(); ++stat)
        gemDamageText.at(stat)->SetText(QelLocalization::GetFormattedNumber(info.gemDamage[stat]));
    ListMoves(info);
    ListBoosts(info);
    // This comes last because Init counts the active pages, and ListMoves and ListBoosts have only
    // now switched theirs on or off.
    scroller->Init(startPage);
}

void BattleCharInfoPopupController::ShowHealth(int current, int max) {
    healthBar->SetHealth(current, max);
}

void BattleCharInfoPopupController::ListMoves(const CombatantInfo& info) {
    const WrestlerMoves& moves = info.wrestler->moves;
    const Ref<MoveTray> tray = MoveTray::Instance();
    const CombatantBuffs* buffs = info.moveBuffs ? &*info.moveBuffs : nullptr;
    movesGrid->DestroyChildren();
    for (int slot = 0; slot < std::ssize(moves.AbilitySet); ++slot) {
        // Empty places get no row, yet `slot` still counts them. With places 0 and 2 filled there
        // are two rows, and the second is attached to the tray as slot 2.
        if (!moves.AbilitySet[slot]) continue;
        const Ref<MovesTooltipItemScript> row = moveGridTile.Instantiate(movesGrid);
        row->Populate(moves.AbilitySet[slot], false, buffs);
        if (tray && info.allPlayersIndex >= 0)
            tray->AttachAbilityTile(row->card->GetObject(), info.allPlayersIndex, slot);
    }

    passivesGrid->DestroyChildren();
    for (const AbilityPtr& passive : moves.PassiveAbilitySet) {
        if (passive) moveGridTile.Instantiate(passivesGrid)->Populate(passive, true, buffs);
    }
    // The page goes by the rows made, not by the size of the set, so a set with nothing but empty
    // places hides it.
    P4Obj->SetActive(!passivesGrid->GetChildren().empty());
}

void BattleCharInfoPopupController::ListBoosts(const CombatantInfo& info) {
    const std::vector<Boost> boosts = GetBoostLines(info.buffs, info.side);
    boostsGridP2->DestroyChildren();
    boostsGridP3->DestroyChildren();
    // Five boosts put 0 to 2 on the first page and 3 and 4 on the second. With exactly three, the
    // second page is switched off below.
    for (int index = 0; index < std::ssize(boosts); ++index)
        boostsTile.Instantiate(index < boostsOnFirstPage ? boostsGridP2 : boostsGridP3)->Populate(boosts[index]);
    noBoostsMessageObj->SetActive(boosts.empty());
    P3Obj->SetActive(std::ssize(boosts) > boostsOnFirstPage);
}

void BattleCharInfoPopupController::Show() {
    // Populate has to come before, as it sets the index. The pointer is hidden if there is no
    // index or the template lists no place for it; otherwise only its x changes.
    const bool points = charIndex && *charIndex < std::ssize(pointerPlaces);
    pointer->GetObject().SetActive(points);
    if (points) pointer->SetAnchoredPosition({pointerPlaces[*charIndex], pointer->GetAnchoredPosition().y});
    introTween->Play();
}

void BattleCharInfoPopupController::OnClickClose() {
    // A tap during the intro is dropped and not kept for later, so the flyout needs another one to
    // close.
    if (!introTween->IsPlaying()) HideAndDestroy();
}

void BattleCharInfoPopupController::OnClickPopup() {
    if (charIndex) OnClickClose();
}

void BattleCharInfoPopupController::HideAndDestroy() {
    // `exchange` returns the old value, so only the first call gets past here. A second one would
    // start the outro again while the first is still to destroy the object.
    if (std::exchange(isClosing, true)) return;
    outroTween->Play(Completion(this, [this](Outcome) { Destroy(GetObject()); }));
}
