/*
 * Turns a won level's report into deeds, which go to Deeds::Tell one by one. The win and its stars
 * come from plain fields, the pieces, powers and matches from two tallies in the play details.
 * ReadTally turns each tally into a map first, so the loops meet only counts from 1 up to the cap.
 */
#include "server/battle/LevelDeeds.h"

#include "core/json/FieldReaders.h"
#include "net/protocol/LevelRecords.h"
#include "server/frame/Deeds.h"

namespace {

constexpr int mostStars = 3;
/// A very lucky level reaches this. What a report claims beyond it is not believed.
constexpr int mostPieces = 2000;
constexpr int mostPowers = 100;

/// Reads a tally of the report. Its numbers are written as texts.
std::map<std::string, int> ReadTally(const JsonObject& details, std::string_view name) {
    std::map<std::string, int> tally;
    const JsonObject* counts = QZUtils::TryLoadDict(details, name);
    if (!counts) return tally;
    for (const auto& entry : *counts) {
        // An entry that yields no number counts as 0 and is dropped, while 5000 is kept as 2000.
        const int count = QZUtils::TryLoadNullableInt(*counts, entry.key()).value_or(0);
        if (count > 0) tally[std::string(entry.key())] = std::min(count, mostPieces);
    }
    return tally;
}

}  // namespace

void TellOfLevel(Call& call, const EndLevelRequest& report, bool isFirstAttempt) {
    Deeds::Tell(call, {"win"});
    if (report.stars > 0) Deeds::Tell(call, {"collectStars", {}, report.stars});
    if (report.stars == mostStars) Deeds::Tell(call, {"winMaxStars"});
    if (isFirstAttempt) Deeds::Tell(call, {"winFirstAttempt"});
    const DeedListener tell = [&](const Deed& deed) { Deeds::Tell(call, deed); };
    for (const auto& [name, pieces] : ReadTally(report.playDetails, "blast_block_info")) {
        if (name == "power_used") {
            TellOfPower(report.wrestlerId, std::min(pieces, mostPowers), tell);
        } else {
            // Powers have the tighter cap: 150 of a "Power_" piece count as 100, but 150 of
            // another piece stay 150.
            TellOfPieces(name, name.starts_with("Power_") ? std::min(pieces, mostPowers) : pieces, tell);
        }
    }
    // The keys are lengths written as texts. One that does not parse is told as length 0.
    for (const auto& [length, matches] : ReadTally(report.playDetails, "blast_combo_info"))
        TellOfMatches(QZUtils::TryParseInvariant<int>(length).value_or(0), matches, tell);
}
