#include "battle/controller/BattleEvents.h"

#include <fmt/ranges.h>

#include "battle/board/tables/LevelData.h"
#include "battle/fight/MatchKind.h"
#include "battle/level/controller/GRGame.h"
#include "battle/level/rules/LevelRun.h"
#include "core/json/FieldReaders.h"
#include "core/time/ServerClock.h"
#include "engine/scene/World.h"
#include "inventory/tables/BoostData.h"
#include "modes/pvp/IPvp.h"
#include "profile/PlayerInfoScript.h"
#include "profile/inventory/ConsumableAmounts.h"
#include "services/analytics/GRAnalyticsManager.h"
#include "services/analytics/TechnicalEvents.h"
#include "social/factions/IFactions.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"

namespace Analytics {

namespace {

/// What is known of one battle, from its start to its end.
struct BattleRecord {
    JsonObject parameters;
    std::string type;
    DateTime startTime;
    int64_t loadingSeconds = 0;
    double pauseMilliseconds = 0;
    int movesUsed = 0;
    int warScore = 0;
    int hardCurrency = 0;
    int softCurrency = 0;
    JsonObject consumablesUsed;
};

struct BattleTrack {
    std::optional<BattleRecord> record;
    /// It outlasts the record.
    std::string battleId;
    std::optional<int64_t> loadingStart;
};

BattleTrack& GetTrack() {
    return WorldService<BattleTrack>();
}

std::string MakeBattleId(std::string_view prefix) {
    return fmt::format("{}__{}", prefix, QZUtils::EpochTime());
}

void SetRankProperties(int elo, int fame) {
    GRAnalyticsManager::Instance()->SetProperty("elo_score", elo);
    GRAnalyticsManager::Instance()->SetProperty("pvp_points", fame);
}

JsonObject DescribeCharacter(const WrestlerItem& wrestler) {
    JsonObject character{{"id", wrestler.Form->ID},
                         {"class", WrestlerClass::GetClassName(wrestler.GetMainGemType())},
                         {"level", wrestler.Level()},
                         {"power", std::to_string(wrestler.Talent())},
                         {"gear_level", wrestler.GearLevel}};
    int number = 0;
    for (const WeaponPtr& weapon : wrestler.WeaponSet)
        character[fmt::format("weapon{}", ++number)] = fmt::format("{}_{}", weapon->Weapon->ID, weapon->Level());
    std::vector<std::string> boostIds;
    for (const BoostData* boost : BoostDataManager::Instance().GetActiveBoosts(*wrestler.Form, MatchMode::ALL))
        boostIds.push_back(boost->ID);
    character["boosts"] = fmt::format("{}", fmt::join(boostIds, ","));
    return character;
}

// An empty slot keeps its number.
void AttachCharacterData(const GameStateData::Team& team, const std::string& prefix, JsonObject& parameters) {
    JsonArray loadout;
    int health = 0;
    for (size_t slot = 0; slot < team.size(); ++slot) {
        if (!team[slot]) continue;
        loadout.push_back(DescribeCharacter(*team[slot]));
        parameters[fmt::format("{}char_{}", prefix, slot + 1)] = WriteJson(loadout.back());
        health += team[slot]->GetCurrentHP();
    }
    parameters[prefix + "loadout"] = WriteJson(loadout);
    parameters[prefix + "size"] = loadout.size();
    parameters[prefix + "health_start"] = health;
    parameters[prefix + "power"] = GRResourceData::SumTalent(team);
}

void AttachTournament(JsonObject& parameters) {
    const IPvp& pvp = Neighbour<IPvp>();
    if (const std::optional<IPvp::Tournament> tournament = pvp.GetActiveTournament()) {
        parameters["season_id"] = tournament->seasonId;
        parameters["tournament_id"] = tournament->tournamentId;
    }
    const std::optional<IPvp::Standing> standing = pvp.GetStanding();
    parameters["team_1_elo_start"] = standing ? standing->elo : 0;
    if (standing) SetRankProperties(standing->elo, standing->fame);
}

void AttachLevel(const GameStateData& battle, JsonObject& parameters) {
    if (battle.CurrentLevelData) parameters["difficulty"] = GetEnumName(battle.CurrentLevelData->Difficulty);
    parameters["tbyb"] = !GRResourceData::Current().TryBeforeYouBuyTrialOffers.empty();
    const Ref<GRGame> game = GRGame::Instance();
    parameters["streak_bonus_applied"] = game && game->HasLevel() && game->GetRun().IsStreakBonusApplied() ? 1 : 0;
    parameters["streak_length"] = game ? game->WinStreakAtStartOfLevel : 0;
}

void AttachRanks(const BattleRecord& record, JsonObject& event) {
    for (const char* key : {"mission_number", "team_1_elo_start", "team_2_elo_start", "team_2_power"}) {
        if (const JsonValue* value = record.parameters.if_contains(key)) event[key] = *value;
    }
    const std::optional<IPvp::Standing> standing = Neighbour<IPvp>().GetStanding();
    event["team_1_elo_end"] = standing ? standing->elo : -1;
    if (standing && record.type == "PvP") SetRankProperties(standing->elo, standing->fame);
    GameStateData::Current().GetKind().DescribeOutcome(event);
}

}  // namespace

void SetBattleLoadingStart() {
    GetTrack().loadingStart = QZUtils::EpochTime();
}

void TrackBattleStart() {
    BattleTrack& track = GetTrack();
    const GameStateData& battle = GameStateData::Current();
    const GRResourceData& inventory = GRResourceData::Current();
    const int64_t now = QZUtils::EpochTime();
    BattleRecord& record = track.record.emplace();
    record.startTime = QZUtils::ServerTimeUtc();
    record.loadingSeconds = now - std::exchange(track.loadingStart, {}).value_or(now);
    record.hardCurrency = inventory.HardCurrency();
    record.softCurrency = inventory.SoftCurrency();
    GetFrameRateTotals() = {};

    JsonObject& parameters = record.parameters;
    parameters = {
        {"battle_type", "PvE"}, {"id", Neighbour<IFactions>().GetPlayerAllianceID()}, {"position", "attacker"}};
    AttachCharacterData(battle.PlayerWrestlers, "team_1_", parameters);
    AttachCharacterData(battle.OpponentWrestlers, "team_2_", parameters);
    battle.GetKind().DescribeBattle(parameters);
    record.type = QZUtils::LoadString(parameters, "battle_type");
    const std::optional<std::string> rival = QZUtils::TryLoadString(parameters, "opponent_id");
    track.battleId = MakeBattleId(rival ? "PVP__" + *rival : GRPlayerData::Current().PlayerName);
    parameters["battle_id"] = track.battleId;
    AttachTournament(parameters);
    AttachLevel(battle, parameters);
    GRAnalyticsManager::Instance()->TrackEvent("play_starts", parameters);
}

void TrackBattleAction(std::string_view type) {
    const GRPlayerData& account = GRPlayerData::Current();
    std::string& battleId = GetTrack().battleId;
    if (battleId.empty()) battleId = MakeBattleId(account.PlayerName);
    GRAnalyticsManager::Instance()->TrackEvent(
        "ftue_battle_actions",
        {{"type", type}, {"play_id", battleId}, {"level_number", std::to_string(account.currentLevel + 1)}});
}

void TrackEventBattleContinue(int continues, int step, bool usedPurchase, std::string_view transactionId) {
    if (!GetTrack().record) return;
    JsonObject event = GetTrack().record->parameters;
    event["continues"] = continues;
    event["step"] = step;
    event["iap_made"] = usedPurchase ? 1 : 0;
    event["transaction_id"] = transactionId;
    GRAnalyticsManager::Instance()->TrackEvent("battle.continue", std::move(event));
}

void TrackBattleComplete(bool win, int starCount, int lootMatches) {
    const std::optional<BattleRecord> record = std::exchange(GetTrack().record, {});
    if (!record) return;
    const GRResourceData& inventory = GRResourceData::Current();
    const auto length =
        std::chrono::duration_cast<std::chrono::milliseconds>(QZUtils::ServerTimeUtc() - record->startTime);
    JsonObject event{{"battle_id", GetTrack().battleId},
                     {"battle_type", record->type},
                     {"load_time", record->loadingSeconds},
                     {"war_score", record->warScore},
                     {"stars", starCount},
                     {"outcome", win ? "win" : "lose"},
                     {"loot_gems_collected", lootMatches},
                     {"level_difficulty", GRPlayerData::Current().GetGameDifficultyText()},
                     {"position", "attacker"},
                     {"length_ms", length.count()},
                     {"pause_time_ms", record->pauseMilliseconds},
                     {"hard_currency_change", inventory.HardCurrency() - record->hardCurrency},
                     {"soft_currency_change", inventory.SoftCurrency() - record->softCurrency},
                     {"tbyb", !inventory.TryBeforeYouBuyTrialOffers.empty()}};
    AttachRanks(*record, event);
    if (!record->consumablesUsed.empty()) event["resources_change"] = WriteJson(record->consumablesUsed);
    if (const FrameRateTotals& rates = GetFrameRateTotals(); rates.count > 0) {
        event["min_frame_rate"] = static_cast<int>(rates.lowest);
        event["avg_frame_rate"] = static_cast<int>(rates.sumOfAverages / static_cast<float>(rates.count));
    }
    GRAnalyticsManager::Instance()->TrackEvent("battle.complete", std::move(event));
}

void TrackBoost(std::string_view boostId, BoostTrackingType action, int movesRemaining,
                std::optional<std::string> transactionId) {
    JsonObject event{
        {"boost_id", boostId}, {"action", GetEnumName(action)}, {"boosts_inventory", DescribeBoostInventory()}};
    if (movesRemaining != -1) event["moves_remaining"] = movesRemaining;
    if (const std::string battleId = GetBattleID(); !battleId.empty()) event["play_id"] = battleId;
    if (transactionId) event["transaction_id"] = *transactionId;
    GRAnalyticsManager::Instance()->TrackEvent("boost", std::move(event));
}

void AddBattlePauseTime(float seconds) {
    if (auto& record = GetTrack().record) record->pauseMilliseconds += seconds * 1000.0;
}

void AddBattlePlayerMovesUsed() {
    if (auto& record = GetTrack().record) record->parameters["abilities_used"] = ++record->movesUsed;
}

void AddBattleConsumableUsed(std::string_view consumableId) {
    std::optional<BattleRecord>& record = GetTrack().record;
    if (!record) return;
    const int count = QZUtils::LoadInt(record->consumablesUsed, consumableId, 0);
    record->consumablesUsed[consumableId] = count + 1;
}

void SetWinForBattleDataTrack(bool win) {
    if (auto& record = GetTrack().record) record->parameters["outcome"] = win ? "Win" : "Lose";
}

void SetBattleWarScore(int score) {
    if (auto& record = GetTrack().record) record->warScore = score;
}

std::string GetBattleID() {
    return GetTrack().record ? GetTrack().battleId : "";
}

void CountList::Add(std::string_view name, int count) {
    if (count > 0) text += fmt::format("{}{}:{}", text.empty() ? "" : ",", name, count);
}

std::string DescribeBoostInventory() {
    CountList boosts;
    for (const ConsumableAmounts::Entry& entry : ConsumableAmounts::GetConsumableAllBoostAmounts())
        boosts.Add(entry.consumableId, entry.amount);
    return boosts.text;
}

}  // namespace Analytics
