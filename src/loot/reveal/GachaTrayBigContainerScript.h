#pragma once

#include "engine/base/Math.h"
#include "engine/scene/Component.h"

class ItemTileScript;
class Label;
class PosterTileScript;
class SkinTileScript;
class UITweenController;
struct GachaRevealItem;

/// The big card of a reveal, 270 x 300. It flies out of the trunk, turns over on the way, and shows one reward.
class GachaTrayBigContainerScript : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Shows the next reward, with the card's back to the player. Until it enters, the card is not to be seen.
    void Populate(const GachaRevealItem& item);
    /// Comes from that place of the world.
    Routine Enter(Vec3 from);
    /// The poster's curtain opens, if it is closed.
    void ShowPoster();
    /// Stamps the poster's stars onto it, one after another.
    Routine StampStars();
    /// Marks a poster or a skin as a second copy.
    void ShowDuplicate();
    /// Turns an owned skin over to the currency that the player gets instead.
    void ShowConversion();
    /// Puts the card aside.
    Routine Leave(Vec3 to);
    /// Shows the reward's last state at once.
    void ShowEnd();
    void Hide();

private:
    void Fly(Vec3 from, float share);
    void ShowSide(bool isFront);

    Ref<SceneObject> card;
    Ref<SceneObject> back;
    Ref<SceneObject> front;
    Ref<SceneObject> shine;
    Ref<PosterTileScript> posterTile;
    Ref<SkinTileScript> skinTile;
    Ref<SceneObject> paper;
    Ref<ItemTileScript> itemTile;
    Ref<Label> amount;
    Ref<Label> itemName;
    Ref<UITweenController> landTween;
    Ref<UITweenController> bigLandTween;
    Ref<UITweenController> stampTween;
    /// It tells the player that he has the poster or the skin already.
    Ref<SceneObject> notNewMark;
    Ref<UITweenController> notNewTween;

    bool isPrecious = false;
    bool isDuplicate = false;
    bool isCurtainClosed = false;
};
