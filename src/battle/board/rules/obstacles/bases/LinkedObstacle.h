#pragma once

#include "battle/board/rules/core/PZGameBlockObstacle.h"

/// An obstacle that grows together with neighbours of its kind. Those that touch when their first turn begins are one
/// group for good; the picture follows who touches now.
class LinkedObstacle : public PZGameBlockObstacle {
public:
    void OnPlaced() override;
    void OnBeginTurn() override;
    void OnFell() override;
    void OnAnyBlockDestroyed(const PZGameBlock& block, const Hit& hit) override;
    BoardLook GetLook() const override;

protected:
    /// The cells of the other members that are still on the board.
    CellSet GetPartners() const;
    /// Ends the group and deals its other members `hit` as their last.
    void DestroyPartners(const Hit& hit);

private:
    CellSet GetKin() const;
    LinkedObstacle& GetKinAt(CellIndex cell) const;
    void UpdateLinks();
    void SetLinks(uint8_t sides);

    /// The serial of the member that founded the group; 0 for none.
    BlockSerial group = 0;
    uint8_t links = 0;
};
