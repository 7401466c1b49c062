/*
 * Runs whole fights with their stage and checks that the show never changes the outcome and that
 * the HUD agrees with the rules whenever the player is asked. Begin creates the stage and a
 * FightDirector, connects them, and starts a routine that updates the director each frame. Tests
 * act on the director or tap the screen, then use RunToPrompt or RunToEnd to hurry on with long
 * frames and skips. The rules run ahead of what is shown, so a test about timing runs ordinary
 * frames instead and compares the two.
 */
#include "battle/fight/hud/FightShow.h"

#include <set>

#include "battle/board/rules/flow/PZGame.h"
#include "battle/fight/hud/BattleHudController.h"
#include "battle/fight/hud/FightSample.h"
#include "battle/fight/hud/messages/BattleMessagesController.h"
#include "battle/fight/hud/messages/StatusDisplayController.h"
#include "battle/fight/hud/moves/MoveTray.h"
#include "battle/fight/hud/sides/HealthCountdownView.h"
#include "battle/fight/hud/sides/ShownCombatant.h"
#include "battle/fight/rules/Fight.h"
#include "battle/fight/rules/FightDirector.h"
#include "core/language/Language.h"
#include "engine/app/Frame.h"
#include "engine/graphics/Display.h"
#include "engine/input/HitTest.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "profile/SamplePlayer.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/DemoTables.h"
#include "support/LogCapture.h"
#include "support/PlayTest.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/preview/ScreenFaults.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

/// All that two fights would differ in if one of them had gone another way.
std::string Summarise(FightDirector& fight) {
    // The end and the wave come first, then health, turns and damage of each wrestler, then the
    // gem of each cell with -1 for an empty one. Any change in the order of random draws is likely
    // to show in the gems.
    std::string summary =
        fmt::format("{} in wave {};", GetEnumName(fight.GetState().gameEndType), fight.GetWave().wave);
    for (const PlayerState* player : fight.GetState().teams.AllPlayers)
        summary += fmt::format(" {}/{}/{}", player->HP, player->TurnCount, player->totalDamageDealt);
    for (const CellIndex cell : fight.GetGame().GetBoard().GetInsideCells()) {
        const PZGameBlock* gem = fight.GetGame().GetBoard().GetBlock(cell);
        summary += fmt::format(" {}", gem ? GetGemSlot(gem->GetGemType()) : -1);
    }
    return summary;
}

class FightShowTest : public PlayTest {
protected:
    // The demo tables are loaded once and shared by the whole suite.
    static void SetUpTestSuite() { tables.emplace(); }
    static void TearDownTestSuite() { tables.reset(); }

    FightShowTest() {
        Language::ReloadLanguage();
        Build(R"({"use": "ui/services"})");
        MakeSamplePlayer();
    }

    static FightSetup MakeComputersSetup(std::string_view teams, uint64_t seed) {
        FightSetup setup = FightSample::MakeSetup(teams, seed);
        // With a computer on both sides the fight needs no input and can run to its end.
        setup.controlTypes = {PlayerControlType::CPU, PlayerControlType::CPU};
        return setup;
    }

    /// Keeps the director going, as the fight's controller does.
    static Routine Direct(std::shared_ptr<FightDirector> director) {
        for (;;) {
            director->Update();
            co_await NextFrame();
        }
    }

    void Begin(FightSetup setup, std::string_view stageFields = "",
               FightShow::Options options = {.entrance = FightShow::Options::Entrance::None}) {
        // A test may begin several fights. The old stage goes first, and with it the routine that
        // updates the old director.
        if (show) Destroy(show->GetObject());
        // The extra fields are pasted in behind the template's name, so they must start with a
        // comma.
        show = Show(fmt::format(R"({{"use": "battle/fight-stage" {}}})", stageFields))->GetComponent<FightShow>();
        fight = std::make_shared<FightDirector>(std::move(setup));
        // The show is connected before the director gets its first update, so it misses nothing of
        // the opening.
        show->Begin(fight, std::move(options));
        show->StartRoutine(Direct(fight));
    }

