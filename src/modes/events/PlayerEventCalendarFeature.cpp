#include "modes/events/PlayerEventCalendarFeature.h"

#include "core/params/MiscParams.h"
#include "core/time/ServerClock.h"
#include "loot/RewardEvents.h"
#include "net/api/MessageHandlers.h"
#include "net/api/StateRequests.h"
#include "net/protocol/CalendarRecords.h"

GAME_FEATURE(PlayerEventCalendarFeature);
STATE_REQUEST(GetEventCalendarRequest);

namespace {

void OnEventCalendar(const EventCalendarMessage& message) {
    if (const auto feature = PlayerEventCalendarFeature::Instance()) feature->ProcessGetEventCalendar(message.events);
}
MESSAGE_HANDLER(OnEventCalendar);

}  // namespace

std::vector<GameFeature::LoadStep> PlayerEventCalendarFeature::GetServerLoadSteps() {
    return {[](Completion done) { MakeOp(GetEventCalendarRequest(), done)->Execute(); }};
}

// The first calendar tells nothing new, so it is no news for the analytics.
void PlayerEventCalendarFeature::ProcessGetEventCalendar(std::span<const CalendarEventRecord> events) {
    const auto findHearts = [this] { return calendar.FindEvent(MiscParams::InfiniteHeartsBoostID()); };
    const EventCalendar::Event* hearts = findHearts();
    const std::chrono::seconds before = hearts ? hearts->duration : std::chrono::seconds(0);
    calendar.Populate(events);
    hearts = findHearts();
    if (std::exchange(hasReceived, true) && hearts)
        Analytics::TrackInfiniteHearts(static_cast<int>((hearts->duration - before).count()), hearts->start);
}

// The top bar asks in every frame.
int PlayerEventCalendarFeature::GetInfiniteHeartsSecondsLeft() const {
    return calendar.GetRemainingTime(MiscParams::InfiniteHeartsBoostID(), QZUtils::ServerTimeUtc());
}
