#pragma once

class Call;
struct EndLevelRequest;

/// Tells of a won level: the win, its stars, and the pieces, matches and powers of the client's report.
void TellOfLevel(Call& call, const EndLevelRequest& report, bool isFirstAttempt);
