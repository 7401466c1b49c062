/*
 * Plays whole fights through the FightDirector without a screen and compares what is shown with an
 * expected script of lines. A test casts two teams, adds moves or passives, calls Start and then
 * gives commands; Do runs the fight until it waits again and returns the lines shown meanwhile.
 * Casting, moves and setup changes must come before Start, as the fight is built from the setup
 * there. Health, boosts and meters are set directly on the running fight's players, mostly to
 * bring a rule within reach in one turn. Refused commands are compared by their FightRefusal and
 * must leave the fight waiting as before.
 */
#include <set>

#include "battle/board/rules/powers/CellSelection.h"
#include "battle/fight/rules/RingTest.h"
#include "battle/fight/rules/WaveEvents.h"
#include "core/params/MiscParams.h"
#include "inventory/tables/ConsumableData.h"
#include "superstars/rules/WrestlerItem.h"
#include "support/LogCapture.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using enum GemType;
using enum PlayerType;

constexpr FightRefusal accepted = FightRefusal::None;

/// Among comet, diva, lobster and boogie, nobody has a class advantage.
using FightTurnsTest = RingTest;

// With both columns equal there is no range to roll from, so a test can expect an exact loss:
// Hurt(100) costs diva exactly 100 HP in the jab test below.
JsonObject Hurt(int damage) {
    return {{"a3", std::to_string(damage)}, {"a4", std::to_string(damage)}};
}

// Minimum and maximum are the same, so the cost doesn't depend on a level or a roll. The script is
// left unset here, because AddMove fills it in.
AbilityData Costing(GemType color, int cost) {
    AbilityData row;
    row.CostType = color;
    row.Cost1.min = row.Cost1.max = cost;
    return row;
}

TEST_F(FightTurnsTest, EveryTeammateStrikesWithHisOwnStatAndChargesHisMoves) {
    Cast({"comet", "boogie"}, {"diva", "lobster"});
    // Two moves of one owner differ in colour alone, which separates the charge every move gets by
    // itself from the charge that tapped gems bring: three blue gems add 3 to the blue meter and
    // nothing to the red one.
    const int blue = AddMove("boogie", {}, Costing(Blue, 9));
    const int red = AddMove("boogie", {}, Costing(Red, 9));
    Start();
    EXPECT_THAT(shown, ElementsAre("wave 1/1", "User"));

    EXPECT_THAT(Tap(Blue, 3), ElementsAre("comet hits diva", "boogie hits diva", "Opponent"));
    EXPECT_EQ(Get("diva").MaxHP - Get("diva").HP, Damage("comet", Blue, 3) + Damage("boogie", Blue, 3));
    // The two flags mark the ends of a row of blows. With two attackers the first blow opens the
    // row and the second closes it.
    EXPECT_TRUE(blows[0].isFirst && !blows[0].isLast && !blows[1].isFirst && blows[1].isLast);
    EXPECT_EQ(Get("boogie").GetAbilityState(blue)->CostFilled, MiscParams::AutoAbilityChargeUpAmount() + 3);
    EXPECT_EQ(Get("boogie").GetAbilityState(red)->CostFilled, MiscParams::AutoAbilityChargeUpAmount());
}

