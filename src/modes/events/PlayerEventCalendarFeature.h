#pragma once

#include "modes/events/IEventCalendar.h"
#include "modes/events/rules/EventCalendar.h"
#include "net/features/GameFeature.h"

/// Keeps the player's calendar of timed boosts, as the server last told it.
class PlayerEventCalendarFeature : public GameFeature, public IEventCalendar {
public:
    EventCalendar calendar;

    static Ref<PlayerEventCalendarFeature> Instance() { return GameFeatureManager::Find<PlayerEventCalendarFeature>(); }

    std::string_view GetFeatureId() const override { return "event_calendar"; }
    std::vector<LoadStep> GetServerLoadSteps() override;

    void ProcessGetEventCalendar(std::span<const CalendarEventRecord> events);
    int GetInfiniteHeartsSecondsLeft() const override;

private:
    bool hasReceived = false;
};
