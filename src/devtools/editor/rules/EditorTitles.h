#pragma once

#include <string>

struct BlockTemplate;
struct GoalInfo;
struct TileTemplate;
class BoardContent;

// What the level editor calls a piece, a tile and a goal.

std::string GetEditorTitle(const BlockTemplate& block);
std::string GetEditorTitle(const TileTemplate& tile);
std::string GetEditorTitle(const GoalInfo& goal, const BoardContent& content);
