/*
 * Plays small boards through the view and checks what is drawn on and around the pieces: modifier
 * signs, counters, damage numbers, the veil that darkens cells, and the things that fly to the
 * HUD. A test that needs hooks or chosen new pieces sets them before Show, because the game is
 * built there. After that it changes the rules directly or taps cells, and lets frames pass before
 * it looks at the view. The counter icon on the fixture's screen serves as the HUD target of the
 * flights.
 */
#include "battle/board/rules/powers/GemOperations.h"
#include "battle/board/rules/powers/PowerClears.h"
#include "battle/board/view/BoardInput.h"
#include "battle/board/view/BoardViewFixture.h"
#include "battle/board/view/marks/BattleCounterIcon.h"
#include "battle/board/view/marks/BoardIndicators.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/board/view/marks/CellVeil.h"
#include "battle/board/view/marks/HudFlights.h"
#include "core/params/MiscParams.h"
#include "engine/canvas/Image.h"
#include "engine/input/HitTest.h"
#include "engine/scene/Transform.h"
#include "engine/text/Label.h"

using testing::ElementsAre;

namespace {

class BoardMarksTest : public BoardViewFixture {
protected:
    PZGame& Game() const { return view->GetGame(); }
    PZGameBlock& Gem(std::string_view cell) const { return *Game().GetBoard().GetBlock(At(cell)); }
    BoardLighting& Lighting() const { return *view->GetComponent<BoardLighting>(); }
    HudFlights& Flights() const { return *view->GetComponent<HudFlights>(); }
    BattleCounterIcon& Counter() const { return *FindFirst<BattleCounterIcon>(); }
    float GetDarkness(std::string_view cell) const { return FindFirst<CellVeil>()->GetDarkness(At(cell)); }

    /// Empty when that part of the piece is not shown.
    std::string GetPicture(std::string_view cell, std::string_view part) const {
        const Ref<SceneObject> object = ViewAt(cell).GetObject().FindByName(part);
        // A hidden part can still be in the tree with its image switched off, so both cases count
        // as not shown.
        if (!object || !object->GetComponent<Image>()->IsActiveAndEnabled()) return "";
        return object->GetComponent<Image>()->GetShownSprite()->GetName();
    }

    // The game reaches this and the two overrides below only in tests that point options.hooks at
    // the fixture. The count is lowered before it is handed out, so two items get the numbers 1
    // and 0.
    std::optional<ItemDrop> CheckForItemDrop() override {
        if (itemsToDrop == 0) return std::nullopt;
        return ItemDrop{content.FindBlockTemplate("Block_Item"), --itemsToDrop};
    }
    // Begins the next turn and opens it for moves at once, so that a test can tap again without a
    // fight around the board.
    void OnReady(PZGame& ready) override {
        ready.BeginTurn();
        ready.AcceptMoves();
    }
    int GetCurrentPlayerIndex() const override { return playerIndex; }

