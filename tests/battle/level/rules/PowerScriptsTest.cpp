/*
 * Checks which cells each power script aims at and what it does to the board once fired. Aiming is
 * tested apart from firing: a table of cases is played over many seeds, and the chosen cells are
 * drawn as a picture that shows which are certain and which are left to chance. The other tests
 * fire the power through the fixture and compare boards, goals or the order of hits. The last ones
 * load rows from text to check fallbacks between powers and the reports on faulty rows.
 */
#include <set>

#include "battle/board/rules/obstacles/PZGameBlockObstaclePotion.h"
#include "battle/level/rules/powers/DWPowerScripts.h"
#include "support/LogCapture.h"
#include "support/TextTables.h"
#include "tests/battle/level/rules/LevelFixture.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// Enough seeds to tell "sometimes" from "always" and "never": a cell that is chosen half the time
// is hit by all 30 seeds, or by none, about once in a billion tries each. A rule with rarer
// choices would need more.
constexpr uint64_t seedCount = 30;

class PowerScriptsTest : public LevelFixture {
protected:
    PowerScriptsTest() {
        // The counter of 3 lets a crate outlast a single hit, which the cases on extra damage rely
        // on.
        legend['C'] = {{"_objectprefab", "Block_Crate"}, {"_Block_startingCounter", 3}};
        legend['D'] = {{"_objectprefab", "Block_RubberDuck"}};
        legend['F'] = {{"_objectprefab", "Block_Fish"}};
        legend['H'] = {{"_objectprefab", "Block_MagicHat"}};
        legend['L'] = {{"_objectprefab", "Block_Pinata_Large"}};
        legend['O'] = {{"_objectprefab", "Block_Potion"}};
        // A plain green gem that lies on a mat, so the same cell can be a target for its gem or
        // for its tile.
        legend['m'] = {{"_objectprefab", "Block_Green"}, {"_prefab", "GridCell_Mat"}};
    }

    void GivePower(std::string_view script, std::array<const char*, 3> params = {"", "", ""}, JsonObject row = {}) {
        row["PowerScript"] = script;
        // A targeted power goes for the goals every time, unless the caller's row already holds
        // another rate, which emplace leaves alone.
        row.emplace("ObjectiveTarget", 100);
        // A caller that passes fewer than three parameters leaves null pointers in the rest of the
        // array. They are written as empty strings.
        for (int index = 0; index < 3; ++index)
            row[fmt::format("Param{}", index + 1)] = params[index] ? params[index] : "";
        LevelFixture::GivePower(row);
    }

    /// Over many seeds, as a picture: "!" is always a target, "~" sometimes and "." never. Each seed must choose
    /// `count` cells.
    Picture DrawTargets(const Picture& picture, size_t count) {
        std::array<uint64_t, cellIndexCount> hits{};
        // The loop counts in the setup itself, because Begin builds a new run from it each time.
        // Without a new run for every seed, the choices would not vary.
        for (setup.seed = 0; setup.seed < seedCount; ++setup.seed) {
            Begin(picture);
            // Aiming only chooses the cells. Nothing is fired, so the board stays as it was drawn.
            const PowerShot shot = DWPowerScripts::Aim(*run, power);
            EXPECT_EQ(shot.targets.size(), count) << "seed " << setup.seed;
            // The set counts a cell once per seed even if the shot names it twice. Otherwise its
            // hits could pass the number of seeds, and a certain target would be drawn as "~".
            for (const CellIndex cell : std::set(shot.targets.begin(), shot.targets.end())) ++hits[cell];
        }
        Picture drawn = picture;
        for (const CellIndex cell : Board().GetCells()) {
            // Only a cell that every seed has hit equals the seed count.
            drawn[GetRow(cell)][GetColumn(cell)] = hits[cell] == seedCount ? '!' : hits[cell] > 0 ? '~' : '.';
        }
        return drawn;
    }
};

