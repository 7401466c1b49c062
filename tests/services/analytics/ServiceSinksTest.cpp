// What the sinks write into the files that stand in for their services.

#include "engine/files/ReadFile.h"
#include "engine/storage/UserFolder.h"
#include "profile/account/GRPlayerData.h"
#include "services/analytics/QelAnalyticsManager.h"
#include "services/platform/IAgeGate.h"
#include "support/ProfileTest.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Takes the place of the age gate and answers from a flag that a test can flip between two events.
// The rest of the interface keeps its own behaviour.
struct Consent : Component, IAgeGate {
    bool PlayerAllowedToSeeAds() const override { return isGiven; }
    bool isGiven = true;
};
COMPONENT(Consent);

// Sends events through a hub of its own to a single sink and reads back the file which that sink
// writes. A test calls Start once and then Route for each event; consent is given unless the test
// takes it away.
class ServiceSinksTest : public ProfileTest {
protected:
    /// Starts the sink of this template's node, which writes into the file.
    void Start(std::string_view node, std::string newFile) {
        Build(node);
        file = std::move(newFile);
        // The sink is found by its interface, so the template must hold just the one under test.
        // It is initialised before it subscribes, to be ready when the hub first calls it.
        auto& sink = *FindFirst<IQelAnalyticsService>();
        sink.Initialize();
        sink.Subscribe(hub);
    }

    /// Returns the events since the last call, each with its attributes and metrics if it has any.
    std::vector<std::string> Route(const std::string& key, const JsonObject& parameters) {
        hub.Route(key, key, parameters);
        // The whole file is read again on each call, and a missing file counts as empty, which is
        // normal as long as nothing was sent.
        std::istringstream lines(ReadWholeFile(UserFolder::Locate(file)).value_or(""));
        std::vector<std::string> events;
        for (std::string line; std::getline(lines, line);) {
            const JsonObject event = ParseJson(line).value().as_object();
            std::string text(event.at("event").as_string());
            for (const char* part : {"attributes", "metrics"}) {
                if (!event.at(part).as_object().empty()) text += " " + WriteJson(event.at(part));
            }
            events.push_back(text);
        }
        // Drops what earlier calls returned, so the file may only grow. With 2 lines known and 3
        // in the file, one is returned and linesRead becomes 3.
        events.erase(events.begin(), events.begin() + linesRead);
        linesRead += std::ssize(events);
        return events;
    }

    Ref<SceneObject> profile = Build(managers);
    // Needs the object built by the member above, so these two must keep their order.
    Ref<Consent> consent = profile->AddComponent<Consent>();
    QelAnalyticsManager hub;
    std::string file;
    int linesRead = 0;
};

TEST_F(ServiceSinksTest, AMilestoneIsReportedByItsTokenAndTheFirstOfAKindOnce) {
    Start(R"({"class": "GRAttributionManager", "appToken": "demo", "tokens": [
              {"event": "sys.iap", "token": "paid"}, {"event": "qel_levels_completed", "token": "won"},
              {"event": "qel_level_10", "token": "ten"}, {"event": "qel_chests_star_1", "token": "star"},
              {"event": "qel_ads_watched_1", "token": "video"}]})",
          "analytics/attribution.jsonl");
    const JsonObject video{{"ad_type", "Incentivized"}}, win{{"outcome", "win"}}, starChest{{"chest_type", "Star"}};
    // Without consent nothing is written, not even the start of the session, which therefore comes
    // with the first event after consent.
    consent->isGiven = false;
    EXPECT_THAT(Route("ad_start", video), IsEmpty());
    consent->isGiven = true;
    EXPECT_THAT(Route("ad_start", video), ElementsAre("_session.start", "video"));
    // The token stands for the first video only, so another one gives nothing. The star chest
    // below behaves the same way.
    EXPECT_THAT(Route("ad_start", video), IsEmpty());
    EXPECT_THAT(Route("open_chest", starChest), ElementsAre("star"));
    EXPECT_THAT(Route("open_chest", starChest), IsEmpty());

    // No token is listed for this event, and it is written under its own name with its parameters.
    EXPECT_THAT(Route("ad_revenue", {{"source", "house"}, {"payload", "{}"}}),
                ElementsAre(R"(ad_revenue {"payload":"{}","source":"house"})"));

    // With the level at 9, a win reports the completed level and also qel_level_10, so the
    // milestone is that of the next level, 9 + 1. A lost battle reports neither.
    GRPlayerData::Current().currentLevel = 9;
    EXPECT_THAT(Route("battle.complete", win), ElementsAre("won", "ten"));
    EXPECT_THAT(Route("battle.complete", {{"outcome", "lose"}}), IsEmpty());

    JsonObject payment{
        {"success", true}, {"amount_local", 1999}, {"local_currency_type", "USD"}, {"payment_id", "order 7"}};
    // The amount is in hundredths, so 1999 becomes a revenue of 19.99. The same payment without
    // success writes nothing.
    EXPECT_THAT(Route("sys.iap", payment),
                ElementsAre(R"(paid {"currency":"USD","transaction_id":"order 7"} {"revenue":19.99})"));
    payment["success"] = false;
    EXPECT_THAT(Route("sys.iap", payment), IsEmpty());
}

TEST_F(ServiceSinksTest, APartnerHearsOnlyAfterConsentAndNeverWhoSomebodyIs) {
    Start(R"({"class": "GRPartnerDataManager"})", "analytics/partner.jsonl");
    // Only the kind of connection is passed on, as the network. The address and the first name
    // must not appear in the file.
    EXPECT_THAT(Route("sys.connect", {{"connection", "Social"}, {"email", "oma@example.org"}, {"first_name", "Oma"}}),
                ElementsAre("_session.start", R"(social_connect {"network":"Social"})"));
    EXPECT_THAT(Route("receive_attribution_data", {{"network", "Posters"}, {"campaign", "Spring"}}),
                ElementsAre(R"(install {"attribution":"Posters.Spring"})"));
    // Network and campaign are joined with a dot; with neither of them the install counts as
    // Organic.
    EXPECT_THAT(Route("receive_attribution_data", {}), ElementsAre(R"(install {"attribution":"Organic"})"));
    consent->isGiven = false;
    for (const char* event : {"sys.connect", "sys.app_open", "age_gate"})
        EXPECT_THAT(Route(event, {{"connection", "Social"}}), IsEmpty());
    consent->isGiven = true;
    // The event that tells of the consent brings out what was held back. Two events follow, and no
    // social_connect is among them, so the connection made without consent is not told later.
    EXPECT_THAT(Route("ads_consent", {}), ElementsAre(testing::StartsWith("start "), R"(age_status {"is_minor":0.0})"))
        << "what was held back";
}

}  // namespace
