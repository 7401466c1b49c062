#include "store/tables/StoreParams.h"

#include "core/params/TuningRows.h"
#include "engine/base/Log.h"

TABLE(StoreParams);

void StoreParams::ParseRows(const JsonArray& jsonRows) {
    if (jsonRows.empty()) return;
    TuningRows tuning;
    ForEachRow(jsonRows, [&](const JsonObject& row) { tuning.Add(row); });

    std::vector<std::string> price = SplitTrimmed(tuning.Read("SeasonStoreRefreshPrice", ""), ':');
    if (price.size() < 2 || !QZUtils::TryParseInvariant<int>(price[1])) {
        if (tuning.Has("SeasonStoreRefreshPrice"))
            Log::Error("{}: \"SeasonStoreRefreshPrice\" must be a currency, \":\" and an amount", GetFileName());
        price = {"SoftCurrency", "100"};
    }

    values = {
        .SeasonStoreStartTime = tuning.Read("SeasonStoreStartTime", 20),
        .SeasonStoreTimerDuration = tuning.Read("SeasonStoreTimerDuration", 24),
        .SeasonStoreNumberToDisplay = tuning.Read("SeasonStoreNumberToDisplay", 2),
        .SeasonStoreRefreshCurrencyID = price[0],
        .SeasonStoreRefreshCurrencyAmount = QZUtils::ParseInvariant<int>(price[1]),
        .SeasonStoreShowRefresh = tuning.Read("SeasonStoreShowRefresh", false),
    };
}