    /// Long frames make a whole fight quick.
    bool RunTo(const std::function<bool()>& condition, bool skips = true) {
        // The limit stands for 2000 seconds of play. A fight that hangs makes the function return
        // false instead of blocking the suite.
        for (int frame = 0; frame < 20'000 && !condition(); ++frame) {
            RunFrame(0.1);
            if (skips) show->Skip();
        }
        return condition();
    }
    bool RunToEnd(bool skips = true) {
        return RunTo([&] { return fight->IsOver(); }, skips);
    }
    bool RunToPrompt(FightPrompt prompt = FightPrompt::Turn) {
        // Lets an answer that was just given take effect. Without these frames the old prompt
        // could still be there and end the wait at once. The two frames after the wait let the HUD
        // catch up.
        RunFrames(2);
        const bool isReached = RunTo([&] { return fight->GetPrompt() == prompt; });
        RunFrames(2);
        return isReached;
    }

    PlayerState& GetActive(PlayerType side) { return fight->GetFight().GetActive(side); }
    void Charge(PlayerType side, int slot) {
        AbilityState& move = *GetActive(side).GetAbilityState(slot);
        fight->GetFight().meters.FillAbilityMeter(GetActive(side), move, move.MaxFillAmount);
    }
    // The first possible move will do. A board without moves throws here, and a refusal ends only
    // this helper, not the test that called it.
    void TapAGroup() { ASSERT_EQ(fight->Tap(fight->GetGame().GetPossibleMoves().at(0).from), FightRefusal::None); }

    void ExpectHudAgreesWithRules() {
        for (const PlayerState* player : fight->GetState().teams.AllPlayers) {
            const ShownCombatant* shown = BattleHudController::Instance()->Find(*player);
            ASSERT_TRUE(shown);
            // Health in the rules may fall below zero, while the HUD stops at zero.
            EXPECT_EQ(shown->hp, std::max(player->HP, 0));
            EXPECT_EQ(shown->isEliminated, player->Eliminated());
            // The status lines of a wrestler who is out are not compared.
            if (!player->Eliminated()) {
                EXPECT_EQ(shown->effects, player->statusEffects.GetLines());
            }
        }
        // Compares addresses, so the HUD must follow the very wrestler who is active on each side
        // and not merely one with equal values.
        for (const PlayerType side : {PlayerType::User, PlayerType::Opponent})
            EXPECT_EQ(BattleHudController::Instance()->FindActive(side)->player, &GetActive(side));
    }

    static inline std::optional<DemoTables> tables;
    Ref<FightShow> show;
    std::shared_ptr<FightDirector> fight;
};

TEST_F(FightShowTest, TheSameSeedGivesTheSameFightWithAndWithoutIt) {
    struct Case {
        const char* teams;
        uint64_t seed;
        bool skips;
    };
    // The first fight is watched in full and the other two are skipped through. Both ways must
    // match a fight that was played without a stage.
    const Case cases[] = {{"oma:145/lobster:145", 1, false},
                          {"comet,diva,yeti/robot,owl,chef", 2, true},
                          {"boogie:245,gardener:345,phantom/mothwing/chef:345/yeti:145,diva", 3, true}};
    for (const auto& [teams, seed, skips] : cases) {
        SCOPED_TRACE(teams);
        const LogCapture log;
        Begin(MakeComputersSetup(teams, seed));
        ASSERT_TRUE(RunToEnd(skips));
        EXPECT_EQ(Summarise(*fight), Summarise(*PlayByComputer(MakeComputersSetup(teams, seed))));
        ExpectHudAgreesWithRules();
        EXPECT_THAT(log.errors, testing::IsEmpty());
        // A sequence that overruns is cut off with a warning. The fight would still end correctly,
        // so only the log gives it away.
        EXPECT_THAT(log.warnings, testing::Not(Contains(HasSubstr("cut"))));
    }
}