TEST_F(FightTurnsTest, ClassBoostsAndMarkedGemsChangeABlow) {
    Cast({"diva"}, {"robot", "comet"});
    Start();
    const int plain = Get("diva").GetStatForGemType(Blue);
    Tap(Blue, 2);
    EXPECT_TRUE(blows.at(0).hasAdvantage);
    // The advantage of 1.2 is applied to the stat and rounded up before it is multiplied by the
    // gems. With a stat of 11 that is ceil(13.2) = 14 and so 28 for two gems, where rounding at
    // the end would give 27.
    EXPECT_EQ(blows[0].target.amount, 2 * static_cast<int>(std::ceil(plain * 1.2f)));
    Pass();

    Do(fight->ChooseTarget(1));
    Get("diva").statusEffects.AddDamageBoost(Blue, 100, 2);
    // Health must be below its maximum here, or the healing gem would have nothing to restore and
    // its line could not be expected.
    Get("diva").HP = 100;
    Lay(Blue, 4);
    Board().GetBlock(0)->SetGemModifier(GemModifier::Multiplier, 3, 3, 0);
    Board().GetBlock(1)->SetGemModifier(GemModifier::Heal, 40, 40, 0);
    // These three gems lie outside the tapped group and act from where they are. The last argument
    // is the side they belong to: the attacker's strike gem adds 7, the opponent's block takes off
    // 10, and the attacker's own block of 99 must not weaken his own blow.
    Board().GetBlock(CellAt(7, 6))->SetGemModifier(GemModifier::Strike, 7, 7, 0);
    Board().GetBlock(CellAt(6, 6))->SetGemModifier(GemModifier::Block, 10, 10, 1);
    Board().GetBlock(CellAt(5, 6))->SetGemModifier(GemModifier::Block, 99, 99, 0);
    EXPECT_THAT(Do(fight->Tap(0)), testing::IsSupersetOf({"diva +40", "diva hits comet"}));
    EXPECT_FALSE(blows.at(0).hasAdvantage);
    // The multiplier gem counts as 3 and the two unmarked gems as 1 each, while the healing gem
    // adds nothing to the blow. The boost of 100 percent doubles those 5 gems, and the flat 7 and
    // 10 come in afterwards, undoubled.
    EXPECT_EQ(blows[0].target.amount, (3 + 2) * 2 * plain + 7 - 10);
}

// Both boosts are given in comet's turn. His own lasts 1 turn and covers the tap that follows;
// diva's lasts 2 and must cover two turns of hers, so the turn in which it was given doesn't use
// it up. Her blows therefore do 0, 0 and then the plain damage.
TEST_F(FightTurnsTest, ABoostActsInAsManyTurnsAsItLastsWhoeverHasGivenIt) {
    Cast({"comet"}, {"diva"});
    Start();
    const int plain = Damage("diva", Blue, 2);
    Get("comet").statusEffects.AddDamageBoost(Blue, 100, 1);
    Get("diva").statusEffects.AddDamageBoost(Blue, -100, 2);
    Tap(Blue, 2);
    EXPECT_EQ(blows.at(0).target.amount, 2 * Damage("comet", Blue, 2));
    for (const int expected : {0, 0, plain}) {
        const int before = Get("comet").HP;
        Tap(Blue, 2);
        EXPECT_EQ(before - Get("comet").HP, expected);
        Pass();
    }
}

// The same move is asked for before and after the lesson's step, so the second answer can come
// from nothing but the forced tap. Tags and targets are refused alike, while a tap on the forced
// cell still goes through.
TEST_F(FightTurnsTest, WhileALessonForcesATapNothingElseIsAllowed) {
    Cast({"comet", "boogie"}, {"diva", "lobster"});
    const int move = AddMove("comet", Hurt(50));
    Start();
    Lay(Blue, 3);
    EXPECT_EQ(fight->CanUseMove(move), accepted);
    fight->GetGame().GetScript().ForcePlayMove(Board(), std::array<CellIndex, 1>{0}, true);
    EXPECT_EQ(fight->CanUseMove(move), FightRefusal::NotNow);
    EXPECT_EQ(fight->CanTag(1), FightRefusal::NotNow);
    EXPECT_EQ(fight->CanChooseTarget(1), FightRefusal::NotNow);
    EXPECT_EQ(fight->Tap(0), accepted);
}

