#include "modes/fightcards/FightCardEvents.h"

#include "services/analytics/GRAnalyticsManager.h"

void Analytics::TrackFightCard(FightCardProgress progress, const FightCardEntry& entry) {
    JsonObject event{{"type", GetEnumName(progress)},       {"superstars_filled", entry.superstarsFilled},
                     {"tournament_id", entry.tournamentId}, {"transaction_id", entry.transactionId},
                     {"squad_power", entry.lockedPower},    {"reward_tier", std::to_string(entry.rewardTier)}};
    if (entry.autoFill) event["autofill"] = *entry.autoFill;
    if (entry.entryFee) event["entry_fee"] = *entry.entryFee;
    GRAnalyticsManager::Instance()->TrackEvent("fight_card", std::move(event));
}
