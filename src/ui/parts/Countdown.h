#pragma once

#include <optional>

#include "core/time/DateTime.h"
#include "engine/base/Callback.h"
#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"

/// Has the label beside it count down to a moment of the server's clock. It writes only when the second changes.
///
///     {"id": "timer", "label": "", "class": "Countdown", "pattern": "!!ENDS_IN", "style": "counter"}
class Countdown : public Component {
public:
    enum class Format {
        /// "1h 20m"
        TwoUnits,
        /// "1h 20m 5s"
        AllUnits,
        /// "23:14:08" or "12:40"; from a day on it reads like `TwoUnits`.
        Clock,
    };

    Format format = Format::TwoUnits;
    /// This key or text goes around the time, which stands for "{0}" or "<timer>" in it.
    std::string pattern = "{0}";
    /// If this key or text is set, it replaces the time once that has run out.
    std::string endText;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Replaces a running countdown. `onEnd` runs once, in the first frame in which the time has run out and the label
    /// is switched on; it never runs inside this call.
    void Start(DateTime end, Callback<> onEnd = {});
    /// Leaves the text as it is, and drops the callback.
    void Stop();

private:
    int64_t GetSecondsLeft() const;
    void Write(int64_t seconds);

    std::optional<DateTime> endTime;
    Callback<> ended;
    int64_t shownSeconds = 0;
};

ENUM_NAMES(Countdown::Format, TwoUnits, AllUnits, Clock);
