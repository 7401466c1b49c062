/*
 * Runs a playable game without a fight around it: the page itself is the game's BattleHooks and
 * answers whose turn it is and whether an item should drop. OnFirstFrame loads the tables and
 * hands the view its counters before OnClickReset starts the first game. The buttons then act on
 * the running game through Game() and Board(), which ask the view each time, so they follow a
 * reset. Modes that light the board or limit input are ended by ClearLights before another begins.
 */
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/powers/GemOperations.h"
#include "battle/board/rules/powers/PowerClears.h"
#include "battle/board/tables/GemModifierData.h"
#include "battle/board/tables/LevelData.h"
#include "battle/board/view/BoardInput.h"
#include "battle/board/view/BoardView.h"
#include "battle/board/view/marks/BattleCounterIcon.h"
#include "battle/board/view/marks/BoardIndicators.h"
#include "battle/board/view/marks/BoardLighting.h"
#include "battle/board/view/marks/HudFlights.h"
#include "battle/board/view/marks/PZGameGemModifierIcon.h"
#include "battle/level/LevelBoards.h"
#include "core/tables/ContentFolder.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

namespace {

constexpr int modifierStrength = 3;
constexpr int modifierAmount = 40;
constexpr int middleRow = 4;
constexpr std::array amounts{-45, 60, -120, 35, -380};
constexpr int itemColumn = 3;
constexpr float itemRestSeconds = 0.5f;

/// A real board, with plates that do to it what a fight or a tutorial would.
class BoardPage : public Component, public BattleHooks {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, view, medal, moves, bag, bagCount, caption, rewards);
        ACTIONS(f, OnClickModify, OnClickNumbers, OnClickTarget, OnClickTutorial, OnClickTurn);
        ACTIONS(f, OnClickItem, OnClickBonus, OnClickReset);
    }

    void OnFirstFrame() override {
        // The tables come first, because OnClickReset at the end of this method reads the level
        // data from them.
        Tables::LoadAll(ContentFolder::Demo());
        lighting = view->GetComponent<BoardLighting>();
        view->itemPictures = rewards;
        HudFlights& flights = *view->GetComponent<HudFlights>();
        flights.moveCounter = medal;
        flights.itemCounter = bag;
        OnClickReset();
    }

    void OnLateFrame() override {
        const int movesLeft = Game().GetMovesLeft();
        // Writes the label only when the number has changed. The start value of -1 differs from a
        // real count, so the first frame writes it.
        if (std::exchange(shownMoves, movesLeft) != movesLeft) moves->SetText(std::to_string(movesLeft));
    }

