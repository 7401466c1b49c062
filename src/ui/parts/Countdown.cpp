/*
 * Compares the end time with the server's clock each frame, rewrites the label when the whole
 * second differs, and runs the callback once at zero. An empty `endTime` means that nothing is
 * counting, and GetSecondsLeft may only be called while it is set.
 */
#include "ui/parts/Countdown.h"

#include "core/text/FillText.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(Countdown);

namespace {

constexpr int64_t minute = 60;
constexpr int64_t hour = 60 * minute;
constexpr int64_t day = 24 * hour;

std::string FormatTime(int64_t seconds, Countdown::Format format) {
    // Zero seconds skip this branch and are worded by DurationToString.
    if (format == Countdown::Format::AllUnits && seconds > 0) return EngineUtils::FormatSecondsToHMS(seconds);
    if (format != Countdown::Format::Clock || seconds >= day) return QZUtils::DurationToString(seconds);
    // 760 seconds read "12:40", and from an hour on, 83648 seconds read "23:14:08".
    if (seconds < hour) return fmt::format("{}:{:02}", seconds / minute, seconds % minute);
    return fmt::format("{}:{:02}:{:02}", seconds / hour, seconds % hour / minute, seconds % minute);
}

}  // namespace

void Countdown::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, format, pattern, endText);
}

void Countdown::Start(DateTime end, Callback<> onEnd) {
    endTime = end;
    ended = std::move(onEnd);
    // Writes at once, even if the second equals the last one shown, because the pattern or the
    // previous text may differ.
    Write(GetSecondsLeft());
}

void Countdown::Stop() {
    endTime.reset();
    ended = {};
}

void Countdown::OnFrame() {
    if (!endTime) return;
    const int64_t seconds = GetSecondsLeft();
    if (seconds != shownSeconds) Write(seconds);
    if (seconds > 0) return;
    // Both members are emptied before the callback runs, so it can call Start for a new countdown
    // without having that wiped afterwards.
    endTime.reset();
    std::exchange(ended, {})();
}

// Rounding up keeps "0s" from showing while the thing that it times still runs.
int64_t Countdown::GetSecondsLeft() const {
    // An end that already lies in the past counts as 0.
    return std::max<int64_t>(std::chrono::ceil<std::chrono::seconds>(*endTime - QZUtils::ServerTimeUtc()).count(), 0);
}

void Countdown::Write(int64_t seconds) {
    shownSeconds = seconds;
    Label& label = *GetComponent<Label>();
    if (seconds == 0 && !endText.empty()) return label.SetTemplateText(endText);
    label.SetText(FillText(pattern, {{"timer", FormatTime(seconds, format)}}));
}
