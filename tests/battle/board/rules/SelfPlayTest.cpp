#include "battle/board/rules/powers/GemOperations.h"
#include "core/tables/ContentFolder.h"
#include "core/util/Strings.h"
#include "support/BoardFixture.h"

namespace {

using Kind = BoardChange::Kind;
using State = PZGame::PuzzleState;

constexpr int mostMoves = 30;

std::vector<std::string> ListDemoLevels() {
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(ContentFolder::Demo().GetRoot() / "levels")) {
        if (file.path().extension() == ".json") names.push_back(file.path().stem().string());
    }
    std::ranges::sort(names);
    return names;
}

/// All of a board that play can change.
std::string Describe(const PZGame& game) {
    const DWGameBoard& board = game.GetBoard();
    std::string text = fmt::format("turn {} state {}", game.GetTurnCount(), static_cast<int>(game.GetPuzzleState()));
    for (int goal = 0; goal < std::ssize(board.GetGoals()); ++goal)
        text += fmt::format(" {}", board.GetRemainingCount(goal));
    const auto add = [&](CellIndex cell, const BoardLook& look) {
        text += fmt::format(" {}:{}/{}/{}", cell, look.boardTemplate->name, look.counter, GetFlags(look.color));
        if (look.pose) text += look.pose;
    };
    for (const CellIndex cell : board.GetHomeCells()) add(cell, board.GetBlock(cell)->GetLook());
    for (const CellIndex cell : board.GetTiledCells()) add(cell, board.GetTile(cell)->GetLook());
    return text;
}

/// A game with a seeded player, and a spectator who knows the board from its record alone.
class SeededGame : public Object {
public:
    SeededGame(std::shared_ptr<const LevelBoardDef> level, PZGame::Options options)
        : game(std::move(level), options), player(options.seed) {
        game.changed.Connect(this, &SeededGame::Watch);
        game.StartGame();
    }

    /// False when the level is over.
    bool PlayRandomMove() {
        if (game.GetPuzzleState() != State::Play) return false;
        moveStart = game.GetBoard().GetTime();
        game.PlayMove(player.Pick(game.GetPossibleMoves()));
        return true;
    }

    void RunFrames(double frameTime) {
        do game.Advance(frameTime);
        while (!game.IsSettled());
    }

    void CheckAtRest() const {
        const DWGameBoard& board = game.GetBoard();
        ASSERT_TRUE(game.IsSettled());
        ASSERT_EQ(std::ssize(seen), board.GetHomeCells().GetCount());
        CellSet covered;
        for (const CellIndex cell : board.GetHomeCells()) {
            const PZGameBlock& block = *board.GetBlock(cell);
            ASSERT_TRUE(block.IsInPlay() && !covered.Overlaps(block.GetCells())) << cell;
            ASSERT_EQ(seen.at(block.GetSerial()), std::pair(cell, block.GetGemType()));
            covered |= block.GetCells();
        }
        ASSERT_EQ(covered, board.GetOccupiedCells());
        const CellSet floating =
            (board.GetColoredGems() - board.GetImmovableCells()).MovedDown() & board.GetEmptyCells();
        ASSERT_TRUE(floating.IsEmpty());
    }

    PZGame game;
    /// Each change with its end, counted from the start of its move.
    std::vector<std::tuple<Kind, BlockSerial, CellIndex, CellIndex, double>> history;

private:
    void Watch(const BoardChange& change) {
        history.emplace_back(change.kind, change.piece, change.from, change.to, change.endTime - moveStart);
        switch (change.kind) {
        case Kind::Entered:
        case Kind::Appeared: seen[change.piece] = {change.to, change.look.gemType}; break;
        case Kind::Fell:
        case Kind::Moved: seen.at(change.piece).first = change.to; break;
        case Kind::Changed:
        case Kind::Damaged: seen.at(change.piece).second = change.look.gemType; break;
        case Kind::Destroyed:
        case Kind::Removed: EXPECT_EQ(seen.erase(change.piece), 1u); break;
        default: break;
        }
    }

    BoardRandom player;
    std::map<BlockSerial, std::pair<CellIndex, GemType>> seen;
    double moveStart = 0;
};

