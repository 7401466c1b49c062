#pragma once

#include <span>

#include "engine/scene/Component.h"

class Image;
class Stars;
class UITweenController;
class WrestlerItem;

/// One big star that a promotion animates by itself: `{"use": "roster/rarity-star"}`.
class RarityStarTileScript : public Component {
public:
    Ref<Image> MainStar;
    /// The ruby star of a rarity beyond the row. It lies over the main one, and starts switched off.
    Ref<Image> EvoStar;
    /// `EvolveTween` stamps the star into its place, and `AmbientTween` loops.
    Ref<UITweenController> EvolveTween, GlowTween, PulseTween, AmbientTween, FadeOutTween;

    void Describe(Fields& f) override;
};

inline constexpr int rarityRowLength = 5;

/// Fills a row with earned and blank stars. A rarity beyond the row turns stars into ruby ones, from the left.
void SetRarityStars(Stars& stars, int rarity);
/// The same without the blank stars, as on a tile.
void SetEarnedStars(Stars& stars, int rarity);
/// Shows one star for each that the wrestler has, hides the rest, and returns the number shown.
int SetRarityStars(const WrestlerItem& wrestler, std::span<const Ref<RarityStarTileScript>> stars);
