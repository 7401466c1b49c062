#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "modes/events/AchievementProgress.h"
#include "modes/events/IAchievements.h"
#include "net/features/GameFeature.h"
#include "profile/account/GRPlayerData.h"
#include "profile/inventory/GRResourceData.h"
#include "services/platform/IPlatformIdentity.h"
#include "ui/framework/overlays/ToastController.h"

namespace {

/// Counts for the achievements of the games service, in the player's profile, and reports them. An achievement that
/// does not add up is reached only while the player is signed in, because nobody would hear of it otherwise.
class GameAchievements : public GameFeature, public IAchievements {
public:
    std::string_view GetFeatureId() const override { return "achievements"; }

    void SetAchievement(AchievementConditionType condition, int count) override {
        for (const GameAchievementData* row : Find(condition)) Count(*row, count);
        UpdatePlatformLeaderboardProgress();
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
            if (!GetTrackers().IsExperienced(row->ID)) UpdateAchievement(*row, GetAchievementProgress(*row), 0);
        }
    }

private:
    static std::vector<const GameAchievementData*> Find(AchievementConditionType condition) {
        ClearDailyAchievements();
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

    void UpdatePlatformLeaderboardProgress() {
        IPlatformIdentity& platform = Neighbour<IPlatformIdentity>();
        const int talent = GRResourceData::Current().GetTotalTalentOfAllWrestlers();
        if (platform.IsSignedIn() && std::exchange(reportedTalent, talent) != talent) platform.ReportTalent(talent);
    }

    // The games service would add the steps of several days up, so it hears of a daily one only when that is reached.
    static void UpdateAchievement(const GameAchievementData& row, int achieved, int steps) {
        IPlatformIdentity& platform = Neighbour<IPlatformIdentity>();
        if (!platform.IsSignedIn()) return;
        const bool isKnown = !row.AchievementID.empty();
        if (row.Accumulate) {
            const bool isReached = achieved >= row.ConditionCount && achieved - steps < row.ConditionCount;
            if (isKnown && !row.IsDaily) platform.IncrementAchievement(row.AchievementID, steps);
            if (isKnown && row.IsDaily && isReached) platform.CompleteAchievement(row.AchievementID);
            if (isReached) Celebrate(row);
        } else if (achieved >= row.ConditionCount && !GetTrackers().IsExperienced(row.ID)) {
            if (isKnown) platform.CompleteAchievement(row.AchievementID);
            GetTrackers().SetExperience(row.ID);
            Celebrate(row);
        }
    }

    static void Celebrate(const GameAchievementData& row) {
        if (!row.Title.empty())
            ToastController::ShowNews(FillText("!!ACHIEVEMENT_REACHED", {QelLocalization::Get(row.Title)}));
    }

    int reportedTalent = 0;
};

}  // namespace

GAME_FEATURE(GameAchievements);
