#pragma once

#include <string_view>

class LevelRun;
class RBEEventData;

/// The points that a running level, played with this wrestler, has earned on its board for an event. The server gives
/// them, with those for the win, once the level is won.
int GetBoardPoints(const RBEEventData& event, const LevelRun& run, std::string_view wrestlerID);