// White gems strike nobody, so the turn lines stand alone. Five gems bring "User again" and four
// hand over to the opponent; TurnCount is 1 after both taps, because the extra turn belongs to the
// same count.
TEST_F(FightTurnsTest, AGroupOfFiveEarnsOneMoreTurnThatIsNotCounted) {
    Cast({"comet"}, {"diva"});
    Start();
    EXPECT_THAT(Tap(White, 5), ElementsAre("User again"));
    EXPECT_THAT(Tap(White, 4), ElementsAre("Opponent"));
    EXPECT_EQ(Get("comet").TurnCount, 1);
    EXPECT_EQ(fight->GetState().teams.Get(User).fiveMatchCount, 1);
}

TEST_F(FightTurnsTest, AMoveKeepsTheTurnUnlessItsRowEndsIt) {
    Cast({"comet"}, {"diva"});
    AbilityData cooling = Costing(Blue, 3);
    cooling.Cooldown.min = cooling.Cooldown.max = 2;
    AbilityData ending, defensive;
    ending.EndTurn = defensive.Defensive = true;
    const int jab = AddMove("comet", Hurt(100), cooling);
    const int slam = AddMove("comet", Hurt(1), ending);
    const int guard = AddMove("comet", {}, defensive);
    Start();
    // Three different refusals before anything is charged: jab lacks its 3 blue, guard is
    // defensive and nobody is held, and slot 0 is the empty one that MakeTeam puts before the
    // added moves.
    EXPECT_EQ(fight->UseMove(jab), FightRefusal::NotCharged);
    EXPECT_EQ(fight->UseMove(guard), FightRefusal::NotHeld);
    EXPECT_EQ(fight->UseMove(0), FightRefusal::NoSuchThing);

    Get("comet").GetAbilityState(jab)->FillAbilityMeter(3);
    // The result is kept and not handed to Do at once, since Do would run the move to its end. In
    // between the move is still under way, and that is when a second one must be refused and input
    // closed.
    const FightRefusal used = fight->UseMove(jab);
    EXPECT_EQ(fight->UseMove(slam), FightRefusal::NotNow);
    EXPECT_FALSE(fight->GetGame().CanAcceptUserInput());
    EXPECT_THAT(Do(used), ElementsAre("comet move"));
    EXPECT_EQ(Get("diva").MaxHP - Get("diva").HP, 100);
    EXPECT_EQ(fight->UseMove(jab), FightRefusal::CoolingDown);

    // Using jab has kept the turn, so slam can follow in the same one. Its row has EndTurn set,
    // which is why the turn line comes straight after the move.
    EXPECT_THAT(Do(fight->UseMove(slam)), ElementsAre("comet move", "Opponent"));
    EXPECT_EQ(Board().currentPlayerIndex, 1);
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("diva hits comet", "User"));
}

// The reminder appears with the first tap made while jab was ready. It outlasts the opponent's tap
// as well, and using the move clears it.
TEST_F(FightTurnsTest, AReadyMoveIsMissedFromATapInItsPlaceUntilOneIsUsed) {
    Cast({"comet"}, {"diva"});
    const int jab = AddMove("comet", Hurt(5));
    Start();
    EXPECT_EQ(fight->GetMissedMove(), nullptr);
    for (const char* tapping : {"comet", "diva"}) {
        Tap(Blue, 2);
        EXPECT_EQ(fight->GetMissedMove(), Get("comet").GetAbilityState(jab)) << tapping;
    }
    Do(fight->UseMove(jab));
    EXPECT_EQ(fight->GetMissedMove(), nullptr);
}

