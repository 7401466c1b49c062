/*
 * An obstacle whose weakness to adjacent matches changes as it is damaged. The list of colours
 * comes from the template, the level's keys or the spawn parameters, each replacing the one
 * before, and `OnObstacleDamage` draws from it.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/ObstacleKeys.h"
#include "core/json/FieldReaders.h"

namespace {

/// Takes a random colour with every hit that it survives. Of the matches beside it, only those of that colour hurt it.
class PZGameBlockObstacleEasterEgg : public PZGameBlockObstacle {
    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override {
        PZGameBlockObstacle::ReadTemplate(keys, content);
        possibleGemColors = ObstacleKeys::ParseColors(QZUtils::LoadString(keys, "possibleGemColors", ""));
    }

    void Deserialize(const JsonObject& keys) override {
        PZGameBlockObstacle::Deserialize(keys);
        possibleGemColors = ObstacleKeys::LoadPossibleGemColors(keys, "_BlockObstacleEasterEgg_possibleGemColors");
    }

    void ProcessSpawnParams(std::string_view params) override { possibleGemColors = ObstacleKeys::ParseColors(params); }

    bool OnObstacleDamage(const Hit&) override {
        // With a counter of 1 this hit is the last and no new colour is needed. The list must not
        // be empty when `Pick` draws from it.
        if (counter <= 1 || possibleGemColors.empty()) return true;
        const GemType color = GetBoard().random.Pick(possibleGemColors);
        // A None in the list leaves the weaknesses as they were.
        if (color == GemType::None) return true;
        // From here on only matches directly beside it count, whatever the template allowed
        // before. The same colour can be drawn twice in a row.
        weaknesses.destroyedByAdjacentMatch_Orthogonal = true;
        weaknesses.destroyedByAdjacentMatch_Diagonal = false;
        weaknesses.adjacentMatchGemType = color;
        return true;
    }

    std::vector<GemType> possibleGemColors;
};

}  // namespace

OBSTACLE(EasterEgg, PZGameBlockObstacleEasterEgg);
