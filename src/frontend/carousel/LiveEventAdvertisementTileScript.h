#pragma once

#include "engine/scene/Component.h"
#include "frontend/carousel/LimitedTimeEventItem.h"

class Countdown;
class Image;
class Label;

/// A card of home's carousel: a picture, what is on, how long, and what there is to win. A tap leads there.
class LiveEventAdvertisementTileScript : public Component {
public:
    void Describe(Fields& f) override;

    const LimitedTimeEventItem& GetItem() const { return item; }
    /// The same event may be shown again whenever something about it has changed.
    virtual void Populate(const LimitedTimeEventItem& newItem);

private:
    void ShowPictures();
    void OnClickAdButton();

    Ref<Label> eventName, description;
    Ref<Countdown> timer;
    /// These are the places for the row's pictures of the same names.
    std::vector<Ref<Image>> logos, textures, extraImages;
    std::vector<Ref<Label>> starbursts;
    Ref<Image> progressFill;
    Ref<Label> progressText;
    // Each of these stands on a parent that is there only with a text.
    Ref<Label> prize, originalPrice, promotion;
    /// It sets the clock and the prize apart.
    Ref<SceneObject> facts;

    LimitedTimeEventItem item;
};