TEST_F(FightTurnsTest, AMoveWaitsForItsCellsAndOnlyItsOwnerStrikesWithThem) {
    Cast({"comet", "boogie"}, {"diva"});
    // The script asks the player for cells, so UseMove leaves the fight at a Selection prompt.
    // Until the choice is confirmed a cell is toggled and not tapped.
    const int pick = AddMove("comet", {{"a0", "ChooseGemsAndDestroy"}, {"b0", "2"}, {"b1", "2"}});
    Start();
    Lay(Blue, 2);
    Do(fight->UseMove(pick));
    ASSERT_EQ(fight->GetPrompt(), FightPrompt::Selection);
    EXPECT_EQ(fight->Tap(0), FightRefusal::NotNow);
    EXPECT_EQ(fight->ToggleCell(0), accepted);
    EXPECT_EQ(fight->GetSelection()->GetCells(), CellSet::Of(0));

    // One cell was chosen, so the blow is worth one blue gem. Boogie stands in the same team but
    // stays out, unlike after a tap, and the prompt is back at Turn because the move hasn't ended
    // it.
    EXPECT_THAT(Do(fight->ConfirmSelection()), ElementsAre("comet hits diva"));
    EXPECT_EQ(blows.at(0).target.amount, Damage("comet", Blue, 1));
    EXPECT_EQ(fight->GetPrompt(), FightPrompt::Turn);
}

TEST_F(FightTurnsTest, AConsumableIsCountedAndKeepsTheTurn) {
    Cast({"comet"}, {"diva"});
    const ConsumableDataManager& rows = ConsumableDataManager::Instance();
    // A default ability row stands for one whose effect the game doesn't know. The setup keeps
    // pointers, so this row and the changed copy must stay alive while the commands below use
    // them.
    const ConsumableAbilityData ofANewerVersion;
    ConsumableData unknown = *rows.GetData("Consumable_Multiply");
    unknown.ConsumableAbility = &ofANewerVersion;
    setup.consumables = {{rows.GetData("Consumable_Heal"), 1},
                         {rows.GetData("Consumable_Fill_Red"), 1},
                         {rows.GetData("Consumable_GenerateLoot_3"), 1},
                         {&unknown, 1}};
    Start();
    // Healing at full health is refused and must not use up the single item: the same index works
    // once HP is down to 1, and only then is none left.
    EXPECT_EQ(fight->UseConsumable(0), FightRefusal::NoEffect);
    Get("comet").HP = 1;
    EXPECT_THAT(Do(fight->UseConsumable(0)), ElementsAre("comet consumable", testing::StartsWith("comet +")));
    EXPECT_EQ(fight->UseConsumable(0), FightRefusal::NoneLeft);
    // The loot box of a team of one is open anyway.
    for (const int useless : {1, 2, 3}) EXPECT_EQ(fight->UseConsumable(useless), FightRefusal::NoEffect) << useless;
    EXPECT_EQ(fight->UseConsumable(4), FightRefusal::NoSuchThing);
}

// Neither a tag nor a new target ends the turn, and both change the order of the blows: whoever
// was brought forward strikes first and is struck. Boogie therefore leads for his side and lobster
// for hers.
TEST_F(FightTurnsTest, TagsWaitForTheirCooldownAndTargetsDoNot) {
    Cast({"comet", "boogie"}, {"diva", "lobster"});
    Start();
    EXPECT_EQ(fight->Tag(0), FightRefusal::AlreadyInRing);
    EXPECT_THAT(Do(fight->Tag(1)), ElementsAre("boogie tagged in"));
    EXPECT_THAT(Do(fight->ChooseTarget(1)), ElementsAre("lobster called out"));
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("boogie hits lobster", "comet hits lobster", "Opponent"));
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("lobster hits boogie", "diva hits boogie", "User"));
    // The count starts at 1 because the two taps above have already used up one round. Each step
    // then passes both sides' turns, so with a cooldown of 3 the tag is refused twice and allowed
    // after that.
    for (int turn = 1; turn < MiscParams::TagCooldown(); ++turn) {
        EXPECT_EQ(fight->Tag(0), FightRefusal::CoolingDown);
        Pass();
        Pass();
    }
    EXPECT_EQ(fight->CanTag(0), accepted);

    // While lobster taunts, the player can't turn away from him to diva, who is at place 0.
    Get("lobster").statusEffects.AddTargetingEffect(TargetingEffectInfo::Types::Taunt);
    EXPECT_EQ(fight->ChooseTarget(0), FightRefusal::Protected);
}

