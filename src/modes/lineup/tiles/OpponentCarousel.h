#pragma once

#include "engine/base/Event.h"
#include "engine/templates/TemplateRef.h"
#include "modes/lineup/tiles/PVPOpponentMatchTileScript.h"

class Button;
class Image;
class ScrollLoopController;
class ScrollView;

/// The opponents among whom the player chooses: a ring of cards, of which the one in the middle is chosen. New
/// opponents ride past once, and a tap ends that. Afterwards the player swipes, turns the wheel, or taps the arrows.
class OpponentCarousel : public Component {
public:
    /// Another opponent is in the middle. While the ring turns, each who passes is.
    Event<> turned;
    /// The ring has come to rest, or has begun to ride.
    Event<> settled;

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// The ring stops at the opponent with that index. A lone one stands still from the beginning, and there may be
    /// none.
    void Show(std::vector<OpponentCard> cards, int stopAtIndex = 0);
    /// While they ride past, nobody can be attacked yet.
    bool IsRiding() const { return isRiding; }
    /// Goes on at once to where the ring will stop.
    void EndRide();
    /// Null if there is nobody.
    const OpponentCard* GetChosen() const;

private:
    Routine ScrollAuto(int stopAtIndex);
    Routine Snap();
    Routine Glide(int step);
    void ShowChosen();
    void OnClickOpponentScrollArrow(bool forward);

    Ref<ScrollView> OpponentMatchScroller;
    Ref<ScrollLoopController> loop;
    Ref<SceneObject> OpponentMatchParent, popupParent;
    TemplateRef<PVPOpponentMatchTileScript> cardTemplate;
    /// These are shown while there are several opponents.
    std::vector<Ref<SceneObject>> MultipleOppDisplays;
    /// It covers the cards while they ride past.
    Ref<SceneObject> skipArea;
    Ref<SceneObject> DotRoot;
    TemplateRef<Image> DotObject;
    Ref<Label> OpponentNumLabel;

    float ScrollAutoSpeed = 1000;
    float ScrollSnapSpeed = 300;
    float ScrollAutoStartDelay = 0.5f;
    /// The time in which all of them ride past.
    float rideSeconds = 1;
    /// A flung ring snaps once it is slower than this, in units a second, or as soon as the next card is in the middle.
    float ScrollGridVelocityThreshold = 10;

    /// There may be more cards than opponents.
    std::vector<Ref<PVPOpponentMatchTileScript>> mOpponents;
    std::vector<Ref<Image>> mDotList;
    int mOpponentCount = 0;
    int mCurOpponentIndex = 0;
    int stopIndex = 0;
    bool isRiding = false;
    bool wasDragged = false;
    RoutineHandle mScrollRout;
};
