/*
 * An obstacle that adjacent matches hurt by colour, in a regular and a love form. The regular one
 * starts with a set or random colour and draws a new one as its end of turn effect; the love one
 * starts with the colour from its template and, when damaged, turns regular ones into its own
 * kind. Each change of form goes through `SetupInitialColor`, which keeps colour and pose in step.
 */
#include "battle/board/rules/obstacles/PZGameBlockObstaclePotion.h"

#include "battle/board/rules/flow/PZGame.h"
#include "battle/board/rules/obstacles/bases/ObstacleKeys.h"
#include "core/json/EnumReaders.h"
#include "core/params/MiscParams.h"

OBSTACLE(Potion, PZGameBlockObstaclePotion);

void PZGameBlockObstaclePotion::ChangeToLovePotion() {
    // Must come before the call, which reads it to choose the colour.
    isLovePotion = true;
    SetupInitialColor();
}

// Takes the starting colour or a random one, not the colour it had before it became a love potion.
void PZGameBlockObstaclePotion::ChangeToRegularPotion() {
    isLovePotion = false;
    SetupInitialColor();
}

void PZGameBlockObstaclePotion::ReadTemplate(const JsonObject& keys, const BoardContent& content) {
    PZGameBlockObstacle::ReadTemplate(keys, content);
    possibleGemColors = ObstacleKeys::ParseColors(QZUtils::LoadString(keys, "possibleGemColors", ""));
    lovePotionColor = QZUtils::LoadEnum<GemType>(keys, "lovePotionColor");
}

void PZGameBlockObstaclePotion::Deserialize(const JsonObject& keys) {
    PZGameBlockObstacle::Deserialize(keys);
    startingColor = QZUtils::LoadEnum(keys, "_BlockObstaclePotion_startingColor", GemType::None);
    possibleGemColors = ObstacleKeys::LoadPossibleGemColors(keys, "_BlockObstaclePotion_possibleGemColors");
    // Sets only the form; colour and pose follow when `SetupInitialColor` runs.
    isLovePotion = QZUtils::LoadBool(keys, "_BlockObstaclePotion_isLovePotion", false);
}

void PZGameBlockObstaclePotion::ProcessSpawnParams(std::string_view params) {
    possibleGemColors = ObstacleKeys::ParseColors(params);
}

bool PZGameBlockObstaclePotion::ProcessEndOfTurnEffect() {
    weaknesses.adjacentMatchGemType = GetBoard().random.Pick(possibleGemColors);
    ShowChange();
    return true;
}

bool PZGameBlockObstaclePotion::OnObstacleDamage(const Hit&) {
    if (!isLovePotion) return true;
    PZGameBoard& board = GetBoard();
    const auto getPotion = [&](CellIndex cell) {
        // Null for any other kind of block, so it serves as the type test below.
        return dynamic_cast<PZGameBlockObstaclePotion*>(board.GetBlock(cell));
    };
    CellSet regular =
        board.GetNonGems().Where([&](CellIndex cell) { return getPotion(cell) && !getPotion(cell)->isLovePotion; });
    // Stops early when the regular ones run out: with a count of 3 and two of them left, two are
    // changed.
    for (int converted = 0; converted < MiscParams::LovePotionConvertCount() && !regular.IsEmpty(); ++converted) {
        const CellIndex cell = board.random.PickCell(regular);
        getPotion(cell)->ChangeToLovePotion();
        // Taken out so that it is not drawn again and counted twice.
        regular -= CellSet::Of(cell);
    }
    return true;
}

void PZGameBlockObstaclePotion::SetupInitialColor() {
    // A reference, so that the branches below write straight into the weakness. If none applies,
    // the colour stays as it was.
    GemType& color = weaknesses.adjacentMatchGemType;
    if (isLovePotion) {
        color = lovePotionColor;
    } else if (startingColor != GemType::None) {
        color = startingColor;
    } else if (!possibleGemColors.empty()) {
        color = GetBoard().random.Pick(possibleGemColors);
    }
    Pose(isLovePotion ? "love" : nullptr);
}
