/*
 * Keeps two separate things for each obstacle: the group, which decides who is destroyed together,
 * and the links, which only shape the picture. Groups are given out once, at the beginning of a
 * turn, by flooding over touching kin. Links are worked out anew from the board when a neighbour
 * is placed, a turn begins or a piece of the same type is destroyed.
 */
#include "battle/board/rules/obstacles/bases/LinkedObstacle.h"

#include "battle/board/rules/flow/PZGame.h"

void LinkedObstacle::OnPlaced() {
    for (const CellIndex cell : GetKin() & GetCells().GetSurroundings()) GetKinAt(cell).UpdateLinks();
}

void LinkedObstacle::OnBeginTurn() {
    UpdateLinks();
    if (group != 0) return;
    const CellSet ungrouped = GetKin().Where([&](CellIndex cell) { return GetKinAt(cell).group == 0; });
    // The first member to run marks the whole touching patch with its serial, and the others then
    // return early. A newcomer beside an older group does not join it, because the flood crosses
    // only cells without a group.
    for (const CellIndex cell : CellSet::Of(GetCell()).Flood(ungrouped)) GetKinAt(cell).group = GetSerial();
}

void LinkedObstacle::OnFell() {
    SetLinks(0);
}

void LinkedObstacle::OnAnyBlockDestroyed(const PZGameBlock& block, const Hit&) {
    if (block.GetObstacleType() == GetObstacleType()) UpdateLinks();
}

BoardLook LinkedObstacle::GetLook() const {
    BoardLook look = PZGameBlockObstacle::GetLook();
    look.links = links;
    return look;
}

CellSet LinkedObstacle::GetPartners() const {
    if (group == 0) return {};
    return GetKin().Where([&](CellIndex cell) { return &GetKinAt(cell) != this && GetKinAt(cell).group == group; });
}

void LinkedObstacle::DestroyPartners(const Hit& hit) {
    std::vector<LinkedObstacle*> partners;
    for (const CellIndex cell : GetPartners()) partners.push_back(&GetKinAt(cell));
    for (LinkedObstacle* partner : partners) {
        // All partners leave the group before the first is destroyed. A partner whose own
        // DestroyBlock calls this method then finds no partners, and the calls do not go round in
        // circles.
        partner->group = 0;
        partner->counter = std::min(partner->counter, 1);
    }
    for (LinkedObstacle* partner : partners) {
        if (hit.match) hit.match->Add(partner->GetCell(), partner);
        // The counter was lowered above, so a partner that withstands the hit still has a change
        // to show.
        if (!partner->DestroyBlock(hit)) partner->ShowChange();
    }
}

CellSet LinkedObstacle::GetKin() const {
    const PZGameBoard& board = GetBoard();
    return board.GetCellsOf(GetObstacleType()).Where([&](CellIndex cell) {
        // The obstacle type alone does not prove the class. This exact match is what makes the
        // cast in GetKinAt valid, so that method may be given only cells from here.
        return typeid(*board.GetBlock(cell)) == typeid(*this);
    });
}

LinkedObstacle& LinkedObstacle::GetKinAt(CellIndex cell) const {
    return static_cast<LinkedObstacle&>(*GetBoard().GetBlock(cell));
}

void LinkedObstacle::UpdateLinks() {
    const CellSet kin = GetKin();
    const auto link = [&](int columns, int rows, BoardLook::Link side) {
        return kin.Contains(OffsetCell(GetCell(), columns, rows)) ? side : 0;
    };
    SetLinks(link(0, -1, BoardLook::Up) | link(0, 1, BoardLook::Down) | link(-1, 0, BoardLook::Left) |
             link(1, 0, BoardLook::Right));
}

void LinkedObstacle::SetLinks(uint8_t sides) {
    if (std::exchange(links, sides) != sides) ShowChange();
}
