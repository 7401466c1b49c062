#pragma once

#include "battle/fight/scene/acts/ActPart.h"
#include "battle/fight/scene/acts/Performer.h"

/// One act while it runs, shared by the one or two performers who take part. It keeps the time, shows both bodies and
/// tells the moments. Whoever leaves early is still worked out, unseen, so that the other can finish his part.
class Performance {
public:
    Performance(const Act& act, Performer& leader, ActCue cue);

    const Act& GetAct() const { return act; }
    Ref<Performer> GetLeader() const { return roles[0].performer; }
    /// Empty if he is alone.
    Ref<Performer> GetOther(const Performer& performer) const;
    float GetActTime() const { return time - delay; }
    bool IsEndless() const { return act.loops && act.pace == 0; }
    /// Whether this performer's frames move it on.
    bool IsPacedBy(const Performer& performer) const;

    // Listeners may start other acts during these two, so the caller must hold on to the performance.
    void Advance(float seconds);
    void Skip();
    void Release(const Performer& performer);

private:
    struct Role {
        Ref<Performer> performer;
        ActPart part;
        bool facesRight;
    };
    struct Moment {
        size_t role;
        const ActKey* key;
        int hitIndex;
    };

    void Cast(Performer& performer, std::vector<ActKey> keys, bool facesRight, Vec3 middle);
    void CastPair(Performer& leader, Performer& partner);
    void CastTraveller(Performer& traveller);
    void ListMoments();
    float GetTimeOfNextMoment() const;
    /// From a traveller's mark back to where he is.
    Vec3 GetWayLeft() const;
    /// In the units of the acts.
    Vec3 Locate(const Moment& moment) const;
    void Show();
    void Show(Role& role, ActingBody& body);
    void Tell(const Moment& moment);
    void End();

    /// A copy, because a package may replace the library's.
    const Act act;
    std::vector<Role> roles;
    Completion done;
    bool knocksDown;

    float time = 0;
    float length = 0;
    /// When the act itself begins.
    float delay = 0;
    std::vector<Moment> moments;
    /// Counts on through the rounds of a loop.
    size_t toldCount = 0;
    /// From a traveller's mark back to where he set out, and the times between which he covers it.
    Vec3 wayBack{0};
    Vec2 travel;
    bool isOver = false;
};
