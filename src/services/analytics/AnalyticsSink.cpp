#include "services/analytics/AnalyticsSink.h"

#include <cmath>

#include "core/json/TextValues.h"
#include "core/time/ServerClock.h"
#include "core/util/Guid.h"
#include "core/util/Strings.h"
#include "engine/storage/UserFolder.h"
#include "services/platform/IAgeGate.h"

namespace {

constexpr size_t longestAttribute = 255;

std::optional<double> ReadNumber(const JsonValue& value) {
    if (value.is_null()) return 0;
    if (value.is_bool()) return value.get_bool();
    if (value.is_number()) return value.to_number<double>();
    return value.is_string() ? QZUtils::TryParseInvariant<double>(value.get_string()) : std::nullopt;
}

/// Cuts between two UTF-8 characters.
std::string KeepFirstCharacters(std::string text, size_t count) {
    const auto beginsSurplusCharacter = [&count](char byte) { return (byte & 0xC0) != 0x80 && count-- == 0; };
    text.erase(std::ranges::find_if(text, beginsSurplusCharacter), text.end());
    return text;
}

}  // namespace

void CustomEvent::AddParameters(const JsonObject& parameters) {
    for (const auto& [parameter, value] : parameters) {
        const std::string key(parameter);
        attributes.erase(key);
        metrics.erase(key);
        const std::optional<double> number = ReadNumber(value);
        if (number && std::isfinite(*number * 1e4)) {
            metrics[key] = std::nearbyint(*number * 1e4) / 1e4;
            continue;
        }
        std::string text = value.is_string() ? std::string(value.get_string()) : WriteJson(value);
        if (!Trim(text).empty()) attributes[key] = KeepFirstCharacters(std::move(text), longestAttribute);
    }
}

void FileSink::Start() {
    std::filesystem::create_directories(UserFolder::Locate(name).parent_path());
    sessionId = NewGuid();
    Record({.name = "_session.start"});
}

void FileSink::Record(const CustomEvent& event) {
    file.AppendLine(WriteJson(JsonObject{{"event", event.name},
                                         {"time", QZUtils::ToIsoText(QZUtils::ServerTimeUtc())},
                                         {"session", sessionId},
                                         {"attributes", boost::json::value_from(event.attributes)},
                                         {"metrics", boost::json::value_from(event.metrics)}}));
}

void FileSink::SetPaused(bool isPaused) {
    Record({.name = isPaused ? "_session.pause" : "_session.resume"});
}

void ConsentedSink::Record(const CustomEvent& event) {
    if (!Neighbour<IAgeGate>().PlayerAllowedToSeeAds()) return;
    if (!std::exchange(hasStarted, true)) FileSink::Start();
    FileSink::Record(event);
}

void ConsentedSink::SetPaused(bool isPaused) {
    if (hasStarted) FileSink::SetPaused(isPaused);
}
