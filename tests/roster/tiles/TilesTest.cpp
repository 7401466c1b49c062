/*
 * Tests the widgets that show wrestlers, moves, posters and health: each is made from its prefab
 * name, populated, and judged by what it draws or how it answers a tap. Reuse is tested by
 * comparison: a widget that was changed and then populated again must describe itself just like
 * one made a moment ago. Other tests drive the screen with Play scripts, or read the lineup and
 * the messages that the test lineup screen records. All of them start from the fixture's roster,
 * in which chef has no health left and diva has 500.
 */
#include <gmock/gmock.h>

#include "core/params/MiscParams.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/text/Label.h"
#include "roster/tiles/PosterTileScript.h"
#include "roster/tiles/WrestlerTileScript.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "roster/tiles/cards/HealthBarScript.h"
#include "roster/tiles/cards/HealthInfoGroup.h"
#include "roster/tiles/info/BattleCharInfoPopupController.h"
#include "roster/tiles/info/BattleCharInfoPopupScroller.h"
#include "roster/tiles/info/BattleSuperstarInfoPopupController.h"
#include "roster/tiles/moves/MoveInfoTileScript.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/PosterData.h"
#include "support/LineupTest.h"

using testing::ElementsAre;

namespace {

using Mode = WrestlerTileMode;
using Status = WrestlerDisplayStatus;

/// Lists all that a tile draws.
std::string Describe(const Component& tile) {
    std::string text;
    // Inactive objects are left out, so a leftover on a hidden object counts as a difference only
    // once something shows that object.
    for (const Ref<Graphic>& graphic : tile.GetObject().GetComponentsInChildren<Graphic>(Inactive::Skip)) {
        // Colour and tint are compared as a product: two graphics that split it differently but
        // look the same count as equal.
        const Color color = graphic->GetColor() * graphic->GetTint();
        text += fmt::format("\n{} {} {} {} {}", graphic->GetObject().GetName(), color.r, color.g, color.a,
                            GetEnumName(graphic->GetEffect()));
        if (const Ref<Label> label = graphic.As<Label>()) text += label->GetText();
        const Ref<Image> image = graphic.As<Image>();
        // An image may have no sprite, and then adds only its name, colour and effect. The fill
        // amount is included so that bars of different lengths do not pass as equal.
        if (image && image->GetSprite())
            text += fmt::format("{} {}", image->GetSprite()->GetName(), image->GetFillAmount());
    }
    return text;
}

class TilesTest : public LineupTest {
protected:
    // Zero health makes chef Injured. With 500, diva is hurt but not injured, which the tests of
    // healing and of fight card slots rely on.
    TilesTest() {
        Get("chef")->SetCurrentHP(0);
        Get("diva")->SetCurrentHP(500);
    }

