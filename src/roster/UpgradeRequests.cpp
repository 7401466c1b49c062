/*
 * Builds the server operations for gear, moves, trainers and skins, and applies the replies.
 * Messages about gear, moves and trainers reach the registered handlers, which change the profile,
 * while a worn skin is applied by the completion that travels with its request. The analytics span
 * the round trip: stats, costs and contracts are recorded while the request is built, because the
 * reply changes them, and the events are sent after it.
 */
#include "roster/UpgradeRequests.h"

#include <cmath>

#include "battle/rules/tables/AbilityData.h"
#include "engine/base/WhenDone.h"
#include "net/api/MessageHandlers.h"
#include "net/protocol/UpgradeRecords.h"
#include "profile/EconomyEvents.h"
#include "profile/inventory/GRResourceData.h"
#include "profile/inventory/InventoryBadges.h"
#include "profile/rules/MoveSlots.h"
#include "profile/tables/CurrencyData.h"
#include "roster/rules/MoveRules.h"
#include "roster/rules/TrainerChoices.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "superstars/rules/WrestlerGear.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

/// Builds a request about one wrestler or item, which the analytics of its inventory update then name.
template <class Request>
ServerOp MakeOpAbout(std::string subject, const Request& request, MessageCallback callback = {}) {
    // The subject goes into one shared field when the operation is built, not when it runs, so
    // each further call replaces it. Build such an operation only when it is about to be run.
    GRResourceData::Current().OnGoingTransactionSubType = std::move(subject);
    return MakeOp(request, std::move(callback));
}

// Analytics

void TrackMoveUpgrade(const WrestlerItem& wrestler, const AbilityPtr& move) {
    // This expects the level to be raised already, so the start is one below the present level: a
    // move that is now at 4 is reported as going from 3 to 4.
    GRAnalyticsManager::Instance()->TrackEvent("upgrade_character_ability",
                                               {{"character_id", wrestler.Form->ID},
                                                {"character_name", wrestler.Form->Name()},
                                                {"character_base_rarity", wrestler.Form->Rarity},
                                                {"character_level", wrestler.Level()},
                                                {"ability_id", move->Form->ID},
                                                {"ability_level_start", move->AbilityLevel() - 1},
                                                {"is_equipped", MoveSlots::IsCardEquiped(wrestler.moves, move)},
                                                {"ability_level_end", move->AbilityLevel()},
                                                {"transaction_id", GRResourceData::Current().OnGoingTransactionID}});
    Analytics::TrackRemoteVarsRoster();
}

// The keys of the n-th buff list the types and effects of all buffs up to it.
void DescribeBuffs(JsonObject& event, BuffSpan buffs) {
    std::string types;
    std::string effects;
    for (int number = 1; const BuffData& buff : buffs) {
        const char* comma = number > 1 ? "," : "";
        // Any type other than `Buff` is written as a debuff. For a buff followed by a debuff,
        // `buff_type_1` is "Buff" and `buff_type_2` is "Buff,Debuff".
        types += fmt::format("{}{}", comma, buff.Type == BuffType::Buff ? "Buff" : "Debuff");
        effects += fmt::format("{}{}", comma, GetEnumName(buff.Effect));
        if (buff.ParamType == BuffParamType::Percent) {
            // The value is a fraction and is sent as a whole percentage, rounded down and not
            // towards zero: 0.125 gives 12, and -0.125 gives -13.
            event[fmt::format("buff_value_percentage_{}", number)] = static_cast<int>(std::floor(buff.Value * 100));
        } else {
            event[fmt::format("buff_value_absolute_{}", number)] = buff.Value;
        }
        event[fmt::format("buff_id_{}", number)] = buff.BuffID;
        event[fmt::format("buff_type_{}", number)] = types;
        event[fmt::format("buff_modifier_{}", number)] = effects;
        ++number;
    }
}

/// Describes a contract before it is made or broken.
JsonObject DescribeContract(const TrainerChanges::Contract& contract, bool isNew) {
    const auto& [trainee, trainer] = contract;
    // The trainee still has his old number of trainers at this point, so the contract is counted
    // in or out by hand: from 2 trainers, a new contract reports 3 and a broken one reports 1.
    JsonObject event{{"type", isNew ? "assign" : "remove"},
                     {"ss_id_assign", trainer->Form->ID},
                     {"ss_name_assign", trainer->Form->Name()},
                     {"ss_level_assign", trainer->Level()},
                     {"ss_talent_score_assign", trainer->Talent()},
                     {"ss_id_receive", trainee->Form->ID},
                     {"ss_name_receive", trainee->Form->Name()},
                     {"ss_level_receive", trainee->Level()},
                     {"ss_talent_score_received", trainee->Talent()},
                     {"ss_trainers_received", trainee->GetTrainerCount() + (isNew ? 1 : -1)}};
    // The pointer and the length pass this one trainer as a span, so the event lists the buffs
    // that he brings alone, not those of all the trainee's trainers.
    DescribeBuffs(event, TrainerChoices::GetBuffsForTrainers({&trainer, 1}));
    return event;
}

// Messages

void ApplyGear(const JsonObject& record, void (*track)(const WrestlerItem&, std::string_view transactionId)) {
    // The update takes a list, so the record is wrapped in an array of one. It has to come before
    // the lookup, so that `track` sees the wrestler with his new gear. If no wrestler has the
    // record's id, only the tracking is left out.
    GRResourceData::Current().ProcessUpdateWrestlers(JsonArray(1, record));
    if (const WrestlerPtr wrestler = GRResourceData::Current().GetWrestler(QZUtils::LoadString(record, "ID", "")))
        track(*wrestler, GRResourceData::Current().OnGoingTransactionID);
}