/// Notes which move is shown whenever a fight asks for lessons.
struct FakeTutorial : Component, ITutorial {
    std::vector<std::string> moves;
    // With no move on show the name of the place is noted instead. The result is false, so no
    // lesson holds the fight up.
    bool CheckTrigger(std::string_view location) override {
        const MoveRecord* move = FightShow::Instance()->GetShownMove();
        moves.push_back(move ? move->move->Item.Form->ID : std::string(location));
        return false;
    }
};

TEST_F(FightShowTest, LessonsAreLookedForWithEachMoveAndEachTurn) {
    // Must exist before the fight begins, since the passive at the opening already asks for
    // lessons.
    const Ref<FakeTutorial> tutorial = Build("{}")->AddComponent<FakeTutorial>();
    Begin(FightSample::MakeSetup("comet/lobster", 1));
    ASSERT_TRUE(RunToPrompt());
    // The passive asks while it is shown, and the first turn asks under the name of the place
    // because no move is shown then.
    EXPECT_THAT(tutorial->moves, ElementsAre("Passive_comet", "fight"));
    Charge(PlayerType::User, 0);
    const std::string move = GetActive(PlayerType::User).GetAbilityState(0)->Item.Form->ID;
    tutorial->moves.clear();
    ASSERT_EQ(fight->UseMove(0), FightRefusal::None);
    ASSERT_TRUE(RunTo([&] { return !tutorial->moves.empty(); }));
    EXPECT_EQ(tutorial->moves.front(), move);
    RunToPrompt();
    EXPECT_EQ(show->GetShownMove(), nullptr);
}

TEST_F(FightShowTest, WheneverThePlayerIsAskedTheHudShowsWhatTheRulesHave) {
    Begin(FightSample::MakeSetup("chef:234,phantom,boogie/lobster:124,gardener:234", 5));
    for (int turn = 0; turn < 12 && RunToPrompt(); ++turn) {
        ExpectHudAgreesWithRules();
        // Slots 0, 1 and 2 are charged in rotation, so that the opponent has different moves to
        // answer with.
        if (!GetActive(PlayerType::Opponent).Eliminated()) Charge(PlayerType::Opponent, turn % 3);
        TapAGroup();
        // The prompt of this turn has to be gone before the next wait, which would otherwise end
        // at once.
        RunFrames(2);
        if (!RunTo([&] { return fight->GetPrompt() != FightPrompt::None || fight->IsOver(); })) FAIL();
        // The fight is over or something else is asked, such as a revival, and the loop has no
        // more turns to play.
        if (fight->GetPrompt() != FightPrompt::Turn) break;
    }
}

TEST_F(FightShowTest, AMoveThatWaitsForAHoldDoesNotHideHowWeakItsOwnerIs) {
    // No stage is needed: the shown condition is worked out from a combatant alone.
    FightDirector director(FightSample::MakeSetup("comet:4/diva", 1));
    PlayerState& comet = director.GetFight().GetActive(PlayerType::User);
    AbilityState& guard = *comet.GetAbilityState(0);
    guard.FillAbilityMeter(guard.MaxFillAmount);
    ShownCombatant shown(comet);
    // Only the shown health is lowered. With the move fully charged as well, the low health must
    // win.
    shown.hp = 1;
    EXPECT_EQ(shown.GetCondition(), CharacterState::Critical);
}

