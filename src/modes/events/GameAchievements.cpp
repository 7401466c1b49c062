#include "modes/events/IAchievements.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/LeagueData.h"
#include "net/features/GameFeature.h"
#include "profile/account/GRPlayerData.h"
#include "services/platform/IPlatformIdentity.h"

namespace {

/// Counts for the achievements of the games service, in the player's profile, and reports them. An achievement that
/// does not add up is reached only while the player is signed in, because nobody would hear of it otherwise.
class GameAchievements : public GameFeature, public IAchievements {
public:
    std::string_view GetFeatureId() const override { return "achievements"; }

    void SetAchievement(AchievementConditionType condition, int count) override {
        for (const GameAchievementData* row : Find(condition)) Count(*row, count);
    }

    void SetCurrencyAchievement(std::string_view currencyId, int change) override {
        using enum AchievementConditionType;
        for (const GameAchievementData* row : Find(change < 0 ? CurrencySpend : Currency)) {
            if (change != 0 && !row->ConditionArgs.empty() && row->ConditionArgs[0] == currencyId)
                Count(*row, std::abs(change));
        }
    }

    void CheckLeagueProgressAchievement() override {
        for (const GameAchievementData* row : Find(AchievementConditionType::LeagueProgress)) {
            if (!GetTrackers().IsExperienced(row->ID)) UpdateAchievement(*row, GetLeaguePercent(*row), 0);
        }
    }

private:
    static std::vector<const GameAchievementData*> Find(AchievementConditionType condition) {
        return GameAchievementDataDataManager::Instance().FindAll(
            [condition](const GameAchievementData& row) { return row.Condition == condition; });
    }

    static PlayerTrackers& GetTrackers() { return GRPlayerData::Current().Trackers; }

    static void Count(const GameAchievementData& row, int amount) {
        if (!row.Accumulate) return UpdateAchievement(row, amount, 0);
        const int before = GetTrackers().GetAccumulatedExperience(row.ID);
        const int steps = std::min(amount, std::numeric_limits<int>::max() - before);
        UpdateAchievement(row, GetTrackers().AccumulateExperience(row.ID, steps), steps);
    }

    /// The arguments are a difficulty and the ids of leagues.
    static int GetLeaguePercent(const GameAchievementData& row) {
        float sum = 0;
        int count = 0;
        for (size_t i = 1; i < row.ConditionArgs.size(); ++i) {
            const LeagueData* league = LeagueDataManager::Instance().GetData(row.ConditionArgs[i], AllowNull);
            if (!league) continue;
            const int difficulty = QZUtils::TryParseInvariant<int>(row.ConditionArgs[0]).value_or(0);
            sum += Campaign::Progress().LeagueQuestCompRate(difficulty, league).GetRate();
            ++count;
        }
        return count == 0 ? 0 : static_cast<int>(sum / static_cast<float>(count) * 100);
    }

    static void UpdateAchievement(const GameAchievementData& row, int achieved, int steps) {
        IPlatformIdentity& platform = Neighbour<IPlatformIdentity>();
        if (!platform.IsSignedIn()) return;
        const bool isKnown = !row.AchievementID.empty();
        if (row.Accumulate) {
            if (isKnown) platform.IncrementAchievement(row.AchievementID, steps);
        } else if (achieved >= row.ConditionCount && !GetTrackers().IsExperienced(row.ID)) {
            if (isKnown) platform.CompleteAchievement(row.AchievementID);
            GetTrackers().SetExperience(row.ID);
        }
    }
};

}  // namespace

GAME_FEATURE(GameAchievements);
