#pragma once

#include "battle/board/view/BoardGeometry.h"
#include "engine/base/Event.h"
#include "engine/canvas/Sprite.h"
#include "engine/input/PointerEvent.h"
#include "engine/templates/TemplateRef.h"

class BoardFrame;
class CellVeil;
class Image;
struct BoardLook;
struct BoardTemplate;
struct CheckedLevel;
struct EditedLevel;
enum class GridCellType;

/// The board of the level editor: every cell with its ground, tile and piece, at rest. It tells of the pointer by
/// cells.
class EditorBoard : public Component, public IPressHandler, public IDragHandler {
public:
    Event<CellIndex> pressed;
    /// The pressed pointer has come into another cell.
    Event<CellIndex> draggedOver;
    /// The pointer was lifted, or its press was cancelled.
    Event<> released;

    void Describe(Fields& f) override;
    void OnFrame() override;

    void Show(const EditedLevel& level, const CheckedLevel& checked);
    /// Draws a line around the chosen cells, and darkens others.
    void Mark(CellSet chosen, CellSet darkened);
    /// What the mouse would paint is seen under it. Empty for nothing.
    void SetBrush(SpritePtr picture, const BoardTemplate* boardTemplate);

    /// For ground that is no part of the board.
    SpritePtr GetGroundPicture(GridCellType ground) const;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    CellIndex FindCell(Vec2 screenPoint) const;
    void AddPicture(SpritePtr sprite, CellIndex cell, const BoardTemplate* boardTemplate, float scale, float degrees);
    void AddLook(const BoardLook& look, CellIndex cell, float scale);
    void AddTiles(const CheckedLevel& checked, std::string_view layer);
    void Place(Image& image, CellIndex cell, const BoardTemplate* boardTemplate, float scale) const;

    Ref<BoardFrame> frame;
    Ref<SceneObject> pictureLayer;
    TemplateRef<Image> pictureTemplate;
    Ref<CellVeil> veil;
    Ref<Image> brush;
    SpritePtr wall;
    SpritePtr passage;

    BoardGeometry geometry;
    /// In drawing order. Those from `usedPictures` on are switched off.
    std::vector<Ref<Image>> pictures;
    size_t usedPictures = 0;
    const BoardTemplate* brushTemplate = nullptr;
    CellIndex pointedCell = noCell;
};
