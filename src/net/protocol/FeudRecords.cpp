/*
 * Carries the feud's state as one JSON object in which an absent key, a null and a value differ;
 * one list of keys serves both writing and reading, so the two cannot drift apart.
 */
#include "net/protocol/FeudRecords.h"

namespace {

void VisitParts(FeudStateMessage& state, const auto& visit) {
    visit("previous_feud_data", state.previousFeud);
    visit("feud_data", state.feud);
    visit("roster", state.roster);
    visit("pending_team", state.pendingTeam);
    visit("previous_team", state.previousTeam);
    visit("current_team", state.currentTeam);
    visit("opponent_team", state.opponentTeam);
    visit("brawl_progress", state.progress);
    visit("previous_feud_lb", state.previousFactionStandings);
    visit("previous_user_lb", state.previousMemberStandings);
    visit("feud_lb", state.factionStandings);
    visit("user_lb", state.memberStandings);
    visit("previous_op_team", state.previousOpponentTeam);
    visit("war_score", state.factionWarScore);
    visit("personal_war_score", state.playerWarScore);
}

}  // namespace

// All travels in one object. `WireFields` would leave a null out of it, but here null means something else.
void FeudStateMessage::Describe(WireFields& f) {
    JsonObject parts;
    VisitParts(*this, [&](std::string_view key, const auto& part) {
        if (part) parts[key] = ToWire(*part);
    });
    // Has to be taken before the next call, which fills `parts` on a read. A message with any part
    // already set counts as a write, so read into a fresh one.
    const bool isRead = parts.empty();
    f("state", parts);
    if (!isRead) return;
    VisitParts(*this, [&]<class T>(std::string_view key, std::optional<T>& part) {
        const JsonValue* json = parts.if_contains(key);
        if (!json) return;
        // For `pending_team`, null gives a set outer optional around an empty inner one, unlike an
        // absent key; for `war_score` it gives 0.
        const auto read = [&] { part = json->is_null() ? T() : FromWire<T>(*json, WireSource::Reply, key); };
        WireValues::TryRead(WireSource::Reply, key, read);
    });
}
