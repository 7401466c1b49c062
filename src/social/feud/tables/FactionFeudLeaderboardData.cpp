#include "social/feud/tables/FactionFeudLeaderboardData.h"

#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/Cells.h"

TABLE(FactionFeudLeaderboardDataManager);

void FactionFeudLeaderboardData::AddRow(const JsonObject& row) {
    FactionFeudLeaderboardTierData tier{.minimumRank = QZUtils::LoadInt(row, "MinimumRank", 0),
                                        .trophyReward = Cells::LoadText(row, "TrophyReward")};
    for (const std::string& text : Cells::SplitList(Cells::LoadText(row, "TierSeasonEndReward"), ';')) {
        if (const std::optional<RewardEntry> reward = CreateRewardEntry(*this, text))
            tier.seasonEndRewards.push_back(*reward);
    }
    tiers.push_back(std::move(tier));
}

void FactionFeudLeaderboardDataManager::ParseRows(const JsonArray& jsonRows) {
    const FactionFeudLeaderboardData* leaderboard = nullptr;
    ForEachRow(jsonRows, [&](const JsonObject& row) {
        const std::string id = Cells::LoadText(row, "LeaderboardID");
        if (id != "^") leaderboard = GetData(id, AllowNull);
        if (!leaderboard) {
            if (id == "^") throw FieldError(FieldError::Kind::BadText, "LeaderboardID", id);
            auto added = std::make_unique<FactionFeudLeaderboardData>();
            added->ID = id;
            leaderboard = added.get();
            AddToDatabase(std::move(added), row);
        }
        Edit(leaderboard).AddRow(row);
    });
}

const FactionFeudLeaderboardTierData* FactionFeudLeaderboardData::FindTier(int rank) const {
    for (size_t i = 0; i < tiers.size(); ++i) {
        const int end = i + 1 < tiers.size() ? tiers[i + 1].minimumRank : tiers[i].minimumRank + 1;
        if (rank >= tiers[i].minimumRank && rank < end) return &tiers[i];
    }
    return nullptr;
}

std::string FactionFeudLeaderboardData::GetPlaceText(const FactionFeudLeaderboardTierData& tier) const {
    static constexpr std::array podium = {"!!FF_FIRST_PLACE", "!!FF_SECOND_PLACE", "!!FF_THIRD_PLACE"};
    const auto index = static_cast<size_t>(&tier - tiers.data());
    if (index < podium.size()) return QelLocalization::Get(podium[index]);
    const bool isLast = index + 1 == tiers.size();
    const std::string end = isLast ? "+" : fmt::format(" – {}", tiers[index + 1].minimumRank - 1);
    return FillText("!!FF_NTH_PLACE", {fmt::format("{}{}", tier.minimumRank, end)});
}
