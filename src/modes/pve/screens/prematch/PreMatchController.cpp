/*
 * Runs the "frontEnd_preMatch" screen, in which a selected slot decides what the drawer shows. A
 * tap changes selectedSlot or the page and then goes through TurnTo to ShowLineups, which redraws
 * the row, works out the page that fits the selection and fills the drawer. PreMatchRow holds the
 * selection and refreshes the selected wrestler in Show, so GetSelected is out of date between a
 * change of slot and the next redraw. CheckPreSelected lets tutorials ask about that wrestler
 * while this screen is on top.
 */
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "modes/lineup/tiles/FaceOff.h"
#include "modes/pve/screens/prematch/PreMatchTiles.h"
#include "modes/pve/screens/prematch/QuestPrepScreen.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/PlayerInfoScript.h"
#include "roster/IRosterHub.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "superstars/WrestlerDisplay.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/WrestlerItem.h"
#include "tutorial/rules/TutorialFunctions.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

/// The team's tiles, of which one may be selected, and the bar that names that wrestler.
class PreMatchRow : public Component {
public:
    /// It is -1 while no tile is selected.
    int selectedSlot = -1;
    Ref<PreMatchCharacterInfoBar> infoBar;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, grid, tileTemplate, infoBar);
    }

    // Builds the row anew and lets each tile report its own slot number. The callbacks are set
    // here, before Show populates the tiles, because a tile hands its click callback on to its
    // card when it is populated.
    void CreateTiles(int count, Callback<int> onClick, Callback<int> onDrop) {
        grid->GetObject().DestroyChildren();
        tiles.clear();
        for (int slot = 0; slot < count; ++slot) {
            const auto tile = tiles.emplace_back(tileTemplate.Instantiate(grid->GetObject()));
            const float width = tile->GetRect().GetSize().x;
            // The tiles shrink to fit the grid but do not grow. Three tiles of width 400 in a grid
            // of 900 get the scale 0.75 and the positions -300, 0 and 300, centred on the anchor.
            const float scale = std::min(grid->GetSize().x / (count * width), 1.0f);
            tile->GetTransform().SetLocalScale(Vec3(scale));
            tile->GetRect().SetAnchoredPosition({(slot - (count - 1) / 2.0f) * width * scale, 0});
            tile->actionOnClickCharacterTile = {this, [onClick, slot] { onClick(slot); }};
            tile->actionOnDropCharacterTile = {this, [onDrop, slot] { onDrop(slot); }};
        }
    }

    // The team needs an entry for each tile, null where the place is empty, and selectedSlot has
    // to be -1 or an index into it.
    void Show(std::span<const WrestlerPtr> team) {
        selected = selectedSlot < 0 ? nullptr : team[selectedSlot];
        for (int slot = 0; slot < std::ssize(tiles); ++slot) {
            tiles[slot]->Populate(team[slot], slot);
            tiles[slot]->SelectTile(slot == selectedSlot);
        }
        infoBar->Populate(selected.get());
    }

    const WrestlerPtr& GetSelected() const { return selected; }

private:
    Ref<RectTransform> grid;
    TemplateRef<PreMatchCharacterTileScript> tileTemplate;
    std::vector<Ref<PreMatchCharacterTileScript>> tiles;
    WrestlerPtr selected;
};

/// The screen before a quest behind the gate "m6_pre_match". The player selects a slot, and a drawer shows the loadout
/// of its wrestler or a flyout.
class PreMatchController : public QuestPrepScreen {
public:
    void Describe(Fields& f) override {
        QuestPrepScreen::Describe(f);
        FIELDS(f, faceOff, playerRow, enemyTile_Grid, enemyTile_Template, drawer, drawerTween);
        FIELDS(f, infoBlock, rosterFlyout, val_RosterInstruction, rosterShelf, candidateTemplate, weaponFlyout);
        FIELDS(f, weaponEffects, weaponNone, consumableFlyout);
        ACTIONS(f, CloseFlyout, OpenConsumableFlyout, OnClickManageWeapon);
    }

    const WrestlerPtr& GetSelected() const { return playerRow->GetSelected(); }

    // A change of line-up ends the choice from the roster. The page is turned back before the base
    // class reacts, so a redraw no longer builds the list of candidates.
    void OnLineupChanged() override {
        if (page == Page::Roster) page = keptPage;
        QuestPrepScreen::OnLineupChanged();
    }

    // Back closes an open flyout first. An unfolded loadout is a resting page, so from there Back
    // leaves the screen.
    void Back() override { page != GetRestingPage() ? CloseFlyout() : QuestPrepScreen::Back(); }

private:
    /// What the drawer shows. While it is closed, the two selected wrestlers stand in its place.
    enum class Page { Closed, Loadout, Roster, Weapon, Consumables };

