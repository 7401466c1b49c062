#include "battle/board/view/BoardViewFixture.h"
#include "battle/board/view/GoalPictures.h"
#include "battle/level/hud/goals/BattleGoalIcon.h"
#include "battle/level/hud/goals/BattleGoalPanel.h"
#include "engine/scene/RectTransform.h"

namespace {

class GoalPanelTest : public BoardViewFixture {
protected:
    void AskForReds(int count) {
        keys = {{"useGoals", true},        {"goalCount", 2},           {"goal0_gemType", "Red"},
                {"goal0_gemCount", count}, {"goal1_gemType", "White"}, {"goal1_gemCount", 9}};
        Spawn({"Block_Blue"});
        Show({"GGY", "RRR", "YBY"});
    }
    BattleGoalPanel& Panel() const { return *BattleGoalPanel::Instance(); }
};

TEST_F(GoalPanelTest, AGoalCountsAPieceWhenItArrives) {
    AskForReds(5);
    Play("tap-cell A2 \n wait 0.4 \n expect text Goals/Goal[0] 5");
    EXPECT_TRUE(Panel().AreObjectiveIconsBusy());
    Play("wait 0.5 \n expect text Goals/Goal[0] 2");
    EXPECT_FALSE(Panel().AreObjectiveIconsBusy());
}

TEST_F(GoalPanelTest, MoreThanEnoughEndsInOneCheckMarkAndANewGameTakesItAway) {
    int completions = 0;
    Panel().goalCompleted.Connect(this, [&] { ++completions; });
    AskForReds(2);
    Play("tap-cell A2 \n wait 0.4 \n expect text Goals/Goal[0] 2 \n expect gone completeCheckmark");
    Play("wait 1 \n expect exists Goals/Goal[0]/completeCheckmark \n expect gone Goals/Goal[0]/quantity");
    EXPECT_EQ(completions, 1);

    AskForReds(-1);
    Play("expect gone completeCheckmark \n expect text Goals/Goal[0] 3");
}

TEST_F(GoalPanelTest, PiecesInOrderAreListedWhileTheyAreDueAndNoOtherCardCoversThem) {
    keys = {{"useGoals", true},
            {"goalCount", 2},
            {"goal1_gemType", "White"},
            {"goal1_gemCount", 9},
            {"goal0_goalType", "AssemblePieces"},
            {"goal0_assembledPieces", {{"spawnBlockPrefab0", "Block_Red"}, {"spawnBlockPrefab1", "Block_Green"}}}};
    Show({"GGY", "RRB", "YBY"});
    Play("frames 2 \n expect exists Layer[0]/arrow \n expect gone Layer[1]/arrow");
    const auto cards = Panel().GetObject().GetComponentsInChildren<BattleGoalIcon>();
    ASSERT_EQ(cards.size(), 2u);
    EXPECT_TRUE(cards[0]->GetRect().GetWorldRect().Intersect(cards[1]->GetRect().GetWorldRect()).IsEmpty());
    Play("tap-cell A2 \n wait exists Layer[0]/check \n expect exists Layer[1]/arrow");
    Play("tap-cell A2 \n wait gone Layer \n expect exists Goals/Goal[0]/completeCheckmark");
}

TEST_F(GoalPanelTest, EveryKindOfGoalShowsWhatIsOnTheBoard) {
    const std::vector<std::pair<GoalInfo, std::string>> cases{
        {{.gemType = GemType::Red}, "gems/red"},
        {{.gemType = GemType::Power_ClearLine}, "gems/power-row"},
        {{.gemType = GemType::Obstacle, .obstacleType = ObstacleType::MagicHat}, "obstacles/rabbit"},
        {{.goalType = GoalType::UsePowerPieces, .powerPieceType = PowerPieceType::AreaClear}, "gems/power-area"},
        {{.goalType = GoalType::ClearTiles, .tileName = "*_Ca?e"}, "tiles/cage#hits2"},
        {{.goalType = GoalType::ScorePoints}, "currency/cup"},
    };
    for (const auto& [goal, picture] : cases) EXPECT_EQ(GoalPictures::Get(goal, content)->GetName(), picture);
    legend['c'] = {{"_prefab", "GridCell_Cage"}, {"_objectprefab", "Block_Red"}};
    Show({"c"});
    const GoalInfo anyTile{.goalType = GoalType::ClearTiles, .tileName = "*"};
    EXPECT_EQ(GoalPictures::Get(anyTile, view->GetGame().GetLevel())->GetName(), "tiles/cage#hits2");
}

TEST_F(GoalPanelTest, APieceOfSeveralColoursShowsThemAll) {
    const BoardLook look{.color = GemType(GetFlags(GemType::Red) | GetFlags(GemType::Blue)), .counter = 2};
    EXPECT_EQ(content.FindBlockTemplate("Block_RotatorPiece")->GetPicture(look),
              "obstacles/arrow-sign#none mixed with-red with-blue hits2");
}

}  // namespace
