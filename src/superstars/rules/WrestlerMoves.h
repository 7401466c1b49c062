#pragma once

#include <array>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/json/Json.h"
#include "superstars/tables/WrestlerData.h"

class AbilityItem;

using AbilityPtr = std::shared_ptr<AbilityItem>;

/// The moves that a wrestler knows and fights with. An equipped move is the same object as the known one, so
/// both show its level. Any entry may be null, but every move has a row.
struct WrestlerMoves {
    /// Which levels the equipped moves of one colour have.
    struct ColorSummary {
        bool isEquipped = false;
        bool hasNonMinLevel = false;
        bool hasNonMaxLevel = false;
    };

    /// The moves of the form, slot by slot.
    std::array<AbilityPtr, WrestlerData::INNATE_PER_WRESTLER> InnateCards;
    std::array<AbilityPtr, WrestlerData::MAX_CARD_TO_LEARN> LearnedCards;
    /// The equipped moves, in order.
    std::vector<AbilityPtr> AbilitySet;
    std::vector<AbilityPtr> PassiveAbilitySet;

    /// Starts over with the form's moves at level 1, and equips the first that a wrestler of this level has unlocked.
    void Populate(const WrestlerData& form, int wrestlerLevel);
    /// Equips known moves by id, as many as the form has slots. Other ids are skipped.
    void Equip(const WrestlerData& form, std::span<const std::string> loadout);
    /// Equips one more move, if the form has a slot left for it.
    void EquipNext(const WrestlerData& form, AbilityPtr move);
    /// The ids of the equipped moves, filled up to five with empty texts.
    std::vector<std::string> Loadout() const;

    /// The innate or learned move with that id, or null.
    AbilityPtr GetAbility(std::string_view id) const;
    /// This is 0 for a move that the wrestler does not know.
    int GetAbilityLevel(std::string_view id) const;
    /// Returns whether the wrestler knows the move.
    bool SetAbilityLevel(std::string_view id, int level);
    /// The number of innate moves, whatever the wrestler's level.
    int GetUnlockedAbilityCount() const;
    bool IsAllMovesAtMaxLevel() const;

    ColorSummary HasAbilityColorEquipped(GemType color) const;
    bool HasAbilityGemModifierEquipped(GemModifier modifier) const;
    /// The talent that the equipped moves bring.
    int GetPower(int rarity) const;

    /// Takes over the moves of a wrestler's record. A move that stays in its slot stays the same object.
    void Deserialize(const WrestlerData& form, const JsonObject& record);
    void SaveToDict(JsonObject& record) const;
};
