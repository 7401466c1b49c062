#pragma once

#include "frontend/carousel/LiveEventAdvertisementTileScript.h"

class ScrollTextObject;

/// A card of home's carousel whose description runs by, as long as it is.
class GachaEventAdvertisementTileScript : public LiveEventAdvertisementTileScript {
public:
    void Describe(Fields& f) override;
    void Populate(const LimitedTimeEventItem& newItem) override;

private:
    Ref<ScrollTextObject> ticker;
};
