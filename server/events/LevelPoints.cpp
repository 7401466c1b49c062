#include "server/events/LevelPoints.h"

#include "core/json/FieldReaders.h"
#include "modes/events/rules/PlayerAction.h"
#include "net/protocol/LevelRecords.h"
#include "server/events/PlayerEvents.h"

namespace {

constexpr int mostStars = 3;
// A very lucky level reaches these. What a report claims beyond them is not believed.
constexpr int mostPieces = 2000;
constexpr int mostPowers = 100;

/// Gives each number of a tally of the report, which is written as a text.
void ForEachCount(const JsonObject& details, std::string_view tally, auto&& use) {
    const JsonObject* counts = QZUtils::TryLoadDict(details, tally);
    if (!counts) return;
    for (const auto& entry : *counts) {
        const int count = QZUtils::TryLoadNullableInt(*counts, entry.key()).value_or(0);
        if (count > 0) use(std::string(entry.key()), std::min(count, mostPieces));
    }
}

}  // namespace

void CountLevel(Call& call, const EndLevelRequest& report, bool isFirstAttempt) {
    PlayerEvents& events = PlayerEvents::Of(call);
    events.Count("win");
    if (report.stars > 0) events.Count("collectStars", {}, report.stars);
    if (report.stars == mostStars) events.Count("winMaxStars");
    if (isFirstAttempt) events.Count("winFirstAttempt");
    ForEachCount(report.playDetails, "blast_block_info", [&](const std::string& piece, int count) {
        events.Count("block", {piece}, count);
        if (piece == "power_used") events.Count("usePower", {}, std::min(count, mostPowers));
        const bool isPowerPiece =
            piece == "Power_ClearLine" || piece == "Power_ClearArea" || piece == "Power_ClearColor";
        if (isPowerPiece) events.Count("usePowerCombo", {}, std::min(count, mostPowers));
    });
    ForEachCount(report.playDetails, "blast_combo_info", [&](const std::string& length, int count) {
        const int comboLength = QZUtils::TryParseInvariant<int>(length).value_or(0);
        events.Count({.condition = "block", .count = count, .comboLength = comboLength});
    });
}
