/*
 * An obstacle that answers its last hit with a volley. The targets are kept as text and parsed
 * only when it fires; each then gets a routine of its own, which records the effect, waits for the
 * flight time and strikes the cell. Earlier hits change nothing but the pose.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "core/json/EnumReaders.h"

namespace {

/// Its last hit fires missiles at cells that the level names.
class PZGameBlockObstacleMissiles : public PZGameBlockObstacle {
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        PZGameBlockObstacle::ReadTemplate(keys, content);
        missileCount = QZUtils::LoadInt(keys, "missileCount");
        missileDestroyType = QZUtils::LoadEnum(keys, "missileDestroyType", DestroyType::LineOrAreaClear);
        flightTime = QZUtils::LoadFloat(keys, "flightTime");
    }

    void Deserialize(const JsonObject& keys) override {
        PZGameBlockObstacle::Deserialize(keys);
        targetGridCells = QZUtils::LoadString(keys, "_BlockObstacleMissiles_targetGridCells", "");
    }

    void ProcessSpawnParams(std::string_view params) override { targetGridCells = params; }

    // One that survives its last hit can so fire again, once in each turn.
    void OnBeginTurn() override { hasFired = false; }

    bool OnObstacleDamage(const Hit&) override {
        if (counter > 1) {
            Pose("armed");
            return true;
        }
        // One that cannot be broken would answer the missiles that hit it for ever.
        if (std::exchange(hasFired, true)) return true;
        for (const CellIndex target : PickTargets()) GetGame().StartRoutine(ShootMissile(this, target));
        return true;
    }

    /// One for each missile. Missiles share a cell only when there are too few.
    std::vector<CellIndex> PickTargets() const {
        PZGameBoard& board = GetBoard();
        std::vector<CellIndex> targets;
        for (const std::string& name : Split(targetGridCells, ',')) {
            const CellIndex cell = PZGameGridCell::ParseGridCellString(name);
            // Names that give no cell of the board are dropped.
            if (board.GetCells().Contains(cell)) targets.push_back(cell);
        }
        // Without any target there is nothing to draw the missing ones from, so no missile flies.
        if (targets.empty()) return {};
        while (std::ssize(targets) < missileCount) targets.push_back(board.random.Pick(targets));
        // Shuffled before the cut, so that chance decides which cells are left out: of five cells
        // and three missiles, any three can be hit. With two cells and three missiles, one cell is
        // drawn again.
        board.random.Shuffle(targets);
        // A negative count would become a huge size.
        targets.resize(std::max(missileCount, 0));
        return targets;
    }

    static Routine ShootMissile(const PZGameBlockObstacleMissiles* launcher, CellIndex target) {
        PZGame& game = launcher->GetGame();
        // A named local, so it is held over the wait until the routine ends.
        const BoardToken token = game.TakeToken();
        game.GetBoard().RecordEffect("missile", launcher->GetLook(), launcher->GetCell(), target, launcher->flightTime);
        co_await Seconds(launcher->flightTime);
        // Each missile strikes with a match of its own, made only when it lands.
        game.DestroyBlockDirectional(target, {launcher->missileDestroyType, &game.NewMatch()});
    }

    std::string targetGridCells;
    int missileCount = 0;
    DestroyType missileDestroyType = DestroyType::LineOrAreaClear;
    float flightTime = 0;
    bool hasFired = false;
};

}  // namespace

OBSTACLE(Missiles, PZGameBlockObstacleMissiles);
