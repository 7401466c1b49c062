#pragma once

#include <memory>

#include "battle/fight/scene/acts/ActMoment.h"
#include "engine/base/Completion.h"
#include "engine/base/Event.h"
#include "engine/scene/Component.h"

class Figure;
class Performance;
class Performer;
struct Act;
struct Posture;

/// Where a performer belongs, in the space of his parent. Its height is his floor, and the public sits towards +z.
struct Mark {
    Vec3 place{0};
    bool facesRight = true;
};

/// What an act is performed with.
struct ActCue {
    /// Needed by blows, throws, holds, the cover and the tag.
    Ref<Performer> partner{};
    /// The partner falls at the last hit and stays down, until he is given another act such as "get-up".
    bool knocksDown = false;
    /// Done when the act is over or skipped, and dropped when another act takes its place.
    Completion done{};
};

/// Makes the `Figure` beside it perform the acts of animations/acts, alone or with a partner; docs/acts.md lists them.
/// It moves its object and needs no `Animator`. Partners must have parents whose spaces coincide.
class Performer : public Component {
public:
    Performer();
    ~Performer() override;

    void Describe(Fields& f) override;
    void OnFrame() override;
    void OnDisable() override;

    /// Puts him on a mark at once, standing and at rest. A figure that has got another model needs this too.
    void Place(Mark value);
    /// Gives him a new mark and takes him there. `gait` is "walk", "run", "vault" (over the ropes) or "leave".
    void GoTo(Mark value, std::string_view gait, Completion arrived = {});
    const Mark& GetMark() const { return mark; }

    /// His own version of an act comes before the common one. A hold or a cover goes on after it is done, until either
    /// of the two is given one of its endings. An unknown act is logged, tells one hit if it has a partner, and is
    /// done.
    void Perform(std::string_view act, ActCue cue = {});
    /// Jumps to the end of the act or the way: the hits that are left are told at once, and then it is done.
    void Skip();
    /// What he does between acts: "idle", "tired", "stunned", "charge", "brace", "worried", "apron", "victory"...
    void SetRest(std::string_view act);

    /// Null if he has no such act.
    const Act* FindAct(std::string_view name) const;
    /// The full name of what he does now, such as "comet/idle".
    std::string_view GetActName() const;
    /// Whether he is the one whom the act was given to, and not the partner.
    bool IsLeading() const;
    /// In the seconds of the act's keys. It is negative while a fallen partner gets up for it.
    float GetActTime() const;
    /// Whether he takes part in an act that will end by itself.
    bool IsBusy() const;
    /// Whether he shares his act with a partner.
    bool IsEntangled() const;
    /// Whether he was knocked down and has not been given an act since.
    bool IsDown() const;
    /// In the world. `place` is "head", "chest", "belly", "hips", "R_hand", "L_foot" or another place of the acts.
    Vec3 GetPlace(std::string_view place) const;
    Figure& GetFigure() const;

    /// Raised on the one who leads the act. A frame ends exactly on a hit, so a freeze shows the contact.
    Event<const ActMoment&> momentReached;
    /// At 0 he is frozen. The leader's speed holds for both.
    float speed = 1;
    /// He is shown this far towards the public from where his act has him, to let somebody by.
    float sidestep = 0;

private:
    friend class Performance;

    void Start(const Act& act, ActCue cue);
    /// For an act that cannot be shown.
    void Omit(ActCue cue);
    /// He goes on with `next` when his part in an act is over; without one he rests.
    void Follow(const Act* next, Ref<Performer> partner = {});
    void Leave();
    /// Puts one of the props into a hand; an empty name takes it away.
    void Carry(const std::string& model, std::string_view bone);
    /// How long a unit of the acts is in the parent's space.
    float GetUnit() const;

    Mark mark;
    std::string rest = "idle";
    bool isResting = false;
    std::shared_ptr<Performance> performance;
    /// How he was last shown, which is where the next act starts. Null until then.
    std::unique_ptr<Posture> posture;
    Ref<Figure> prop;
};