    // The mode has to be set before Populate, which draws the tile for it. The wrestler may be
    // null, which gives an empty tile.
    Ref<WrestlerTileScript> MakeTile(Mode mode, WrestlerPtr wrestler) {
        const auto tile = Make<WrestlerTileScript>("all_wrestler_tile");
        tile->TileMode = mode;
        tile->Populate(wrestler);
        return tile;
    }
};

TEST_F(TilesTest, AWrestlersTileFilledWithEveryModeInTurnKeepsNothingOfTheLast) {
    // Shards, a place in a fight card and a check mark give the tiles more to draw, and so more
    // that could be left behind.
    Give("Shard_oma", 1000);
    Get("comet")->InFightCard = Get("comet")->IsChecked = true;
    // This one tile lives through all rounds and carries whatever Populate fails to reset from one
    // wrestler and mode to the next.
    const auto used = MakeTile(Mode::Default, nullptr);
    // The null in the middle takes the tile from a filled state to an empty one and back again.
    for (const WrestlerPtr& wrestler : {Get("oma"), Get("chef"), WrestlerPtr(), Get("comet"), Get("diva")}) {
        // The loop reaches every mode only while the values run on from 0 and Default stays the
        // last of them.
        for (int mode = 0; mode <= static_cast<int>(Mode::Default); ++mode) {
            used->TileMode = static_cast<Mode>(mode);
            used->Populate(wrestler);
            const auto fresh = MakeTile(used->TileMode, wrestler);
            ASSERT_EQ(Describe(*used), Describe(*fresh)) << GetEnumName(used->TileMode);
            // The lock set at the end of the previous round must be gone. It is asked for directly
            // because the description covers only visible graphics.
            ASSERT_FALSE(used->IsLocked());
            Destroy(fresh->GetObject());

            // All this happens after the comparison, so that the next Populate, with another mode
            // or wrestler, has to undo it.
            used->SetLockStatus(true);
            used->SetHighlight(true);
            used->SetChecked(true);
            used->SetPortraitGreyed(true);
            used->SetDarkenedFilter(true);
            used->ShowLTBoostIcon(true);
            used->SetRarityGroup(false);
            used->OverrideTalent(1);
            // The ID is read through the wrestler, so the round with null must skip this.
            if (wrestler) used->SetSelected(wrestler->Form->ID);
        }
    }
}

TEST_F(TilesTest, TheOtherTilesKeepNothingEither) {
    const auto usedMove = Make<MoveTileScript>("all_move_card");
    // As with the tile modes, PrepDisplay has to stay the last value for every card type to be
    // tried.
    for (int type = 0; type <= static_cast<int>(MoveCardType::PrepDisplay); ++type) {
        const auto fresh = Make<MoveTileScript>("all_move_card");
        // Both cards take the same steps, so a difference can only come from what usedMove went
        // through before.
        for (const auto& card : {usedMove, fresh}) {
            card->Wrestler = Get("oma");
            card->CardType = static_cast<MoveCardType>(type);
            // The remainder goes round the first three innate cards: type 4 takes card 1. Oma
            // therefore needs at least three.
            card->Populate(Get("oma")->moves.InnateCards[type % 3]);
        }
        EXPECT_EQ(Describe(*usedMove), Describe(*fresh)) << type;
        usedMove->SetLockedGroup(true);
        usedMove->ShowLevelMax(true);
        usedMove->ShowUpgradeReady(true);
    }

    const auto usedCard = Make<CharacterBladeScript>("frontEnd_characterBlade_hero");
    // Filled and empty slots alternate, so a portrait must vanish when a requirement follows, and
    // a requirement when a wrestler follows. The empty ones ask for one superstar, for two groups,
    // and for nothing.
    const std::pair<WrestlerPtr, FightCardSlotRequirement> slots[] = {
        {Get("chef"), {}}, {nullptr, {"CH_chef"}}, {Get("chef"), {}}, {nullptr, {"", {"Rarity_3", "Era_Neon"}}},
        {nullptr, {}},     {Get("diva"), {}},      {Get("oma"), {}}};
    for (const auto& [wrestler, requirement] : slots) {
        const auto fresh = Make<CharacterBladeScript>("frontEnd_characterBlade_hero");
        for (const auto& card : {usedCard, fresh}) card->Populate(wrestler, false, 0, false, requirement);
        // The second lets whatever Populate sets in motion come to rest, so that the end states
        // are compared and not two moments of a movement.
        RunSeconds(1);
        EXPECT_EQ(Describe(*usedCard), Describe(*fresh));
        usedCard->ShowRPSBuffAndNerf(inventory.GetWrestlers());
        usedCard->ShowRPSBoost(true);
        usedCard->RecolorFrame(usedCard->heroColor);
        usedCard->RecolorSlices(true, true);
        usedCard->SetPortraitTint(usedCard->opoColor);
    }

    const auto usedPoster = Make<PosterTileScript>("frontEnd_tile_poster");
    const auto freshPoster = Make<PosterTileScript>("frontEnd_tile_poster");
    // Only usedPoster goes through another poster, the overlay, a reveal and a hidden rarity.
    // After that both tiles get the same reward and must look the same.
    usedPoster->Populate(RewardEntry("Poster_owl", 1), {});
    usedPoster->ShowShatterOverlay();
    usedPoster->PrepNewReveal();
    usedPoster->ShowRarity(false);
    for (const auto& tile : {usedPoster, freshPoster}) tile->Populate(RewardEntry("Poster_diva", 1), {});
    EXPECT_EQ(Describe(*usedPoster), Describe(*freshPoster));
}

TEST_F(TilesTest, AnInjuredWrestlersTileRecoversByItself) {
    const auto tile = MakeTile(Mode::RosterInventory, Get("chef"));
    EXPECT_EQ(tile->GetStatus(), Status::Injured);
    // Only the clock moves from here on. The tile is not populated again, so its own frames must
    // notice that the recovery time ran out a minute ago.
    now += Get("chef")->GetTimeUntilRecoveryFromInjury() + 60;
    Play("frames 2 \n expect gone injury \n expect exists healthBar");
    // The bar outlasts the injury, since he is then still short of full health. A further day
    // fills it, and the bar goes too.
    now += 24 * 3600;
    Play("frames 2 \n expect gone healthBar");
}

TEST_F(TilesTest, UnlockingShowsTheHealthOfAWrestlerInAFightCardOnlyIfHeIsHurt) {
    // Both begin as InFightCard, which hides chef's injury. Unlocking brings out Injured for him,
    // while oma, whose health the fixture leaves alone, keeps her status.
    for (const auto& [key, status] : {std::pair{"oma", Status::InFightCard}, {"chef", Status::Injured}}) {
        Get(key)->InFightCard = true;
        const auto tile = MakeTile(Mode::RosterInventory, Get(key));
        EXPECT_EQ(tile->GetStatus(), Status::InFightCard);
        tile->SetLockStatus(false);
        EXPECT_EQ(tile->GetStatus(), status);
    }
}

TEST_F(TilesTest, APickersTileFillsTheSelectedSlotIfThatAdmitsItsWrestler) {
    TestLineupScreen& host = OpenLineup();
    host.requirement = "Color_Purple";
    // Diva does not meet the requirement, so her tap must leave no message at all. Oma meets it
    // and lands in slot 1.
    MakeTile(Mode::PrepScreenWrestlerSelect, Get("diva"))->OnClickPortrait();
    EXPECT_THAT(host.heard, ElementsAre());
    MakeTile(Mode::PrepScreenWrestlerSelect, Get("oma"))->OnClickPortrait();
    EXPECT_THAT(host.heard, ElementsAre("changed"));
    EXPECT_EQ(player.StateData.PlayerWrestlers[1], Get("oma"));
}

TEST_F(TilesTest, ATileWithoutATapOfItsOwnLeavesItToTheRowAroundIt) {
    // The row's callback does the counting, so exactly 1 means that the inner tile neither
    // swallowed the tap nor had it reported twice.
    int taps = 0;
    const auto row = Make<MoveInfoTileScript>("frontEnd_tile_move", Show(R"({"box": [600, 300], "col": []})"));
    row->Populate({.wrestler = Get("oma"),
                   .ability = Get("oma")->moves.InnateCards[0],
                   .onClick = {row.Get(), [&](const MoveTileCell&) { ++taps; }}});
    Play("tap MoveTile");
    EXPECT_EQ(taps, 1);
}

TEST_F(TilesTest, ACardWhoseButtonsAreOffAnswersNoTap) {
    int taps = 0;
    const auto card = Make<CharacterBladeScript>("frontEnd_characterBlade_hero");
    card->Populate(Get("diva"), false, 0);
    // Both callbacks raise the same counter, and the two taps below land on one button each.
    card->onClickBlade = card->onClickRPS = {card.Get(), [&] { ++taps; }};
    for (const bool interactable : {false, true}) {
        card->SetButtonsInteractable(interactable);
        Play("tap Card at 0.08 0.95 \n tap Card at 0.5 0.7");
        // The counter is not reset between the passes, so the 2 after the second also depends on
        // the 0 from the first.
        EXPECT_EQ(taps, interactable ? 2 : 0);
    }
}

TEST_F(TilesTest, APosterForAnUpgradeIsChosenAndLetGoByTaps) {
    int taps = 0;
    const auto tile = Make<PosterTileScript>("frontEnd_tile_poster");
    // The mode comes before Populate here too. Both taps must reach the callback, the one that
    // selects and the one that lets go.
    tile->TileMode = PosterTileMode::MoveUpgrade;
    tile->OnClickCallback = {tile.Get(), [&](Ref<PosterTileScript>) { ++taps; }};
    tile->Populate(*PosterDataManager::Instance().GetData("Poster_oma"));
    Play("tap PosterTile \n expect exists SelectedGroup \n tap PosterTile \n expect gone SelectedGroup");
    EXPECT_EQ(taps, 2);
}

TEST_F(TilesTest, AFightCardsSlotTakesOnlyAHealthyWrestlerWhomItAdmitsAndMovesHim) {
    TestLineupScreen& host = OpenLineup();
    host.lineup = {Get("oma"), nullptr, Get("comet")};
    const auto card = Make<CharacterBladeScript>("frontEnd_characterBlade_hero");
    // The third argument is the slot this card stands for: 1, the empty place between oma and
    // comet.
    card->Populate(nullptr, false, 1, false, {.EraGroupIDs = {"Rarity_2"}});

    EXPECT_FALSE(card->FightCardSetWrestler(Get("comet"), false, true));
    // Diva is admitted, but she is hurt: the call succeeds and yet leaves the lineup alone,
    // because it asks for healing first.
    EXPECT_TRUE(card->FightCardSetWrestler(Get("diva"), false, true));
    EXPECT_THAT(host.lineup, ElementsAre(Get("oma"), nullptr, Get("comet")));
    EXPECT_TRUE(card->FightCardSetWrestler(Get("oma"), false, true));
    // Oma moves from place 0 to place 1. Her old place is emptied, so she never stands in the
    // lineup twice.
    EXPECT_THAT(host.lineup, ElementsAre(nullptr, Get("oma"), Get("comet")));

    card->Populate(nullptr, false, 1, false, {.SuperStarID = "CH_owl"});
    card->OnClickReplace();
    // There is one message for each step that had an effect: diva's healing, oma's move, and the
    // loot for the superstar the slot now demands. Comet's refusal left none.
    EXPECT_THAT(host.heard, ElementsAre("heal CH_diva_2", "changed", "loot Night Owl"));
}

TEST_F(TilesTest, TheHealthWidgetShowsOnlyWhatThePlayerCanDo) {
    const auto widget = Make<HealthInfoGroup>("frontEnd_health_info");
    widget->Populate(Get("oma"));
    Play("expect gone healthBarScript");
    widget->Populate(Get("chef"));
    Play("expect text healthBarScript contains Injured \n expect exists healButton \n expect gone toggleButtonGroup");
    // The flag is set on the wrestler after Populate, so Refresh has to read him anew. In a feud
    // he counts as defeated and cannot be healed.
    Get("chef")->InFactionFeud = true;
    widget->Refresh();
    Play("expect text healthBarScript Defeated \n expect gone healButton");
    // Diva is hurt, so it is the slot mode and not her health that hides the bar.
    widget->PopulateInSlot(Get("diva"), WrestlerSlotMode::DefensiveSS);
    Play("expect gone healthBarScript");
}

TEST_F(TilesTest, TheHealPlateNamesItsPriceAlsoWhileTheBarFills) {
    inventory.ProcessUnlockWrestler(MakeRecord("CH_owl_5"));
    Get("owl")->SetLevel(60);
    // Health is set after the level, so the gap is measured against the HP of level 60. It is two
    // packs wide, which gives the toggle a choice between 1 and 2.
    Get("owl")->SetCurrentHP(Get("owl")->HP() - 2 * MiscParams::HealthPackHealAmount());
    Give("HealthPack", 5);
    const auto widget = Make<HealthInfoGroup>("frontEnd_health_info");
    widget->Populate(Get("owl"));
    // The filling starts before the script runs, and the last line checks that it is still going
    // on. Otherwise the labels might have been read only after it had ended.
    widget->AnimateHealthChange(1);
    Play(R"(expect text descriptionLabel contains 1
            tap toggleButtonGroup
            expect text descriptionLabel contains 2
            expect text costLabel contains "You have 5")");
    EXPECT_TRUE(widget->IsAnimating());
}

TEST_F(TilesTest, TheHealPopupOfAnOuterCardStaysOnTheScreen) {
    const auto card = Make<CharacterBladeScript>("frontEnd_characterBlade_opponent");
    // At x = -250 the card has only 70 units to the screen's left edge at -320, so a popup centred
    // on it and wider than 140 would stick out unless it is moved inwards.
    card->GetTransform().SetLocalPosition({-250, 0, 0});
    card->Populate(Get("diva"), false, 0);
    Play("tap healthRootObject \n wait 0.5");
    EXPECT_GT(card->healthInfoGroup->GetHealButtonRoot()->GetRect().GetWorldRect().min.x, -320);
}

TEST_F(TilesTest, ALootIconSendsItsGemOnceAndIsBusyWhileItPops) {
    using State = HealthBarNotchIcon::State;
    const auto icon = Instantiate("roster/loot-notch", screen)->GetComponentInChildren<HealthBarNotchIcon>();
    icon->Hide();
    // With launchFX the icon stays invisible after Init. Without it, the icon appears at once and
    // is busy with its pop.
    icon->Init(State::Shown, PlayerType::User, {.launchFX = true});
    EXPECT_FALSE(icon->IsVisible());
    icon->Hide();
    icon->Init(State::Shown, PlayerType::User, {});
    EXPECT_TRUE(icon->IsVisible() && icon->IsBusy());
    RunSeconds(1);
    // There is no Hide before this Init: the icon is already shown, so it takes the new owner
    // without popping again.
    icon->Init(State::Shown, PlayerType::Opponent, {});
    EXPECT_FALSE(icon->IsBusy());
    EXPECT_EQ(icon->owner, PlayerType::Opponent);
}

TEST_F(TilesTest, TheFlyoutHasAPageForEachThingToTellAndSnapsToThem) {
    const auto flyout = Make<BattleCharInfoPopupController>("battle_char_info_popup");
    const auto pages = flyout->GetComponentInChildren<BattleCharInfoPopupScroller>();
    // Passive abilities are cleared so that the page counts below depend only on the combatant's
    // buffs and place.
    Get("oma")->moves.PassiveAbilitySet.clear();
    CombatantInfo combatant{.wrestler = Get("oma"), .buffs = std::vector<BuffData>(4)};
    flyout->Populate(combatant);
    EXPECT_EQ(pages->GetPageCount(), 3);
    EXPECT_EQ(pages->GetCurrentPage(), 1);

    // The same flyout is filled again and goes from 3 pages to 2, so Populate must also take pages
    // away.
    combatant.buffs[3].Source = BuffSource::Gear;
    combatant.place = 1;
    flyout->Populate(combatant);
    EXPECT_EQ(pages->GetPageCount(), 2);
    // Dragging and flicking cover the same 150 units. The drag snaps back to page 0 and the flick
    // goes on to page 1, so distance alone does not decide.
    Play("drag Pages by -150 0 \n wait 0.5");
    EXPECT_EQ(pages->GetCurrentPage(), 0);
    Play("flick Pages by -150 0 \n wait 0.5 \n expect reachable BoostRow");
    EXPECT_EQ(pages->GetCurrentPage(), 1);
    Play("tap charNameText \n wait gone CharacterInfo");
}

TEST_F(TilesTest, TheInfoPopupStepsRoundTheLineUpOverItsEmptyPlaces) {
    const auto popup = Make<BattleSuperstarInfoPopupController>("frontEnd_ssinfopopup");
    // Starting at place 0, Next passes the empty place 1 and shows diva at 2. Previous returns to
    // oma, and once more wraps round to comet at 3.
    popup->ShowList({Get("oma"), nullptr, Get("diva"), Get("comet")}, {}, false, 0, false);
    Play(R"(tap Next
            wait text charNameText "Diva Dynamite"
            tap Previous
            tap Previous
            wait text charNameText "Kid Comet"
            tap Close
            wait gone WrestlerInfo)");
}

}  // namespace
