/*
 * Measures writing a large player save to text and reading it back, against writing and parsing
 * the same JSON without any typed data. Fill makes the save big, partly by reading JSON and partly
 * by setting members directly. The baseline works on the save's own output, so both sides handle
 * the same content.
 */
#include <fmt/core.h>

#include "Figure.h"
#include "core/tables/ContentFolder.h"
#include "engine/scene/World.h"
#include "profile/save/GRMultiplayerData.h"
#include "profile/save/PlayerSaveData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/looks/SkinData.h"

namespace {

/// A player of many months: both line-ups full, every skin, and long trackers.
void Fill(PlayerSaveData& save) {
    GRMultiplayerData lineUps;
    for (const char* id : {"CH_comet_5", "CH_yeti_5", "CH_diva_5", "CH_chef_5", "CH_owl_5"}) {
        const auto wrestler = std::make_shared<WrestlerItem>(id);
        wrestler->SetMaxTalentOnWrestler();
        lineUps.OffensiveSS.push_back(wrestler);
        lineUps.DefensiveSS.push_back(wrestler);
    }
    JsonArray tips;
    for (int i = 0; i < 200; ++i) tips.emplace_back(fmt::format("tip_{}", i));
    // These parts enter through Deserialize, as a stored save would. It comes before the direct
    // changes below, so it cannot replace them.
    save.Deserialize(WriteJson(
        {{"MultiplayerData", lineUps.ToDict()}, {"PVEProgressionData", JsonObject{{"popupTips", std::move(tips)}}}}));

    save.ResourcesData.Skins = SkinDataManager::Instance().GetDatabase();
    GRPlayerData& account = save.PlayerData;
    for (int i = 0; i < 200; ++i) {
        account.Trackers.SetExperience(fmt::format("FirstTime_Lesson_{}", i));
        account.Trackers.SetWeaponNotNewStatus(std::to_string(1000 + i));
    }
    for (int i = 0; i < 30; ++i) {
        // The number is padded to twelve digits, so 7 ends the key as 000000000007, and the 30
        // keys all differ.
        account.Social.BlockedUsers[fmt::format("5f0c9a52-7d1e-4b8a-9c3d-{:012}", i)] = fmt::format("Heel {}", i);
        account.analyticsProperties[fmt::format("property_{}", i)] = i;
    }
}

}  // namespace

FIGURES(SavingTheProfile) {
    Tables::LoadAll(ContentFolder::Demo());
    // Declared before the world and the saves, this is destroyed after them, so the tables stay
    // loaded as long as they live.
    const Hold tables(Tables::UnloadAll);
    const World world;
    PlayerSaveData save;
    Fill(save);
    const JsonValue json = *ParseJson(save.Serialize());

    const double textAlone = MeasureSeconds([&] { benchmark::DoNotOptimize(ParseJson(WriteJson(json))); });
    PlayerSaveData read;
    // Every repetition reads into the same object, so after the first one it replaces data that is
    // already there.
    const double roundTrip = MeasureSeconds([&] { read.Deserialize(save.Serialize()); });
    Figure{"A full save, written and read back",
           roundTrip * 1e6,
           "us",
           "writing and parsing its text",
           textAlone * 1e6,
           "at most 3 times",
           roundTrip <= 3 * textAlone}
        .Print();
}
