/*
 * Checks that events reach their listeners and stop doing so on request. One test sends named
 * events with differing arguments to a member function, the other follows critical messages
 * through a subscription and the log.
 */
#include <gmock/gmock.h>

#include "core/events/GlobalEvent.h"
#include "core/events/QelDebug.h"
#include "support/LogCapture.h"

using testing::ElementsAre;

namespace {

struct Banner : Object {
    // An argument that is absent or of another type gives no value, so both the 5 and the empty
    // call are heard as "no text".
    void OnQuest(const EventInfo& event) { heard.push_back(event.Get<std::string>(0).value_or("no text")); }
    std::vector<std::string> heard;
};

TEST(GlobalEvent, ReachesTheListenersOfItsNameWithTypedArguments) {
    Banner banner;
    GlobalEvent::AddListener("QUEST_SHOW", &banner, &Banner::OnQuest);
    GlobalEvent::Invoke("QUEST_SHOW", "opening night");
    GlobalEvent::Invoke("QUEST_SHOW", 5);
    GlobalEvent::Invoke("QUEST_SHOW");
    GlobalEvent::Invoke("QUEST_BEGIN", "another event");
    GlobalEvent::RemoveListener("QUEST_SHOW", &banner, &Banner::OnQuest);
    GlobalEvent::Invoke("QUEST_SHOW", "too late");
    EXPECT_THAT(banner.heard, ElementsAre("opening night", "no text", "no text"));
}

TEST(QelDebug, SubscriberHearsUntilItLetsGo) {
    const LogCapture log;
    std::vector<std::string> heard;
    // The returned hold keeps the subscription going until it is released.
    Hold subscription = QelDebug::Subscribe([&](const std::string& condition, const std::string& stackTrace, auto) {
        heard.push_back(condition);
        EXPECT_FALSE(stackTrace.empty());
    });
    QelDebug::LogCriticalException(std::runtime_error("no reply"));
    subscription.Release();
    QelDebug::LogCriticalError("unheard");

    // The exception's type is put before its message. Both messages reach the log as warnings,
    // also the one sent after the release.
    EXPECT_THAT(heard, ElementsAre("std::runtime_error: no reply"));
    EXPECT_EQ(log.warnings.size(), 2u);
}

}  // namespace
