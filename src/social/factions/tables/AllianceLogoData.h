#pragma once

#include "core/tables/DataManager.h"
#include "profile/rules/ItemDataStrings.h"

/// A picture that a faction can wear. Some are only for factions of a certain level, and some cost money, which a
/// faction pays once.
class AllianceLogoData : public LoadableData {
public:
    /// The logo of factions without another one has the index 0.
    int Index = 0;
    /// What `AllianceData::Symbol` holds.
    std::string Name;
    /// The path of the picture, by which a faction also remembers the logos that it has bought.
    std::string Filename;
    /// A faction must have all of these levels.
    std::vector<int> RequiredLevels;
    ItemDataStrings Cost;

    void Populate(const JsonObject& row) override;

    bool IsUnlocked(int factionLevel) const;
    bool IsFree() const { return !Cost.IsValid() || Cost.CurrencyAmount < 1; }
    /// Returns a line for each requirement.
    std::string GetRequirements() const;
};

class AllianceLogoDataManager : public DataManager<AllianceLogoDataManager, AllianceLogoData> {
public:
    AllianceLogoDataManager();

    /// Returns the default logo for an unknown name, and null if there is none.
    const AllianceLogoData* GetDataByName(std::string_view name) const;
    /// Returns the path of that logo's picture, which is empty if there is none.
    std::string GetPicture(std::string_view name) const;
    const AllianceLogoData* GetDefaultLogoData() const;
};
