/*
 * Fills one scrolling list with sample tiles so that their looks can be compared side by side. The
 * tables are loaded when the page is created, and the wrestlers appear on the first frame; further
 * actions swap in cards, moves or other tiles, or open the roster screen. Each list action pairs a
 * vector of values with a function that fills one tile from one value. It makes its first section
 * with Show, adds more with Add where it has them, and ends by scrolling to 0. GalleryModeTile and
 * GalleryHealthRow exist only for this page, and their Show methods take that filling role.
 */
#include "core/tables/ContentFolder.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "profile/PlayerInfoScript.h"
#include "roster/SampleRoster.h"
#include "roster/tiles/PosterTileScript.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "roster/tiles/cards/HealthInfoGroup.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/lists/TileList.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

using SampleRoster::GetWrestler;

/// A wrestler's tile over the name of its mode.
struct GalleryModeTile : Component {
    Ref<WrestlerTileScript> tile;
    Ref<Label> caption;

    void Describe(Fields& f) override { FIELDS(f, tile, caption); }

    // The mode alone decides which wrestler and which marks the tile gets, so the list needs to
    // pass nothing else.
    void Show(WrestlerTileMode mode) {
        using enum WrestlerTileMode;
        constexpr std::array owned{"SS_mothwing", "SS_diva",   "SS_chef",   "SS_oma",
                                   "SS_comet",    "SS_boogie", "SS_lobster"};
        const bool isMissing = mode == RosterInventoryNewSS || mode == RosterInventoryGreyedout || mode == GetInLoot;
        // A mode without a special case picks by its number, and the modulo keeps the index inside
        // the seven names: mode 9 gives 9 % 7 = 2, which is SS_chef.
        const char* group = mode == RosterInventory ? "SS_oma" : owned[static_cast<size_t>(mode) % owned.size()];
        tile->TileMode = mode;
        WrestlerPtr wrestler = GetWrestler(isMissing ? "SS_gardener" : mode == FeudOppSelect ? "SS_chef" : group);
        if (mode == PrepScreenWrestlerSelect) {
            wrestler = GetWrestler("SS_robot");
            wrestler->InFightCard = true;
        }
        // PreMatchSelect is the one mode that shows a tile without a wrestler. The marks below are
        // set after Populate, on a tile that already has its content.
        tile->Populate(mode == PreMatchSelect ? nullptr : wrestler);
        tile->SetChecked(mode == OffensiveSSWrestlerSelect);
        tile->SetLockStatus(mode == RosterInventoryGreyedout || mode == DefensiveSSWrestlerSelect);
        tile->SetHighlight(mode == TrainerSelect);
        // Reads the wrestler back from the tile, so it has to follow Populate. The mode that
        // passes null is a different one, so there is a Form to read here.
        if (mode == OffensiveSS) tile->SetSelected(tile->Wrestler->Form->ID);
        caption->SetText(GetEnumName(mode));
    }
};
SCREEN("gallery_mode_tile", GalleryModeTile);

/// A health bar in both looks, and the loot icon of its notches in each state.
struct GalleryHealthRow : Component {
    Ref<HealthBarScript> bar;

    void Describe(Fields& f) override { FIELDS(f, bar); }

    void Show(HealthBarNotchIcon::State state) {
        // One state, Hidden, gives the look of the other side; the remaining states show the ally
        // look. The side is chosen before Init.
        bar->isAlly = state != HealthBarNotchIcon::State::Hidden;
        bar->Init();
        // 600 of 4000 is a bar at 15 %, while Maxed gets a full one.
        bar->SetHealth(state == HealthBarNotchIcon::State::Maxed ? 4000 : 600, 4000);
        GetComponentInChildren<HealthBarNotchIcon>()->Init(state, PlayerType::User, {});
    }
};
SCREEN("gallery_health_row", GalleryHealthRow);

