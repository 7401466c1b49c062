#include "profile/tiles/PrizeGrid.h"

#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "inventory/tiles/ItemTileScript.h"
#include "profile/ItemManager.h"

COMPONENT(NamedPrize);
COMPONENT(PrizeGrid);

namespace {

constexpr Vec2 prizeCellSize{152, 184};
constexpr float largestPrizeScale = 1.25f;

struct PrizeRows {
    int columns = 1;
    int rows = 1;
    float scale = 0;
};

/// The division into rows that leaves each prize the most room.
PrizeRows DividePrizes(int count, Vec2 room) {
    PrizeRows best;
    for (int columns = 1; columns <= count; ++columns) {
        const int rows = (count + columns - 1) / columns;
        const Vec2 scales = room / (prizeCellSize * Vec2(columns, rows));
        const float scale = std::min({scales.x, scales.y, largestPrizeScale});
        if (scale > best.scale) best = {columns, rows, scale};
    }
    return best;
}

}  // namespace

void NamedPrize::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, item, label);
}

void NamedPrize::Show(const RewardEntry& prize) {
    if (!ItemManager::Instance()->PopulateItemPanel(item, prize))
        ItemTileScript::CreateItemTile(item)->Populate(prize, ItemNumberOrientation::Below);
    label->SetText(prize.GetItemName());
}

void PrizeGrid::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, room, tileTemplate);
}

void PrizeGrid::Show(const std::vector<RewardEntry>& prizes) {
    GetObject().DestroyChildren();
    const int count = static_cast<int>(prizes.size());
    const PrizeRows grid = DividePrizes(count, room);
    const Vec2 cell = prizeCellSize * grid.scale;
    for (int i = 0; i < count; ++i) {
        const int row = i / grid.columns;
        const int inRow = std::min(grid.columns, count - row * grid.columns);
        const Ref<NamedPrize> tile = tileTemplate.Instantiate(GetObject());
        tile->Show(prizes[static_cast<size_t>(i)]);
        tile->GetObject().GetTransform().SetLocalScale(Vec3(grid.scale));
        tile->GetObject().GetRect().SetAnchoredPosition(cell *
                                                        Vec2(static_cast<float>(i % grid.columns) - (inRow - 1) * 0.5f,
                                                             (grid.rows - 1) * 0.5f - static_cast<float>(row)));
    }
    GetObject().GetRect().SetSizeDelta({0, count > 0 ? cell.y * static_cast<float>(grid.rows) : 0});
}
