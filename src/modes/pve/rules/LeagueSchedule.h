#pragma once

#include <vector>

#include "core/time/DateTime.h"

enum class QuestAvailabilityType { Always, Weekly, Monthly, Date };

/// A span of time in which a league is open. It includes its start and not its end.
struct StartEndTime {
    DateTime StartTime;
    DateTime EndTime;

    bool IsCurrent(DateTime now) const { return StartTime <= now && now < EndTime; }
    bool operator==(const StartEndTime&) const = default;
};

/// When a limited-time league is open: in windows that come back every week or month, or between two dates. Every
/// answer is a function of the time that is passed in, so client and server agree without keeping any state.
class LeagueSchedule {
public:
    /// Each text is a weekday, a day of the month or a date, and may go on with ",hours:minutes". The start decides
    /// which of the three both are. Returns whether both are readable. Without a start, the window has always been
    /// open; without an end, it lasts until it would open again, or a year from a date; without both, there is none.
    bool AddWindow(std::string_view start, std::string_view end);

    /// That of the last window. Without windows it is `Always`.
    QuestAvailabilityType GetType() const;
    /// The first window that is open.
    std::optional<StartEndTime> GetCurrent(DateTime now) const;
    /// The latest start that is not after `now`.
    std::optional<DateTime> GetLastStartTime(DateTime now) const;
    /// The earliest start after `now`. There is none once the last date has passed.
    std::optional<DateTime> GetNextStartTime(DateTime now) const;

private:
    /// A time that comes back every week or month, or a single date.
    struct Moment {
        QuestAvailabilityType type = QuestAvailabilityType::Date;
        /// A weekday with Sunday as 0, a day of the month, or the days since 1970.
        int day = 0;
        TimeSpan timeOfDay = {};

        /// Its occurrence in the week or month that lies `periods` after the one of `near`.
        DateTime GetOccurrence(DateTime near, int periods) const;
        std::optional<DateTime> GetLast(DateTime now) const;
        std::optional<DateTime> GetNext(DateTime now) const;
    };

    struct Window {
        Moment start;
        Moment end;
    };

    static std::optional<Moment> ReadMoment(std::string_view text, QuestAvailabilityType type);

    std::vector<Window> windows;
};