TEST_F(FightShowTest, TheFightEndsAndIsUncoveredWhateverPartIsMissing) {
    // The fight without a stage is the measure for all cases below, which use the same teams and
    // seed.
    const std::string expected = Summarise(*PlayByComputer(MakeComputersSetup("oma:145,chef/lobster:145/owl", 4)));
    Templates::AddGenerator("BattleBG/Bare/Bare",
                            [] { return JsonDocument::Parse(R"({"class": "OSPBattleBGModel"})"); });
    // A case either names a template that does not exist or gives a part of the stage to destroy
    // after the start.
    const std::pair<const char*, const char*> cases[] = {
        {R"(, "hudTemplate": "gone")", nullptr},
        {R"(, "messagesTemplate": "gone")", nullptr},
        {R"(, "hudTemplate": {"use": "battle/hud/panel", "statuses.statusEffectTemplate": "gone"})", nullptr},
        {"", "Ring"},
        {"", "MoveTray"},
        {"", "BoardEffects"},
        {"", "VFXManager"}};
    for (const auto& [fields, lostPart] : cases) {
        SCOPED_TRACE(lostPart ? lostPart : fields);
        const LogCapture log;
        int uncovered = 0;
        const Callback<Completion> uncover(screen.Get(), [&](Completion done) {
            ++uncovered;
            // The show has to be told that the uncovering is finished. The count of exactly one
            // also rules out a second call.
            done.Done();
        });
        Begin(MakeComputersSetup("oma:145,chef/lobster:145/owl", 4), fields, {.arena = "Bare", .uncover = uncover});
        if (lostPart) Destroy(show->GetObject().FindByPath(lostPart));
        ASSERT_TRUE(RunToEnd());
        EXPECT_EQ(Summarise(*fight), expected);
        EXPECT_EQ(uncovered, 1);
    }
}

TEST_F(FightShowTest, ASequenceThatNeverEndsIsCutOffAtItsDeadline) {
    Begin(FightSample::MakeSetup("comet,oma/diva", 1));
    ASSERT_TRUE(RunToPrompt());
    // The tag below starts this sequence, which now has no end of its own.
    FindFirst<BattleMessagesController>()->SpecialPlayerSwitch.seconds = INFINITY;
    const LogCapture log;
    ASSERT_EQ(fight->Tag(1), FightRefusal::None);
    // Plain frames, because RunTo would skip the sequence. The turn may not come within 11 seconds
    // but must come in the 2 after that, which puts the deadline between 11 and 13.
    RunSeconds(11);
    EXPECT_EQ(fight->GetPrompt(), FightPrompt::None);
    EXPECT_TRUE(RunUntil([&] { return fight->GetPrompt() == FightPrompt::Turn; }, 2));
    EXPECT_THAT(log.warnings, Contains(HasSubstr("cut off")));
}

TEST_F(FightShowTest, ABarWaitsForTheBlowAndATapSkipsToIt) {
    Begin(FightSample::MakeSetup("comet:125/diva", 1));
    ASSERT_TRUE(RunToPrompt());
    Charge(PlayerType::User, 2);
    const PlayerState& target = GetActive(PlayerType::Opponent);
    const ShownCombatant& shown = *BattleHudController::Instance()->Find(target);
    ASSERT_EQ(fight->UseMove(2), FightRefusal::None);
    // From here on the rules have the damage while the bar does not show it yet.
    ASSERT_TRUE(RunUntil([&] { return target.HP < target.MaxHP; }));

    Play("tap 320 300");  // This one is too early to be meant.
    RunSeconds(0.8);
    EXPECT_EQ(shown.hp, target.MaxHP);
    Play("tap 320 300 \n frames 3");
    EXPECT_LT(shown.hp, target.MaxHP);
}

