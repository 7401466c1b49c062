#include "store/tables/StoreParams.h"

#include "core/params/TuningRows.h"
#include "engine/base/Log.h"

TABLE(StoreParams);

void StoreParams::ParseRows(const JsonArray& jsonRows) {
    if (jsonRows.empty()) return;
    TuningRows tuning;
    ForEachRow(jsonRows, [&](const JsonObject& row) { tuning.Add(row); });

    const std::vector<std::string> price =
        SplitTrimmed(tuning.Read("SeasonStoreRefreshPrice", "SoftCurrency:100"), ':');
    const std::optional<int> amount = price.size() > 1 ? QZUtils::TryParseInvariant<int>(price[1]) : std::nullopt;
    if (!amount) Throw("key \"SeasonStoreRefreshPrice\": must be a currency, \":\" and an amount");

    values = {
        .SeasonStoreStartTime = tuning.Read("SeasonStoreStartTime", 20),
        .SeasonStoreTimerDuration = tuning.Read("SeasonStoreTimerDuration", 24),
        .SeasonStoreNumberToDisplay = tuning.Read("SeasonStoreNumberToDisplay", 2),
        .SeasonStoreRefreshCurrencyID = price[0],
        .SeasonStoreRefreshCurrencyAmount = *amount,
        .SeasonStoreShowRefresh = tuning.Read("SeasonStoreShowRefresh", false),
    };
}
