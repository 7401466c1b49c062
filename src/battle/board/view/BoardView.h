#pragma once

#include <memory>

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/view/BoardGeometry.h"
#include "engine/base/Event.h"
#include "engine/canvas/Sprite.h"
#include "engine/templates/TemplateRef.h"

class BlockView;
class BoardFrame;
class CellView;
class PZGame;

/// Shows a `PZGame` in its rectangle: moves the game's clock on with the frames and plays its record on pooled views.
/// It is the root of the template board/board, where `BoardInput`, `BoardHints` and `BoardEffects` stand beside it.
class BoardView : public Component {
public:
    /// Each entry of the record at the moment when it is seen: a tapped group bursts outwards from the finger, a
    /// little after the rules have taken it. Nothing is told of what a skip has played in silence.
    Event<const BoardChange&> shown;
    /// Another game is shown from now on.
    Event<> gameChanged;
    /// At most once a frame.
    Event<> piecesLanded;
    /// The board's clock stands still.
    bool isPaused = false;
    /// The pictures of the rewards that may drop, in the order of the level's spawn items.
    std::vector<SpritePtr> itemPictures;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Takes a game that has not started, and starts it.
    void Show(std::shared_ptr<PZGame> newGame);
    bool HasGame() const { return game != nullptr; }
    PZGame& GetGame() const { return *game; }
    const BoardGeometry& GetGeometry() const { return geometry; }
    /// The middle of a cell or of a large piece, in the world.
    Vec2 GetWorldPoint(Vec2 place, const BoardTemplate* boardTemplate = nullptr) const;
    /// Empty once the piece has left the board.
    Ref<BlockView> FindBlockView(BlockSerial serial) const;
    /// The view of the piece that the rules have in this cell.
    Ref<BlockView> FindBlockViewAt(CellIndex cell) const;
    /// Empty for what is no item, or has no picture but its template's.
    SpritePtr FindItemPicture(const BoardLook& look) const;

    /// Whether `shown` has told all that the rules have done.
    bool IsUpToDate() const { return waitingChanges.empty(); }
    /// The rules are at rest, and so is the picture.
    bool IsSettled() const;
    /// What the picture shows otherwise than the board has it; empty when they agree.
    std::string FindDifference() const;
    /// `strength` is in units.
    void Shake(float strength);

private:
    void Clear();
    void Play(const BoardChange& change);
    void PlayOnPiece(const BoardChange& change, BlockView& view);
    void PlayOnTile(const BoardChange& change);
    void AddPiece(const BoardChange& change);
    void RemovePiece(const BoardChange& change, BlockView& view);
    void LayTile(const BoardChange& change);
    Ref<CellView> FindCellView(CellIndex cell, bool isGroup) const;
    /// Queues it for `shown`, with the time and the place at which it will be seen.
    void Tell(BoardChange change);
    bool IsOfLastTap(const BoardChange& change) const { return lastTap && lastTap->time == change.time; }
    double GetPopTime(const BoardChange& change) const;
    void RaiseDueChanges();
    void AnimateTiles();
    void AnimatePieces();
    void AnimateShake();
    void CheckPicture();

    Ref<RectTransform> shaken;
    Ref<BoardFrame> frame;
    Ref<SceneObject> underLayer;
    Ref<SceneObject> pieceLayer;
    Ref<SceneObject> overLayer;
    TemplateRef<BlockView> blockTemplate;
    TemplateRef<CellView> cellTemplate;
    float largestCell = 74;

    std::shared_ptr<PZGame> game;
    BoardGeometry geometry;
    std::vector<Ref<BlockView>> pieces;
    std::vector<Ref<BlockView>> sparePieces;
    std::vector<Ref<CellView>> tiles;
    std::array<float, cellIndexCount> pieceScales{};
    /// With the times at which they will be seen.
    std::vector<BoardChange> waitingChanges;
    /// The last tap on a group of plain gems; `to` is where they gather into a power gem.
    std::optional<BoardChange> lastTap;
    float shakeStrength = 0;
    double shakeTime = 0;
    unsigned checkedRevision = 0;
};