TEST_F(FightShowTest, OneTapSkipsTheOpponentsTurnAndASecondDoesNotSpendThePlayers) {
    Begin(FightSample::MakeSetup("comet:125/diva", 1));
    ASSERT_TRUE(RunToPrompt());
    // Gives the opponent a move to show, so that there is something to skip.
    Charge(PlayerType::Opponent, 0);
    TapAGroup();
    ASSERT_TRUE(RunUntil([&] { return fight->GetCurrentSide() == PlayerType::Opponent; }));
    RunSeconds(0.5);
    const double start = World::GetClock().GetTime();
    Play("tap 320 300");
    ASSERT_TRUE(RunUntil([&] { return fight->GetPrompt() == FightPrompt::Turn; }));
    EXPECT_LT(World::GetClock().GetTime() - start, 3);

    const std::string group = PZGameGridCell::GetGridCellString(fight->GetGame().GetPossibleMoves().at(0).from);
    // The first tap comes right after the turn has opened and could still be meant for the show,
    // so it must not spend the move. The same tap half a second later does.
    for (const bool isTooSoon : {true, false}) {
        Play(fmt::format("tap-cell {} now \n frames 2", group));
        EXPECT_EQ(fight->GetPrompt() == FightPrompt::Turn, isTooSoon);
        RunSeconds(0.5);
    }
}

TEST_F(FightShowTest, GivingUpInTheMiddleOfAShowEndsTheFight) {
    Begin(FightSample::MakeSetup("comet:125/diva", 1));
    ASSERT_TRUE(RunToPrompt());
    std::vector<PlayerType> winners;
    show->decided.Connect(show.Get(), [&](const EndRecord& end) { winners.push_back(end.winner); });
    Charge(PlayerType::User, 2);
    fight->UseMove(2);
    // Long enough to be inside the move's show and not at its end.
    RunSeconds(1.5);
    fight->GiveUp();
    Play("wait text Headline contains Defeated \n expect gone Pause \n wait gone MoveBanner/body");
    EXPECT_TRUE(RunUntil([&] { return fight->IsOver(); }));
    // One entry only: the end must be reported once, although the move was still being shown.
    EXPECT_THAT(winners, ElementsAre(PlayerType::Opponent));
}

TEST_F(FightShowTest, PlatesTagCallOutAndExplain) {
    Begin(FightSample::MakeSetup("comet,oma,chef/diva,owl", 1));
    ASSERT_TRUE(RunToPrompt());
    // A tap on a partner tags him in. The next tap on a partner is refused with a reason, while a
    // tap on a rival's partner calls him out.
    Play(R"(expect text TurnLine contains "tap a group"
            tap Users/portraits[1]
            wait text Users/HeroName "Oma Avalanche")");
    ASSERT_TRUE(RunToPrompt());
    Play(R"(tap Users/portraits[1]
            wait text Balloon contains "until you can tag again"
            tap Opponents/portraits[1]
            wait text Opponents/HeroName "Night Owl")");
    ASSERT_TRUE(RunToPrompt());
    EXPECT_EQ(GetActive(PlayerType::User).teamIndex, 1);

    // While the paper is open, a tap on a partner shows him and calls nobody out.
    GetActive(PlayerType::Opponent).statusEffects.AddHealthEffect(-50, 3);
    BattleHudController::Instance()->ShowStatus(
        {&GetActive(PlayerType::Opponent), GetActive(PlayerType::Opponent).statusEffects.GetLines()});
    // The first portrait belongs to whoever is in the ring, so after the call-out it is Night Owl
    // and the second is Diva Dynamite. She has no effects, and the section for them must
    // disappear.
    Play(R"(hold Opponents/portraits[0] 0.7
            wait text CharacterInfo/charName "Night Owl"
            wait text CharacterInfo/val_StatusEffectDesc contains "Turns left: 3"
            tap Opponents/portraits[1]
            wait text CharacterInfo/charName "Diva Dynamite"
            expect gone CharacterInfo/Effects
            tap CharacterInfo/More
            wait text charNameText "Diva Dynamite"
            wait 0.5
            key Back
            wait gone charNameText)");
    // Still Night Owl, so reading about the partner has not called her out.
    EXPECT_EQ(GetActive(PlayerType::Opponent).teamIndex, 1);
}