    // A1 with B1 and A2 with B2 are the only groups, so a tap on the green pair leaves the red
    // pair below it for a second move.
    const Picture picture{"GGY", "RRB", "YBY"};
    int itemsToDrop = 0;
    int playerIndex = 0;
};

TEST_F(BoardMarksTest, ASignTellsWhoseModifierItIsAndTheOpponentsTrapsStayHidden) {
    using enum GemModifier;
    // Each case is a modifier, its owner and the layers of the expected sign. Owner 0 is the
    // viewer's side. An empty text means that no sign may be seen, as with the rival's trap and
    // with no modifier.
    const std::tuple<GemModifier, int, std::string> cases[] = {{Heal, 0, "heal own"},
                                                               {Heal, 1, "heal rival"},
                                                               {Immobile, 0, "immobile own"},
                                                               {Countdown, 1, "countdown"},
                                                               {Trap, 1, ""},
                                                               {Trap, 0, "trap own"},
                                                               {None, 0, ""}};
    Show(picture);
    for (const auto& [modifier, owner, layers] : cases) {
        Gem("A1").SetGemModifier(modifier, {}, {}, owner);
        Play("frames 1");
        EXPECT_EQ(GetPicture("A1", "modifierIcon"), layers.empty() ? "" : "UI/Battle/gem-modifier#" + layers);
    }

    Gem("A1").SetGemModifier(Heal, {}, {}, 1);
    // The gem changes sides in the rules first. Its sign must follow once the board has settled,
    // without a new modifier being set.
    GemOperations(Game()).StealGems(Game().GetBoard().GetModifiedGems(Heal, 1), 0);
    Play("wait settled");
    EXPECT_EQ(GetPicture("A1", "modifierIcon"), "UI/Battle/gem-modifier#heal own");

    Play("wait 1");
    // The rival's trap comes first, while B2 is still at rest. In the other order the bump of the
    // own trap could still be running when the rival's is checked.
    for (const int owner : {1, 0}) {
        Gem("B2").SetGemModifier(Trap, {}, {}, owner);
        Play("frames 1");
        EXPECT_EQ(ViewAt("B2").IsGesturing(Game().GetTime()), owner == 0) << "A bump would give it away.";
    }
}

TEST_F(BoardMarksTest, ACounterShowsFromTwoAndTheNextPieceOnItsViewHasNoMark) {
    // With blue as the only new piece, B1 is sure to be in a group for the second tap below: after
    // A2 and B2 burst, the blue from B1 lies in B2 with a new blue above it.
    Spawn({"Block_Blue"});
    Show({"GBY", "RRB", "YBY"});
    Gem("A2").SetGemModifier(GemModifier::Countdown, 2);
    Play("frames 1 \n expect text counterLabel 2");
    // Takes the counter from 2 to 1. The number goes at 1, but the sign of the modifier stays
    // until the piece itself is gone.
    GemOperations(Game()).AddToGemCounters(Game().GetBoard().GetModifiedGems(GemModifier::Countdown), -1);
    Play("wait settled \n expect gone counterLabel \n expect exists modifierIcon");
    Play("tap-cell A2 \n tap-cell B1 \n wait settled \n expect gone modifierIcon");
}

TEST_F(BoardMarksTest, AnObstacleCountsTheHitsThatItsDrawingCannotShow) {
    legend['C'] = {{"_objectprefab", "Block_Crate"}, {"_Block_startingCounter", 4}};
    Show({"CGG", "RRB", "YBY"});
    // The tap bursts B1 and C1 beside the crate in A1, which costs it one of its 4 hits. At 3 the
    // number is no longer needed.
    Play("expect text counterLabel 4 \n tap-cell B1 \n wait settled \n expect gone counterLabel");
}

TEST_F(BoardMarksTest, ACellHasOneNumberOfEachKindUntilItHasRisen) {
    Show(picture);
    BoardIndicators& indicators = *view->GetComponent<BoardIndicators>();
    // This reference does not keep the number alive. It turns empty once the second damage on the
    // same cell has taken its place, while the heal of 30 stands beside the 120 because it is of
    // another kind.
    const Ref<GemDamageIndicator> replaced = indicators.ShowDamageOrHeal(At("B2"), -5);
    indicators.ShowDamageOrHeal(At("B2"), -120);
    const Color heal = indicators.ShowDamageOrHeal(At("B2"), 30)->GetComponentInChildren<Label>()->GetColor();
    Play("frames 2 \n expect text Indicator[0] 120 \n expect text Indicator[1] 30");
    EXPECT_FALSE(replaced);
    const Ref<GemDamageIndicator> damage =
        indicators.FindGemDamageIndicator(At("B2"), GemDamageIndicator::Kind::Damage);
    EXPECT_GT(damage->GetComponentInChildren<Label>()->GetColor().r, heal.r);

    Play("wait 1 \n expect gone Indicator");
    EXPECT_FALSE(indicators.FindGemDamageIndicator(At("B2"), GemDamageIndicator::Kind::Damage));
}

TEST_F(BoardMarksTest, WhileACellIsChosenItsReachLightsUpUnderTheFinger) {
    Show(picture);
    std::vector<CellIndex> chosen;
    int frames = 0;
    view->GetComponent<BoardInput>()->SelectGridCell(
        {.chosen = {this, [&](CellIndex cell) { chosen.push_back(cell); }},
         .getReach = [](CellIndex cell) { return GetRow(cell) == 0 ? CellSet() : GetRowCells(GetRow(cell)); },
         .onFrame = {this, [&] { ++frames; }}});
    const auto getPoint = [&](std::string_view cell) { return *LocalToScreenPoint(ViewAt(cell).GetObject(), Vec3(0)); };
    Play("tap-cell A1 \n expect gone veil");
    robot.Press(getPoint("A2"));
    Play("frames 2 \n expect exists veil");
    // The finger goes down in A2 and comes up in C3. Only the cell of the release may be reported.
    robot.MoveTo(getPoint("C3"), 0.2f);
    robot.Release();
    // Copied straight after the release, so a single onFrame call in the two frames that follow
    // would break the comparison below.
    const int framesOfChoice = frames;
    Play("frames 2 \n expect gone veil");

    EXPECT_THAT(chosen, ElementsAre(At("C3")));
    EXPECT_GT(frames, 2);
    EXPECT_EQ(frames, framesOfChoice);
    EXPECT_EQ(GetTurnCount(), 0);
}

TEST_F(BoardMarksTest, ATutorialsLightLastsUntilTheMoveOrTheNextGame) {
    Show(picture);
    std::vector<bool> told;
    Lighting().tutorialHighlightChanged.Connect(this, [&](bool isOn) { told.push_back(isOn); });
    // The area starts at column 0 and row 1 and is two cells wide and one high: A2 and B2. That is
    // why B2 stays bright while C2 is darkened.
    Lighting().HighlightTutorialGridCells(true, CellSet::OfArea(0, 1, 2, 1));
    Play("wait 0.5 \n expect exists backgroundBlocker");
    EXPECT_EQ(GetDarkness("B2"), 0);
    EXPECT_GT(GetDarkness("C2"), 0.5f);
    Play("tap-cell A2 \n wait 0.5 \n expect gone veil \n expect gone backgroundBlocker");

    Lighting().HighlightTutorialGridCells(true, CellSet::Of(At("A3")));
    Play("wait 0.5");
    Show(picture);
    Play("expect gone veil \n expect gone backgroundBlocker");
    // The first light is put out by the move and the second by the next Show, and listeners hear
    // of both.
    EXPECT_THAT(told, ElementsAre(true, false, true, false));
}

TEST_F(BoardMarksTest, TheGroundBehindTheBoardTakesOnlyTapsBesideIt) {
    Show(picture);
    int taps = 0;
    Lighting().EnableBackgroundClickDetector(true, {this, [&] { ++taps; }});
    // The first tap lands beside the board and is counted. The second lands on a piece, so it must
    // reach the board as a move and leave the count at 1.
    Play("tap 20 300 \n tap-cell A2 \n frames 2");
    EXPECT_EQ(taps, 1);
    Play("wait settled");
    EXPECT_EQ(GetTurnCount(), 1);
}

TEST_F(BoardMarksTest, TheOpponentsTurnIsDimmer) {
    options.hooks = this;
    Show(picture);
    // Changed before the tap, so that the turn which follows the move belongs to the other side.
    playerIndex = 1;
    Play("tap-cell A1 \n wait 1");
    EXPECT_FLOAT_EQ(GetDarkness("C3"), 0.25f);
    playerIndex = 0;
    Play("tap-cell A2 \n wait 1 \n expect gone veil");
}

TEST_F(BoardMarksTest, ItemsWearTheirRewardsAndReachTheBagOneAfterTheOther) {
    options.hooks = this;
    Spawn({"Block_Blue"});
    // There is one picture for two items. Number 0 finds the coin, while number 1 has no entry and
    // is expected to show the bag.
    view->itemPictures = {Sprite::Load("currency/coin")};
    Flights().itemCounter = Counter();
    Show(picture);
    itemsToDrop = 2;
    Play("tap-cell A1 \n wait settled");
    EXPECT_THAT((std::set{GetPicture("A1", "image"), GetPicture("B1", "image")}),
                ElementsAre("currency/coin", "icons/bag"));

    Play("tap-cell A2 \n wait 0.5");
    EXPECT_EQ(Counter().GetDelayCount(), 2);
    std::vector<double> arrivals;
    for (const int left : {1, 0}) {
        // An empty text ends the wait; any other text is the reason given if two seconds pass. The
        // count must drop from 2 to 1 and then to 0, and the time of each drop is noted.
        robot.WaitFor([&] { return Counter().GetDelayCount() == left ? "" : "An item is flying"; }, 2);
        arrivals.push_back(World::GetClock().GetTime());
    }
    // Time moves in whole frames, so each arrival can be noticed a little late. Two frames of
    // tolerance cover both ends of the gap.
    EXPECT_NEAR(arrivals[1] - arrivals[0], MiscParams::CollectibleSpriteStaggerDelay(), 2 * frameTime);

    // A new game must not inherit the item pictures from the pieces of the last one.
    Show(picture);
    for (const CellIndex cell : Game().GetBoard().GetCells()) {
        EXPECT_THAT(GetPicture(PZGameGridCell::GetGridCellString(cell), "image"), testing::StartsWith("gems/"));
    }
}

TEST_F(BoardMarksTest, OnlyGemsOfThePowersColourFlyToItsMeter) {
    Flights().powerChargeMeter = Counter();
    Flights().chargeGemType = GemType::Red;
    Show(picture);
    // The green pair bursts first and must send nothing, because the meter takes red. The red pair
    // then sends one flight for each of its two gems.
    Play("tap-cell A1 \n wait 0.2");
    EXPECT_EQ(Counter().GetDelayCount(), 0);
    Play("tap-cell A2 \n wait 0.2");
    EXPECT_EQ(Counter().GetDelayCount(), 2);
}

TEST_F(BoardMarksTest, ABonusGemFliesFromTheMoveCounterAndArrivesAsItsCellChanges) {
    Flights().moveCounter = Counter().GetTransform();
    Show(picture);
    Game().SettleAndKeepTurn();
    Game().StartRoutine(PowerClears::PlayBonusTrail(&Game(), At("C3"), GemType::Power_ClearArea, &Game().NewMatch()));
    Play("frames 1");
    // Kept as a plain reference, so the flight has to exist still when C3 has changed. It starts
    // within 20 units of the move counter and must be as near to C3 at the end.
    const Transform& flight = FindFirst<Flight>()->GetTransform();
    EXPECT_LT(glm::distance(flight.GetPosition(), Flights().moveCounter->GetPosition()), 20);
    robot.WaitFor([&] { return IsPowerGem(Gem("C3").GetGemType()) ? "" : "C3 is a plain gem"; }, 2);
    Play("frames 1");
    EXPECT_LT(glm::distance(flight.GetPosition(), ViewAt("C3").GetTransform().GetPosition()), 20);
}

}  // namespace
