#pragma once

#include "core/tables/DataManager.h"

/// The tuning values of the season store: `StoreParams::Get().SeasonStoreShowRefresh`. For a table without rows all
/// are 0 or empty.
class StoreParams : public DataManager<StoreParams, DummyData> {
public:
    struct Values {
        /// The hour of the day at which a period begins.
        int SeasonStoreStartTime = 0;
        /// The length of a period in hours.
        int SeasonStoreTimerDuration = 0;
        int SeasonStoreNumberToDisplay = 0;
        std::string SeasonStoreRefreshCurrencyID;
        int SeasonStoreRefreshCurrencyAmount = 0;
        bool SeasonStoreShowRefresh = false;
    };

    StoreParams() : DataManager("db_StoreParams.json") {}

    static const Values& Get() { return Instance().values; }

private:
    void ParseRows(const JsonArray& jsonRows) override;
    void OnUnload() override { values = {}; }

    Values values;
};
