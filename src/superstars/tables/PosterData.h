#pragma once

#include "battle/board/rules/core/GemType.h"
#include "core/tables/DataManager.h"
#include "engine/base/Color.h"

class SkinVisualData;
class WrestlerData;

/// The collectible that stands for a wrestler in rewards and in the roster. It names the form that it recruits
/// and carries the wrestler's profile.
class PosterData : public LoadableData {
public:
    std::string Name;
    std::string WrestlerID;
    /// This is null when the poster recruits nobody.
    const WrestlerData* WrestlerToRecruit = nullptr;
    int Rarity = 0;
    GemType AbilityColor = GemType::None;
    /// The shards that a second copy turns into.
    int DupeValue = 0;

    std::string PosterTexture;
    std::string PortraitTexture;
    std::string GuildPortraitTexture;
    std::string ZodiacTexture;
    std::string Background;

    // The biography is a text in the current language; the others are text keys.
    std::string Bio;
    std::string Quote;
    std::string Job;
    std::string Home;
    std::string Birthday;
    std::string Zodiac;
    std::string LockedTip;

    std::string AnimPackageName;
    std::string DefaultSkinVisualID;
    const SkinVisualData* DefaultSkinData = nullptr;
    /// The default look, and then that of each skin.
    std::vector<const SkinVisualData*> SkinVisuals;

    void Populate(const JsonObject& row) override;

    /// The id of the wrestler's shards, or an empty text.
    std::string ConvertToShardId() const;
    Color GetPosterColor() const;
    Color GetPosterColorForText() const;

private:
    void ReadProfile(const JsonObject& row);
    void ReadLooks(const JsonObject& row);
};

class PosterDataManager : public DataManager<PosterDataManager, PosterData> {
public:
    PosterDataManager();

    // Each of these gives the first such poster, or null.
    const PosterData* GetPosterByWrestlerID(std::string_view wrestlerID) const;
    const PosterData* GetPosterBySSGroupId(std::string_view groupID) const;
};
