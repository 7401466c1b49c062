#pragma once

#include <string_view>
#include <vector>

#include "core/json/Json.h"

struct BlockTemplate;
struct GoalInfo;
struct LevelBoardDef;
class BoardContent;
enum class GoalType;

/// What the level editor offers as the goals of a level. A goal is given by its keys in the level's file.
namespace GoalChoices {

/// The number with which goals begin that cannot ask for all.
inline constexpr int usualCount = 10;
/// The key of a goal's pieces in order.
inline constexpr std::string_view partsKey = "assembledPieces";

/// Every goal that the level could ask for, with a number to begin with.
std::vector<JsonObject> List(const LevelBoardDef& level);
GoalInfo Read(const JsonObject& goalKeys, const BoardContent& content);

/// The key of the number that a goal asks for. It is empty for pieces in order, whose list is as long as that.
std::string_view GetCountKey(GoalType type);
/// The next number in that direction. "All", which is -1, stands below 1 for what lies on the board.
int StepCount(const GoalInfo& goal, int count, int direction);

/// The pieces that a goal can ask for in a certain order.
std::vector<const BlockTemplate*> ListParts(const BoardContent& content);
JsonObject MakePart(const BlockTemplate& part);

}  // namespace GoalChoices
