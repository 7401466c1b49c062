#pragma once

#include "net/transport/QZServerOp.h"
#include "superstars/rules/IWrestlerOwner.h"
#include "superstars/rules/WrestlerMoves.h"

class SkinData;
class SkinVisualData;
struct TrainerChanges;

/// Builds the requests for a wrestler's gear, moves, trainers and skins. None has run yet. A reply changes the profile
/// and raises `GRResourceData::onWrestlerUpdated`, whether or not the screen that asked is still there.
namespace UpgradeRequests {

ServerOp EquipGear(const WrestlerItem& wrestler, int slot);
ServerOp UpgradeGear(const WrestlerItem& wrestler);

ServerOp SwapMove(const WrestlerItem& wrestler, const AbilityItem& replaced, const AbilityItem& move);
ServerOp UpgradeMove(const WrestlerItem& wrestler, const AbilityItem& move);

ServerOp UpdateTrainers(const TrainerChanges& changes);

ServerOp WearSkin(const WrestlerPtr& wrestler, const SkinVisualData& look);
/// The skin must have a price.
ServerOp PurchaseSkin(const SkinData& skin);

}  // namespace UpgradeRequests
