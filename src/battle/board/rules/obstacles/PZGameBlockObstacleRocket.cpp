/*
 * Turns destroyed gems into hits on the rocket itself, and turns the last of those hits into a
 * flight. OnAnyBlockDestroyed passes a matching gem on as a hit of type `None`, and
 * OnObstacleDamage holds back the hit that finds the counter at 1 and starts Launch instead. The
 * routine strikes the cells ahead one by one and at the end destroys the rocket with a second
 * `None` hit. The stage and the counter together decide which hits get through, so they have to
 * change together.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "core/json/EnumReaders.h"

namespace {

enum class RocketDirection { Up, Down, Left, Right };
ENUM_NAMES(RocketDirection, Up, Down, Left, Right);

struct Heading {
    int columns;
    int rows;
    int16_t degrees;
};

// Rows grow downwards, so up is -1. The angle is counted counterclockwise from a picture that
// points up, which makes left 90 and right -90.
Heading GetHeading(RocketDirection direction) {
    switch (direction) {
    case RocketDirection::Down: return {0, 1, 180};
    case RocketDirection::Left: return {-1, 0, 90};
    case RocketDirection::Right: return {1, 0, -90};
    default: return {0, -1, 0};
    }
}

/// Is charged by the gems of its colour that are destroyed anywhere. When it is full it flies off the board and hits
/// every piece on its way.
class PZGameBlockObstacleRocket : public PZGameBlockObstacle {
    enum class Stage { Charging, Flying, Flown };

    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        PZGameBlockObstacle::ReadTemplate(keys, content);
        firstCellTime = QZUtils::LoadFloat(keys, "firstCellTime");
    }

    void Deserialize(const JsonObject& keys) override {
        PZGameBlockObstacle::Deserialize(keys);
        // Without the key the rocket stays red; a `None` written in the level opens it to every
        // coloured gem.
        rocketColor = QZUtils::LoadEnum(keys, "_rocketColor", rocketColor);
        heading = GetHeading(QZUtils::LoadEnum(keys, "_rocketDirection", RocketDirection::Up));
    }

    BoardLook GetLook() const override {
        BoardLook look = PZGameBlockObstacle::GetLook();
        look.color = rocketColor;
        look.degrees = heading.degrees;
        return look;
    }

    void OnAnyBlockDestroyed(const PZGameBlock& block, const Hit& hit) override {
        const GemType color = block.GetGemType();
        // Obstacles and other pieces without a plain colour never charge it, not even when its own
        // colour is `None`.
        if (!IsColoredGem(color) || (rocketColor != GemType::None && rocketColor != color)) return;
        DestroyBlock({.type = DestroyType::None, .silent = hit.silent});
    }

    // Both the charge from a gem and the blow that ends the flight have the type `None`, so that
    // type must pass whatever the base class says. Other types are left to the base class.
    bool CanBeDestroyed(const Hit& hit) const override {
        return hit.type == DestroyType::None || PZGameBlockObstacle::CanBeDestroyed(hit);
    }

    bool OnObstacleDamage(const Hit&) override {
        // Above 1 the hit is an ordinary charge. At 0 the rocket is in the air and refuses hits
        // until the stage is Flown, when the closing blow of Launch may remove it.
        if (counter != 1) return counter > 1 || stage == Stage::Flown;
        // The counter goes to 0 before the routine starts, so that another gem destroyed during
        // the flight cannot launch it a second time.
        counter = 0;
        stage = Stage::Flying;
        Pose("gone");
        GetGame().StartRoutine(Launch(this));
        return false;
    }

    /// A shuffle has cut its flight short: the next gem starts it again.
    void CancelDestruction() override {
        PZGameBlockObstacle::CancelDestruction();
        if (stage != Stage::Flying) return;
        stage = Stage::Charging;
        // Back to 1 and not to the full count: the charge is kept, and one more gem is enough.
        counter = 1;
        Pose(nullptr);
    }

    /// The cells before it, up to the edge of the board.
    std::vector<CellIndex> GetPath() const {
        std::vector<CellIndex> path;
        const auto getNext = [&](CellIndex cell) { return OffsetCell(cell, heading.columns, heading.rows); };
        for (CellIndex cell = getNext(GetCell()); GetBoard().GetCells().Contains(cell); cell = getNext(cell)) {
            path.push_back(cell);
        }
        return path;
    }

    /// It speeds up evenly.
    float GetTimeToFly(size_t cells) const { return firstCellTime * std::sqrt(static_cast<float>(cells)); }

    static Routine Launch(PZGameBlockObstacleRocket* rocket) {
        PZGame& game = rocket->GetGame();
        const BoardToken token = game.TakeToken();
        // The path is fixed at the start; pieces that move into it later are hit, since each cell
        // is looked up only when the rocket gets there.
        const std::vector<CellIndex> path = rocket->GetPath();
        const CellIndex start = rocket->GetCell();
        game.GetBoard().RecordEffect("rocket", rocket->GetLook(), start, path.empty() ? start : path.back(),
                                     rocket->GetTimeToFly(std::max<size_t>(path.size(), 1)));

        GemMatch& match = game.NewMatch();
        // One set serves the whole flight, so each directional hit knows what the earlier ones
        // have entered.
        CellSet usedGridCells;
        for (size_t flown = 0; flown < path.size(); ++flown) {
            // Waits only for the difference to the cell before. The waits add up to the time given
            // to the effect above, which keeps hits and picture in step.
            co_await Seconds(rocket->GetTimeToFly(flown + 1) - rocket->GetTimeToFly(flown));
            if (!game.GetBoard().GetBlock(path[flown])) continue;
            game.DestroyBlockDirectional(path[flown], {DestroyType::SpaceRocket, &match}, &usedGridCells);
        }
        // At the edge there is nothing to hit, but the effect was recorded with the time of one
        // cell, and the rocket stays that long.
        if (path.empty()) co_await Seconds(rocket->firstCellTime);
        // Must come before DestroyBlock: the counter is 0 by now, and in any other stage
        // OnObstacleDamage would refuse the blow.
        rocket->stage = Stage::Flown;
        match.Add(rocket->GetCell(), rocket);
        game.DestroyBlock(*rocket, {DestroyType::None, &match});
    }

    /// `None`: gems of any colour charge it.
    GemType rocketColor = GemType::Red;
    Heading heading = GetHeading(RocketDirection::Up);
    Stage stage = Stage::Charging;
    float firstCellTime = 0;
};

}  // namespace

OBSTACLE(SpaceRocket, PZGameBlockObstacleRocket);
