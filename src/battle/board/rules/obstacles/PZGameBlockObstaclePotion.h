#pragma once

#include <vector>

#include "battle/board/rules/core/PZGameBlockObstacle.h"

/// Of the matches beside it only those of its colour hurt it, and it takes a new colour after every turn. A love potion
/// keeps its colour, and a hit on it turns other potions into love potions.
class PZGameBlockObstaclePotion : public PZGameBlockObstacle {
public:
    bool IsLovePotion() const { return isLovePotion; }
    void ChangeToLovePotion();
    void ChangeToRegularPotion();

    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override;
    void Deserialize(const JsonObject& keys) override;
    void ProcessSpawnParams(std::string_view params) override;
    void OnPlaced() override { SetupInitialColor(); }
    bool HasEndOfTurnEffect() const override { return !isLovePotion && !possibleGemColors.empty(); }
    bool ProcessEndOfTurnEffect() override;

private:
    bool OnObstacleDamage(const Hit& hit) override;
    void SetupInitialColor();

    /// `None`: a random one of the possible colours.
    GemType startingColor = GemType::None;
    std::vector<GemType> possibleGemColors;
    GemType lovePotionColor = GemType::None;
    bool isLovePotion = false;
};