TEST_F(FightTurnsTest, TheComputerTagsForTheStrongestReason) {
    Cast({"comet", "boogie", "lobster"}, {"diva"});
    AbilityData finisher = Costing(Red, 20);
    finisher.AutomaticPin = true;
    const int slot = AddMove("boogie", {}, finisher);
    Start();
    // This asks for a teammate worth tagging and gets -1 if there is no reason to tag. The
    // director's own method, compared below, always has to name somebody here and falls back to
    // the healthiest.
    const auto choose = [&] { return fight->GetFight().targets.GetBestTeammateIndex(User, false); };
    EXPECT_EQ(choose(), -1);
    EXPECT_EQ(fight->GetBestTeammateIndex(User), 2) << "With no reason, the healthiest will do.";

    Get("diva").TurnCount = 1;
    // Diva has dealt 10 in one turn and comet has 10 HP left, so a blow like her last would floor
    // him. Boogie's full finisher, 20 of 20, then outweighs that danger and the choice moves from
    // 2 to 1.
    Get("diva").totalDamageDealt = Get("comet").HP = 10;
    EXPECT_EQ(choose(), 2) << "The next blow would floor him.";
    Get("boogie").GetAbilityState(slot)->FillAbilityMeter(20);
    EXPECT_EQ(choose(), 1);
}

TEST_F(FightTurnsTest, TheComputerUsesTwoMovesAndThenTapsTheBestGroup) {
    Cast({"comet"}, {"diva"});
    for (const int damage : {5, 50, 500}) AddMove("diva", Hurt(damage));
    wrestlers["diva"]->AILevel = -2;
    Start();
    Pass();
    Lay(Blue, 2);
    for (const CellIndex cell : CellSet::OfArea(4, 6, 4, 1)) Board().GetBlock(cell)->ChangeGemType(Yellow);
    // Cast has made both sides human so that the board could be laid out in peace. From this call
    // on the computer plays diva, and Do, given no command of its own, just lets it act.
    fight->SetAIvsAI(false);
    // Three moves are ready and two are used. The tap then takes the four yellow gems and not the
    // blue pair at the start of the board, as the damage below shows.
    EXPECT_THAT(Do(accepted), ElementsAre("diva move", "diva move", "diva hits comet", "User"));
    EXPECT_EQ(blows.at(0).target.amount, Damage("diva", Yellow, 4));

    // Diva has to wait for the test again, or the computer would play while the next board is
    // laid. The forced tap hits a white pair, which strikes nobody, and no move may come before
    // it.
    fight->GetFight().state.playerControlTypes[1] = PlayerControlType::Human;
    Pass();
    Lay(White, 2);
    fight->QueueForcedAIMove(1);
    fight->SetAIvsAI(false);
    EXPECT_THAT(Do(accepted), ElementsAre("User")) << "A lesson's tap comes alone.";
}

TEST_F(FightTurnsTest, StatusEffectsActAtTheStartOfATurn) {
    Cast({"comet"}, {"diva", "lobster"});
    Start();
    Get("diva").statusEffects.AddRecurringEffect({}, 2, false);
    Get("lobster").statusEffects.AddHealthEffect(-5, 3);
    // Bleeding takes 5 at the start of each opponent turn: 8 goes to 3, and the second time
    // lobster is out. Diva still sits out that turn, so nobody can act and it goes straight back
    // to the user. Her two turns are over after that.
    Get("lobster").HP = 8;
    EXPECT_THAT(Pass(), testing::IsSupersetOf({"diva is SkipNumberOfTurns", "lobster is Bleed", "lobster -5"}));
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("lobster hits comet", "User"));
    EXPECT_THAT(Pass(), ElementsAre("Opponent", "lobster -5", "lobster out by knockout", "User"));
    EXPECT_THAT(Pass(), ElementsAre("Opponent"));

    Pass();
    Get("diva").statusEffects.AddRecurringEffect({}, 1, false);
    // A turn that is skipped because its only wrestler can't act is not added to TurnCount.
    const int turnsTaken = Get("diva").TurnCount;
    EXPECT_THAT(Pass(), ElementsAre("diva is SkipNumberOfTurns", "Opponent skips", "User"));
    EXPECT_EQ(Get("diva").TurnCount, turnsTaken);
}

