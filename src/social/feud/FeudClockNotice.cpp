#include "social/feud/FeudClockNotice.h"

#include <fmt/chrono.h>

#include "core/json/FieldReaders.h"
#include "core/text/FillText.h"
#include "engine/base/Log.h"

void FeudClockNotice::Deserialize(const JsonObject& message, std::string_view readerId) {
    ChatEntryInfo::Deserialize(message, readerId);
    const auto seconds = QZUtils::TryParseInvariant<int64_t>(Message);
    if (!seconds) Throw("\"{}\" is no time", Message);
    moment = QZUtils::EpochToDateTime(*seconds);
    const auto wallClock = std::chrono::floor<std::chrono::seconds>(QZUtils::ToLocalTime(moment).time_since_epoch());
    const std::tm parts = fmt::gmtime(wallClock.count());
    const bool needsDate = moment - TimeOfSubmission >= std::chrono::hours(24);
    Message = FillText(Type == EType::FactionFeud_Starting ? "!!FF_NOTICE_STARTING" : "!!FF_NOTICE_ENDING",
                       {needsDate ? fmt::format("{:%F %R}", parts) : fmt::format("{:%R}", parts)});
}