void OnGearEquipped(const GearEquippedMessage& message) {
    ApplyGear(message.wrestler, Analytics::TrackCharacterGearEquip);
}
MESSAGE_HANDLER(OnGearEquipped);

void OnGearUpgraded(const GearUpgradedMessage& message) {
    ApplyGear(message.wrestler, Analytics::TrackCharacterGearLevelUpgrade);
}
MESSAGE_HANDLER(OnGearUpgraded);

void OnMovesAssigned(const MovesAssignedMessage& message) {
    GRResourceData::Current().ProcessUpdateWrestlers(JsonArray(1, message.wrestler));
}
MESSAGE_HANDLER(OnMovesAssigned);

// The reply names only the wrestler and the move, so the level is counted up here and not read
// from a record: each message adds exactly one. If either is unknown, nothing changes. The level
// must rise before the listeners are told and before `TrackMoveUpgrade`, which subtracts one to
// get the old level.
void OnMoveUpgraded(const MoveUpgradedMessage& message) {
    const WrestlerPtr wrestler = GRResourceData::Current().GetWrestler(message.wrestlerId);
    const AbilityPtr move = wrestler ? wrestler->moves.GetAbility(message.moveId) : nullptr;
    if (!move) return;
    ++move->storedLevel;
    GRResourceData::Current().onWrestlerUpdated.Raise(wrestler);
    InventoryBadges::UpdateHangerStackCount();
    TrackMoveUpgrade(*wrestler, move);
}
MESSAGE_HANDLER(OnMoveUpgraded);

void OnTrainersUpdated(const TrainersUpdatedMessage& message) {
    // This reply brings a list of wrestlers, since one request can change the trainers of several
    // trainees.
    GRResourceData::Current().ProcessUpdateWrestlers(message.wrestlers);
}
MESSAGE_HANDLER(OnTrainersUpdated);

}  // namespace

ServerOp UpgradeRequests::EquipGear(const WrestlerItem& wrestler, int slot) {
    // The snapshot has to be taken before the request runs, since the reply overwrites the gear
    // and `OnGearEquipped` sees only the changed wrestler. Equipping sets the cost to 0, which
    // replaces the amount that an earlier `UpgradeGear` has set.
    Analytics::TakeCharacterStatsSnapshot(wrestler);
    Analytics::SetCharacterUpgradeCost(0);
    return MakeOpAbout(wrestler.Form->ID, EquipGearRequest{wrestler.Form->ID, slot});
}

ServerOp UpgradeRequests::UpgradeGear(const WrestlerItem& wrestler) {
    Analytics::TakeCharacterStatsSnapshot(wrestler);
    // This is the cost of the tier that the wrestler has now, so it must be read before the reply
    // raises him. He must have a tier, as the result is used without a check.
    Analytics::SetCharacterUpgradeCost(WrestlerGear::GetTier(wrestler)->UpgradeCost.CurrencyAmount);
    return MakeOpAbout(wrestler.Form->ID, UpgradeGearRequest{wrestler.Form->ID});
}

ServerOp UpgradeRequests::SwapMove(const WrestlerItem& wrestler, const AbilityItem& replaced, const AbilityItem& move) {
    // The request carries the ids of the whole loadout and not just the two moves that change
    // places.
    return MakeOp(AssignMovesRequest{wrestler.Form->ID, MoveRules::GetLoadoutAfterSwap(wrestler, replaced, move)});
}

ServerOp UpgradeRequests::UpgradeMove(const WrestlerItem& wrestler, const AbilityItem& move) {
    return MakeOpAbout(wrestler.Form->ID, UpgradeMoveRequest{wrestler.Form->ID, move.Form->ID});
}

ServerOp UpgradeRequests::UpdateTrainers(const TrainerChanges& changes) {
    // The events are written out now, while levels, talent and trainer counts are still those from
    // before the change. The completion keeps its own copy of them, so it does not depend on
    // `changes` living until the reply.
    std::vector<JsonObject> events;
    for (const auto& contract : changes.GetBrokenContracts()) events.push_back(DescribeContract(contract, false));
    for (const auto& contract : changes.GetNewContracts()) events.push_back(DescribeContract(contract, true));
    return MakeOp(UpdateTrainersRequest{changes.slotsByTrainee}, WhenDone([events] {
                      for (const JsonObject& event : events)
                          GRAnalyticsManager::Instance()->TrackEvent("trainer", event);
                  }));
}

// The reply does not repeat the look, so the request remembers it.
ServerOp UpgradeRequests::WearSkin(const WrestlerPtr& wrestler, const SkinVisualData& look) {
    // The completion copies the pointer and the id, so it does not rely on the caller's
    // references, which may be gone when the reply comes.
    const Completion wear = WhenDone([wrestler, lookId = look.ID] {
        wrestler->EquipSkin(lookId);
        GRResourceData::Current().onWrestlerUpdated.Raise(wrestler);
    });
    // The default look is recognised by its address, so `look` must be the table's own object and
    // not a copy. The server is told the id of the skin data, whereas the completion equips by the
    // id of the look: the two must not be mixed up.
    const bool isDefault = &look == wrestler->Form->SSGroup->DefaultSkinData;
    return MakeOp(SetSkinRequest{wrestler->Form->ID, isDefault ? "" : look.GetSkinDataID()}, wear);
}

ServerOp UpgradeRequests::PurchaseSkin(const SkinData& skin) {
    // The subject here is the skin and not a wrestler, so the analytics of the inventory update
    // name what was bought.
    return MakeOpAbout(skin.ID, PurchaseItemRequest{skin.Currency->ID, skin.Cost, skin.ID});
}
