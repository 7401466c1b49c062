#include "battle/board/view/GoalPictures.h"

#include "battle/board/rules/core/PZGameBlock.h"
#include "battle/board/rules/core/Tile.h"
#include "battle/board/rules/level/BoardContent.h"
#include "battle/board/rules/level/LevelBoardDef.h"
#include "core/json/FieldReaders.h"
#include "core/util/Wildcard.h"

namespace {

constexpr const char* scorePicture = "currency/cup";

SpritePtr GetPicture(const BoardTemplate& boardTemplate, const BoardLook& look) {
    return Sprite::Load(QZUtils::LoadString(boardTemplate.keys, "goalPicture", boardTemplate.GetPicture(look)));
}

GemType GetExample(PowerPieceType type) {
    if (type == PowerPieceType::LineClear) return GemType::Power_ClearHorizontal;
    return type == PowerPieceType::AreaClear ? GemType::Power_ClearArea : GemType::Power_ClearPurple;
}

const BlockTemplate* FindPiece(const GoalInfo& goal, const BoardContent& content) {
    if (goal.goalType == GoalType::UsePowerPieces) return content.FindGemTemplate(GetExample(goal.powerPieceType));
    if (goal.goalType == GoalType::AssemblePieces && !goal.assembledPieces.empty()) {
        return goal.assembledPieces.front().blockTemplate;
    }
    if (goal.goalType != GoalType::ClearPieces) return nullptr;
    if (goal.gemType == GemType::Power_ClearLine) return content.FindGemTemplate(GemType::Power_ClearHorizontal);
    if (goal.gemType != GemType::Obstacle) return content.FindGemTemplate(goal.gemType);
    const auto found = std::ranges::find(content.GetBlockTemplates(), goal.obstacleType, &BlockTemplate::obstacleType);
    return found == content.GetBlockTemplates().end() ? nullptr : &*found;
}

bool IsWanted(const TileTemplate& tile, const GoalInfo& goal) {
    return goal.goalType == GoalType::ClearTiles && WildcardMatch(tile.name, goal.tileName);
}

const TileTemplate* FindTile(const GoalInfo& goal, const BoardContent& content) {
    const auto found = std::ranges::find_if(content.GetTileTemplates(),
                                            [&](const TileTemplate& tile) { return IsWanted(tile, goal); });
    return found == content.GetTileTemplates().end() ? nullptr : &*found;
}

}  // namespace

SpritePtr GoalPictures::Get(const GoalInfo& goal, const BoardContent& content) {
    if (const BlockTemplate* piece = FindPiece(goal, content)) return Get(*piece);
    if (const TileTemplate* tile = FindTile(goal, content)) return Get(*tile);
    return Sprite::Load(scorePicture);
}

SpritePtr GoalPictures::Get(const GoalInfo& goal, const LevelBoardDef& level) {
    for (const LevelBoardDef::Cell& cell : level.cells) {
        if (cell.tile && IsWanted(*cell.tile, goal)) return Get(*cell.tile);
    }
    return Get(goal, *level.content);
}

SpritePtr GoalPictures::Get(const BlockTemplate& blockTemplate) {
    return GetPicture(blockTemplate, blockTemplate.model->GetLook());
}

SpritePtr GoalPictures::Get(const TileTemplate& tileTemplate) {
    return GetPicture(tileTemplate, tileTemplate.model->GetLook());
}

SpritePtr GoalPictures::Get(const BoardLook& look) {
    return GetPicture(*look.boardTemplate, look);
}
