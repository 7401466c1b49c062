#include "battle/fight/controller/BattleServerController.h"

#include "net/protocol/LevelRecords.h"
#include "net/transport/QZServerOp.h"
#include "ui/framework/screens/ITutorial.h"

void BattleServerController::UseConsumable(std::string consumableId, Completion spent) {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return spent.Done();
    const auto answer = [spent](bool succeeded, const JsonObject&) { succeeded ? spent.Done() : spent.Fail(); };
    MakeOp(UseConsumableRequest{std::move(consumableId)}, answer)->ExecuteBlocking();
}