TEST_F(FightShowTest, APinnedPlayerIsToldWhatToDoAndSeesTheCountUpToHisRevival) {
    Begin(FightSample::MakeSetup("comet/diva", 1));
    ASSERT_TRUE(RunToPrompt());
    int offers = 0;
    show->revivalOffered.Connect(show.Get(), [&] { ++offers; });
    PlayerState& player = GetActive(PlayerType::User);
    fight->GetFight().holds.ForcePin(player);
    TapAGroup();
    ASSERT_TRUE(RunToPrompt());
    ASSERT_TRUE(player.pinned);
    // Far more gems than a few taps can burst, so he cannot get free during the count.
    player.hold.pinnedGemCount = 1'000'000;
    Play("expect text TurnLine contains \"kick out\" \n expect gone pinMeter \n expect gone countLights");
    show->ShowStamps({.owner = &player, .target = StampTarget::PinCount, .amount = 35}, {});
    Play("wait text pinnedDamageModifier contains 35");

    // Each further move adds one to the count. The first lights one lamp, and the third ends in
    // the offer of a revival.
    TapAGroup();
    ASSERT_TRUE(RunToPrompt());
    Play("expect exists countLights[0] \n expect gone countLights[1]");
    TapAGroup();
    ASSERT_TRUE(RunToPrompt());
    TapAGroup();
    ASSERT_TRUE(RunToPrompt(FightPrompt::Revival));
    EXPECT_EQ(offers, 1);
    Play("wait text Users/number KO \n expect gone pinParts");

    // The same wrestler goes on. The signs of the pin and of his elimination must be taken back,
    // and the HUD must agree with the rules again.
    fight->Revive();
    ASSERT_TRUE(RunToPrompt());
    ExpectHudAgreesWithRules();
    Play("expect exists pinMeter \n expect gone Users/eliminatedMark");
}

TEST_F(FightShowTest, AReadyMoveIsPointedOutUntilThePlayerHasUsedOne) {
    Begin(FightSample::MakeSetup("comet:125/oma:12", 1));
    // In the first round no move has been used yet, so the line mentions it. The use at the end of
    // that round makes the second one silent.
    for (const bool isPointedOut : {true, false}) {
        ASSERT_TRUE(RunToPrompt());
        Charge(PlayerType::User, 0);
        TapAGroup();
        ASSERT_TRUE(RunToPrompt());
        const std::string line = show->GetObject().FindByName("TurnLine")->GetComponentInChildren<Label>()->GetText();
        EXPECT_EQ(line.find("a move is ready") != std::string::npos, isPointedOut) << line;
        ASSERT_EQ(fight->UseMove(0), FightRefusal::None);
    }
}

TEST_F(FightShowTest, ATapOnTheOwnWrestlerInTheRingUsesHisFirstMoveAndAHoldExplainsHim) {
    Begin(FightSample::MakeSetup("comet/oma", 1));
    ASSERT_TRUE(RunToPrompt());
    const AbilityState& move = *GetActive(PlayerType::User).GetAbilityState(0);
    Charge(PlayerType::User, 0);
    // The charged move is the probe here: it stays usable as long as no tap has used it.
    Play("tap Users/HeroPortrait \n frames 3");
    EXPECT_TRUE(move.CanBeUsed()) << "The finger may have come down before the turn";
    Play("hold Users/HeroPortrait 0.8 \n expect exists charPortraite");
    // While the page about the wrestler is open, a tap on him must neither use the move nor close
    // the page.
    BattleHudController::Instance()->ShowSSInfo(GetActive(PlayerType::User));
    Play("tap Users/HeroPortrait \n frames 3 \n expect exists charPortraite");
    EXPECT_TRUE(move.CanBeUsed()) << "The player is reading about his moves";
    BattleHudController::Instance()->ClosePopups();
    Play("tap Users/HeroPortrait \n tap Users/HeroPortrait \n frames 3 \n expect gone charPortraite");
    EXPECT_FALSE(move.CanBeUsed());
}

