/*
 * Turns events routed by the analytics hub into records for an attribution client, most of them
 * named by a token instead of their own name. Without an appToken the component stays idle: it
 * neither polls nor subscribes. Otherwise the hub calls a handler, the handler filters the event,
 * and Send looks up the token and hands the record to the client; advert revenue skips that
 * lookup. In the other direction, a routine polls a local file and feeds its content back into
 * analytics as an ordinary event.
 */
#include "core/json/FieldReaders.h"
#include "core/platform/Platform.h"
#include "engine/files/ReadFile.h"
#include "engine/routines/Waits.h"
#include "engine/storage/UserFolder.h"
#include "engine/templates/Fields.h"
#include "modes/pve/tables/QuestData.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/AnalyticsSink.h"
#include "services/analytics/CommonEvents.h"
#include "services/analytics/QelAnalyticsManager.h"
#include "services/platform/IAgeGate.h"
#include "story/IStory.h"

namespace {

/// What the service says about where this installation came from. On this machine somebody may write it by hand.
constexpr std::string_view attributionFile = "attribution.json";
// Counted in real time. A file that appears just after a read is noticed up to two minutes later.
constexpr float secondsBetweenPolls = 120;

/// A milestone that each player reaches once. Its event must have these parameters.
struct FirstTimeMilestone {
    // The routing key to subscribe to, whereas `milestone` is the name looked up among the tokens.
    std::string_view event;
    std::string_view milestone;
    /// It is kept with the player's save.
    std::string_view experience;
    // Slots that a row leaves out hold empty names, which Fits takes as met. A row without
    // parameters therefore fits every event of its key.
    std::pair<std::string_view, std::string_view> parameters[2] = {};

    bool Fits(const JsonObject& event) const {
        return std::ranges::all_of(parameters, [&](const auto& parameter) {
            return parameter.first.empty() || QZUtils::LoadString(event, parameter.first, "") == parameter.second;
        });
    }
};

// Rows may share a routing key and differ only in parameters, as the two chest rows do. Both
// "alliance" rows share one experience, so creating or joining a club, whichever comes first, uses
// up the milestone for both.
constexpr FirstTimeMilestone firstTimeMilestones[] = {
    {"sys.connect", "qel_social_login", "Adjust_1stFBConnect", {{"connection", "Social"}}},
    {"social_like", "qel_social_likes_1", "Adjust_FirstSocialLike"},
    {"unlock_character", "qel_characters_2", "Adjust_FirstNonBaseCharacterEarned"},
    {"open_chest", "qel_chests_star_1", "Adjust_FirstStarChestOpened", {{"chest_type", "Star"}}},
    {"open_chest", "qel_chests_level_1", "Adjust_FirstLevelChestOpened", {{"chest_type", "Level"}}},
    {"alliance", "qel_club_joined", "Adjust_FirstClubJoin", {{"type", "Create"}}},
    {"alliance", "qel_club_joined", "Adjust_FirstClubJoin", {{"type", "Join"}}},
    {"sys.transaction",
     "qel_tickets_spent_1",
     "Adjust_FirstHCUse",
     {{"trans_type", "buy"}, {"item_id", "HardCurrency"}}},
    {"ad_start", "qel_ads_watched_1", "Adjust_FirstAdWatch", {{"ad_type", "Incentivized"}}}};

/// Tells an install-attribution service of the milestones of a player's first days and of his purchases, each by a
/// token that the template gives it. An event without a token is not sent, and nothing is before the player has agreed
/// to adverts. The stand-in for the service is a file.
class GRAttributionManager : public Component, public IQelAnalyticsService {
public:
    struct EventToken {
        std::string event;
        std::string token;

        void Describe(Fields& f) { FIELDS(f, event, token); }
    };

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, appToken, tokens);
    }

    void Initialize() override {
        if (!appToken.empty()) StartRoutine(PollAttribution());
    }

    void Subscribe(QelAnalyticsManager& hub) override {
        if (appToken.empty()) return;
        hub.SubscribeEvent("sys.iap", {this, &GRAttributionManager::TrackPayment});
        hub.SubscribeEvent("ad_revenue", {this, &GRAttributionManager::TrackAdRevenue});
        hub.SubscribeEvent("battle.complete", {this, &GRAttributionManager::TrackBattleComplete});
        hub.SubscribeEvent("mission", {this, &GRAttributionManager::TrackQuestProgress});
        hub.SubscribeEvent("open_chest", {this, &GRAttributionManager::TrackChestOpen});
        for (const FirstTimeMilestone& first : firstTimeMilestones) {
            // Capturing the row by reference holds because the table is a constant with static
            // lifetime. A row from a local list would have to be copied.
            const auto track = [this, &first](const std::string&, const JsonObject& event) { TrackOnce(first, event); };
            hub.SubscribeEvent(std::string(first.event), {this, track});
        }
    }

    void OnProgramPaused() override { client.SetPaused(true); }
    void OnProgramResumed() override { client.SetPaused(false); }