/// Mostly as the battle plays; every fourth seed swaps, and every fourth lets pieces slide.
PZGame::Options GetOptions(uint64_t seed) {
    return {seed % 4 == 1 ? GameMode::Swap2ToMatch3 : GameMode::Tap1ToMatch2, seed, seed % 4 == 2};
}

void PlayAndCheck(std::shared_ptr<const LevelBoardDef> level, uint64_t seed) {
    SCOPED_TRACE(seed);
    SeededGame played(std::move(level), GetOptions(seed));
    played.game.RunToEnd();
    for (int move = 1; move <= mostMoves && played.PlayRandomMove(); ++move) {
        played.game.RunToEnd();
        ASSERT_EQ(played.game.GetTurnCount(), move);
        ASSERT_NO_FATAL_FAILURE(played.CheckAtRest());
    }
}

class SelfPlayTest : public testing::TestWithParam<std::string> {
protected:
    const std::shared_ptr<const LevelBoardDef> level = LevelBoardDef::LoadFromFile(
        ContentFolder::Demo().GetRoot() / "levels" / (GetParam() + ".json"), GetTestContent());
};

TEST_P(SelfPlayTest, EveryMoveEndsAndTheRecordTellsTheWholeBoard) {
    EXPECT_THAT(level->warnings, testing::IsEmpty());
    for (uint64_t seed = 0; seed < 60; ++seed) ASSERT_NO_FATAL_FAILURE(PlayAndCheck(level, seed));
}

TEST_P(SelfPlayTest, FrameByFrameAndRunToEndPlayTheSameGame) {
    for (uint64_t seed = 0; seed < 4; ++seed) {
        SeededGame skipped(level, GetOptions(seed));
        SeededGame watched(level, GetOptions(seed));
        for (int move = 0; move <= mostMoves; ++move) {
            skipped.game.RunToEnd();
            watched.RunFrames(move % 2 ? 1. / 60 : 0.137);
            ASSERT_EQ(Describe(watched.game), Describe(skipped.game)) << "seed " << seed;
            watched.PlayRandomMove();
            if (!skipped.PlayRandomMove()) break;
        }
        EXPECT_TRUE(watched.history == skipped.history) << "seed " << seed;
    }
}

TEST_P(SelfPlayTest, TapsIntoFallingPiecesDoNotDependOnTheFrameRate) {
    SeededGame slow(level, GetOptions(0));
    SeededGame fast(level, GetOptions(0));
    for (int tap = 0; tap < 100; ++tap) {
        slow.game.Advance(1. / 8);
        for (int frame = 0; frame < 16; ++frame) fast.game.Advance(1. / 128);
        slow.PlayRandomMove();
        fast.PlayRandomMove();
    }
    EXPECT_TRUE(slow.history == fast.history);
    slow.game.RunToEnd();
    slow.CheckAtRest();
}

TEST_P(SelfPlayTest, LookingAheadPlaysLikeTheBoardAndLeavesItAlone) {
    SeededGame played(level, GetOptions(0));
    played.game.RunToEnd();
    for (uint64_t move = 0; move < 10 && played.game.GetPuzzleState() == State::Play; ++move) {
        const std::string before = Describe(played.game);
        const std::unique_ptr<PZGame> copy = played.game.CopyForLookAhead(move);
        const PossibleMove chosen = copy->GetPossibleMoves().back();
        copy->PlayMove(chosen);
        copy->RunToEnd();
        ASSERT_EQ(Describe(played.game), before);

        played.game.GetBoard().random = BoardRandom(move);
        played.game.PlayMove(chosen);
        played.game.RunToEnd();
        ASSERT_EQ(Describe(played.game), Describe(*copy));
    }
}

INSTANTIATE_TEST_SUITE_P(DemoLevels, SelfPlayTest, testing::ValuesIn(ListDemoLevels()),
                         [](const auto& level) { return ReplaceAll(level.param, "-", "_"); });

class JumbleTest : public BoardFixture {
protected:
    JumbleTest() {
        for (int i = 0; i < 6; ++i) Spawn({"Block_Red", "Block_Blue", "Block_Green", "Block_Yellow"});
    }