TEST_F(FightShowTest, TheNoticeOfABoostNamesItsGemsInTheirColour) {
    Begin(FightSample::MakeSetup("comet/oma", 1));
    ASSERT_TRUE(RunToPrompt());
    std::set<std::string> colors;
    for (const GemType color : {GemType::Red, GemType::Green}) {
        const auto notices = FindFirst<StatusDisplayController>();
        notices->ShowNewStatus(PlayerType::User, "Comet", {StatusEffectType::GemDamageReduce, 2, 25, color});
        const std::string text = notices->GetComponentInChildren<Label>()->GetText();
        // Seven characters open the tag and seven more hold its value. A notice without the tag
        // throws here, and two equal colours leave the set with one entry.
        colors.insert(text.substr(text.find("<color="), 14));
    }
    EXPECT_EQ(colors.size(), 2u);
}

TEST_F(FightShowTest, APassiveCoversTheBoardOnlyTheFirstTime) {
    Begin(FightSample::MakeSetup("comet/oma", 1));
    ASSERT_TRUE(RunToPrompt());
    const PlayerState& oma = GetActive(PlayerType::Opponent);
    // Made by hand, so that the same passive can be shown twice without playing a fight up to it.
    const MoveRecord passive{
        .owner = &oma, .move = &oma.PassiveAbilitySet.at(0), .kind = MoveKind::Passive, .target = {&oma}};
    show->ShowMove(passive, {});
    Play("wait text MoveBanner contains \"Oma Avalanche's passive\" \n wait gone MoveBanner/body");
    // The second showing leaves the board free and only names the passive in the notice.
    show->ShowMove(passive, {});
    Play("frames 5 \n expect gone MoveBanner/body \n expect text Notice contains " +
         fmt::format("\"{}\"", passive.move->Item.Form->Name));
}

TEST_F(FightShowTest, ANumberKeepsToItsSideUnlessAHeadIsInTheWay) {
    Begin(FightSample::MakeSetup("comet/oma", 1));
    ASSERT_TRUE(RunToPrompt());
    const auto spawn = [](PlayerType side, std::vector<Vec2> heads) {
        return FindFirst<BattleMessagesController>()->SpawnDamageLabel(side, DamageIndicator::Kind::Dealt, heads, 50,
                                                                       "");
    };
    EXPECT_LT(spawn(PlayerType::User, {})->GetRect().GetAnchoredPosition().x, -100);
    const Ref<DamageIndicator> number = spawn(PlayerType::Opponent, {});
    // Taken before the next spawn, because the label itself is expected to move.
    const float usual = number->GetRect().GetAnchoredPosition().x;
    EXPECT_GT(usual, 100);
    // Puts a head 40 units below the number. The result is not kept: the opponent's label is used
    // again, so the first reference must now stand more than 100 units further left.
    spawn(PlayerType::Opponent, {*LocalToScreenPoint(number->GetObject(), {0, -40, 0})});
    EXPECT_LT(number->GetRect().GetAnchoredPosition().x, usual - 100);
}

TEST_F(FightShowTest, PlatesAndStrapFollowALineUpThatChanges) {
    Begin(FightSample::MakeSetup("comet,oma,chef,diva/lobster,yeti,phantom,robot,boogie", 1));
    ASSERT_TRUE(RunToPrompt());
    const LogCapture log;
    // Copied, because the wrestler is about to leave the team.
    const std::string comet = GetActive(PlayerType::User).Wrestler->Form->ID;
    // The fifth on the team. His portrait has index 4, and the team button must still be within
    // reach of a finger.
    ASSERT_TRUE(fight->CharacterJoin("CH_owl"));
    ASSERT_TRUE(RunToPrompt());
    RunSeconds(1);
    ExpectHudAgreesWithRules();
    Play("expect exists Users/portraits[4] \n expect reachable Users/teamButton");

    ASSERT_TRUE(fight->CharacterLeave(comet));
    RunSeconds(3);
    ASSERT_TRUE(RunToPrompt());
    ExpectHudAgreesWithRules();
    // He was the active one, so the tray has to change to whoever follows him.
    EXPECT_EQ(MoveTray::Instance()->GetShownPlayer(), &GetActive(PlayerType::User));
    Play("expect gone Users/portraits[4]");
    // Plays on without input, so that anything still pointing at the old line-up has a whole fight
    // in which to fail.
    fight->SetAIvsAI(true);
    EXPECT_TRUE(RunToEnd());
    EXPECT_THAT(log.errors, testing::IsEmpty());
}

