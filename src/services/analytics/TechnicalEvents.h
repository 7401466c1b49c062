#pragma once

#include <cstdint>
#include <string_view>

struct FrameRateReport;

// The events that tell how the program itself is doing: its start-up, its speed, its errors and its crashes.
namespace Analytics {

/// Marks the end of a phase of the start-up. The first mark of the process is preceded by the phase "START".
void ReportStartupTime(std::string_view label);
/// The server's time of that first mark in Unix seconds, or 0 before it.
int64_t GetInitialLoadStart();
/// Reports how much memory is in use at a step of loading the tables: "pre_retrieve", "retrieve" or "populate".
void TrackStartupBPProcessing(std::string_view details);
void TrackLoadingEnds(float seconds, std::string_view loadingType);

/// Reports an error that the player was shown. It never throws.
void TrackErrorNotification(std::string_view type, std::string_view number, std::string_view header,
                            std::string_view message);

void TrackFramerate(const FrameRateReport& report);

/// What the frame-rate reports add up to. A battle resets it when it starts and reports it when it ends.
struct FrameRateTotals {
    float lowest = 0;
    float sumOfAverages = 0;
    int count = 0;
};
FrameRateTotals& GetFrameRateTotals();

/// Tells the crash reporter who plays which build. It is called once at the end of the start-up.
void SetCrashReportingCustomMetaData(std::string_view playerId, std::string_view variantId, std::string_view serverUrl);
/// Reports the crashes of earlier runs. Each is reported once, and stays on disk until a sink has it.
void TrackKeptCrashReports();

}  // namespace Analytics