// One row of the table: a script with its parameters, fired at a board under one goal. No board in
// the table holds a white gem, so a row that keeps the default goal has nothing on it that the
// goal asks for.
struct TargetCase {
    const char* script;
    std::array<const char*, 3> params;
    Picture board;
    // The size of the whole target list. For ConvertGems with
    // "Power_ClearArea:2,Red:0,Power_ClearLine" it is 2 + 0 + 1 = 3, as an entry without a number
    // stands for one.
    size_t count;
    // For DamageArea with "3x2" on three rows, the area covers rows 1 and 2 or rows 2 and 3. The
    // middle row is therefore hit by every seed and drawn as "!", the others as "~".
    Picture targets;
    /// The gem or the obstacle that the level asks for.
    std::string goal = "White";
};

// Yellow charges the power.
// clang-format off
const TargetCase targetCases[] = {
    {"ConvertGems", {"Power_ClearArea:2,Red:0,Power_ClearLine"}, {"RC*", "YBB", "CCC"}, 3, {"~..", "~~~", "..."}},
    {"ConvertGemsTargeted", {"Power_ClearArea:4"}, {"RRRB", "RRGB", "KKKK", "KKKC"}, 4, {"~~~!", "~~!!", "....", "...."}},
    {"ConvertGemsNextTo", {"Power_ClearArea:9", "Blue"}, {"RGR", "YBC", "KGG"}, 3, {".!.", "!..", ".!."}},
    {"ConvertGemsNextTo", {"Power_ClearArea", "Blue"}, {"RGR", "YBC", "KGG"}, 0, {"...", "...", "..."}},
    {"ConvertToColorClear", {"9"}, {"RYC", "YBB", "CCC"}, 3, {"!..", ".!!", "..."}},
    {"ConvertToColorClearTargeted", {"1"}, {"RRR", "RRB", "YYY"}, 1, {"...", "..!", "..."}},
    {"ConvertGemsForBonuses", {"Power_ClearColor:2"}, {"RRR", "YYY", "YYB"}, 2, {"~~~", "...", "..!"}},
    {"ConvertGemsForBonuses", {"Power_ClearColor:3"}, {"RYB", "YYY", "YYB"}, 3, {"!.!", "...", "..!"}},
    {"GatherGems", {}, {"BRR", "BBR", "GGY"}, 3, {"!..", "!!.", "..."}},
    {"Scramble", {}, {"RC*", "YBB", "CCC"}, 4, {"!..", "!!!", "..."}},
    {"TriggerPowerGems", {"-1"}, {"-R*", "YBB", "CCb"}, 3, {"!.!", "...", "..!"}},
    {"PreventSpawn", {"Blue", "2"}, {"-R*", "YBB", "CCb"}, 2, {"...", ".!!", "..."}},
    {"GenerateBubbles", {"9", "GridCell_Bubble"}, {".R*", "CBB", "CCC"}, 4, {"!!.", ".!!", "..."}},

    {"DamageRows", {"-1"}, {"RDB", "GGY", "CKP"}, 8, {"!.!", "!!!", "!!!"}},
    {"DamageRowsTargeted", {"1"}, {"RGB", "GGY", "CCC"}, 3, {"...", "...", "!!!"}, "Crate"},
    {"DamageRowsTargeted", {"1"}, {"RGB", "GG*", "CCC"}, 3, {"!!!", "...", "..."}},
    {"DamageRows_IgnoreObjectives", {"3"}, {"RGB", "GGR", "CKP"}, 7, {".!!", "!!.", "!!!"}, "Red"},
    {"DamageColumns", {"1"}, {"RGB", "GGY", "CKP"}, 3, {"~~~", "~~~", "~~~"}},
    {"DamageColumnsTargeted", {"1"}, {"BBG", "BBY", "BBP"}, 3, {"..!", "..!", "..!"}},
    {"DamageColumns_IgnoreObjectives", {"3", "Red"}, {"RGB", "GGR", "CKP"}, 9, {"!!!", "!!!", "!!!"}, "Red"},
    {"DamageArea", {"-1", "", "3x2"}, {"RGB", "GGY", "CKP"}, 6, {"~~~", "!!!", "~~~"}},
    {"DamageArea", {"1", "", "9x2"}, {"RGB", "GGY", "CKP"}, 6, {"~~~", "!!!", "~~~"}},
    {"DamageAreaTargeted", {"1", "", "2x2"}, {"RGB", "GGY", "KPC"}, 4, {"...", ".!!", ".!!"}, "Crate"},
    {"DamageArea_IgnoreObjectives", {"1", "", "3x3"}, {"RGB", "GGY", "KPC"}, 8, {"!!!", "!!!", "!!."}, "Crate"},
    {"DamageX", {"1", "", "2"}, {"RGBK", "GGYR", "KPBG", "RYKP"}, 5, {"....", ".!.!", "..!.", ".!.!"}},
    {"DamageX", {"1", "", "2000000000"}, {"RGB", "GGY", "CKP"}, 5, {"!.!", ".!.", "!.!"}},
    {"DamageXTargeted", {"1", "", "2"}, {"RGBKY", "GGYRB", "KPBGK", "RYKPC"}, 5, {".....", "..!.!", "...!.", "..!.!"}, "Crate"},
    {"DamageX_IgnoreObjectives", {"1", "", "2"}, {"RGBK", "GGYR", "KPBG", "RYKP"}, 4, {"....", ".!..", "..!.", ".!.!"}, "Red"},
    {"DamageRandomGems", {"4"}, {"R*Y", "BBY", "CYY"}, 4, {"!~.", "!!.", "~.."}},
    {"DamageRandomGems", {"2", "", "Crate"}, {"R*Y", "BBY", "CCY"}, 2, {"...", "...", "!!."}},
    {"DamageRandomGemsTargeted", {"2"}, {"RBB", "*BB", "CBY"}, 2, {"!..", "...", "!.."}, "Crate"},
    {"DamageRandomGemsUnderTarget", {"2", "", "Potion, RubberDuck"}, {"DBB", "YGO", "RKC"}, 2, {"...", "...", "!.!"}},
    {"DamageRandomGemsUnderTargetTargeted", {"1", "", "RubberDuck"}, {"DBB", "RBB", "BBG"}, 1, {"...", "!..", "..."}},
    {"DamageRandomGemsFromLine", {"Horizontal:2", "9"}, {"R*B", "GGY", "C*P"}, 5, {"~.~", "!!!", "~.~"}},
    {"DamageRandomGemsFromLineTargeted", {"Vertical:7", "1"}, {"RKB", "GGY", "CKP"}, 1, {"...", "...", "!.."}, "Crate"},
    {"DamageObjectives", {"4"}, {"RGB", "GGY", "CCP"}, 4, {"!~~", "~~~", "!!~"}, "Red"},
    {"DamageObjectives", {"4", "", "Red"}, {"RGB", "GGY", "CCP"}, 1, {"!..", "...", "..."}, "Red"},
    {"DamageObjectives", {"2"}, {"L.B", "..B", "CDD"}, 2, {"!..", "...", "!.."}, "Pinata_Large"},
    {"DamagePrioritized", {"3"}, {"DBB", "RGG", "RKK"}, 3, {".~~", "!~~", "!~~"}, "RubberDuck"},
    {"DamagePrioritized", {"2"}, {"RBB", "GGG", "KKP"}, 2, {"!..", "...", "..!"}},
    {"DamagePrioritized", {"9"}, {"HBB", "GGG", "KKP"}, 8, {".!!", "!!!", "!!!"}},
};
// clang-format on

