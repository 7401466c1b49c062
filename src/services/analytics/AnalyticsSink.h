#pragma once

#include <map>
#include <string>

#include "core/json/Json.h"
#include "services/platform/RotatedFile.h"

/// The international code for "no currency", for a payment that does not say what it was made in.
inline constexpr std::string_view noCurrencyCode = "XXX";

/// An event in the form that analytics services take: a name with texts and numbers.
struct CustomEvent {
    std::string name;
    std::map<std::string, std::string> attributes;
    std::map<std::string, double> metrics;

    /// Whatever reads as a number becomes a metric with four decimals; a flag is 1 or 0, and null is 0. Anything else
    /// becomes an attribute of at most 255 characters, unless it is blank. A key that is there already is replaced.
    void AddParameters(const JsonObject& parameters);
};

/// The client of an analytics service.
class AnalyticsSink {
public:
    virtual ~AnalyticsSink() = default;

    /// Throws if the service cannot be used.
    virtual void Start() = 0;
    virtual void Record(const CustomEvent& event) = 0;
    /// The player's session with the service rests while the game is in the background.
    virtual void SetPaused(bool isPaused) = 0;
};

/// Keeps the events on this machine, as one line of JSON each in the user's folder.
class FileSink : public AnalyticsSink {
public:
    static constexpr std::string_view fileName = "analytics/events.jsonl";

    explicit FileSink(std::string_view name = fileName) : name(name), file(this->name) {}

    void Start() override;
    void Record(const CustomEvent& event) override;
    void SetPaused(bool isPaused) override;

private:
    std::string name;
    RotatedFile file;
    std::string sessionId;
};

/// A service that hears nothing, not even that somebody plays, before the player has agreed to adverts. Its session
/// begins with the first event after that.
class ConsentedSink : public FileSink {
public:
    using FileSink::FileSink;

    void Record(const CustomEvent& event) override;
    void SetPaused(bool isPaused) override;

private:
    bool hasStarted = false;
};
