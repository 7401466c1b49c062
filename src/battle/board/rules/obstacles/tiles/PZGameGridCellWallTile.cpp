#include "battle/board/rules/core/Tile.h"
#include "battle/board/rules/flow/PZGame.h"
#include "core/json/EnumReaders.h"

namespace {

/// A wall with a health bar is worn down by the gems of its colour that are destroyed anywhere. When it falls, all
/// walls of its group fall with it.
class PZGameGridCellWallTile : public Tile {
    void Deserialize(const JsonObject& keys) override {
        Tile::Deserialize(keys);
        wallGroup = QZUtils::LoadInt(keys, "_WallTile_wallGroup", 0);
        wallColor = QZUtils::LoadEnum(keys, "_WallTile_wallColor", wallColor);
        showHealthBar = QZUtils::LoadBool(keys, "_WallTile_showHealthBar", false);
    }

    BoardLook GetLook() const override {
        BoardLook look = Tile::GetLook();
        look.color = wallColor;
        look.pose = showHealthBar ? "fuse" : nullptr;
        return look;
    }

    void OnAnyBlockDestroyed(const PZGameBlock& block, const Hit& hit) override {
        const GemType color = block.GetGemType();
        if (!showHealthBar || !IsColoredGem(color) || (wallColor != GemType::None && wallColor != color)) return;
        if (std::exchange(GetBoard().shared.usedByWall, block.GetSerial()) == block.GetSerial()) return;
        ApplyDamage(1, hit);
        if (IsDestroyed()) DestroyGroup(hit);
    }

    void DestroyGroup(const Hit& hit) const {
        for (const CellIndex cell : GetBoard().GetTiledCells()) {
            auto* wall = dynamic_cast<PZGameGridCellWallTile*>(GetBoard().GetTile(cell));
            if (wall && wall->wallGroup == wallGroup) wall->ApplyDamage(wall->GetCounter(), hit);
        }
    }

    int wallGroup = 0;
    /// `None`: gems of any colour wear it down.
    GemType wallColor = GemType::Red;
    bool showHealthBar = false;
};

}  // namespace

TILE(Wall, PZGameGridCellWallTile);
