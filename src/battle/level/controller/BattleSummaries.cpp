#include <fmt/ranges.h>

#include "battle/board/tables/LevelData.h"
#include "battle/controller/BattleEvents.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/LevelRun.h"
#include "engine/scene/ComponentClass.h"
#include "profile/PlayerInfoScript.h"
#include "services/analytics/GRCloudAnalyticsManager.h"
#include "store/offers/OffersDataManager.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

using Analytics::CountList;

constexpr int reportedGoals = 3;
/// Of the regular levels, only the first ones report every action.
constexpr int levelsWithActions = 30;

void Copy(const JsonObject& event, std::initializer_list<const char*> keys, JsonObject& summary) {
    for (const char* key : keys) {
        if (const JsonValue* value = event.if_contains(key)) summary[key] = *value;
    }
}

template <class Filter>
CountList ListGems(const BlockTally& tally, Filter isListed) {
    CountList gems;
    for (const GemType type : GetEnumNames(GemType()).values) {
        const bool isOneKind = IsOneOf(type, GemType::Black, GemType::Chest);
        if (isOneKind && isListed(type)) gems.Add(GetEnumName(type), tally.GetExactly(type));
    }
    return gems;
}

std::string BuildPiecesClearedString(const BoardTallies& tallies) {
    CountList cleared = ListGems(tallies.destroyed, [](GemType type) { return type != GemType::Obstacle; });
    for (const ObstacleType type : GetEnumNames(ObstacleType()).values) {
        if (type != ObstacleType::None) cleared.Add(GetEnumName(type), tallies.destroyed.Get(GemType::Obstacle, type));
    }
    cleared.AddAll(tallies.GetDestroyedTiles());
    return cleared.text;
}

std::string BuildObjectivesString(const DWGameBoard& board) {
    std::vector<std::string> objectives;
    for (int goal = 0; goal < reportedGoals; ++goal) {
        const bool exists = goal < std::ssize(board.GetGoals());
        objectives.push_back(fmt::format("objective_{0}_goal:{1}, objective_{0}_remaining:{2}", goal + 1,
                                         exists ? board.GetGoals()[goal].GetTargetCount() : 0,
                                         exists ? board.GetRemainingCount(goal) : 0));
    }
    return fmt::format("{}", fmt::join(objectives, ","));
}

CountList ListPreMatchBoosts() {
    CountList boosts;
    for (const std::string& id : GRResourceData::Current().SelectedPreMatchConsumabelIDs) boosts.Add(id, 1);
    return boosts;
}

void AddPiggyBankInfo(JsonObject& summary) {
    const OfferPtr bank = OffersDataManager::Instance()->GetRunningBankOffer();
    if (!bank) return;
    summary["piggybank_balance"] = bank->CurrentFill;
    summary["piggybank_time_remaining"] = bank->GetBankSecondsLeft();
}

// It is the level that was played: after a win, the player's current level is the next one already.
void AddLevel(const LevelData* level, JsonObject& summary) {
    summary["level_number"] =
        level ? level->LevelName : std::to_string(GRPlayerData::Current().GetRegularOrToCLevel() + 1);
    summary["level_name"] = level ? level->ID : "";
}

void AddLineUp(const LevelData* level, JsonObject& summary) {
    static const LevelData noLevel;
    const LevelData& row = level ? *level : noLevel;
    std::vector<int> recommended;
    for (const int slot : row.RecommendedSlots) recommended.push_back(slot + 1);
    const WrestlerPtr wrestler = GRResourceData::Current().GetCurrentWrestler();
    summary["character_id"] = wrestler ? wrestler->Form->ID : "";
    summary["recommended_char1"] = fmt::format("{}", fmt::join(row.CharacterSlots[0], ","));
    summary["recommended_char2"] = fmt::format("{}", fmt::join(row.CharacterSlots[1], ","));
    summary["recommended"] = recommended.empty() ? "0" : fmt::format("{}", fmt::join(recommended, ","));
    summary["difficulty"] = GetEnumName(row.Difficulty);
}

void AddPlay(const GRGame& game, JsonObject& summary) {
    const LevelRun& run = game.GetRun();
    const BoardTallies& tallies = run.game.GetBoard().tallies;
    CountList boostsUsed = ListPreMatchBoosts();
    boostsUsed.AddAll(run.boosters.powerupUseTally);
    summary["pieces_cleared"] = BuildPiecesClearedString(tallies);
    summary["pieces_spawned"] = ListGems(tallies.spawned, [](GemType) { return true; }).text;
    summary["power_gems_created"] = ListGems(tallies.spawned, IsPowerGem).text;
    summary["power_gems_used"] = ListGems(tallies.destroyed, IsPowerGem).text;
    summary["power_gem_combos_used"] = CountList().AddAll(tallies.powerCombos).text;
    summary["powers_used"] = run.power.powerUseCount;
    summary["powers_charged"] = run.power.powerChargedCount;
    summary["boosts_inventory"] = Analytics::DescribeBoostInventory();
    summary["boosts_bought"] = CountList().AddAll(game.powerupBuyTally).text;
    summary["boosts_used"] = boostsUsed.text;
    summary["objectives"] = BuildObjectivesString(run.game.GetBoard());
}

