/*
 * Keeps a wrestler's known moves and the loadout chosen from them, and converts both from and to
 * records. `Populate` builds the innate moves from a form, while `Deserialize` reads the known
 * moves from a record and then equips by id. Both fill `AbilitySet` through `EquipNext`, which
 * enforces the slot limit. Equipped entries share their objects with the known moves, so a level
 * set through `SetAbilityLevel` shows in the loadout and in `GetPower` at once.
 */
#include "superstars/rules/WrestlerMoves.h"

#include "battle/rules/tables/TriggerScriptData.h"
#include "superstars/rules/RecordFields.h"
#include "superstars/rules/moves/AbilityItem.h"

namespace {

AbilityPtr FindMove(std::span<const AbilityPtr> moves, std::string_view id) {
    const auto found =
        std::ranges::find_if(moves, [&](const AbilityPtr& move) { return move && move->Form->ID == id; });
    return found == moves.end() ? nullptr : *found;
}

/// Makes `slot` the move of a record's entry, or null if that names no row.
void ReadMove(AbilityPtr& slot, const JsonValue* entry, bool isPassive) {
    const JsonObject* record = entry ? entry->if_object() : nullptr;
    const AbilityItem read = record ? AbilityItem::Deserialize(*record, isPassive) : AbilityItem();
    // The object is replaced only when the row differs. Keeping it lets everyone who already holds
    // the pointer see the level set below.
    if (!slot || slot->Form != read.Form) slot = read.Form ? std::make_shared<AbilityItem>(read) : nullptr;
    // A stored level below 1 is raised to 1.
    if (slot) slot->storedLevel = std::max(read.storedLevel, 1);
}

// The slots set the length, not the list: surplus entries are ignored, and slots without an entry
// are emptied. A missing list empties them all.
void ReadMoves(std::span<AbilityPtr> slots, const JsonArray* list, bool isPassive) {
    for (size_t index = 0; index < slots.size(); ++index)
        ReadMove(slots[index], list ? list->if_contains(index) : nullptr, isPassive);
}

JsonValue WriteMove(const AbilityPtr& move) {
    if (!move) return nullptr;
    JsonObject record;
    move->SaveToDict(record);
    return record;
}

// Null slots are left out, so positions close up: {A, null, B} is written as [A, B].
JsonArray WritePresentMoves(std::span<const AbilityPtr> moves) {
    JsonArray list;
    for (const AbilityPtr& move : moves) {
        if (move) list.push_back(WriteMove(move));
    }
    return list;
}

}  // namespace

// `LearnedCards` is left alone, though learned moves drop out of the loadout. The loop ends at the
// form's first empty innate slot.
void WrestlerMoves::Populate(const WrestlerData& form, int wrestlerLevel) {
    InnateCards = {};
    AbilitySet.clear();
    PassiveAbilitySet.clear();
    for (size_t slot = 0; slot < InnateCards.size() && form.InnateCards[slot]; ++slot) {
        InnateCards[slot] = std::make_shared<AbilityItem>(form.InnateCards[slot]);
        // With unlock levels 1, 5 and 10, a wrestler of level 5 equips the first two moves, slots
        // permitting. The third is still known, just not equipped.
        if (wrestlerLevel >= form.InnateCardUnlockLevels[slot]) EquipNext(form, InnateCards[slot]);
    }
    if (form.PassiveAbility) PassiveAbilitySet.push_back(std::make_shared<AbilityItem>(form.PassiveAbility, true));
}

void WrestlerMoves::EquipNext(const WrestlerData& form, AbilityPtr move) {
    if (move && std::ssize(AbilitySet) < std::min(form.AbilitySlot, WrestlerData::MAX_LOADOUT))
        AbilitySet.push_back(std::move(move));
}

// A skipped id leaves no gap, so the next known move takes its place. Unlock levels are not
// checked here, and an id listed twice is equipped twice.
void WrestlerMoves::Equip(const WrestlerData& form, std::span<const std::string> loadout) {
    AbilitySet.clear();
    for (const std::string& id : loadout) EquipNext(form, GetAbility(id));
}