TEST_F(PowerScriptsTest, EachRuleChoosesItsCells) {
    for (const TargetCase& each : targetCases) {
        SCOPED_TRACE(fmt::format("{} in case {}", each.script, &each - targetCases));
        // A goal that is no gem type is taken as an obstacle. The count of 99 is more than any of
        // these boards holds, so the goal stays open.
        ParseEnum<GemType>(each.goal) ? AskFor(each.goal, 99) : AskForObstacle(each.goal, 99);
        GivePower(each.script, each.params);
        EXPECT_EQ(DrawTargets(each.board, each.count), each.targets);
    }
}

TEST_F(PowerScriptsTest, ATargetedPowerGoesForGoalsOnlyAsOftenAsItsRowSays) {
    keys = {{"useGoals", true},
            {"goalCount", 1},
            {"goal0_goalType", "ClearTiles"},
            {"goal0_tileName", "GridCell_Mat"},
            {"goal0_tileCount", -1}};
    for (const auto& [rate, sign] : {std::pair(0, '.'), {50, '~'}, {100, '!'}}) {
        GivePower("DamageRandomGemsTargeted", {"1"}, {{"ObjectiveTarget", rate}});
        // The green gem on the mat at A3 is the only cell that serves the goal. At rate 0 no seed
        // may choose it, at 50 some do and at 100 all do, though one of nine gems is hit each
        // time.
        EXPECT_EQ(DrawTargets({"RBK", "GGP", "mGG"}, 1)[2][0], sign) << rate;
    }
}