TEST_F(FightTurnsTest, ABerserkWrestlerStrikesAnyOpponentAndAConfusedOneAnybody) {
    using enum TargetingEffectInfo::Types;
    for (const auto effect : {Berserk, Confusion}) {
        std::set<std::string> struck;
        for (int seed = 0; seed < 20; ++seed) {
            // Casting anew replaces the whole setup, so the seed has to be set after it. Twenty
            // seeds give the random target enough chances to show each candidate at least once.
            Cast({"comet"}, {"diva", "yeti", "owl"});
            setup.seed = seed;
            Start();
            Get("comet").statusEffects.AddTargetingEffect(effect);
            Get("owl").statusEffects.AddTargetingEffect(Stealth);
            struck.insert(Tap(GemType::Blue, 2).front());
        }
        // The number of erased entries, 0 or 1, tells whether comet ever struck himself, which
        // must happen under Confusion and not under Berserk. What remains is the same for both,
        // and owl is missing from it because of Stealth.
        EXPECT_EQ(struck.erase("comet hits comet"), effect == Confusion);
        EXPECT_THAT(struck, testing::ElementsAre("comet hits diva", "comet hits yeti"));
    }
}

TEST_F(FightTurnsTest, AStatusLineNamesItsEffect) {
    const StatusLine bleed{StatusEffectType::Bleed, 2, 5};
    EXPECT_EQ(bleed.GetIconPath(), "UI/Status/bleed");
    EXPECT_FALSE(bleed.IsPositive());
    // An effect without an entry of its own falls back to its enum name and has no icon, so a
    // caller must be ready for an empty path.
    const StatusLine unlisted{StatusEffectType::Dodge, 1};
    EXPECT_EQ(unlisted.GetName(), "Dodge");
    EXPECT_THAT(unlisted.GetIconPath(), IsEmpty());
}

TEST_F(FightTurnsTest, PassivesRunInTheirPhasesAndRestInBetween) {
    Cast({"comet", "boogie"}, {"diva"});
    AddPassive("diva", AbilityBattlePhase::BattleStart, {}, 9);
    AddPassive("boogie", AbilityBattlePhase::BattleStart, {});
    AddPassive("comet", AbilityBattlePhase::TurnStart, {});
    AddPassive("diva", AbilityBattlePhase::TurnEnd, {}, 2);
    Start();
    // At the start of the battle the user's side goes before the opponent's, whatever the order of
    // adding. Comet's passive belongs to the start of a turn and follows the turn line.
    EXPECT_THAT(shown, ElementsAre("wave 1/1", "boogie passive", "diva passive", "User", "comet passive"));
    Pass();
    EXPECT_THAT(Pass(), ElementsAre("User", "comet passive"));
    // An extra turn doesn't start the phase again, so comet's passive stays silent. Diva's
    // passive, with a cooldown of 2, rests at the end of her first turn and runs at the end of her
    // second, before the next turn line.
    EXPECT_THAT(Tap(White, 5), ElementsAre("User again"));
    Pass();
    EXPECT_THAT(Pass(), ElementsAre("diva passive", "User", "comet passive"));
}