private:
    int GetCurrentPlayerIndex() const override { return playerIndex; }
    // No battle is there to open the turn, so the page does it as soon as the game reports ready.
    void OnReady(PZGame& game) override {
        game.BeginTurn();
        game.AcceptMoves();
    }

    std::optional<ItemDrop> CheckForItemDrop() override {
        // The wish is used up by the first call that finds it, so one click brings one item
        // however often the game asks.
        if (!std::exchange(isItemDue, false)) return std::nullopt;
        // Goes through the pictures in turn: with three of them, the drops take 0, 1, 2 and then 0
        // again. The list must hold at least one, as its size is the divisor.
        const int index = droppedItems++ % static_cast<int>(rewards.size());
        return ItemDrop{Board().GetContent().FindBlockTemplate("Block_Item"), index};
    }

    PZGame& Game() const { return view->GetGame(); }
    DWGameBoard& Board() const { return Game().GetBoard(); }

    void OnClickReset() {
        // A drop still under way would otherwise wake up and destroy gems in the new game.
        dropping.Stop();
        playerIndex = 0;
        isItemDue = false;
        const auto level = LevelBoards::Load(*LevelDataManager::Instance().GetData(0));
        // Each reset takes the next seed, beginning with 1, so the boards differ from one another
        // but come in the same order at every start.
        view->Show(std::make_shared<PZGame>(level, PZGame::Options{.seed = ++seed, .hooks = this}));
    }

    /// One of each kind: the player's from the top down, the opponent's from the middle down.
    void OnClickModify(int owner) {
        // Owner 0 starts at row 0 and owner 1 at row 1 * 4 = 4. Only coloured gems within the area
        // are taken.
        CellSet gems = Board().GetColoredGems() & CellSet::OfArea(0, owner * middleRow, maxGridSize, maxGridSize);
        // Ends early when the gems run out, in which case the later kinds are not shown.
        for (int kind = 1; kind <= static_cast<int>(GemModifier::Submission) && !gems.IsEmpty(); ++kind) {
            const auto modifier = static_cast<GemModifier>(kind);
            Board().GetBlock(gems.GetFirst())->SetGemModifier(modifier, modifierStrength, modifierAmount, owner);
            // Takes the gem just marked out of the set, so the next kind lands on another one.
            gems -= CellSet::Of(gems.GetFirst());
        }
        caption->SetText("Teal is yours and red is theirs; dark acts on both. Their traps are hidden.");
    }

    void OnClickNumbers() {
        BoardIndicators& indicators = *view->GetComponent<BoardIndicators>();
        for (int i = 0; i < std::ssize(amounts); ++i) {
            // Two amounts share a level: -45 and 60 get i / 2 = 0, -120 and 35 get 1, and -380
            // gets 2.
            const auto level = static_cast<GemDamageIndicator::BoostLevel>(i / 2);
            indicators.ShowDamageOrHeal(CellAt(i + 1, middleRow - 1), amounts[i])->SetTextBoostLevel(level);
        }
        caption->SetText("Damage is white and healing green: weakened, usual and boosted.");
    }

    // Counts only gems whose mark can be seen. OnClickTarget and Explain both go by this set, so a
    // hidden trap is neither lit nor given away by a tap.
    CellSet GetMarkedGems() const {
        return Board().GetModifiedGems(GemModifier::None).Where([this](CellIndex cell) {
            return PZGameGemModifierIcon::IsShownOn(Board().GetBlock(cell)->GetLook());
        });
    }

    void OnClickTarget() {
        ClearLights();
        const CellSet marked = GetMarkedGems();
        if (marked.IsEmpty()) return caption->SetText("Put some marks on the board first.");
        lighting->SetFaded(Board().GetCells(), true);
        lighting->SetHighlighted(marked, true);
        // There are two ways out of the choice: a tap beside the board goes to ClearLights, a
        // chosen cell to Explain.
        lighting->EnableBackgroundClickDetector(true, {this, &BoardPage::ClearLights});
        view->GetComponent<BoardInput>()->SelectGridCell({.chosen = {this, &BoardPage::Explain}});
        caption->SetText("Tap a mark to read it, or beside the board to go back.");
    }

    void Explain(CellIndex cell) {
        if (cell == noCell) return;
        ClearLights();
        // This test must come before the lines below, which follow the block and its modifier
        // without asking whether they are there.
        if (!GetMarkedGems().Contains(cell)) return caption->SetText("Nothing to read there.");
        const PZGameBlock& gem = *Board().GetBlock(cell);
        const GemModifierData& row = *gem.GetModifier()->data;
        caption->SetText(fmt::format("<color=gold>{}</color>\n{}", row.DisplayName,
                                     GemModifierData::ParseDescription(gem, row.Description_AffectsSelf)));
    }

    void OnClickTutorial() {
        ClearLights();
        const std::vector<PossibleMove>& possible = Game().GetPossibleMoves();
        // The largest move can be sought only in a list that is not empty, and the board must be
        // at rest for its cells to be where the player sees them.
        if (!view->IsSettled() || possible.empty()) return;
        // Picks the move with the most cells, and the first of them on a tie: sizes 2, 5 and 5
        // give the second move.
        const CellSet group =
            std::ranges::max(possible, {}, [](const PossibleMove& move) { return move.cells.GetCount(); }).cells;
        std::vector<CellIndex> cells;
        for (const CellIndex cell : group) cells.push_back(cell);
        Game().GetScript().ForcePlayMove(Board(), cells, false);
        lighting->HighlightTutorialGridCells(true, group);
        caption->SetText("Tap the group in the light. No other piece answers.");
    }

    // Ends the choice of a cell, the forced move, the tutorial light and the background detector
    // together, so a caller need not know which mode was on.
    void ClearLights() {
        view->GetComponent<BoardInput>()->CancelSelectGridCell(false);
        Game().GetScript().CancelForcedMove();
        lighting->HighlightTutorialGridCells(false);
        lighting->EnableBackgroundClickDetector(false);
    }

    void OnClickTurn() {
        // The board keeps its own index beside the one the hooks answer with, so both are set in
        // one step and cannot drift apart.
        Board().currentPlayerIndex = playerIndex = 1 - playerIndex;
        caption->SetText(playerIndex == 0 ? "Your turn." : "The board is dimmer in the opponent's turn.");
    }

    void OnClickItem() {
        ClearLights();
        // A second click begins afresh, so two routines do not wait on the same board.
        dropping.Stop();
        dropping = StartRoutine(DropAndCollectItem());
        caption->SetText("An item drops in. Once it is hit, it flies to the bag.");
    }

    // Clears room for an item, lets it land, hits it and then updates the count. Each step waits
    // for the board to settle, since the next one acts on cells that are moving until then.
    Routine DropAndCollectItem() {
        co_await Until([this] { return view->IsSettled(); });
        // Must be set before the gems go, so that the hook finds it when the board asks for new
        // pieces.
        isItemDue = true;
        // Covers column 3 from row 0 to row 3, four cells in all.
        GemOperations(Game()).DestroyGems(CellSet::OfArea(itemColumn, 0, 1, middleRow));
        co_await Until([this] { return view->IsSettled(); });
        co_await Seconds(itemRestSeconds);
        GemOperations(Game()).DestroyGems(Board().GetCellsOf(GemType::Item));
        // The bag has to be at rest as well, so the number does not change before the item has
        // arrived.
        co_await Until([this] { return view->IsSettled() && !bag->IsBusy(); });
        bagCount->SetText(std::to_string(droppedItems));
    }

    void OnClickBonus() {
        ClearLights();
        if (Game().GetPuzzleState() != PZGame::PuzzleState::Play) return;
        const CellIndex cell = Board().random.PickCell(Board().GetColoredGems());
        Game().AddTurnCount(1);
        Game().SettleAndKeepTurn();
        // The game runs this routine, not the page, so stopping the item drop does not touch it.
        Game().StartRoutine(PowerClears::PlayBonusTrail(&Game(), cell, GemType::Power_ClearArea, &Game().NewMatch()));
        caption->SetText("A move that is left over becomes a power piece.");
    }

    Ref<BoardView> view;
    Ref<Transform> medal;
    Ref<Label> moves;
    Ref<BattleCounterIcon> bag;
    Ref<Label> bagCount;
    Ref<Label> caption;
    std::vector<SpritePtr> rewards;

    Ref<BoardLighting> lighting;
    RoutineHandle dropping;
    uint64_t seed = 0;
    int playerIndex = 0;
    int shownMoves = -1;
    int droppedItems = 0;
    bool isItemDue = false;
};

}  // namespace

COMPONENT(BoardPage);
