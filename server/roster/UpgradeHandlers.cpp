// A wrestler's gear, moves, trainers and skins.

#include "loot/rules/RewardEntry.h"
#include "net/protocol/RosterRecords.h"
#include "net/protocol/UpgradeRecords.h"
#include "profile/tables/CurrencyData.h"
#include "roster/rules/MoveRules.h"
#include "roster/rules/TrainerChanges.h"
#include "server/frame/Deeds.h"
#include "server/frame/Handlers.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "superstars/tables/upgrades/AbilityUpgradeCostData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

const SkinData& RequireSkin(std::string_view skinId) {
    const SkinData* skin = SkinDataManager::Instance().GetData(skinId, AllowNull);
    if (!skin) Refuse(ErrorCode::UnknownId);
    return *skin;
}

GearEquippedMessage EquipGear(Call& call, const EquipGearRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    WrestlerItem& wrestler = player.RequireWrestler(request.wrestlerId);
    const VornGearData* tier = WrestlerGear::GetTier(wrestler);
    const GearSlot* slot = tier ? tier->GetSlot(request.slot) : nullptr;
    if (!slot) Refuse(ErrorCode::BadRequest);
    if (wrestler.GearSlotState[request.slot]) Refuse(ErrorCode::LimitReached);
    if (!WrestlerGear::IsSlotUnlocked(wrestler, request.slot)) Refuse(ErrorCode::NotNow);

    const int talentBefore = wrestler.Talent();
    player.BeginTransaction("progression", "Superstar Fuse");
    player.Charge({&slot->GearCurrency, 1});
    wrestler.GearSlotState.set(request.slot);
    Deeds::Tell(call, {"gear", {wrestler.Form->ID}});
    Deeds::Tell(call, {"Talent", {wrestler.Form->ID}, wrestler.Talent() - talentBefore});
    return {wrestler.ToServerRecord()};
}
HANDLER(EquipGear);

GearUpgradedMessage UpgradeGear(Call& call, const UpgradeGearRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    WrestlerItem& wrestler = player.RequireWrestler(request.wrestlerId);
    if (!WrestlerGear::CanUpgradeGear(wrestler)) Refuse(ErrorCode::NotNow);

    const int talentBefore = wrestler.Talent();
    player.BeginTransaction("progression", "Superstar Level Up");
    player.Charge({&WrestlerGear::GetTier(wrestler)->UpgradeCost, 1});
    ++wrestler.GearLevel;
    wrestler.GearSlotState.reset();
    Deeds::Tell(call, {"Talent", {wrestler.Form->ID}, wrestler.Talent() - talentBefore});
    return {{wrestler.ToServerRecord()}};
}
HANDLER(UpgradeGear);

MovesAssignedMessage AssignMoves(Call& call, const AssignMovesRequest& request) {
    WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(request.wrestlerId);
    if (!MoveRules::IsLegalLoadout(wrestler, request.moveIds)) Refuse(ErrorCode::BadRequest);
    wrestler.moves.Equip(*wrestler.Form, request.moveIds);
    return {wrestler.ToServerRecord()};
}
HANDLER(AssignMoves);

MoveUpgradedMessage UpgradeMove(Call& call, const UpgradeMoveRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    WrestlerItem& wrestler = player.RequireWrestler(request.wrestlerId);
    const AbilityPtr move = wrestler.moves.GetAbility(request.moveId);
    if (!move) Refuse(ErrorCode::NotOwned);
    const AbilityUpgradeCostData* cost = MoveRules::GetUpgradeCost(*move);
    if (!cost) Refuse(ErrorCode::LimitReached);
    if (!cost->Unlocks.IsUnlocked(wrestler.GetUnlockSubject())) Refuse(ErrorCode::NotNow);

    const int talentBefore = wrestler.Talent();
    player.BeginTransaction("progression", "Ability Skill Up");
    player.Charge(cost->GetPrice());
    ++move->storedLevel;
    for (const char* condition : {"ability", "levelAbility"}) Deeds::Tell(call, {condition, {wrestler.Form->ID}});
    Deeds::Tell(call, {"Talent", {wrestler.Form->ID}, wrestler.Talent() - talentBefore});
    return {request.wrestlerId, request.moveId};
}
HANDLER(UpgradeMove);

TrainersUpdatedMessage UpdateTrainers(Call& call, const UpdateTrainersRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    const TrainerChanges changes{player, request.changes};
    if (!changes.IsLegal()) Refuse(ErrorCode::BadRequest);

    const TrainerChanges::Price price = changes.GetPrice();
    player.BeginTransaction("use", "contract");
    player.Charge(price.currencyId, price.amount);
    TrainersUpdatedMessage updated;
    for (const WrestlerPtr& wrestler : changes.Apply()) updated.wrestlers.push_back(wrestler->ToServerRecord());
    return updated;
}
HANDLER(UpdateTrainers);

SkinSetMessage SetSkin(Call& call, const SetSkinRequest& request) {
    WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler(request.wrestlerId);
    if (wrestler.IsSkinLocked()) Refuse(ErrorCode::NotNow);
    const SkinData* skin = request.skinId.empty() ? nullptr : &RequireSkin(request.skinId);
    if (skin && !wrestler.IsAcquiredSkin(*skin)) Refuse(ErrorCode::NotOwned);
    wrestler.EquipSkin(skin ? skin->SkinVisual->ID : "");
    return {};
}
HANDLER(SetSkin);

ItemPurchasedMessage PurchaseItem(Call& call, const PurchaseItemRequest& request) {
    StoredPlayer& player = StoredPlayer::Of(call);
    const SkinData& skin = RequireSkin(request.itemId);
    if (!skin.Currency || skin.Currency->ID != request.currencyId || skin.Cost != request.cost)
        Refuse(ErrorCode::BadRequest);
    if (player.OwnsSkin(skin.ID)) Refuse(ErrorCode::LimitReached);

    player.BeginTransaction("buy", "Buy");
    player.Charge(skin.Currency->ID, skin.Cost);
    player.Grant(skin.ID, 1);
    return {};
}
HANDLER(PurchaseItem);

/// Lets a play or a test set a wrestler's level without snacks: `server give Level_CH_comet 12`.
bool GiveLevel(Call& call, const std::string& itemId, int level) {
    constexpr std::string_view prefix = "Level_CH_";
    if (!itemId.starts_with(prefix)) return false;
    WrestlerItem& wrestler = StoredPlayer::Of(call).RequireWrestler("CH_" + itemId.substr(prefix.size()));
    wrestler.SetLevel(level);
    call.Send(WrestlersUpdatedMessage{JsonArray(1, wrestler.ToServerRecord())});
    return true;
}
ON_GIFT(GiveLevel);

}  // namespace