// Counts from 0 up to and including last, so the enum has to start at 0 and have no gaps. A last
// of value 2 gives 0, 1 and 2. An enumerator placed after last would be left out of the gallery.
template <class Enum>
std::vector<Enum> ListUpTo(Enum last) {
    std::vector<Enum> values;
    for (int value = 0; value <= static_cast<int>(last); ++value) values.push_back(static_cast<Enum>(value));
    return values;
}

// Two kinds of card have no wrestler and pass null with a requirement instead: an empty id asks
// for three groups at once, SS_yeti for one superstar. They return early, so the buffs and the
// click below are only for cards with a real wrestler.
void FillCard(CharacterBladeScript& card, std::string_view groupId) {
    card.GetObject().SetName(std::string(groupId));
    if (groupId.empty())
        return card.Populate(nullptr, false, 0, false, {.EraGroupIDs = {"Rarity_3", "Color_Red", "Era_Neon"}});
    if (groupId == "SS_yeti") return card.Populate(nullptr, false, 0, false, {.SuperStarID = "CH_yeti"});
    card.Populate(GetWrestler(groupId), false, 0);
    card.ShowRPSBuffAndNerf(std::array{GetWrestler("SS_robot"), GetWrestler("SS_mothwing"), GetWrestler("SS_owl")});
    // The card is bound as the target of its own click, so each card opens its own popup.
    card.onClickRPS = {&card, &CharacterBladeScript::ShowRPSPopup};
}

/// One of a tag team of three.
void FillTeamCard(CharacterBladeScript& card, int slot) {
    // slot indexes this array unchecked, so callers may pass only 0, 1 or 2.
    constexpr std::array team{"SS_comet", "SS_lobster", "SS_mothwing"};
    card.Populate(GetWrestler(team[slot]), false, slot, true);
    // The colour is read from the card itself, so this has to come after Populate.
    card.RecolorFrame(card.heroColor);
    // The flags tell whether a partner stands before and after this slot: 0 gives false and true,
    // 1 gives true twice, 2 gives true and false.
    card.RecolorSlices(slot > 0, slot < 2);
    card.ShowRPSBoost(slot == 0);
}

/// The tiles that many screens share, in all their modes.
class TilesPage : public Component {
public:
    void Describe(Fields& f) override {
        FIELDS(f, list);
        ACTIONS(f, ShowWrestlers, ShowCards, ShowMoves, ShowOthers, OpenPicker);
    }

    void OnCreate() override { Tables::LoadAll(ContentFolder::Demo()); }
    void OnFirstFrame() override { ShowWrestlers(); }

private:
    void ShowWrestlers() {
        // The other actions do not call this themselves; the first frame has already come through
        // here before they can be chosen.
        SampleRoster::Ensure();
        // Default has to stay the last mode for the list to be complete.
        list->Show<GalleryModeTile>(ListUpTo(WrestlerTileMode::Default), &GalleryModeTile::Show);
        list->ScrollTo(0);
    }

    void ShowCards() {
        const std::vector<std::string_view> groups{"SS_oma", "SS_diva", "SS_chef", "", "SS_yeti"};
        // The same groups are shown in two card layouts, so a change to FillCard shows in both.
        list->Show<CharacterBladeScript>(groups, FillCard, {.columns = 3, .tile = "frontEnd_characterBlade_hero"});
        list->Add<CharacterBladeScript>(groups, FillCard, {.columns = 5, .tile = "frontEnd_characterBlade_opponent"});
        list->Add<CharacterBladeScript>(std::vector{0, 1, 2}, FillTeamCard,
                                        {.columns = 5, .tile = "frontEnd_characterBlade_mini"});
        for (const char* tile : {"frontEnd_characterBlade_postMatch", "frontEnd_characterBlade_postMatchDefeat"})
            list->Add<CharacterBladeScript>(std::vector{0, 1, 2}, FillTeamCard, {.columns = 3, .tile = tile});
        list->ScrollTo(0);
    }

