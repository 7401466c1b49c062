#pragma once

#include <map>
#include <string>
#include <vector>

#include "net/protocol/Message.h"

// A wrestler's gear, moves, trainers and skins. Wrestlers are named by the id of their present form. A condition that
// is not met yet, such as a level, is refused with `NotNow`.

// Gear

struct GearEquippedMessage {
    static constexpr MessageType type = "12000";
    JsonObject wrestler;

    void Describe(WireFields& f) { f("wrestler", wrestler); }
};

/// Spends the items of one slot.
struct EquipGearRequest {
    static constexpr std::string_view path = "vx_gear/equip/";
    using Reply = GearEquippedMessage;
    std::string wrestlerId;
    int slot = 0;

    void Describe(WireFields& f) {
        f("vorn_id", wrestlerId);
        f("slot", slot);
    }
};

struct GearUpgradedMessage : GearEquippedMessage {
    static constexpr MessageType type = "12001";
};

/// Leaves a complete tier for the next one, whose slots are empty.
struct UpgradeGearRequest {
    static constexpr std::string_view path = "vx_gear/upgrade/";
    using Reply = GearUpgradedMessage;
    std::string wrestlerId;

    void Describe(WireFields& f) { f("vorn_id", wrestlerId); }
};

// Moves

struct MovesAssignedMessage {
    static constexpr MessageType type = "7009";
    JsonObject wrestler;

    void Describe(WireFields& f) { f("wrestler", wrestler); }
};

struct AssignMovesRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/assign_active_moves/";
    using Reply = MovesAssignedMessage;
    std::string wrestlerId;
    /// The whole loadout, in slot order.
    std::vector<std::string> moveIds;

    void Describe(WireFields& f) {
        f("character_id", wrestlerId);
        f.JsonText("ability_ids", moveIds);
    }
};

/// The move has gained one level.
struct MoveUpgradedMessage {
    static constexpr MessageType type = "7008";
    std::string wrestlerId;
    std::string moveId;

    void Describe(WireFields& f) {
        f.Group("move", [this](WireFields& move) {
            move("character_id", wrestlerId);
            move("ability_id", moveId);
        });
    }
};

struct UpgradeMoveRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/upgrade_move/";
    using Reply = MoveUpgradedMessage;
    std::string wrestlerId;
    std::string moveId;

    void Describe(WireFields& f) {
        f("character_id", wrestlerId);
        f("ability_id", moveId);
    }
};

// Trainers

/// It lists the trainees of the request, and every trainer who came or went.
struct TrainersUpdatedMessage {
    static constexpr MessageType type = "7020";
    JsonArray wrestlers;

    void Describe(WireFields& f) { f("wrestlers", wrestlers); }
};

/// The server works out which contracts this breaks, and charges for them.
struct UpdateTrainersRequest {
    static constexpr std::string_view path = "gr_superstars/superstar/update_trainers/";
    using Reply = TrainersUpdatedMessage;
    /// For each trainee, the trainer of every slot; an empty id frees the slot.
    std::map<std::string, std::vector<std::string>> changes;

    void Describe(WireFields& f) { f.JsonText("changes", changes); }
};

// Skins

struct SkinSetMessage {
    static constexpr MessageType type = "3500";
};

struct SetSkinRequest {
    static constexpr std::string_view path = "gr_skins/set_skin/";
    using Reply = SkinSetMessage;
    std::string wrestlerId;
    /// It is empty for the default look.
    std::string skinId;

    void Describe(WireFields& f) {
        f("superstar_id", wrestlerId);
        f("skin_id", skinId);
    }
};

/// The item itself is in the reply's inventory update.
struct ItemPurchasedMessage {
    static constexpr MessageType type = "3085";
};

/// Buys a skin. The price is the one that the player has seen; the server refuses any other than the table's.
struct PurchaseItemRequest {
    static constexpr std::string_view path = "gr_inventory/purchase_item/";
    using Reply = ItemPurchasedMessage;
    std::string currencyId;
    int cost = 0;
    std::string itemId;

    void Describe(WireFields& f) {
        f("currency_id", currencyId);
        f("cost", cost);
        f("item_id", itemId);
    }
};