TEST_F(PowerScriptsTest, ConversionsFollowTheirListAndCountForTheGoals) {
    AskFor("Red", 99);
    // The list is worked off from the left: of eight reds, two become area gems and three line
    // gems, so only three are left for the nine blues.
    GivePower("ConvertGems", {"Power_ClearArea:2, Power_ClearLine|Power_ClearVertical:3, Blue:9"});
    Begin({"RRR", "RRR", "RRC"});
    Fire();
    EXPECT_THAT((std::array{Count('*'), Count('|') + Count('-'), Count('B')}), ElementsAre(2, 3, 3));
    // Reds that are converted count as collected: 99 - 8 = 91.
    EXPECT_EQ(Board().GetRemainingCount(0), 91);
}

TEST_F(PowerScriptsTest, AColorClearTakesTheColorOfTheGemThatItReplaces) {
    GivePower("ConvertGemsOrColorClear", {"Power_ClearArea:2,Power_ClearColor:4"});
    const Picture before = {"YYY", "RGB", "KPW"};
    Begin(before);
    Fire();
    EXPECT_EQ(Count('*'), 2);
    // Without the area gems, only the color clears are left. Each is drawn as the small letter of
    // its color, which must match the gem that stood in the same cell before.
    for (const CellIndex cell : Board().GetPowerGems() - Board().GetCellsOf(GemType::Power_ClearArea)) {
        EXPECT_EQ(Draw()[GetRow(cell)][GetColumn(cell)], std::tolower(before[GetRow(cell)][GetColumn(cell)]));
    }
}

TEST_F(PowerScriptsTest, OperationsLeaveTheseBoards) {
    // In the first case a red gem becomes a color clear and goes off at once, so all four reds
    // vanish and the yellows fall. In the third, "Crate:2" is enough to break a crate with a
    // counter of 3, and the gems above it drop. In the last, the number belongs to another
    // obstacle, and the crate stands.
    const std::tuple<const char*, std::array<const char*, 3>, Picture, Picture> cases[] = {
        {"ConvertToColorClear", {"1"}, {"RYR", "YRY", "YYR"}, {"...", "YY.", "YYY"}},
        {"TriggerPowerGems", {"1"}, {"R-G", "BKP", "YYG"}, {"...", "BKP", "YYG"}},
        {"DamageObjectives", {"1", "Crate:2"}, {"RKG", "BKP", "YYC"}, {"RK.", "BKG", "YYP"}},
        {"DamageObjectives", {"1", "Crate, Jelly:5"}, {"RKG", "BKP", "YYC"}, {"RKG", "BKP", "YYC"}},
    };
    for (const auto& [script, params, before, after] : cases) {
        GivePower(script, params);
        Begin(before);
        EXPECT_TRUE(Fire());
        EXPECT_EQ(Draw(), after) << script;
    }
}

