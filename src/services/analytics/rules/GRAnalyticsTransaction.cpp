/*
 * Makes the transactions that tie together the events of one action: from a type and a
 * description, from a server's object, or for a gacha pull. A new one draws an id and takes the
 * server clock's time, and `FromServer` then replaces both with what the server sent, if it did.
 * `ToJson` writes the keys that `FromServer` reads; `subType` is not among them.
 */
#include "services/analytics/rules/GRAnalyticsTransaction.h"

#include <algorithm>

#include "core/json/FieldReaders.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "engine/base/Log.h"

namespace {

// Type and description become part of an event's name, so reports rely on their exact spelling.
constexpr std::string_view knownTypes[] = {"iap", "gacha", "battle",   "rewards", "progression", "sell",  "badge",
                                           "use", "buy",   "alliance", "debug",   "regen",       "admin", "rbe"};
// clang-format off
constexpr std::string_view knownDescriptions[] = {
    "Buy", "PvP", "Premium", "Alliance", "Quest", "Limited Time", "PvE", "PvP Tournament", "Limited Time Quest",
    "Retention", "PvP Battle", "Superstar Level Up", "Superstar Evolve", "Superstar Rarity Conversion",
    "Superstar Recruit", "Superstar Fuse", "Ability Skill Up", "Badge Upgrade", "Superstars", "Posters", "Badge", "add",
    "remove", "Battle Boosts", "Progression Boosts", "Health", "Soft Currency", "Roster Slots", "Poster Slots",
    "Health Refill", "Injury Revive", "Attack Boosts", "Create", "Health Request", "Debug", "Daily",
    "Superstar Awakening", "Continue", "Incent Ad", "Incent Offer", "mail", "pvp_leaderboard", "pvp_milestone",
    "PvP Opponent Refresh", "Victory", "Grab Bag", "Mission", "fight_card", "consumable", "tutorial", "contract",
    "Admin", "faction_token", "rbe_leaderboard", "rbe_milestone", "milestone reward", "event reward", "SimTickets",
    "Try Before You Buy"};
// clang-format on

void ValidateTypeAndDescription(std::string_view type, std::string_view description) {
    // The comparison is exact, so "Gacha" draws a warning where "gacha" does not. The word itself
    // is left as it is.
    if (std::ranges::count(knownTypes, type) == 0)
        Log::Warning("[ANALYTICS] GameTransaction Transaction Type NOT Allowed. [{}]", type);
    if (std::ranges::count(knownDescriptions, description) == 0)
        Log::Warning("[ANALYTICS] GameTransaction Description Type NOT Allowed. [{}]", description);
}

JsonObject LoadLocalisedExtras(const JsonObject& serverAnalytics) {
    // Without an "extra" object the result is empty. Otherwise it is a copy, since the message
    // itself must stay unchanged.
    const JsonObject* sent = QZUtils::TryLoadDict(serverAnalytics, "extra");
    JsonObject extras = sent ? *sent : JsonObject();
    for (auto& extra : extras) {
        // Numbers, nested objects and texts without the "!!" in front are left as they came.
        const auto* text = extra.value().if_string();
        if (text && text->starts_with("!!")) extra.value() = QelLocalization::Get(std::string(*text));
    }
    return extras;
}

// An id that is not listed gives an empty text, about which the transaction's constructor then
// warns.
std::string_view DescribeGacha(std::string_view eventId) {
    constexpr std::pair<std::string_view, std::string_view> descriptions[] = {
        {"PremiumGacha", "Premium"}, {"GachaEvent_Loot", "Daily"}, {"QuestGacha", "Quest"},
        {"VictoryGacha", "Victory"}, {"DailyGacha", "Daily"},      {"PVPGacha", "PvP"}};
    for (const auto& [id, description] : descriptions) {
        if (id == eventId) return description;
    }
    return {};
}

// Starts from the default constructor, so it has the id "0" and no start time, and the
// vocabularies are not checked.
GRAnalyticsTransaction MakeIgnored() {
    GRAnalyticsTransaction ignored;
    ignored.ignoreGameTransactions = true;
    return ignored;
}

}  // namespace

const GRAnalyticsTransaction GRAnalyticsTransaction::IGNORE = MakeIgnored();

GRAnalyticsTransaction::GRAnalyticsTransaction(std::string type, std::string description, JsonObject extra)
    : id(NewGuid()),
      startTime(QZUtils::EpochTime()),
      type(std::move(type)),
      description(std::move(description)),
      extraInfo(std::move(extra)) {
    // `this->` matters here: the parameters have the same names as the members and have already
    // been moved from.
    ValidateTypeAndDescription(this->type, this->description);
}

// The `try` spans the whole body, so a field of the wrong kind that makes a reader throw yields a
// default transaction: id "0", type "unknown" and start time 0.
GRAnalyticsTransaction GRAnalyticsTransaction::FromServer(const JsonObject& serverAnalytics) try {
    if (QZUtils::LoadBool(serverAnalytics, "ignore", false)) return IGNORE;

    // A missing type or description becomes "unknown", which is in neither vocabulary and so
    // leaves a warning in the log.
    GRAnalyticsTransaction transaction(QZUtils::LoadString(serverAnalytics, "type", "unknown"),
                                       QZUtils::LoadString(serverAnalytics, "desc", "unknown"),
                                       LoadLocalisedExtras(serverAnalytics));
    // Without an id from the server, the one drawn by the constructor stays; the time below falls
    // back in the same way.
    if (std::string id = QZUtils::LoadString(serverAnalytics, "id", ""); !id.empty()) transaction.id = std::move(id);
    transaction.startTime = QZUtils::LoadLong(serverAnalytics, "time", transaction.startTime);
    return transaction;
} catch (const std::exception& error) {
    // Only the statistics read it, so it must not cost the gain with which it came.
    Log::Warning("What a reply tells the statistics cannot be read: {}", error.what());
    return {};
}

JsonObject GRAnalyticsTransaction::ToJson() const {
    // The flag alone is enough, because `FromServer` returns `IGNORE` on seeing it and reads
    // nothing else.
    if (ignoreGameTransactions) return {{"ignore", true}};
    return {{"type", type}, {"desc", description}, {"extra", extraInfo}, {"id", id}, {"time", startTime}};
}

// A limited time takes precedence over the event's id: "QuestGacha" is described as "Quest", but
// as "Limited Time" if the flag is set. The id is still kept as the "context".
GRAnalyticsTransaction GRAnalyticsTransaction::CreateGachaGameTransaction(std::string_view eventId,
                                                                          std::string_view eventName,
                                                                          bool isLimitedTime, int spinCount) {
    return {"gacha", std::string(isLimitedTime ? "Limited Time" : DescribeGacha(eventId)),
            JsonObject{{"gacha_pack", spinCount}, {"gacha_pack_name", eventName}, {"context", eventId}}};
}

int64_t GRAnalyticsTransaction::GetElapsedSeconds() const {
    // Without the test for 0, a transaction that was never started would seem to have run since
    // 1970. The lower bound covers a start that lies ahead of the clock: 100 against a present 97
    // gives 0, not -3.
    return startTime == 0 ? 0 : std::max<int64_t>(QZUtils::EpochTime() - startTime, 0);
}