    void ShowMoves() {
        const WrestlerPtr oma = GetWrestler("SS_oma");
        // The lambda holds its own copy of the pointer, so it does not depend on this function's
        // local variable.
        const auto fillCard = [oma](MoveTileScript& card, MoveCardType type) {
            card.Wrestler = oma;
            card.CardType = type;
            // The modulo maps the card types onto indices 0 to 4 of the innate cards, so type 6
            // shows card 1 again.
            card.Populate(oma->moves.InnateCards[static_cast<int>(type) % 5]);
        };
        list->Show<MoveTileScript>(ListUpTo(MoveCardType::PrepDisplay), fillCard,
                                   {.title = "Move cards", .columns = 6});

        const auto fillRow = [oma](MoveInfoTileScript& row, int index) {
            // With the indices 0, 3 and 4 listed below, the first two rows are unlocked and the
            // last one is locked.
            row.Populate({.wrestler = oma, .ability = oma->moves.InnateCards[index], .unlocked = index < 4});
        };
        list->Add<MoveInfoTileScript>(std::vector{0, 3, 4}, fillRow, {.title = "Move rows", .columns = 1});

        // Each tile shows at most one state, so they can be told apart: 0 is plain, 1 selected, 2
        // equipped and 3 locked.
        const auto fillMini = [oma](MoveMiniTileScript& tile, int index) {
            tile.Populate(oma->moves.InnateCards[index]);
            tile.SetSelectStatus(index == 1);
            tile.SetEquipStatus(index == 2);
            tile.SetLockedStatus(index == 3);
        };
        list->Add<MoveMiniTileScript>(std::vector{0, 1, 2, 3}, fillMini, {.title = "Small moves"});
        list->ScrollTo(0);
    }

    void ShowOthers() {
        const auto fillPoster = [](PosterTileScript& tile, PosterTileMode mode) {
            // Odd modes get the owl and even ones the diva, so neighbours in the list differ.
            tile.Populate(RewardEntry(static_cast<int>(mode) % 2 ? "Poster_owl" : "Poster_diva", 1),
                          {.posterMode = mode});
            if (mode == PosterTileMode::PostMatch) tile.ShowShatterOverlay();
            if (mode == PosterTileMode::PosterReveal) tile.PrepNewReveal();
            tile.SetSelectStatus(mode == PosterTileMode::MoveUpgrade);
        };
        list->Show<PosterTileScript>(ListUpTo(PosterTileMode::PosterReveal), fillPoster, {.title = "Posters"});
        list->Add<GalleryHealthRow>(ListUpTo(HealthBarNotchIcon::State::Maxed), &GalleryHealthRow::Show,
                                    {.title = "Health", .columns = 1});
        list->Add<HealthInfoGroup>(std::vector{GetWrestler("SS_diva"), GetWrestler("SS_chef")},
                                   &HealthInfoGroup::Populate, {.columns = 1});
        list->ScrollTo(0);
    }

    /// Opens the roster as the picker for a tag team's second slot.
    void OpenPicker() {
        const WrestlerPtr partner = GetWrestler("SS_oma");
        GameStateData& battle = GameStateData::Current();
        // The first slot is filled on the player's side and the second is left for the choice. The
        // same partner goes into the screen info as the assigned and current wrestler, so the two
        // have to agree. All this is written before the push, so that the screen finds it when it
        // opens.
        battle.PlayerWrestlers[0] = partner;
        battle.OpponentWrestlers[0] = GetWrestler("SS_owl");
        battle.OpponentWrestlers[1] = GetWrestler("SS_robot");
        ScreenInfo info;
        info.Add("Mode", "WrestlerSelect").Add("RequiredSS", "Era_Golden").Add("PlayerWrestlerCount", 2);
        info.Add("AssignedSS", std::vector{partner}).Add("Current", partner->Form->ID);
        UIManager::Instance()->QueuePush("frontEnd_roster_default", info);
    }

    Ref<TileList> list;
};
COMPONENT(TilesPage);

}  // namespace