std::vector<std::string> WrestlerMoves::Loadout() const {
    std::vector<std::string> ids;
    for (const AbilityPtr& move : AbilitySet) ids.push_back(move ? move->Form->ID : "");
    ids.resize(WrestlerData::MAX_LOADOUT);
    return ids;
}

AbilityPtr WrestlerMoves::GetAbility(std::string_view id) const {
    // Innate moves are searched first and win if a learned one has the same id.
    const AbilityPtr innate = FindMove(InnateCards, id);
    return innate ? innate : FindMove(LearnedCards, id);
}

int WrestlerMoves::GetAbilityLevel(std::string_view id) const {
    const AbilityPtr move = GetAbility(id);
    return move ? move->AbilityLevel() : 0;
}

bool WrestlerMoves::SetAbilityLevel(std::string_view id, int level) {
    const AbilityPtr move = GetAbility(id);
    // The level is stored as given, without a check against the move's limits.
    if (move) move->storedLevel = level;
    return move != nullptr;
}

int WrestlerMoves::GetUnlockedAbilityCount() const {
    return static_cast<int>(InnateCards.size() - std::ranges::count(InnateCards, nullptr));
}

bool WrestlerMoves::IsAllMovesAtMaxLevel() const {
    // Empty slots do not count against the result, and learned moves are not looked at.
    return std::ranges::all_of(InnateCards, [](const AbilityPtr& move) { return !move || move->IsAtMaxLevel(); });
}

WrestlerMoves::ColorSummary WrestlerMoves::HasAbilityColorEquipped(GemType color) const {
    ColorSummary summary;
    for (const AbilityPtr& move : AbilitySet) {
        if (!move || move->Form->CostType != color) continue;
        summary.isEquipped = true;
        // One move can set both marks: at level 4 of a possible 10 it is neither at the minimum
        // nor at the maximum.
        summary.hasNonMinLevel |= move->AbilityLevel() != 1;
        summary.hasNonMaxLevel |= !move->IsAtMaxLevel();
    }
    return summary;
}

bool WrestlerMoves::HasAbilityGemModifierEquipped(GemModifier modifier) const {
    // `None` is ruled out first, so a script without a modifier cannot count as a match.
    return modifier != GemModifier::None && std::ranges::any_of(AbilitySet, [&](const AbilityPtr& move) {
               const TriggerScriptData* script = move ? move->Form->triggerScriptData : nullptr;
               return script && script->GetGemModifierUsedInScript() == modifier;
           });
}

int WrestlerMoves::GetPower(int rarity) const {
    int power = 0;
    for (const AbilityPtr& move : AbilitySet) {
        if (move) power += WrestlerDataManager::GetMovePower(rarity, move->AbilityLevel());
    }
    return power;
}

void WrestlerMoves::Deserialize(const WrestlerData& form, const JsonObject& record) {
    ReadMoves(InnateCards, FindRecordList(record, "InnateCards"), false);
    ReadMoves(LearnedCards, FindRecordList(record, "LearnedCards"), false);
    const JsonArray* passives = FindRecordList(record, "PassiveAbilities");
    // Resizing instead of clearing keeps the present objects, so `ReadMove` can reuse those whose
    // row is unchanged.
    PassiveAbilitySet.resize(passives ? passives->size() : 0);
    ReadMoves(PassiveAbilitySet, passives, true);
    // This must come last, because `Equip` looks the ids up among the innate and learned moves
    // just read.
    Equip(form, ReadRecordTexts(record, "Loadout"));
}

void WrestlerMoves::SaveToDict(JsonObject& record) const {
    const std::vector<std::string> loadout = Loadout();
    record["Loadout"] = JsonArray(loadout.begin(), loadout.end());
    record["InnateCards"] = WritePresentMoves(InnateCards);
    JsonArray passives;
    // Unlike the other lists, this one writes null entries, so each passive keeps its position.
    for (const AbilityPtr& passive : PassiveAbilitySet) passives.push_back(WriteMove(passive));
    record["PassiveAbilities"] = std::move(passives);
    // An absent key is enough for an empty list, since reading a record without it empties the
    // learned slots.
    if (JsonArray learned = WritePresentMoves(LearnedCards); !learned.empty())
        record["LearnedCards"] = std::move(learned);
}