void AddResult(const GRGame& game, JsonObject& summary) {
    const LevelRun& run = game.GetRun();
    summary["end_type"] = GetEnumName(game.gameEndType);
    summary["score"] = run.game.GetBoard().GetScore();
    summary["continues"] = game.Continues;
    summary["num_moves"] = run.game.GetTurnCount();
    summary["moves_remaining"] = run.GetMovesLeft();
    summary["streak_bonus_applied"] = run.IsStreakBonusApplied() ? 1 : 0;
    summary["streak_length"] = game.WinStreakAtStartOfLevel;
}

/// Empty during a fight, and once the battle scene is gone.
Ref<GRGame> FindLevelGame() {
    const Ref<GRGame> game = GRGame::Instance();
    return game && game->HasLevel() ? game : nullptr;
}

const LevelData* GetLevel() {
    return GameStateData::Current().CurrentLevelData;
}

void Send(const std::string& name, const JsonObject& summary) {
    GRCloudAnalyticsManager::Instance()->TrackEvent(name, summary);
}

}  // namespace

/// Turns the events of a battle into the summaries that the main analytics sink sends. It reads the board, the level
/// and the inventory at the moment when an event arrives.
class BattleSummaries : public Component, public IQelAnalyticsService {
public:
    void Initialize() override {}

    void Subscribe(QelAnalyticsManager& hub) override {
        hub.SubscribeEvent("play_starts", {this, &BattleSummaries::TrackBattleStart});
        hub.SubscribeEvent("battle.complete", {this, &BattleSummaries::TrackBattleComplete});
        hub.SubscribeEvent("battle.continue", {this, &BattleSummaries::TrackBattleContinue});
        hub.SubscribeEvent("ftue_battle_actions", {this, &BattleSummaries::TrackBattleAction});
    }

private:
    void TrackBattleStart(const std::string&, const JsonObject& event) {
        JsonObject summary{{"play_id", event.at("battle_id")},
                           {"boosts_inventory", Analytics::DescribeBoostInventory()},
                           {"boosts_used", ListPreMatchBoosts().text}};
        AddLevel(GetLevel(), summary);
        AddLineUp(GetLevel(), summary);
        AddPiggyBankInfo(summary);
        Copy(event, {"team_1_elo_start", "team_2_elo_start", "streak_bonus_applied", "streak_length"}, summary);
        Send("play_starts", summary);
    }

    void TrackBattleComplete(const std::string&, const JsonObject& event) {
        // A fight is won or lost. A level overwrites this, since it can also end in other ways.
        JsonObject summary{{"play_id", event.at("battle_id")}, {"end_type", event.at("outcome")}};
        AddLevel(GetLevel(), summary);
        AddLineUp(GetLevel(), summary);
        AddPiggyBankInfo(summary);
        if (const Ref<GRGame> game = FindLevelGame()) {
            AddResult(*game, summary);
            AddPlay(*game, summary);
        }
        Copy(event,
             {"length_ms", "stars", "team_1_elo_start", "team_1_elo_end", "resources_change", "min_frame_rate",
              "avg_frame_rate", "loot_gems_broken"},
             summary);
        Send("play_ends", summary);
    }

    void TrackBattleContinue(const std::string&, const JsonObject& event) {
        JsonObject summary{{"play_id", event.at("battle_id")}};
        AddLevel(GetLevel(), summary);
        if (const Ref<GRGame> game = FindLevelGame())
            summary["objectives"] = BuildObjectivesString(game->GetGame().GetBoard());
        Copy(event, {"continues", "step", "iap_made", "transaction_id"}, summary);
        Send("continue", summary);
    }

    void TrackBattleAction(const std::string&, const JsonObject& event) {
        const Ref<GRGame> game = FindLevelGame();
        if (!game) return;
        const bool isRegular = GameStateData::Current().CurrentPuzzleMode == PuzzleMode::Regular;
        if (isRegular && game->GetLevelIndex() >= levelsWithActions) return;
        JsonObject summary{{"level_number", game->GetLevelData()->LevelName}};
        Copy(event, {"type", "play_id"}, summary);
        AddPlay(*game, summary);
        Send("ftue_battle_actions", summary);
    }
};
COMPONENT(BattleSummaries);
