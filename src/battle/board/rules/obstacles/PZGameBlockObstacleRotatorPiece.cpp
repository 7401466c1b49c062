/*
 * Reads the piece's weaknesses and angle from the level and keeps the angle up to date as the
 * piece is turned. OnTurned only adds up quarter turns, and GetLook brings the sum into the range
 * of one full turn when the picture is needed.
 */
#include "battle/board/rules/core/PZGameBlockObstacle.h"
#include "core/json/EnumReaders.h"

namespace {

/// A piece for the places of a rotator, which turns with it. The level gives it its colour, its angle and what else
/// hurts it.
class PZGameBlockObstacleRotatorPiece : public PZGameBlockObstacle {
    void Deserialize(const JsonObject& keys) override {
        PZGameBlockObstacle::Deserialize(keys);
        const auto key = [](std::string_view name) { return fmt::format("_BlockObstacleRotatorPiece_{}", name); };
        const auto readFlag = [&](std::string_view name, bool& flag) {
            // A missing key must leave the flag as it was; reading it with the default would
            // switch it off.
            if (keys.contains(key(name))) flag = QZUtils::LoadBool(keys, key(name), false);
        };
        weaknesses.adjacentMatchGemType =
            QZUtils::LoadEnum(keys, key("adjacentMatchGemType"), weaknesses.adjacentMatchGemType);
        readFlag("destroyedByPowerPieces", weaknesses.destroyedByPowerPieces);
        readFlag("destroyedByAbilities", weaknesses.destroyedByAbilities);
        rotationAngle = QZUtils::LoadFloat(keys, key("rotationAngle"));
    }

    void OnTurned() override {
        rotationAngle -= quarterTurn;
        ShowChange();
    }

    BoardLook GetLook() const override {
        BoardLook look = PZGameBlockObstacle::GetLook();
        // The sum may grow without end, but the remainder stays between -180 and 180 and fits the
        // field. Five turns from 0 give -450, which is shown as -90.
        look.degrees = static_cast<int16_t>(std::lround(std::remainder(rotationAngle, 4 * quarterTurn)));
        return look;
    }

    static constexpr float quarterTurn = 90;

    float rotationAngle = 0;
};

}  // namespace

OBSTACLE(RotatorPiece, PZGameBlockObstacleRotatorPiece);