TEST_F(PowerScriptsTest, ASweepHitsEveryTargetInItsDirection) {
    // Zigzag turns the direction after each line. ToLeft runs from C2 to A2 and comes back from A3
    // to C3, while ToUp goes up column A, down column B and up column C.
    const std::tuple<const char*, bool, const char*> cases[] = {
        {"ToRight", false, "A2 B2 C2 A3 B3 C3 "},
        {"ToLeft", true, "C2 B2 A2 A3 B3 C3 "},
        {"ToUp", true, "A3 A2 B2 B3 C3 C2 "},
    };
    for (const auto& [direction, zigZag, expected] : cases) {
        GivePower("DamageRows", {"-1"}, {{"LineClearDir", direction}, {"ZigZag", zigZag}});
        Begin({"###", "RRB", "GCK"});
        Fire();
        std::string order;
        for (const BoardChange& change : changes) {
            // Only hits by the power itself are listed. Other changes, such as falling gems, would
            // blur the order.
            if (change.cause == DestroyType::Ability) order += PZGameGridCell::GetGridCellString(change.from) + " ";
        }
        EXPECT_EQ(order, expected) << direction;
    }
}

TEST_F(PowerScriptsTest, GatheringMakesOneGroupOfTheMostCommonColor) {
    GivePower("GatherGems");
    Begin({"RBGR", "KRYB", "BBRG", "RYKR"});
    Fire();
    const CellSet red = Board().GetCellsOf(GemType::Red);
    // The board holds six reds and only four blues. The count must stay at six, as gathering may
    // move gems but not make or lose them.
    EXPECT_EQ(red.GetCount(), 6);
    // The flood spreads from one red cell through its red neighbours. If it covers all the reds,
    // they form a single group.
    EXPECT_EQ(CellSet::Of(red.GetFirst()).Flood(red), red);
}

TEST_F(PowerScriptsTest, SomeChangeTheRulesOrTheGoalsAndLeaveThePieces) {
    const Picture board = {"RRB", "OGY", "OKH"};
    // Each call begins the level anew, so no operation sees what an earlier one has changed.
    const auto fire = [&](const char* script, std::array<const char*, 3> params, JsonObject row = {}) {
        GivePower(script, params, row);
        Begin(board);
        EXPECT_TRUE(Fire());
        EXPECT_EQ(Draw(), board) << script;
    };
    AskForObstacle("MagicHat", 9);
    // This has to follow AskForObstacle, which sets the moves to unlimited.
    keys["maxMoves"] = 5;

    fire("AddMoves", {"2"});
    EXPECT_EQ(run->GetMovesLeft(), 7);
    fire("PreventSpawn", {"Blue", "3"});
    EXPECT_TRUE(run->effects.IsSpawnPrevented(GemType::Blue));
    fire("IncreaseSpawnRate", {"Red", "0.5", "3"});
    EXPECT_EQ(run->effects.GetSpawnRate(GemType::Red), 0.5f);
    fire("ScoreObjective", {"4", "MagicHat"}, {{"RequiredTarget", "MagicHat"}});
    // Four of the nine hats are scored without touching the one on the board: 9 - 4 = 5.
    EXPECT_EQ(Board().GetRemainingCount(0), 5);
    EXPECT_EQ(GetChanges(BoardChange::Kind::Collected).size(), 4u);
    fire("GenerateBubbles", {"4", "Prefabs/GridCell_Bubble"});
    EXPECT_EQ(Board().FindTiles("GridCell_Bubble").GetCount(), 4);
    fire("TurnPotionsIntoLovePotions", {"1"});
    const auto isLove = [&](auto cell) {
        return dynamic_cast<PZGameBlockObstaclePotion&>(*BlockAt(cell)).IsLovePotion();
    };
    // Both potions start alike and one is turned, so exactly one of the two must be a love potion.
    // Which one is left to chance.
    EXPECT_NE(isLove("A2"), isLove("A3"));
}

TEST_F(PowerScriptsTest, APowerThatOnlySetsOffPowerGemsWaitsForOne) {
    GivePower("TriggerPowerGems", {"1"});
    Begin({"RRB", "GKY", "BKP"});
    // Fire has filled the charge, so the refusal comes from the board, which holds no power gem.
    // The charge must be kept for a later turn.
    EXPECT_FALSE(Fire());
    EXPECT_TRUE(run->power.state.IsCharged());
}

