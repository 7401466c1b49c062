/*
 * Makes readable titles for pieces, tiles and goals. Power pieces have fixed names; for other
 * templates, a "title" among the keys goes before one made from the template's name. A goal to
 * clear pieces borrows the title of the matching piece, so that both read alike.
 */
#include "devtools/editor/rules/EditorTitles.h"

#include "battle/board/rules/battle/GoalInfo.h"
#include "battle/board/rules/level/BoardContent.h"
#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"

namespace {

/// "Rubber duck large" for "Block_RubberDuck_Large".
std::string ReadTemplateName(std::string_view templateName) {
    std::string title;
    // Starts after the first "_", so "GridCell_Wall" becomes "Wall". Without a "_", `npos + 1`
    // wraps to 0 and the whole name is read.
    for (const char letter : templateName.substr(templateName.find('_') + 1)) {
        const bool isCapital = letter >= 'A' && letter <= 'Z';
        // In "Duck_Large" the "_" has already added the space, so the capital after it adds no
        // second one.
        if (letter == '_' || (isCapital && !title.empty() && title.back() != ' ')) title += ' ';
        if (letter != '_')
            title += isCapital && !title.empty() ? ToLower(std::string(1, letter)) : std::string(1, letter);
    }
    return title;
}

}  // namespace

std::string GetEditorTitle(const BlockTemplate& block) {
    switch (block.gemType) {
    case GemType::Power_ClearVertical: return "Belt up";
    case GemType::Power_ClearHorizontal: return "Belt across";
    case GemType::Power_ClearArea: return "Ring bell";
    default: break;
    }
    if (IsColorClearGem(block.gemType)) return fmt::format("{} ball", GetEnumName(block.clearedColor));
    return QZUtils::LoadString(block.keys, "title", ReadTemplateName(block.name));
}

std::string GetEditorTitle(const TileTemplate& tile) {
    return QZUtils::LoadString(tile.keys, "title", ReadTemplateName(tile.name));
}

std::string GetEditorTitle(const GoalInfo& goal, const BoardContent& content) {
    switch (goal.goalType) {
    case GoalType::ClearPieces: {
        const bool isObstacle = goal.gemType == GemType::Obstacle;
        // Obstacles share one gem type, so their template's name comes from the obstacle type
        // instead.
        const std::string name =
            fmt::format("Block_{}", isObstacle ? GetEnumName(goal.obstacleType) : GetEnumName(goal.gemType));
        const BlockTemplate* block = content.FindBlockTemplate(name);
        // If the content has no such template, the title is read from the name that was looked
        // for.
        return block ? GetEditorTitle(*block) : ReadTemplateName(name);
    }
    case GoalType::ScorePoints: return "Points";
    case GoalType::UsePowerPieces:
        if (goal.powerPieceType == PowerPieceType::LineClear) return "Belts";
        return goal.powerPieceType == PowerPieceType::AreaClear ? "Ring bells" : "Balls";
    case GoalType::ClearTiles: return ReadTemplateName(goal.tileName);
    case GoalType::AssemblePieces: return "Sandwich";
    }
    return "";
}
