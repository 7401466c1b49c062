#include "profile/save/PlayerSaveData.h"

#include "engine/base/Log.h"
#include "net/features/GameFeature.h"
#include "profile/EconomyEvents.h"
#include "profile/save/PlayerDataSection.h"
#include "superstars/rules/WrestlerSorting.h"
#include "superstars/tables/looks/SkinData.h"
#include "ui/framework/screens/ITutorial.h"

namespace {

constexpr int playerInfoVersion = 1;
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
    inventory.PosterInventorySpace = QZUtils::LoadInt(section, "PosterInventorySpace", 5);
    inventory.Timers.HealthPackLastUpdated = QZUtils::LoadUint(section, "HealthPackLastUpdated", 0);
    if (const JsonArray* skins = QZUtils::TryLoadList(section, "Skins")) {
        inventory.Skins.clear();
        for (const JsonValue& entry : *skins) {
            const std::string id = QZUtils::LoadString(entry.as_object(), "ID", "");
            if (const SkinData* skin = SkinDataManager::Instance().GetData(id, AllowNull))
                inventory.Skins.push_back(skin);
        }
    }
    inventory.WrestlerSorts.clear();
    if (const JsonArray* sorts = QZUtils::TryLoadList(section, "WrestlerSorts")) {
        for (const JsonValue& entry : *sorts)
            inventory.WrestlerSorts.push_back(SortEntry::Deserialize(entry.as_object()));
    }
}

const JsonObject& RequireSection(const JsonObject& save, std::string_view key) {
    const JsonObject* section = QZUtils::LoadDict(save, key);
    if (!section) Throw("The section {} is null", key);
    return *section;
}

}  // namespace

PlayerSaveData::PlayerSaveData()
    : CompendiumData{{"EventFeedList", "[]"}, {"compendiumBadgeData", "{}"}, {"compendiumPhotoData", "{}"}},
      WinStreakSaveData{{"CurrentWinStreakID", ""},
                        {"HighestStreakLevelDisplayed", 0},
                        {"CurrentStreakStartTime", QZUtils::ToIsoText(zeroDateTime)},
                        {"StreakReset", 0}},
      RBEEventSaveData{{"RBEeventStatuses", JsonObject()}} {}

void PlayerSaveData::InitNewSaveFile() {
    Neighbour<ITutorial>().ResetBlockCompletion();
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
    save["CompendiumData"] = CompendiumData;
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
    if (QZUtils::LoadInt(save->get_object(), "PlayerInfoVersion", playerInfoVersion) > 0)
        LoadFromDict(save->get_object());
}

void PlayerSaveData::LoadFromDict(const JsonObject& save) {
    PlayerDataSection::Read(PlayerData, RequireSection(save, "PlayerData"));
    ReadResources(ResourcesData, RequireSection(save, "ResourceData"));
    TournamentData.CurrentLeague = QZUtils::LoadString(RequireSection(save, "TournamentData"), "CurrentLeague", "");
    MultiplayerData.LoadFromDict(RequireSection(save, "MultiplayerData"));
    PVEProgressionData.LoadFromDict(RequireSection(save, "PVEProgressionData"));
    CompendiumData = RequireSection(save, "CompendiumData");

    if (const JsonObject* section = QZUtils::TryLoadDict(save, "WinStreakData")) WinStreakSaveData = *section;
    if (const JsonObject* section = QZUtils::TryLoadDict(save, "RBEEventSaveData")) RBEEventSaveData = *section;
    if (const JsonObject* section = QZUtils::TryLoadDict(save, "PiggyBankSaveData")) PiggyBank.LoadFromDict(*section);
    if (const JsonObject* section = QZUtils::TryLoadDict(save, "RotatingStoreSaveData")) {
        RotatingStore.LoadFromDict(*section);
    }
    if (const JsonObject* section = QZUtils::TryLoadDict(save, "GameFeatureData"))
        GameFeatureManager::Instance()->LoadClientPlayerData(*section);

    unknownSections.clear();
    for (const auto& [key, section] : save) {
        if (std::ranges::count(knownSections, std::string_view(key)) == 0) unknownSections[key] = section;
    }
}
