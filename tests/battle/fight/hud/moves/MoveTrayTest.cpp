/*
 * Drives the move tray of a running fight through scripted taps and checks both what is drawn and
 * what the fight's state has become. Start builds the fight with one of each consumable, keeps a
 * pointer to its director, and returns once the prompt is the player's turn and the board is
 * still. Helpers that read the fight or the tray depend on that, so Start comes first, after any
 * login. Whatever spends the turn must be followed by AwaitTurn before marks or counts are read,
 * since the board changes only as the records play out.
 */
#include "battle/fight/hud/moves/MoveTray.h"

#include "battle/board/rules/powers/GemModifiers.h"
#include "battle/board/view/BoardView.h"
#include "battle/fight/hud/FightSample.h"
#include "battle/fight/hud/moves/BattleHudAbilityEffectsController.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "core/language/Language.h"
#include "engine/canvas/Canvas.h"
#include "engine/sound/AudioMixer.h"
#include "inventory/tables/ConsumableData.h"
#include "profile/PlayerLoader.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/OnlineTest.h"
#include "support/ProfileTest.h"

namespace {

constexpr char glitter[] = "Consumable_Multiply";
constexpr char alarmClock[] = "Consumable_Kickout";

/// The real stage and the real server. Doctor Boogie's first move marks three gems, and his second clears a row of the
/// player's choice; Diva Dynamite's second marks gems of his choice.
class MoveTrayTest : WantedDemoTables, public OnlineTest {
protected:
    // English is set before anything is built, because the scripts match words such as Charged,
    // Yes and OK.
    MoveTrayTest() {
        Language::SwitchLanguage(LanguageCode::EN);
        Build(R"({"children": [{"use": "audio/Sound"}, {"use": "ui/services"}]})");
        Build(ProfileTest::managers);
    }

    /// The player's moves in these slots begin charged.
    void Start(std::string_view teams, std::initializer_list<int> chargedSlots = {}) {
        FightSetup setup = FightSample::MakeSetup(teams, 1);
        const ConsumableDataManager& rows = ConsumableDataManager::Instance();
        // The order gives the slot numbers used below: glitter is slot 0, alarmClock slot 1, with
        // one of each for the whole fight.
        setup.consumables = {{rows.GetData(glitter), 1}, {rows.GetData(alarmClock), 1}};
        const Ref<SceneObject> sample = Show(R"({"use": "screens/battle_fight_sample", "inset": 0})");
        fight = &sample->GetComponent<FightSample>()->Start(std::move(setup));
        for (const int slot : chargedSlots) GetMove(slot).FillAbilityMeter(GetMove(slot).MaxFillAmount);
        AwaitTurn();
    }

    // The two frames let a command just given take hold; otherwise the prompt could still read
    // Turn from before it and the wait would end at once. A timeout leaves only this helper, as
    // ASSERT_TRUE returns from the function it stands in.
    void AwaitTurn() {
        RunFrames(2);
        ASSERT_TRUE(
            RunUntil([this] { return fight->GetPrompt() == FightPrompt::Turn && Tray().view->IsSettled(); }, 60));
    }

    void LogInWith(std::string_view gifts) {
        LogIn();
        Finish(loader.Run());
        Play(fmt::format("{} \n frames 2", gifts));
    }

    static MoveTray& Tray() { return *MoveTray::Instance(); }
    // Slots belong to whoever is in the ring for the player, so after a tag the same number means
    // another wrestler's move.
    AbilityState& GetMove(int slot) { return *fight->GetFight().GetActive(PlayerType::User).GetAbilityState(slot); }
    PZGameBoard& Board() { return fight->GetGame().GetBoard(); }
    int CountMarks() { return Board().GetModifiedGems(GemModifier::Multiplier).GetCount(); }
    // What the fight still allows, which is separate from what the profile owns.
    int GetLeft(int slot) const { return fight->GetState().teams.Get(PlayerType::User).Consumables[slot].count; }

    /// The lowest gem that is in a group, or that is in none. No card reaches down to it.
    CellIndex FindGem(bool isInGroup) {
        // Joins the cells of every possible move; the gems in no group are the inside cells
        // without these.
        CellSet grouped;
        for (const PossibleMove& move : fight->GetGame().GetPossibleMoves()) grouped |= move.cells;
        return (isInGroup ? grouped : Board().GetInsideCells() - grouped).GetLast();
    }

