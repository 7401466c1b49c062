#pragma once

class LevelRun;
class RBEEventData;

/// The points that a running level has earned on its board for an event. The server gives them, with those for the win,
/// once the level is won.
int GetBoardPoints(const RBEEventData& event, const LevelRun& run);