TEST_F(FightShowTest, ItsWordsFitInEveryLanguage) {
    using Messages = BattleMessagesController;
    // The area of the screen with its origin in the middle, which is why half the size is taken on
    // each side.
    const Rect room = Rect::FromCorners(-Display::GetUnitSize() / 2.0f, Display::GetUnitSize() / 2.0f);
    // Puts English back on leaving the test, also when an assertion ends it early. Later tests
    // look for English words.
    const Hold english([] { Language::SwitchLanguage(LanguageCode::EN); });
    for (const LanguageCode language : {LanguageCode::EN, LanguageCode::DE, LanguageCode::JA}) {
        SCOPED_TRACE(GetEnumName(language));
        ASSERT_TRUE(Language::SwitchLanguage(language));
        // A new stage for each language, so that no text of the last one remains.
        Begin(FightSample::MakeSetup("phantom,oma,comet/lobster,diva/owl", 1));
        ASSERT_TRUE(RunToPrompt());
        BattleHudController& hud = *BattleHudController::Instance();
        Messages& messages = *FindFirst<Messages>();
        // The check compares upright rectangles.
        messages.GetObject().FindByName("Headline")->GetTransform().SetLocalEulerAngles(Vec3(0));
        // Pointers to members, so that one loop can announce each of these headlines on the
        // current controller. Each is skipped after its check to clear the place for the next.
        for (const auto headline :
             {&Messages::WaveCleared, &Messages::ExtraTurn, &Messages::Stunned, &Messages::CalledOut, &Messages::Pinned,
              &Messages::CloseKickOut, &Messages::SubmissionShow, &Messages::SubmissionSurvived, &Messages::Pinfall}) {
            messages.Announce(messages.*headline, PlayerType::User, GetActive(PlayerType::User).Wrestler->Form->Name());
            RunSeconds(0.5);
            EXPECT_THAT(FindVisibleFaults(messages.GetObject(), room), testing::IsEmpty());
            messages.Skip();
        }
        for (const PlayerState* player : fight->GetState().teams.AllPlayers) {
            hud.ShowCharacterInfo(*player);
            RunSeconds(0.3);
            EXPECT_THAT(FindVisibleFaults(hud.GetObject(), room), testing::IsEmpty());
        }
    }
}

TEST_F(FightShowTest, TheHealthCountdownMakesATrunkOfEachWholeNotchThatFindsRoom) {
    struct Case {
        float health;
        int maxLootGemCount;
        size_t cells;
        size_t landed;
    };
    for (const auto& [health, most, cells, expected] :
         {Case{0.58f, 10, 9, 5}, {1, 3, 9, 3}, {1, 10, 2, 2}, {0, 10, 9, 0}}) {
        const auto countdown = Instantiate<HealthCountdownView>("screens/battle_health_countdown", screen);
        size_t landed = 0;
        const RoutineHandle playing = countdown->StartRoutine(
            countdown->Play({health, 10, most, std::vector<Vec2>(cells), {screen.Get(), [&](size_t place) {
                                                                              // Compares before it counts up, so the places must
                                                                              // be reported as 0, 1, 2 and so on, without a gap or
                                                                              // a repeat.
                                                                              EXPECT_EQ(place, landed++);
                                                                          }}}));
        // The callback writes to a local of this round, so the routine has to be finished before
        // the round ends.
        ASSERT_TRUE(RunUntil([&] { return !playing.IsActive(); }));
        EXPECT_EQ(landed, expected);
        Destroy(countdown->GetObject());
    }
}

}  // namespace
