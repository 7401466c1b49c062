#pragma once

#include "engine/base/Color.h"
#include "engine/templates/TemplateRef.h"
#include "frontend/carousel/LiveEventAdvertisementTileScript.h"

class Image;

/// Home's carousel: a card for each thing that is on now, and a dot for each card. It follows the server's clock by
/// itself. Beside it stand the `ScrollLoopController` and the `CarouselScroller` that move the cards.
class EventCarousel : public Component {
public:
    /// It runs after the cards have moved.
    static constexpr int executionOrder = 2;

    void Describe(Fields& f) override;
    void OnEnable() override;
    void OnLateFrame() override;

    /// A feature calls this when its cards have changed.
    static void RefreshEventCarousel();
    /// Brings the cards up to date with what is on. The card in the middle stays there.
    void PopulateEventAdvertisement();

private:
    using Tile = Ref<LiveEventAdvertisementTileScript>;

    Routine FollowClock();
    Tile FindOrMakeTile(const LimitedTimeEventItem& item);
    void PlaceTiles(int centred);
    void ShowDots();

    TemplateRef<Image> dotTemplate;
    Ref<SceneObject> dotRow;
    Color restingColor, currentColor;

    /// From left to right.
    std::vector<Tile> tiles;
    std::vector<Ref<Image>> dots;
    int shownCell = -1;
};