TEST_F(PowerScriptsTest, ARowWhoseRequirementIsNotMetHandsOverToItsFallback) {
    const TextTables tables;
    // Every opening brace is replaced to give each row a script, so the text may hold no brace
    // besides those that open a row. The fallbacks run from potion through duck, hat and mat to
    // white, which points back to duck.
    PowerDataManager::Instance().LoadText(ReplaceAll(R"json([
        {"PowerID": "potion", "RequiredTarget": "SCRIPT: RegularPotionExists()", "FailPowerID": "duck"},
        {"PowerID": "duck", "RequiredTarget": "SCRIPT: BlockExistsWithGemsUnder(RubberDuck)", "FailPowerID": "hat"},
        {"PowerID": "hat", "RequiredTarget": "MagicHat", "FailPowerID": "mat"},
        {"PowerID": "mat", "RequiredTarget": "SCRIPT: TileGoalIsNotMet(GridCell_Mat)", "FailPowerID": "white"},
        {"PowerID": "white", "RequiredTarget": "White", "FailPowerID": "duck"}])json",
                                                     "{", R"({"PowerScript": "Scramble", )"));
    const auto getFiring = [&](const Picture& picture) {
        Begin(picture);
        return DWPowerScripts::GetTriggeredPowerData(*game, *PowerDataManager::Instance().GetData(0)).ID;
    };
    EXPECT_EQ(getFiring({"DOB", "RGB", "RGH"}), "potion");
    EXPECT_EQ(getFiring({"DRB", "RGB", "RGH"}), "duck");
    // The duck is still there, but no gems lie under it, so its row hands over as well.
    EXPECT_EQ(getFiring({"DRB", "#GB", "#GH"}), "hat");
    // No row's requirement is met. White would hand over to duck, which was already tried, so the
    // search stops there and white fires.
    EXPECT_EQ(getFiring({"KRB", "RGB", "mGY"}), "white") << "The chain has come round";

    // The hat goal names no count, so the hat on the board no longer meets the requirement. The
    // tile goal's name ends in a wildcard, which must match the mat.
    keys = {{"useGoals", true},
            {"goalCount", 2},
            {"goal0_gemType", "Obstacle"},
            {"goal0_obstacleType", "MagicHat"},
            {"goal1_goalType", "ClearTiles"},
            {"goal1_tileName", "GridCell_M*"},
            {"goal1_tileCount", 1}};
    EXPECT_EQ(getFiring({"KRB", "RGB", "mGH"}), "mat") << "No more rabbits are asked for";
}

TEST_F(PowerScriptsTest, ARowThatCouldNotFireIsReportedWhenTheTableLoads) {
    const TextTables tables;
    const LogCapture log;
    PowerDataManager::Instance().LoadText(R"json([{"PowerScript": "Explode"}, {"PowerScript": "DamageRows"},
        {"PowerScript": "DamageArea", "Param1": "1", "Param3": "3"},
        {"PowerScript": "DamageRows", "Param1": "1", "Param2": "Create:2"},
        {"PowerScript": "ConvertGems", "Param1": "Power_ClearAll"},
        {"PowerScript": "Scramble", "RequiredTarget": "SCRIPT: RegularPotionExists("}])json");
    // One report for each of the six rows, in the order of the table: an unknown script, a missing
    // number, an area without two sides, an unknown obstacle, an unknown gem and a condition that
    // cannot be read. Only the last row is kept.
    EXPECT_THAT(log.errors, ElementsAre(HasSubstr("Explode"), HasSubstr("Param1"), HasSubstr("Param3"),
                                        HasSubstr("Create"), HasSubstr("Power_ClearAll"), HasSubstr("no condition")));
    EXPECT_EQ(PowerDataManager::Instance().GetDataCount(), 1) << "The row with an unknown condition has its fallback";
}

}  // namespace