    void ShowFight() override {
        // Both pages are reset, or GetRestingPage would bring back a loadout unfolded for an
        // earlier fight.
        page = keptPage = Page::Closed;
        faceOff->ShowArena(Quest->BattleBG);
        playerRow->selectedSlot = 0;
        playerRow->CreateTiles(rules.teamSize, {this, &PreMatchController::OnClickPlayerTile},
                               {this, &PreMatchController::OnDropPlayerTile});
        playerRow->infoBar->actionOnClickLoadout = {this, &PreMatchController::ToggleLoadout};
        infoBlock->actionOnClickWeapon = {this, &PreMatchController::OpenWeaponFlyout};

        enemyTile_Grid->DestroyChildren();
        // The tiles cover all waves of the quest, one for each form, whereas the face-off shows
        // only the first of GetOpponents.
        for (const EnemyListItem& kind : EnemyListItem::Summarise(Quest->BuildWaves()))
            enemyTile_Template.Instantiate(enemyTile_Grid)->Populate(kind);
    }

    void ShowLineups() override {
        const std::vector<WrestlerPtr> opponents = GetOpponents();
        // This has to come first, as it refreshes the selected wrestler on whom the resting page,
        // the face-off and the drawer depend.
        playerRow->Show(GetTeam());
        // Only the resting pages are worked out again; an open flyout stays. With the loadout
        // kept, an empty slot closes the drawer, and a filled slot opens it again because keptPage
        // is unchanged.
        if (page == Page::Loadout || page == Page::Closed) page = GetRestingPage();
        // The arrow follows the kept page, so it still points to an unfolded loadout while a
        // flyout covers it.
        playerRow->infoBar->SetLoadoutButtonExpanded(keptPage == Page::Loadout);
        faceOff->GetObject().SetActive(page == Page::Closed);
        faceOff->Show(playerRow->GetSelected(), opponents.empty() ? nullptr : opponents.front());
        ShowDrawer();
    }

    // Exactly one page is visible, or none when the drawer is closed. Contents are filled only for
    // the page in view, so each redraw brings them up to date.
    void ShowDrawer() {
        drawer->SetActive(page != Page::Closed);
        infoBlock->GetObject().SetActive(page == Page::Loadout);
        rosterFlyout->SetActive(page == Page::Roster);
        weaponFlyout->SetActive(page == Page::Weapon);
        consumableFlyout->SetActive(page == Page::Consumables);
        if (page == Page::Loadout) infoBlock->Populate(playerRow->GetSelected().get());
        if (page == Page::Roster) ShowCandidates();
        if (page == Page::Weapon) ShowWeapon();
    }

    void ShowCandidates() {
        const int slot = playerRow->selectedSlot;
        bool hasAny = false;
        rosterShelf->DestroyChildren();
        for (const WrestlerPtr& wrestler : GRResourceData::Current().GetWrestlers()) {
            // Wrestlers already in the team are left out, whichever slot they hold, so nobody can
            // be picked twice.
            if (!rules.Admits(*wrestler, slot) || std::ranges::count(GetTeam(), wrestler) > 0) continue;
            const Ref<CharacterBladeScript> card = candidateTemplate.Instantiate(rosterShelf);
            card->Populate(wrestler, false, slot, true);
            card->onClickRPS = {card.Get(), &CharacterBladeScript::ShowRPSPopup};
            // The slot is captured when the card is made, so the pick goes to the slot for which
            // the rules admitted the wrestler.
            card->onClickBlade = {this, [this, wrestler, slot] {
                                      GRResourceData::Current().SetCurrentWrestler(wrestler, slot);
                                      OnLineupChanged();
                                  }};
            hasAny = true;
        }
        val_RosterInstruction->SetTemplateText(hasAny ? "!!PRE_MATCH_PICK" : "!!PRE_MATCH_NOBODY_FITS");
    }

    // An empty slot is treated like a wrestler without a weapon: the effects are hidden and the
    // notice takes their place.
    void ShowWeapon() {
        const WeaponPtr weapon = playerRow->GetSelected() ? playerRow->GetSelected()->GetEquippedWeapon() : nullptr;
        weaponNone->SetActive(!weapon);
        for (const Ref<Label>& effect : weaponEffects) effect->GetObject().SetActive(weapon != nullptr);
        if (weapon) WrestlerDisplay::UpdateDescription(*weapon, weaponEffects);
    }

    /// An empty place has no loadout to show.
    Page GetRestingPage() const { return playerRow->GetSelected() ? keptPage : Page::Closed; }

    void TurnTo(Page newPage) {
        // The page is stored before the redraw because ShowLineups reads it and may correct it.
        // The tween then tests the corrected page: turning to the loadout of an empty slot ends in
        // Closed and plays nothing.
        const bool isNew = std::exchange(page, newPage) != newPage;
        ShowLineups();
        if (isNew && page != Page::Closed) drawerTween->Play();
    }

    /// A loadout that its plate has unfolded comes back when a flyout closes.
    void ToggleLoadout() {
        keptPage = keptPage == Page::Loadout ? Page::Closed : Page::Loadout;
        TurnTo(keptPage);
    }