    std::shared_ptr<const LevelBoardDef> MakeJumble(uint64_t seed) {
        const BoardContent& content = GetTestContent();
        BoardRandom random(seed);
        keys = {{"spawner3_spawnList",
                 {{"spawnBlockPrefab0", "Block_Red"},
                  {"spawnWeight0", 9},
                  {"spawnBlockPrefab1", random.Pick(content.GetBlockTemplates()).name}}}};
        const auto anyCell = [&](std::string_view key) {
            return fmt::format("gridcell{}{}", random.GetRandomIndex(63), key);
        };
        for (int i = 0; i < 18; ++i) keys[anyCell("_objectprefab")] = random.Pick(content.GetBlockTemplates()).name;
        for (int i = 0; i < 8; ++i) keys[anyCell("_prefab")] = random.Pick(content.GetTileTemplates()).name;
        const Picture picture = {"_......", ".......", ".......", ".._....", ".......",
                                 "....#..", ".......", ".......", "......#"};
        return LevelBoardDef::Deserialize(WriteJson(MakeLevel(picture)), content);
    }
};

TEST_F(JumbleTest, AnyMixOfPiecesTilesAndHolesPlays) {
    for (uint64_t seed = 0; seed < 80; ++seed) ASSERT_NO_FATAL_FAILURE(PlayAndCheck(MakeJumble(seed), seed));
}

TEST_F(JumbleTest, AbilitiesAndShufflesMayBreakInAtAnyMoment) {
    const std::array<void (*)(PZGame&), 5> interruptions = {
        [](PZGame& game) { GemOperations(game).DestroyGems(CellSet::OfArea(2, 3, 3, 3)); },
        [](PZGame& game) {
            GemOperations(game).SwapColors(GemOperations::PickRandom(game, game.GetBoard().GetColoredGems(), 5),
                                           GemType::Red);
        },
        [](PZGame& game) { GemOperations(game).RandomizeBlocks(); },
        [](PZGame& game) { game.Shuffle(false); },
        [](PZGame& game) { game.Reshuffle(); },
    };
    for (uint64_t seed = 0; seed < 40; ++seed) {
        SCOPED_TRACE(seed);
        SeededGame played(MakeJumble(seed), GetOptions(seed));
        BoardRandom random(seed);
        for (int move = 0; move < 10; ++move) {
            played.game.RunToEnd();
            ASSERT_NO_FATAL_FAILURE(played.CheckAtRest());
            if (!played.PlayRandomMove()) break;
            played.game.Advance(random.GetRandomIndex(60) / 100.);
            if (played.game.GetEnding() == PZGame::Ending::Open) random.Pick(interruptions)(played.game);
        }
    }
}

class MoveListTest : public BoardFixture {};

TEST_F(MoveListTest, ListsExactlyTheMovesThatTryingEveryOneFinds) {
    legend['n'] = {{"_prefab", "Test_Net"}};
    Spawn({"Block_Red", "Block_Red", "Block_Blue", "Block_Blue", "Block_Green", "Block_Yellow", "Block_Black",
           "Test_Box"});
    for (options.seed = 0; options.seed < 12; ++options.seed) {
        if (options.seed == 6) Spawn({"Block_Rainbow"});
        const bool swaps = options.seed % 2;
        options.gameMode = swaps ? GameMode::Swap2ToMatch3 : GameMode::Tap1ToMatch2;
        Start({".........", "..n...#..", ".........", "_....n..."});
        BeginTurn();
        game->RunToEnd();

        std::set<std::pair<CellIndex, CellIndex>> listed, working;
        for (const PossibleMove& move : game->GetPossibleMoves()) {
            if (swaps) listed.insert(std::minmax(move.from, move.to));
            for (const CellIndex cell : swaps ? CellSet() : move.cells) listed.insert({cell, cell});
        }
        for (const CellIndex from : Board().GetCells()) {
            for (const CellIndex to :
                 swaps ? CellSet::Of(from).GetNeighbors() & Board().GetCells() : CellSet::Of(from)) {
                const PZGame::MoveResult result = game->CopyForLookAhead(0)->PlayMove({{}, from, to});
                if (result == PZGame::MoveResult::Played) working.insert(std::minmax(from, to));
            }
        }
        EXPECT_EQ(listed, working) << "seed " << options.seed;
    }
}

}  // namespace