TEST_F(FightTurnsTest, TheRestOfATeamTurnsToTheNextOpponentAndTheNextWaveFollows) {
    Cast({"comet", "boogie"}, {"diva", "lobster"});
    setup.waves.push_back(MakeTeam({"yeti"}));
    Start();
    // Listeners added after Start miss the first wave's opening and hear the second's. The fight
    // waits for every listener, so each must call Done or the next wave would never come.
    fight->GetWaveEvents().OnPreWave.push_back([&](Completion done) { shown.push_back("before"), done.Done(); });
    fight->GetWaveEvents().OnPostWave.push_back(
        [&](bool hasLost, Completion done) { shown.push_back(hasLost ? "lost" : "after"), done.Done(); });
    Get("comet").HP = 77;
    Get("diva").HP = Get("lobster").HP = 1;
    // Diva falls to the first of two blows. Lobster steps in between them, so that boogie's blow
    // isn't wasted on somebody who is out.
    EXPECT_THAT(Tap(Blue, 5),
                ElementsAre("comet hits diva", "diva out by knockout", "lobster steps in", "boogie hits lobster",
                            "lobster out by knockout", "after", "wave 2/2", "before", "User"));
    EXPECT_EQ(Get("comet").HP, 77);

    Get("yeti").HP = 1;
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("comet hits yeti", "yeti out by knockout", "after", "User wins"));
    EXPECT_TRUE(fight->IsOver());
    EXPECT_EQ(fight->GetState().gameEndType, GameEndType::win);
    EXPECT_EQ(fight->GetState().GetOutcomeTrigger(), OutcomeTrigger::match);
    EXPECT_EQ(fight->GiveUp(), FightRefusal::NotNow);
}

TEST_F(FightTurnsTest, TheLastWrestlerIsRevivedOnceAndThenLeftLying) {
    Cast({"comet"}, {"diva"});
    Start();
    // Diva's tap of five would earn her another turn, but the fight stops after the knockout and
    // waits for the player's answer. That is why no turn line follows.
    const auto floor = [&] {
        Pass();
        Get("comet").HP = 1;
        EXPECT_THAT(Tap(Blue, 5), ElementsAre("diva hits comet", "comet out by knockout"));
    };
    EXPECT_EQ(fight->Revive(), FightRefusal::NotNow);
    floor();
    EXPECT_THAT(Do(fight->Revive()), ElementsAre("comet revived", "User"));
    EXPECT_EQ(Get("comet").HP, Get("comet").MaxHP);
    floor();
    EXPECT_THAT(Do(fight->DeclineRevival()), ElementsAre("Opponent wins"));
    EXPECT_EQ(fight->GetState().gameEndType, GameEndType::lose);
    EXPECT_EQ(fight->GetState().Continues, 1);
}

TEST_F(FightTurnsTest, InPlaceOfAGuestThePlayersOwnWrestlerIsRevived) {
    Cast({"comet"}, {"diva"});
    Start();
    EXPECT_TRUE(fight->CharacterJoin("CH_lobster"));
    Do(fight->Tag(1));
    // With comet out, the guest lobster is the last one standing. When he falls, the revival goes
    // to comet, who also has to step into the ring.
    Get("comet").Eliminate();
    Pass();
    Get("lobster").HP = 1;
    EXPECT_THAT(Tap(Blue, 5), ElementsAre("diva hits lobster", "lobster out by knockout"));
    EXPECT_THAT(Do(fight->Revive()), ElementsAre("comet revived", "comet steps in", "User"));
}

TEST_F(FightTurnsTest, GivingUpCutsOffWhatIsBeingShown) {
    Cast({"comet", "boogie"}, {"diva"});
    Start();
    // From here on the answers to shown events are kept back, so the fight stands still at the
    // first blow and boogie's is never shown.
    owed.emplace();
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("comet hits diva"));
    EXPECT_THAT(Do(fight->GiveUp()), ElementsAre("Opponent wins by walkover"));
    // The first answer kept is the blow's, which was cut off by giving up. It must not be taken
    // for the answer to the end, which is still owed.
    owed->front().Done();
    fight->RunToEnd();
    EXPECT_FALSE(fight->IsOver()) << "The late answer is not the end's.";

    // Destroying the kept answers drops the one for the end. DeliverDropped and one Update let it
    // count, so a lost answer can't hang the fight.
    owed.reset();
    Completion::DeliverDropped();
    fight->Update();
    EXPECT_TRUE(fight->IsOver()) << "A dropped answer counts.";
    EXPECT_EQ(fight->GetState().GetOutcomeTrigger(), OutcomeTrigger::quit);
    EXPECT_TRUE(Get("boogie").Eliminated());
}

