#include "profile/save/PlayerSaveData.h"

#include "engine/base/Log.h"
#include "modes/events/rules/WinStreakData.h"
#include "net/features/GameFeature.h"
#include "profile/EconomyEvents.h"
#include "profile/save/PlayerDataSection.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/tables/looks/SkinData.h"

namespace {

constexpr std::string_view knownSections[] = {
    "PlayerData",         "ResourceData",          "TournamentData", "MultiplayerData",
    "PVEProgressionData", "CompendiumData",        "WinStreakData",  "RBEEventSaveData",
    "PiggyBankSaveData",  "RotatingStoreSaveData", "GameFeatureData"};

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
    std::vector<const SkinData*> skins;
    if (const JsonArray* stored = QZUtils::TryLoadList(section, "Skins")) {
        for (const JsonValue& entry : *stored) {
            const std::string id = QZUtils::LoadString(entry.as_object(), "ID", "");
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

PlayerSaveData::PlayerSaveData()
    : WinStreakSaveData(WinStreakData().ToDict()), RBEEventSaveData{{"RBEeventStatuses", JsonObject()}} {}

void PlayerSaveData::InitNewSaveFile() {
    PVEProgressionData.Tutorials = {};
    PlayerData.MultiplayerPlayerName.clear();
    PlayerData.SelectedWrestlerID.clear();
    PlayerData.SelectedConsumableIDs.clear();
    PlayerData.SelectedDifficulty = 0;
    PlayerData.RankXP = 0;
    PlayerData.SetTimeForCreation();
    PlayerData.SetTimeForLevelUp();
    PlayerData.SetTimeForFTE();
    Analytics::TrackPlayerLevelup(1, 0);

    PVEProgressionData.LastActiveQuest = "Start";
    ResourcesData.WrestlerSorts.push_back({.SortType = SortTypeEnum::Level});
    const auto team =
        ResourcesData.GetWrestlers().first(std::min(ResourcesData.Wrestlers.size(), GRMultiplayerData::maxTeamSize));
    MultiplayerData.OffensiveSS = MultiplayerData.DefensiveSS = {team.begin(), team.end()};
    TournamentData.CurrentLeague = "Unranked";
}

std::string PlayerSaveData::Serialize() {
    JsonObject save;
    save["PlayerData"] = PlayerDataSection::Write(PlayerData);
    save["ResourceData"] = WriteResources(ResourcesData);
    save["TournamentData"] = JsonObject{{"CurrentLeague", TournamentData.CurrentLeague}};
    save["MultiplayerData"] = MultiplayerData.ToDict();
    save["PVEProgressionData"] = PVEProgressionData.ToDict();
    save["CompendiumData"] = CompendiumData.ToDict();
    save["WinStreakData"] = WinStreakSaveData;
    save["RBEEventSaveData"] = RBEEventSaveData;
    save["PiggyBankSaveData"] = PiggyBank.ToDict();
    save["RotatingStoreSaveData"] = RotatingStore.ToDict();
    if (JsonObject features = GameFeatureManager::Instance()->SaveClientPlayerData(); !features.empty())
        save["GameFeatureData"] = std::move(features);
    save.insert(unknownSections.begin(), unknownSections.end());
    return WriteJson(std::move(save));
}

// What the tree keeps of the parsed text is assigned to it, which copies it out of the arena.
void PlayerSaveData::Deserialize(std::string_view text) {
    if (text.empty()) return;
    boost::json::monotonic_resource arena;
    const std::optional<JsonValue> save = ParseJson(text, &arena);
    if (!save || !save->is_object()) Throw("The text is no JSON object");
    // A save of version 0 has no content. This program writes no version.
    const JsonValue* version = save->get_object().if_contains("PlayerInfoVersion");
    if (!version || *version != 0) LoadFromDict(save->get_object());
}

void PlayerSaveData::LoadFromDict(const JsonObject& save) {
    unknownSections.clear();
    for (const auto& [key, section] : save) {
        if (std::ranges::count(knownSections, std::string_view(key)) == 0) unknownSections[key] = section;
    }

    ReadSection(save, "PlayerData",
                [this](const JsonObject& section) { PlayerDataSection::Read(PlayerData, section); });
    ReadSection(save, "ResourceData", [this](const JsonObject& section) { ReadResources(ResourcesData, section); });
    ReadSection(save, "TournamentData", [this](const JsonObject& section) {
        TournamentData.CurrentLeague = QZUtils::LoadString(section, "CurrentLeague", "");
    });
    ReadSection(save, "MultiplayerData", MultiplayerData);
    ReadSection(save, "PVEProgressionData", PVEProgressionData);
    ReadSection(save, "CompendiumData", CompendiumData);
    ReadSection(save, "WinStreakData", [this](const JsonObject& section) { WinStreakSaveData = section; });
    ReadSection(save, "RBEEventSaveData", [this](const JsonObject& section) { RBEEventSaveData = section; });
    ReadSection(save, "PiggyBankSaveData", PiggyBank);
    ReadSection(save, "RotatingStoreSaveData", RotatingStore);
    ReadSection(save, "GameFeatureData",
                [](const JsonObject& section) { GameFeatureManager::Instance()->LoadClientPlayerData(section); });
}

template <class Record>
void PlayerSaveData::ReadSection(const JsonObject& save, std::string_view key, Record& record) {
    ReadSection(save, key, [&record](const JsonObject& section) {
        Record read;
        read.LoadFromDict(section);
        record = std::move(read);
    });
}

void PlayerSaveData::ReadSection(const JsonObject& save, std::string_view key,
                                 const std::function<void(const JsonObject&)>& read) {
    const JsonValue* section = save.if_contains(key);
    if (!section || section->is_null()) return;
    try {
        read(section->as_object());
    } catch (const std::exception& error) {
        Log::Warning("The save's section {} keeps its defaults, because it cannot be read: {}", key, error.what());
        // An earlier copy is from before the defaults, and so worth more.
        const std::string name = fmt::format("{}.unreadable", key);
        if (!unknownSections.contains(name)) unknownSections[name] = *section;
    }
}
