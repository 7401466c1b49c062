#pragma once

class Call;
struct EndLevelRequest;

/// Counts a won level for the live events: the win, its stars, and the pieces, matches and powers of the client's
/// report.
void CountLevel(Call& call, const EndLevelRequest& report, bool isFirstAttempt);
