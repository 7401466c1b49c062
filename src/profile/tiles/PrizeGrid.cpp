/*
 * Lays out prizes in centred rows, as large as a given room allows. PrizeGrid::Show first divides
 * the room for tiles with names. If these would become too small, it divides again for the smaller
 * nameless cell. It then creates, scales and places one tile for each prize.
 */
#include "profile/tiles/PrizeGrid.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "profile/ItemManager.h"

COMPONENT(NamedPrize);
COMPONENT(PrizeGrid);

namespace {

constexpr Vec2 namedPrizeCell{152, 184};
constexpr Vec2 namelessPrizeCell{124, 130};
constexpr float smallestNamedScale = 0.75f;
constexpr float largestPrizeScale = 1.25f;

struct PrizeRows {
    int columns = 1;
    int rows = 1;
    float scale = 0;
    /// The room of one prize, scaled.
    Vec2 cell{0};

    // Places are offsets from the middle of the grid, and a short last row is centred by its own
    // length. With 5 prizes in 3 columns and 2 rows, index 4 is the second of two in row 1, so it
    // stands half a cell to the right and half a cell down.
    Vec2 GetPlace(int index, int count) const {
        const int row = index / columns;
        const int inRow = std::min(columns, count - row * columns);
        return cell * Vec2(index % columns - (inRow - 1) / 2.0f, (rows - 1) / 2.0f - row);
    }
};

/// The division into rows that leaves each prize the most room.
PrizeRows DividePrizes(int count, Vec2 room, Vec2 cell) {
    // The untouched default has scale 0 and an empty cell, and it is the result for no prizes.
    PrizeRows best;
    for (int columns = 1; columns <= count; ++columns) {
        // Rounds up, so 5 prizes in 3 columns take 2 rows.
        const int rows = (count + columns - 1) / columns;
        const Vec2 scales = room / (cell * Vec2(columns, rows));
        const float scale = std::min({scales.x, scales.y, largestPrizeScale});
        // On a tie the division with fewer columns stays.
        if (scale > best.scale) best = {columns, rows, scale, cell * scale};
    }
    return best;
}

}  // namespace

void NamedPrize::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, item, label);
}

void NamedPrize::Show(const RewardEntry& prize) {
    // The item manager is asked first, and a plain item tile is made if it has not filled the
    // panel.
    if (!ItemManager::Instance()->PopulateItemPanel(item, prize))
        ItemTileScript::CreateItemTile(item)->Populate(prize, ItemNumberOrientation::Below);
    label->SetText(prize.GetItemName());
}

void NamedPrize::HideName() {
    label->GetObject().SetActive(false);
    GetObject().GetRect().SetSizeDelta(namelessPrizeCell);
}

void PrizeGrid::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, room, tileTemplate);
}

void PrizeGrid::Show(const std::vector<RewardEntry>& prizes) {
    GetObject().DestroyChildren();
    const int count = static_cast<int>(prizes.size());
    PrizeRows grid = DividePrizes(count, room, namedPrizeCell);
    // In a room of 456 by 360, eight prizes fit in 4 columns at a scale of 0.75 and keep their
    // names. Nine would shrink to about 0.65, so they lose them and are shown at about 0.92.
    const bool showsNames = grid.scale >= smallestNamedScale;
    if (!showsNames) grid = DividePrizes(count, room, namelessPrizeCell);
    for (int i = 0; i < count; ++i) {
        const Ref<NamedPrize> tile = tileTemplate.Instantiate(GetObject());
        tile->Show(prizes[i]);
        if (!showsNames) tile->HideName();
        tile->GetObject().GetTransform().SetLocalScale(Vec3(grid.scale));
        tile->GetObject().GetRect().SetAnchoredPosition(grid.GetPlace(i, count));
    }
    // The cell is already scaled, so this is the height in use, and 0 for an empty list.
    GetObject().GetRect().SetSizeDelta({0, grid.cell.y * static_cast<float>(grid.rows)});
}
