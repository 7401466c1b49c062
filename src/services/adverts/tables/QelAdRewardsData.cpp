#include "services/adverts/tables/QelAdRewardsData.h"

#include <algorithm>
#include <climits>

#include "core/json/EnumReaders.h"
#include "core/json/TextValues.h"
#include "core/params/MiscParams.h"
#include "core/util/Strings.h"
#include "profile/rules/ItemText.h"
#include "profile/tables/Cells.h"

TABLE(QelAdRewardsDataManager);

void QelAdRewardsData::Populate(const JsonObject& row) {
    using namespace QZUtils;
    ID = LoadString(row, "ID", "");
    Placement = LoadString(row, "Placement", "Invalid");
    for (const std::string& text : SplitTrimmed(LoadString(row, "Rewards", ""), ',')) {
        auto reward = CreateRewardEntry(*this, Trim(ItemText::GetId(text)), ItemText::GetAmount(text), 0);
        if (reward) Rewards.push_back(std::move(*reward));
    }
    for (const std::string& text : SplitTrimmed(LoadString(row, "ImmediateBonuses", ""), ',')) {
        if (const auto bonus = TryParseEnum<BasicRewardAction>(text)) ImmediateBonuses.push_back(*bonus);
    }
    limits = {.rateLimit = LoadInt(row, "AllowedViewsRate", 0),
              .lifetimeLimit = LoadInt(row, "AllowedViewsLifetime", 0),
              .rateTimeInHours = LoadInt(row, "AllowedViewsTimeFrameInHours", 24)};
    constexpr int mostHours = INT_MAX / 60;
    cooldownMinutes = Cells::LoadText(row, "Cooldown").empty()
                          ? MiscParams::AdvertVideoCooldownMinutes()
                          : 60 * std::clamp(LoadInt(row, "Cooldown"), 0, mostHours);
    MinLevelToView = LoadInt(row, "MinLevelToView", 0);
}

QelAdRewardsDataManager::QelAdRewardsDataManager() : DataManager("db_AdRewards.json") {
    AddRewardTables(*this);
}

const QelAdRewardsData* QelAdRewardsDataManager::GetRewards(std::string_view placement) const {
    return Find([placement](const QelAdRewardsData& row) { return row.Placement == placement; });
}
