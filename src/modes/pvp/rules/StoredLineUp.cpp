/*
 * Turns wrestlers into the records that travel and builds opponents from such records. Moves and
 * trainers are stored as flat lists in which an id is followed by its number; the writers lay them
 * down in that order and ReadPairs takes them apart again. Build gathers a record into an
 * OpponentSetup, and BuildAll does so for a team.
 */
#include "modes/pvp/rules/StoredLineUp.h"

#include "superstars/rules/Opponents.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/moves/AbilityItem.h"
#include "superstars/tables/looks/SkinVisualData.h"
#include "superstars/tables/upgrades/VornGearData.h"

namespace {

void WriteMoves(const std::vector<AbilityPtr>& moves, JsonArray& cards) {
    for (const AbilityPtr& move : moves) {
        if (!move) continue;
        cards.push_back(JsonValue(std::string_view(move->Form->ID)));
        cards.push_back(move->storedLevel);
    }
}

/// Hands over each id of a flat list with the number that follows it.
void ReadPairs(const JsonArray& list, auto take) {
    // The bound leaves out an id without a number: of five elements, the pairs at 0 and 2 are read
    // and the fifth is ignored.
    for (size_t i = 0; i + 1 < list.size(); i += 2)
        WireValues::TryRead(WireSource::Reply, "loadout",
                            [&] { take(FromWire<std::string>(list[i]), FromWire<int>(list[i + 1])); });
}

}  // namespace

GROpponentWrestlerData StoredLineUp::WriteForLog(const WrestlerItem& wrestler) {
    // Gear, trainers, skin and weapons keep the record's defaults here; Write fills them in on
    // top.
    GROpponentWrestlerData stored{.ID = wrestler.Form->ID, .level = wrestler.Level()};
    WriteMoves(wrestler.moves.AbilitySet, stored.cards);
    WriteMoves(wrestler.moves.PassiveAbilitySet, stored.cards);
    return stored;
}

GROpponentWrestlerData StoredLineUp::Write(const WrestlerItem& wrestler) {
    GROpponentWrestlerData stored = WriteForLog(wrestler);
    stored.startStar = wrestler.StartedRarity;
    stored.gearLevel = wrestler.GearLevel;
    for (int slot = 0; slot < GetGearSlotCount(); ++slot) stored.gearSlots.push_back(wrestler.GearSlotState[slot]);
    for (const std::optional<Trainer>& trainer : wrestler.Trainers) {
        if (!trainer || !trainer->form()) continue;
        stored.trainers.push_back(JsonValue(trainer->wrestlerID()));
        stored.trainers.push_back(trainer->talent());
    }
    // A default look is not written, so the field keeps its initial value.
    if (!wrestler.IsEquipedSkinVisualDefault()) stored.skinVisualID = wrestler.Look().ID;
    stored.skinBoostCount = static_cast<int>(wrestler.acquiredSkinIDs.size());
    for (const WeaponPtr& weapon : wrestler.WeaponSet) stored.weapons.push_back(weapon->ToDict(false));
    return stored;
}

WrestlerPtr StoredLineUp::Build(const GROpponentWrestlerData& stored, int aiLevel) {
    if (!WrestlerDataManager::Instance().ContainsKey(stored.ID)) return nullptr;
    OpponentSetup setup{.wrestlerID = stored.ID,
                        .level = stored.level,
                        .aiLevel = aiLevel,
                        .gearLevel = stored.gearLevel,
                        .skinVisualID = stored.skinVisualID,
                        .skinBoostCount = stored.skinBoostCount};
    // The shorter list sets the bound, so a record with more or fewer slots than the setup stays
    // within both. Slots without a stored value keep the setup's default.
    for (size_t slot = 0; slot < std::min(stored.gearSlots.size(), setup.gearSlots.size()); ++slot)
        setup.gearSlots[slot] = stored.gearSlots[slot] != 0;
    ReadPairs(stored.cards, [&](std::string id, int level) {
        if (!id.empty()) setup.moves.push_back({std::move(id), level});
    });
    ReadPairs(stored.trainers, [&](std::string id, int talent) { setup.trainers.push_back(Trainer{id, talent}); });
    // The weapon's ID is looked up before the item is made, so one that the tables lack is skipped
    // and the others remain.
    for (const JsonObject& weapon : stored.weapons) {
        if (WeaponDataManager::Instance().ContainsKey(QZUtils::LoadString(weapon, "ID", "")))
            setup.weapons.push_back(std::make_shared<WeaponItem>(weapon));
    }
    return Opponents::Build(setup);
}

std::vector<WrestlerPtr> StoredLineUp::BuildAll(std::span<const GROpponentWrestlerData> stored, int aiLevel) {
    std::vector<WrestlerPtr> team;
    for (const GROpponentWrestlerData& wrestler : stored)
        WireValues::TryRead(WireSource::Reply, "loadout", [&] { team.push_back(Build(wrestler, aiLevel)); });
    // Build returns null for an unknown wrestler, so places close up: if the second of three is
    // unknown, the third moves to index 1.
    std::erase(team, nullptr);
    return team;
}
