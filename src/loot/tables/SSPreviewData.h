#pragma once

#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"

class WrestlerData;

/// A superstar whom the preview panels of the gacha screens and the home screen advertise.
class SSPreviewData : public LoadableData {
public:
    /// The set that is shown while no timed one runs.
    static constexpr std::string_view defaultSet = "DefaultSet";

    std::string WrestlerGroupID;
    /// The rarity to show; 0 for the group's first form.
    int Stars = 0;
    // These three are text keys.
    std::string SalesText1;
    std::string SalesText2;
    std::string SalesText3;
    /// What follows the scheme of a deep link, such as "dat.action.gacha/PremiumGacha".
    std::string DeeplinkUri;
    std::string SetID{defaultSet};
    int SetPriority = 0;
    DateTime StartTime = zeroDateTime;
    DateTime EndTime = zeroDateTime;

    void Populate(const JsonObject& row) override;

    /// A row that no table holds, with which a panel shows this one form.
    static SSPreviewData GeneratePreviewDataFromSSID(const WrestlerData& form);
};

class SSPreviewDataManager : public DataManager<SSPreviewDataManager, SSPreviewData> {
public:
    SSPreviewDataManager() : DataManager("db_SSPreview.json") {}

    /// The rows of any set whose window holds the server's time, its two ends excluded.
    std::vector<const SSPreviewData*> GetActivePreviewData() const;
    std::vector<const SSPreviewData*> GetDefaultPreviewData() const;
};
