#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "engine/base/Hold.h"

struct CrashReport {
    std::filesystem::path file;
    std::string text;
    std::chrono::sys_time<std::chrono::milliseconds> time;
};

/// Writes a text with a back-trace into the user's folder when the program crashes. The reports stay on this machine.
class CrashReporter {
public:
    static CrashReporter& Instance();

    /// Catches the signals of a crash from now on, until the world ends. The program still dies of them.
    void Install();
    /// Adds a line to all future reports, or replaces the line with that key.
    void SetUserMetadata(std::string_view key, std::string_view value);
    /// Keeps a report about a failure that the program survived.
    void ReportError(std::string_view title, std::string_view message);

    /// The reports that the analytics have not been given yet, oldest first.
    std::vector<CrashReport> GetKeptReports() const;
    /// Takes a report off that list. That of the latest crash is kept for `OfferLastCrash`.
    void MarkDelivered(const CrashReport& report);

    /// If the game has crashed since the player was last asked, asks whether to show the report or to delete it.
    void OfferLastCrash();

private:
    std::string DescribeMetadata() const;
    void PrepareHeading() const;

    std::map<std::string, std::string> metadata;
    std::vector<Hold> signalHandlers;
};