private:
    // Asked before steps that are not repeated: marking a milestone as experienced and ending the
    // poll. Without it, a milestone reached before the player agrees would be used up unsent.
    static bool MayReport() { return Neighbour<IAgeGate>().PlayerAllowedToSeeAds(); }

    // The token replaces whatever name the record has, so callers leave the name unset.
    void Send(std::string_view event, CustomEvent record = {}) {
        const auto found = std::ranges::find(tokens, event, &EventToken::event);
        if (found == tokens.end() || found->token.empty()) return;
        record.name = found->token;
        client.Record(record);
    }

    void TrackOnce(const FirstTimeMilestone& first, const JsonObject& event) {
        PlayerTrackers& trackers = GRPlayerData::Current().Trackers;
        const std::string experience(first.experience);
        if (!first.Fits(event) || !MayReport() || trackers.IsExperienced(experience)) return;
        Send(first.milestone);
        // Marked even if Send found no token, so a token added later does not bring the milestone
        // back for this player.
        trackers.SetExperience(experience);
    }

    void TrackBattleComplete(const std::string&, const JsonObject& event) {
        if (QZUtils::LoadString(event, "outcome", "") != "win") return;
        Send("qel_levels_completed");
        // The level number is part of the name to look up: with currentLevel at 4 this is
        // "qel_level_5". Levels without a token of their own still count in the general record
        // above.
        Send(fmt::format("qel_level_{}", GRPlayerData::Current().currentLevel + 1));
    }

    void TrackQuestProgress(const std::string&, const JsonObject& event) {
        const std::string questId = QZUtils::LoadString(event, "mission_id", "");
        const QuestData* quest = QuestDataManager::Instance().GetData(questId, AllowNull);
        // A mission unknown to the quest table gives null and is skipped, as are tasks and actions
        // other than "Complete".
        if (!quest || quest->IsTask || QZUtils::LoadString(event, "action", "") != "Complete") return;
        Send("qel_quests_completed");
        Send(fmt::format("qel_quests_{}", Neighbour<IStory>().CountCompletedQuests()));
    }

    // Counts chests of every type. The first star and level chests are reported besides, through
    // the milestone table.
    void TrackChestOpen(const std::string&, const JsonObject&) { Send("qel_chests_completed"); }

    void TrackPayment(const std::string& name, const JsonObject& payment) {
        if (Platform::iapIgnoreMode || !QZUtils::LoadBool(payment, "success", false)) return;
        CustomEvent revenue;
        // The amount arrives in hundredths, so 499 is sent as 4.99. Dividing by 100.0 rather than
        // 100 keeps the fraction.
        revenue.AddParameters({{"revenue", QZUtils::LoadInt(payment, "amount_local") / 100.0},
                               {"currency", QZUtils::LoadString(payment, "local_currency_type", "")},
                               {"transaction_id", QZUtils::LoadString(payment, "payment_id", "")}});
        Send(name, revenue);
    }

    /// The service knows it by its name, without a token.
    void TrackAdRevenue(const std::string& name, const JsonObject& impression) {
        CustomEvent record{.name = name};
        record.AddParameters(impression);
        client.Record(record);
    }

    // A missing file, text that does not parse, JSON that is not an object and a player who may
    // not be reported on are all treated alike: wait and read again. The first success ends the
    // routine, so later changes to the file go unnoticed until Initialize starts a new one.
    Routine PollAttribution() {
        for (;;) {
            const auto text = ReadWholeFile(UserFolder::Locate(attributionFile));
            const std::optional<JsonValue> data = text ? ParseJson(*text) : std::nullopt;
            if (data && data->is_object() && MayReport()) {
                Analytics::TrackReceiveAttributionData(data->get_object());
                co_return;
            }
            co_await RealSeconds(secondsBetweenPolls);
        }
    }

    std::string appToken;
    std::vector<EventToken> tokens;
    ConsentedSink client{"analytics/attribution.jsonl"};
};

}  // namespace

COMPONENT(GRAttributionManager);