    void CloseFlyout() { TurnTo(keptPage); }
    // The same button closes the consumables again and returns to the kept page.
    void OpenConsumableFlyout() { TurnTo(page == Page::Consumables ? keptPage : Page::Consumables); }

    void OpenWeaponFlyout() {
        // The weapon belongs to the loadout, so its flyout opens only from there and only for a
        // filled slot.
        if (page == Page::Loadout && playerRow->GetSelected()) TurnTo(Page::Weapon);
    }

    void OnClickPlayerTile(int slot) {
        // The first tap on a filled slot only selects it; a second tap, or a tap on an empty slot,
        // goes on to OnBookButtonPressed. CloseFlyout runs in either case and redraws the row with
        // the new selection.
        const bool wasSelected = std::exchange(playerRow->selectedSlot, slot) == slot;
        CloseFlyout();
        if (wasSelected || !GetTeam()[slot]) OnBookButtonPressed(slot);
    }

    void OnDropPlayerTile(int slot) {
        // The place is emptied in the shared game state before the redraw, so the dropped wrestler
        // is no longer counted as part of the team and can appear among the candidates.
        GameStateData::Current().PlayerWrestlers[slot] = nullptr;
        playerRow->selectedSlot = slot;
        // TurnTo redraws the line-ups but not the cost of healing, which depends on the team as
        // well.
        ShowHealCost();
        TurnTo(Page::Roster);
    }

    void OnClickManageWeapon() {
        // BeginTransition is asked last, so a tap on an empty slot does not begin a transition
        // that leads nowhere.
        if (playerRow->GetSelected() && BeginTransition()) IRosterHub::OpenCharacterHub(playerRow->GetSelected());
    }

    Ref<FaceOff> faceOff;
    Ref<PreMatchRow> playerRow;
    Ref<SceneObject> enemyTile_Grid;
    TemplateRef<PreMatchOpponentTileScript> enemyTile_Template;

    Ref<SceneObject> drawer, rosterFlyout, rosterShelf, weaponFlyout, weaponNone, consumableFlyout;
    Ref<UITweenController> drawerTween;
    Ref<PreMatchCharacterInfoBlock> infoBlock;
    Ref<Label> val_RosterInstruction;
    TemplateRef<CharacterBladeScript> candidateTemplate;
    std::vector<Ref<Label>> weaponEffects;

    // What the drawer shows now, which may be a flyout.
    Page page = Page::Closed;
    // What the drawer returns to when a flyout closes. It is either Closed or Loadout.
    Page keptPage = Page::Closed;
};

/// What a lesson asks of the selected wrestler.
enum class WrestlerGetCondition {
    None,
    LevelUpgradable,
    GearEquippable,
    GearUpgradable,
    WeaponEquippable,
    WeaponEquipped,
    ActiveAbilityUpgradable,
    PassiveAbilityUpgradable,
    AllAbilityUpgradable
};
ENUM_NAMES(WrestlerGetCondition, None, LevelUpgradable, GearEquippable, GearUpgradable, WeaponEquippable,
           WeaponEquipped, ActiveAbilityUpgradable, PassiveAbilityUpgradable, AllAbilityUpgradable);

// True if the wrestler has no weapon and the player owns one whose colour matches the wrestler's
// class. Nothing else about the weapon is compared.
bool CanEquipWeapon(const WrestlerItem& wrestler) {
    const auto suits = [&](const auto& entry) {
        return entry.second->Weapon->Color == wrestler.Form->GetCharacterClass();
    };
    return !wrestler.GetEquippedWeapon() && std::ranges::any_of(GRResourceData::Current().Weapons, suits);
}

bool CheckPreSelected(const TutorialArguments& arguments) {
    const auto screen = UIManager::Instance()->TopScreen().As<PreMatchController>();
    // Another screen on top, or an empty slot, leaves this null, and the condition then fails.
    const WrestlerPtr wrestler = screen ? screen->GetSelected() : nullptr;
    if (!wrestler) return false;
    switch (arguments.GetEnum(0, WrestlerGetCondition::None)) {
        using enum WrestlerGetCondition;
    case None: return false;
    case LevelUpgradable: return wrestler->CanLevelup();
    case GearEquippable: return WrestlerGear::GetEquippableGearCount(*wrestler) > 0;
    case GearUpgradable: return WrestlerGear::CanUpgradeGear(*wrestler);
    case WeaponEquippable: return CanEquipWeapon(*wrestler);
    case WeaponEquipped: return wrestler->GetEquippedWeapon() != nullptr;
    // The three ability conditions end up here and share one answer, without telling active from
    // passive moves.
    default: return wrestler->IsMoveUpgradeAvailable();
    }
}

const TutorialConditions preMatchConditions{{"CheckPreSelected", CheckPreSelected}};

}  // namespace

COMPONENT(PreMatchRow);
SCREEN("frontEnd_preMatch", PreMatchController, QuestPrepScreen::MakeSample);
