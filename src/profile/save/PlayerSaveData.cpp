/*
 * Turns the save tree into one JSON text and back. Serialize lays out the fixed sections, fills
 * them from the account, the resources and the registered parts, and adds the kept sections last.
 * Deserialize parses a text, and LoadFromDict hands each section to its reader separately. The
 * member kept joins the two directions: sections that have no reader, and copies of those that
 * failed, go into it on loading and out again with the next save.
 */
#include "profile/save/PlayerSaveData.h"

#include "engine/base/Log.h"
#include "net/protocol/WireFields.h"
#include "profile/EconomyEvents.h"
#include "profile/save/PlayerDataSection.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/tables/looks/SkinData.h"

namespace {

/// Every save begins with these sections, in this order. Others follow them.
constexpr std::string_view firstSections[] = {
    "PlayerData",     "ResourceData",  "TournamentData",   "MultiplayerData",   "PVEProgressionData",
    "CompendiumData", "WinStreakData", "RBEEventSaveData", "PiggyBankSaveData", "RotatingStoreSaveData"};

JsonObject WriteResources(const GRResourceData& inventory) {
    JsonArray sorts;
    for (const SortEntry& sort : inventory.WrestlerSorts) sorts.push_back(sort.SaveToDict());
    JsonArray skins;
    for (const SkinData* skin : inventory.Skins) skins.push_back(JsonObject{{"ID", skin->ID}});
    return {{"HealthPackLastUpdated", inventory.Timers.HealthPackLastUpdated},
            {"WrestlerSorts", std::move(sorts)},
            {"Skins", std::move(skins)}};
}

void ReadResources(GRResourceData& inventory, const JsonObject& section) {
    // Both lists are gathered apart and moved in at the end, so a throw in these loops leaves the
    // inventory as it was.
    std::vector<const SkinData*> skins;
    if (const JsonArray* stored = QZUtils::TryLoadList(section, "Skins")) {
        for (const JsonValue& entry : *stored) {
            const std::string id = QZUtils::LoadString(entry.as_object(), "ID", "");
            // A skin that has left the tables is passed over and does not cost the others.
            if (const SkinData* skin = SkinDataManager::Instance().GetData(id, AllowNull)) skins.push_back(skin);
        }
    }
    std::vector<SortEntry> sorts;
    if (const JsonArray* stored = QZUtils::TryLoadList(section, "WrestlerSorts")) {
        for (const JsonValue& entry : *stored) sorts.push_back(SortEntry::Deserialize(entry.as_object()));
    }
    inventory.PosterInventorySpace = QZUtils::LoadInt(section, "PosterInventorySpace", 5);
    inventory.Timers.HealthPackLastUpdated = QZUtils::LoadUint(section, "HealthPackLastUpdated", 0);
    inventory.Skins = std::move(skins);
    inventory.WrestlerSorts = std::move(sorts);
}

}  // namespace

void PlayerSaveData::InitNewSaveFile() {
    PlayerData.MultiplayerPlayerName.clear();
    PlayerData.SelectedWrestlerID.clear();
    PlayerData.SelectedConsumableIDs.clear();
    PlayerData.SelectedDifficulty = 0;
    PlayerData.RankXP = 0;
    PlayerData.SetTimeForCreation();
    PlayerData.SetTimeForLevelUp();
    PlayerData.SetTimeForFTE();
    Analytics::TrackPlayerLevelup(1, 0);

    // This appends without clearing, so a second call on the same tree would leave two entries,
    // and would also track level 1 again.
    ResourcesData.WrestlerSorts.push_back({.SortType = SortTypeEnum::Level});
}

std::string PlayerSaveData::Serialize() {
    JsonObject save;
    // The empty objects fix the order, since assigning to a key later keeps its place. A section
    // that nothing fills goes out as {}.
    for (const std::string_view key : firstSections) save.emplace(key, JsonObject());
    save["PlayerData"] = PlayerDataSection::Write(PlayerData);
    save["ResourceData"] = WriteResources(ResourcesData);
    for (const auto& part : Parts) {
        // emplace gives back the section if it exists and else adds an empty one at the end. Parts
        // that share a section are thus merged, and the first to write a field wins.
        JsonObject& section = save.emplace(part->section, JsonObject()).first->value().get_object();
        for (JsonObject fields = part->Write(); auto& [key, value] : fields) section.emplace(key, std::move(value));
    }
    // insert passes over keys that are present, so a kept section cannot replace one that was just
    // written.
    save.insert(kept.begin(), kept.end());
    return WriteJson(std::move(save));
}

// What the tree keeps of the parsed text is assigned to it, which copies it out of the arena.
void PlayerSaveData::Deserialize(std::string_view text) {
    if (text.empty()) return;
    // The parsed values live in this memory, so it is declared before save and outlives it.
    boost::json::monotonic_resource arena;
    const std::optional<JsonValue> save = ParseJson(text, &arena);
    if (!save || !save->is_object()) Throw("The text is no JSON object");
    // A save of version 0 has no content. This program writes no version.
    const JsonValue* version = save->get_object().if_contains("PlayerInfoVersion");
    // A save without a version counts as one with content.
    if (!version || *version != 0) LoadFromDict(save->get_object());
}

void PlayerSaveData::LoadFromDict(const JsonObject& save) {
    // These are the names that Serialize fills by itself. A section under another name would
    // vanish with the next save if it did not go into kept.
    std::set<std::string_view> written(std::begin(firstSections), std::end(firstSections));
    for (const auto& part : Parts) written.insert(part->section);
    // ReadSection adds to kept, so the clearing has to come before it. It also stops sections of
    // an earlier load from being written with this one.
    kept.clear();
    for (const auto& [key, section] : save) {
        // Copies named "<key>.unreadable" from earlier saves also pass here. They have to be in
        // kept before ReadSection runs, as its emplace gives way to a copy that is already there.
        if (!written.contains(key)) kept.emplace(key, section);
    }
    ReadSection(save, "PlayerData",
                [this](const JsonValue& section) { PlayerDataSection::Read(PlayerData, section.as_object()); });
    ReadSection(save, "ResourceData",
                [this](const JsonValue& section) { ReadResources(ResourcesData, section.as_object()); });
    for (const auto& part : Parts)
        ReadSection(save, part->section, [&part](const JsonValue& section) { part->Read(section); });
}

void PlayerSaveData::ReadSection(const JsonObject& save, std::string_view key,
                                 const std::function<void(const JsonValue&)>& read) {
    const JsonValue* section = save.if_contains(key);
    // An absent or null section is no failure: the defaults stay, and no copy is made.
    if (!section || section->is_null()) return;
    // This has to exist before read runs. If IsWhole then denies that all was read, the section is
    // copied to kept just as after an exception.
    const WireValues::Document reading(key);
    try {
        read(*section);
        if (reading.IsWhole()) return;
    } catch (const std::exception& error) {
        Log::Warning("The save's section {} cannot be read, so a part of it keeps its defaults: {}", key, error.what());
    }
    // An earlier copy is from before the defaults, and so worth more.
    kept.emplace(fmt::format("{}.unreadable", key), *section);
}