    // Turns a board cell into the "x y" screen point that the tap and hold commands take.
    static std::string GetPlace(CellIndex cell) {
        const BoardView& view = *Tray().view;
        const Vec3 world(view.GetWorldPoint(BoardGeometry::GetPlace(cell)), 0);
        const Vec2 point = Canvas::Of(view.GetObject())->WorldToScreen(world);
        return fmt::format("{} {}", point.x, point.y);
    }

    PlayerLoader loader;
    FightDirector* fight = nullptr;
};

TEST_F(MoveTrayTest, AFirstTapExplainsAMoveAndASecondUsesItOnlyIfItIsCharged) {
    Start("boogie/oma", {0});
    Play(R"(tap Strap/Move[1]
            expect text flyout/tabText contains Charged
            tap Strap/Move[1]
            expect gone flyout/Use
            tap Strap/Move[0]
            expect exists flyout/Use)");
    // Opening the cards must not have cost the turn.
    EXPECT_EQ(fight->GetPrompt(), FightPrompt::Turn);
    Play("tap Strap/Move[0] \n expect gone flyout \n wait exists Stamp");
    // The stamps are still on show here, and the marks may reach the gems only after them.
    EXPECT_EQ(CountMarks(), 0);
    AwaitTurn();
    EXPECT_EQ(CountMarks(), 3);
    Play("expect gone Stamp \n expect gone Strap/Move[0]/AbilityReadyGroup");
}

TEST_F(MoveTrayTest, ATapBesideTheCardClosesItAndPlaysNoGems) {
    Start("boogie/oma");
    const CellIndex cell = FindGem(true);
    // The gem is in a playable group, so a tap that leaked through to the board would clear it and
    // leave a block with another serial in its cell.
    const BlockSerial gem = Board().GetBlock(cell)->GetSerial();
    Play(fmt::format("tap Strap/Move[0] \n wait 0.3 \n tap {} \n expect gone flyout \n wait 0.3", GetPlace(cell)));
    EXPECT_EQ(Board().GetBlock(cell)->GetSerial(), gem);
}

TEST_F(MoveTrayTest, APlateLightsUpOnlyWhenItsFillHasArrivedAndAPassiveMovesNone) {
    Start("boogie,oma/diva");
    const PlayerState& boogie = fight->GetActive(PlayerType::User);
    const Ref<AbilityFillTileScript> plate = Tray().GetTiles()[0];
    const int size = GetMove(0).MaxFillAmount;
    // A copy equals the real move in everything but its address, so the first record differs from
    // the second only in the move it points to, and no plate may answer it.
    AbilityState passive = GetMove(0);
    Tray().ShowMeters({{{.owner = &boogie, .move = &passive, .after = size, .size = size}}});
    RunSeconds(1);
    EXPECT_FALSE(plate->CanBeUsed());
    Tray().ShowMeters({{{.owner = &boogie, .move = &GetMove(0), .after = size, .size = size}}});
    // Two frames are too few for the fill to arrive, so the plate must still be dark; it then has
    // a second to light up.
    RunFrames(2);
    EXPECT_FALSE(plate->CanBeUsed());
    Play("wait exists Strap/Move[0]/AbilityReadyGroup within 1");
}

TEST_F(MoveTrayTest, TheStrapFollowsTheTurnAndTheTagAndLocksAPinnedWrestlersAttacks) {
    Start("boogie,oma/diva", {0});
    fight->Tag(1);
    AwaitTurn();
    EXPECT_EQ(Tray().GetShownPlayer(), &fight->GetActive(PlayerType::User));
    // Playing a group hands the turn to the opponent, whose wrestler the strap should then show.
    fight->Tap(FindGem(true));
    ASSERT_TRUE(RunUntil([] { return Tray().GetShownPlayer()->Type == PlayerType::Opponent; }, 30));
    Play("expect exists Case/portrait");
    AwaitTurn();
    Play("expect exists Case/badge \n expect gone Strap/padlock");
    // Only the tray is told of a pin; the fight itself goes on unpinned.
    Tray().ShowTurn({.kind = TurnRecord::Kind::Pinned});
    Play("expect exists Strap/Move[0]/padlock");
}

TEST_F(MoveTrayTest, AimingCountsThePicksAndAsksBeforeTooFewAreConfirmed) {
    Start("diva/oma", {1});
    // The board is wiped of marks so that the comparison at the end sees only what the aimed move
    // lays.
    for (const CellIndex cell : Board().GetInsideCells()) Board().GetBlock(cell)->SetGemModifier(GemModifier::None);
    // A1 and B1 make Pick[0] and Pick[1], while H7 must add none. Back closes the question but
    // keeps the pick at C3, so the second Confirm asks again and Yes goes through.
    Play(R"(tap Strap/Move[1]
            tap flyout/Use
            wait exists abilityHelpRoot
            wait 0.3
            tap-cell A1 now
            tap-cell B1 now
            tap-cell H7 now
            expect exists Pick[1]
            expect gone Pick[2]
            tap Clear
            expect gone Pick
            tap-cell C3 now
            tap Confirm
            wait exists "text:You could pick more. Go on anyway?"
            wait 0.5
            key Back
            wait 0.5
            expect exists Pick
            tap Confirm
            tap "text:Yes"
            wait gone abilityHelpRoot)");
    AwaitTurn();
    // C3 is column 2, row 2 counted from zero. The sets must be equal, so a mark left over from
    // the cleared picks would fail.
    EXPECT_EQ(Board().GetModifiedGems(GemModifier::Countdown), CellSet::Of(CellAt(2, 2)));
    Play("expect gone Pick \n expect gone backgroundBlocker");
}

TEST_F(MoveTrayTest, GivingUpWhileAimingTakesTheHelpAndItsQuestionAway) {
    Start("boogie/oma", {1});
    // Confirming with no row picked raises the question, so the fight is given up with both the
    // help and the question open.
    Play("tap Strap/Move[1] \n tap flyout/Use \n wait exists abilityHelpRoot \n tap Confirm \n wait exists text:Yes");
    fight->GiveUp();
    Play("wait gone abilityHelpRoot \n wait gone text:Yes \n expect gone backgroundBlocker");
}

TEST_F(MoveTrayTest, ATouchedMarkExplainsItselfButAHiddenTrapDoesNot) {
    Start("boogie/oma");
    // A gem in no group can be tapped without playing a move.
    const CellIndex cell = FindGem(false);
    const std::string place = GetPlace(cell);
    GemMark{.ownerPlayerIndex = 1, .modifier = GemModifier::Trap}.PutOn(*Board().GetBlock(cell));
    // A tap must give nothing away. Holding opens the card as for any gem, but without the owner
    // or the mark.
    Play(fmt::format("tap {0} \n expect gone GemInfo \n hold {0} 0.7 \n expect exists GemInfo", place));
    Play("expect gone GemInfo/ownerText \n expect gone GemInfo/mark \n tap GemInfo/Close");

    GemMark{.ownerPlayerIndex = 1, .modifier = GemModifier::Blast}.PutOn(*Board().GetBlock(cell));
    Play(fmt::format("tap {} \n expect text gemInfoTitle Blast \n expect text ownerText \"Their mark\"", place));
    // The music is muffled while the card is open, and closing it must open the filter fully
    // again.
    EXPECT_LT(AudioMixer::Get().GetCutoff(MixerGroup::Music), AudioMixer::openCutoff);
    Play(fmt::format("tap {} \n expect gone GemInfo", GetPlace(FindGem(true))));
    EXPECT_EQ(AudioMixer::Get().GetCutoff(MixerGroup::Music), AudioMixer::openCutoff);
}

TEST_F(MoveTrayTest, EverybodysMovesCanBeLookedAtButOnlyThoseOfTheWrestlerInTheRingUsed) {
    Start("boogie,oma/diva", {0});
    for (PlayerState* player : fight->GetFight().state.teams.AllPlayers) {
        // Everybody's first move is filled, so a missing Use button comes from not being in the
        // ring and not from an empty meter.
        player->AbilitySet[0]->FillAbilityMeter(99);
        const WrestlerItem& wrestler = *player->Wrestler;
        // The skin name is built from the group ID without its first three characters: "ab_Xyz"
        // would give "Look_Xyz_Gala". An ID shorter than three makes substr throw.
        const_cast<WrestlerItem&>(wrestler).EquipSkin("Look_" + wrestler.Form->SSGroupID.substr(3) + "_Gala");
    }
    // Combatants list the player's team first: 0 is in the ring, 1 waits for a tag and 2 is the
    // opponent.
    Play(R"(tap Strap/Move[1]
            tap AllMoves
            tap Combatant[2]
            expect text battle_ability_popup/charNameText "Diva Dynamite"
            expect gone battle_ability_popup/Use
            tap Combatant[1]
            expect gone battle_ability_popup/Use
            tap Combatant[0]
            tap battle_ability_popup/Use
            wait gone battle_ability_popup)");
    AwaitTurn();
    EXPECT_EQ(CountMarks(), 3);
}

TEST_F(MoveTrayTest, AConsumableIsPaidForOnceAndOnlyWhenItIsPlayed) {
    // The profile gets two of glitter though the fight allows one, which lets the two counts be
    // told apart later.
    LogInWith(fmt::format("server give {} 2 \n server give {} 1", glitter, alarmClock));
    Start("boogie/oma");
    Play(R"(tap Case
            tap Slot[1]
            tap CannotUse
            tap text:OK
            tap Slot[0]
            server refuse -3
            tap Use
            tap text:OK)");
    // Neither the unusable item nor the use refused by the server may cost anything, so both slots
    // still hold one.
    EXPECT_EQ(GetLeft(0) + GetLeft(1), 2);

    // The answer takes a second, and in that time a second click must not pay again and the screen
    // must not close.
    Play(R"(server delay 1
            call battle_consumable_use OnClickUse
            call battle_consumable_use OnClickUse
            call battle_consumable_use CloseScreen
            wait 0.5
            expect exists battle_consumable_use
            wait gone battle_consumable_use)");
    AwaitTurn();
    EXPECT_EQ(CountMarks(), 5);
    Play("expect text Case/count 1");
    // One of two is left, so the double click was paid for once.
    EXPECT_EQ(GRResourceData::Current().GetCurrencyAmount(glitter), 1);
    EXPECT_EQ(GRResourceData::Current().GetCurrencyAmount(alarmClock), 1);
    // The fight's own count for slot 0 has run out, although the profile still owns one.
    Play("tap Case \n tap Slot[0] \n tap CannotUse \n wait exists \"text:No more Glitter Cannon\"");
}

TEST_F(MoveTrayTest, StampsAnswerWhateverBecomesOfThemAndGiveNoTrapAway) {
    Start("boogie/oma");
    BattleHudAbilityEffectsController& effects = *FindFirst<BattleHudAbilityEffectsController>();
    MoveStamps stamps{.owner = &fight->GetActive(PlayerType::Opponent),
                      .cells = GetRowCells(1) & Board().GetInsideCells()};
    int answers = 0;
    // Only Done is counted, so a call answered in another way would leave the total short.
    const auto count = [&](Outcome outcome) { answers += outcome == Outcome::Done; };

    effects.ShowStamps(stamps, Completion(count));
    Play("wait exists Stamp");
    // Destroying the stamps in mid-show must not lose the answer, or whoever waits for it would
    // wait for good.
    effects.GetObject().FindByName("stampLayer")->DestroyChildren();
    EXPECT_TRUE(RunUntil([&] { return answers == 1; }, 2));

    effects.ShowStamps(stamps, Completion(count));
    stamps.modifier = GemModifier::Trap;
    effects.ShowStamps(stamps, Completion(count));
    // Two answers must be in as soon as the third call returns; the last may take up to 120
    // frames.
    EXPECT_EQ(answers, 2);
    // Stepping one frame at a time catches a stamp that shows for a single frame and would betray
    // the trap.
    for (int frame = 0; answers < 3 && frame < 120; ++frame) Play("frames 1 \n expect gone Stamp");
    EXPECT_EQ(answers, 3);
}

}  // namespace
