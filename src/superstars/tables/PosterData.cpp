/*
 * Reads the posters and ties each one to the wrestler it recruits and to the looks he can wear.
 * `Populate` finds the wrestler first, because the rarity, the shard value and the list of looks
 * all depend on him. References to wrestlers and looks are resolved while the row is read, and an
 * unknown id leaves a null pointer. The manager searches posters by wrestler or by group, and
 * passes over those that recruit nobody.
 */
#include "superstars/tables/PosterData.h"

#include "core/json/EnumReaders.h"
#include "profile/tables/CurrencyData.h"
#include "superstars/tables/TextColumns.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"

TABLE(PosterDataManager);

void PosterData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "PosterID", "");
    Name = QZUtils::LoadString(row, "PosterName", "");
    WrestlerID = QZUtils::LoadString(row, "WrestlerToUnlock", "");
    WrestlerToRecruit = WrestlerDataManager::Instance().GetData(WrestlerID, AllowNull);
    Rarity = QZUtils::LoadInt(row, "Rarity", -1);
    // -1 stands for a missing rarity. The poster then takes that of its wrestler, or 0 without
    // one.
    if (Rarity == -1) Rarity = WrestlerToRecruit ? WrestlerToRecruit->Rarity : 0;
    AbilityColor = QZUtils::LoadEnum(row, "AbilityColor", GemType::None);
    // A second copy is worth nothing when there is no kind of shard to turn it into, whatever the
    // column says. `WrestlerToRecruit` must be set before this.
    DupeValue = ConvertToShardId().empty() ? 0 : QZUtils::LoadInt(row, "DupeValue", 0);
    ReadProfile(row);
    ReadLooks(row);
}

void PosterData::ReadProfile(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    Bio = QelLocalization::Get(text("Bio"));
    Quote = text("Quote");
    Background = text("Background");
    Job = text("Job");
    Home = text("Home");
    Birthday = text("Birthday");
    Zodiac = text("Zodiac");
    ZodiacTexture = PictureIn("UI/Compendium/", text("ZodiacTexture"));
    LockedTip = text("LockedTip");
}

void PosterData::ReadLooks(const JsonObject& row) {
    const auto text = [&](std::string_view key) { return QZUtils::LoadString(row, key, ""); };
    PosterTexture = PictureIn("UI/Character/", text("PosterTexture"));
    PortraitTexture = PictureIn("UI/Portraits/", text("Portrait"));
    // Both portraits use the same column and differ only in their folder.
    GuildPortraitTexture = PictureIn("UI/GuildPortrait/", text("Portrait"));
    AnimPackageName = text("AnimPackageName");
    DefaultSkinVisualID = text("DefaultSkin");
    DefaultSkinData = SkinVisualDataManager::Instance().GetData(DefaultSkinVisualID, AllowNull);

    // The default look goes in first, so it leads the list whenever it exists.
    if (DefaultSkinData) SkinVisuals.push_back(DefaultSkinData);
    for (const SkinData* skin : SkinDataManager::Instance().GetDatabase()) {
        // Skins are matched by the group of the recruit, so every form of one wrestler shares
        // them. A skin may also name the poster's own id in place of a group, which works without
        // a recruit.
        const bool isOfRecruit = WrestlerToRecruit && skin->SSGroupID == WrestlerToRecruit->SSGroupID;
        if (isOfRecruit || skin->SSGroupID == ID) SkinVisuals.push_back(skin->SkinVisual);
    }
}

std::string PosterData::ConvertToShardId() const {
    // Both the wrestler and his kind of shard may be missing.
    return WrestlerToRecruit && WrestlerToRecruit->ShardType ? WrestlerToRecruit->ShardType->ID : "";
}

Color PosterData::GetPosterColor() const {
    switch (AbilityColor) {
    case GemType::Black: return {0.5f, 0.5f, 0.5f};
    case GemType::Red: return {1, 0, 0};
    case GemType::Blue: return {0, 0, 1};
    case GemType::Green: return {0, 1, 0};
    case GemType::Yellow: return {1, 0.92f, 0.016f};
    case GemType::Purple: return {0.5f, 0, 0.5f};
    // White also covers a poster whose colour is `None`.
    default: return Color::White();
    }
}

// Blue, green and purple get lighter shades for text, and the other colours are the same as on the
// poster.
Color PosterData::GetPosterColorForText() const {
    switch (AbilityColor) {
    case GemType::Blue: return {12 / 255.0f, 202 / 255.0f, 1};
    case GemType::Green: return {104 / 255.0f, 1, 0};
    case GemType::Purple: return {226 / 255.0f, 90 / 255.0f, 1};
    default: return GetPosterColor();
    }
}

PosterDataManager::PosterDataManager() : DataManager("db_Poster.json") {
    // `Populate` looks up the recruit there.
    AddDependency(WrestlerDataManager::Instance());
}

const PosterData* PosterDataManager::GetPosterByWrestlerID(std::string_view wrestlerID) const {
    // The id alone is not enough: a poster whose id matched no wrestler row is skipped.
    return Find([&](const PosterData& poster) { return poster.WrestlerToRecruit && poster.WrestlerID == wrestlerID; });
}

const PosterData* PosterDataManager::GetPosterBySSGroupId(std::string_view groupID) const {
    return Find([&](const PosterData& poster) {
        // Forms of one wrestler share a group, so this may find the poster of another form than
        // the one in hand.
        return poster.WrestlerToRecruit && poster.WrestlerToRecruit->SSGroupID == groupID;
    });
}
