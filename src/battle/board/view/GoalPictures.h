#pragma once

#include "engine/canvas/Sprite.h"

class BoardContent;
struct BlockTemplate;
struct BoardLook;
struct GoalInfo;
struct LevelBoardDef;
struct TileTemplate;

/// The pictures that stand for goals and for kinds of pieces, on the HUD and on every screen around a level.
namespace GoalPictures {

/// A goal of pieces in order shows its first piece, and a score goal a trophy.
SpritePtr Get(const GoalInfo& goal, const BoardContent& content);
/// A goal may name several kinds of tiles. The picture is of one that the level has.
SpritePtr Get(const GoalInfo& goal, const LevelBoardDef& level);
/// The template's "goalPicture", or else the piece or tile as it first appears on a board.
SpritePtr Get(const BlockTemplate& blockTemplate);
SpritePtr Get(const TileTemplate& tileTemplate);
/// What flies to a goal when a piece or a tile with this look is collected.
SpritePtr Get(const BoardLook& look);

}  // namespace GoalPictures
