#include "battle/fight/controller/BattleServerController.h"

#include "net/protocol/LevelRecords.h"
#include "net/transport/QZServerOp.h"
#include "ui/framework/screens/ITutorial.h"

void BattleServerController::UseConsumable(std::string consumableId, Completion spent) {
    if (!Neighbour<ITutorial>().IsFTUEComplete()) return spent.Done();
    MakeOp(UseConsumableRequest{std::move(consumableId)}, std::move(spent))->ExecuteBlocking();
}
