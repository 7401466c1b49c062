#pragma once

#include "engine/base/Color.h"
#include "engine/base/Math.h"
#include "engine/scene/Component.h"
#include "modes/fightcards/IFightCards.h"
#include "social/feud/rules/FactionFeudMember.h"

class CountUp;
class Countdown;
class Image;
class Label;
class UITweenController;

/// A member of a feud's team with his superstars, or a place that is still free. Its actions are those of the feud's
/// hub. It hops when somebody comes into the place.
class FactionFeudMemberLineupTileScript : public Component {
public:
    struct Options {
        /// It hides the number if it is 0.
        int slotNumber = 0;
        // The plates on the player's own tile.
        bool canEdit = false;
        bool canLeave = false;
        /// The fight card in which some of the player's superstars are booked.
        std::optional<IFightCards::Booking> booking = {};
        /// He has to pick others, or else to wait for them or leave the card.
        bool canPickOthers = true;
    };
    /// What a free place offers.
    enum class Empty { Waiting, Join, Setup };

    void Describe(Fields& f) override;

    void Populate(const FactionFeudMember& newMember, Options options);
    void PopulateEmpty(Empty kind);
    /// The content glides here from the place of another tile.
    void PlayTranslationTween(const FactionFeudMemberLineupTileScript& from);
    /// Null for a free place.
    const FactionFeudMember* GetMember() const { return member ? &*member : nullptr; }
    /// So many of the player's superstars are booked that he can set up no line-ups.
    bool IsShortOfWrestlers() const { return isShortOfWrestlers; }

private:
    void ShowContent(bool isFilled);
    void ShowPortraits(bool canBeBooked);
    Routine Glide(Vec2 way);

    Ref<SceneObject> contentRoot, waitingRoot, waitingText, emptyJoinButton, emptySetupButton, editButton, leaveButton,
        slotMark;
    /// While somebody is booked elsewhere, the second or the third take the place of the first.
    std::vector<Ref<SceneObject>> hiddenIfBooked, shownIfBooked, shownIfTooFewAreFree, locks;
    Ref<Label> bookingText;
    Ref<Countdown> bookingTimer;
    Ref<Image> background;
    Ref<Label> slotNumText, memberName, superStarCountText, talentText, warScoreMultiplierText;
    Ref<CountUp> warScoreText;
    std::vector<Ref<Image>> portraits;
    Ref<UITweenController> arrivalTween;
    Color colorMine, colorAlly, colorDead;

    std::optional<FactionFeudMember> member;
    bool isShortOfWrestlers = false;
    /// Nobody arrives in a tile that is only just shown.
    bool hasBeenShown = false;
    RoutineHandle gliding;
};