TEST_F(FightTurnsTest, ASideThatCanTapNothingGetsNewGems) {
    Cast({"comet"}, {"diva"});
    Start();
    const auto freezeAll = [&] {
        for (const CellIndex cell : Board().GetCells())
            Board().GetBlock(cell)->SetGemModifier(GemModifier::Immobile, {}, {}, 0);
        return true;
    };
    // The callback runs as part of diva's effect and makes every gem on the board immobile. Her
    // side must still be asked for a turn with at least one possible move, and that move has to be
    // a working one.
    Get("diva").statusEffects.AddRecurringEffect({.effectCallback = freezeAll}, 1, false);
    Pass();
    Pass();
    EXPECT_EQ(fight->GetCurrentSide(), Opponent);
    ASSERT_EQ(fight->GetPrompt(), FightPrompt::Turn);
    EXPECT_THAT(Do(fight->Tap(fight->GetGame().GetPossibleMoves().at(0).from)), testing::Contains("diva hits comet"));
}

TEST_F(FightTurnsTest, AnErrorInTheRulesEndsTheFight) {
    Cast({"comet"}, {"diva"});
    Start();
    // An exception thrown by a rule must not leave the fight hanging: it is logged once and the
    // fight ends as the player's defeat. The log is captured before the turn in which the effect
    // acts.
    Get("diva").statusEffects.AddRecurringEffect(
        {.effectCallback = []() -> bool { throw std::runtime_error("Broken"); }}, 1, false);
    const LogCapture log;
    EXPECT_THAT(Pass(), testing::Contains("Opponent wins"));
    EXPECT_EQ(log.errors.size(), 1u);
}

TEST_F(FightTurnsTest, AStoryLetsWrestlersJoinAndLeave) {
    Cast({"comet", "boogie"}, {"diva"});
    Start();
    // Joining is refused to somebody already in the team and to an unknown name. Accepted changes
    // wait until the fight runs, so both show up in the one Do, with lobster in the ring before
    // comet leaves.
    EXPECT_FALSE(fight->CharacterJoin("CH_comet"));
    EXPECT_FALSE(fight->CharacterJoin("CH_nobody"));
    EXPECT_TRUE(fight->CharacterJoin("CH_lobster"));
    EXPECT_TRUE(fight->CharacterLeave("CH_comet"));
    EXPECT_THAT(Do(accepted), ElementsAre("lobster joins", "lobster steps in", "comet leaves"));
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("lobster hits diva", "boogie hits diva", "Opponent"));
    EXPECT_TRUE(fight->CharacterLeave("CH_boogie"));
    // Lobster is the last of his team by now, and a team can't be emptied by a story.
    EXPECT_FALSE(fight->CharacterLeave("CH_lobster"));
}

TEST_F(FightTurnsTest, NobodyWithoutHealthBeginsInTheRingAndNoSideIsEmpty) {
    Cast({"comet"}, {"diva", "lobster"});
    // His health is taken before Start, so diva never enters the ring and lobster takes the first
    // blow. A wave made of a null place has nobody at all, and Start throws.
    wrestlers["diva"]->SetCurrentHP(0);
    Start();
    EXPECT_THAT(Tap(Blue, 2), ElementsAre("comet hits lobster", "Opponent"));
    setup.waves.push_back({nullptr});
    EXPECT_THROW(Start(), std::exception);
}

}  // namespace
