#include "battle/fight/scene/acts/Performance.h"

#include "battle/fight/scene/acts/ActLibrary.h"
#include "engine/figures/Figure.h"
#include "engine/scene/Transform.h"

namespace {

using Parts = decltype(Act::parts);

/// A throw has each of the two lean on the other in turn, at most so many times.
constexpr int layingRounds = 3;
constexpr float shortestWalk = 0.15f;
/// A gait is made for a way straight across the stage, and is already turned to the public a little. He turns by these
/// shares of the angle by which his way leaves that line.
constexpr float turnTowardsPublic = 0.6f;
constexpr float turnFromPublic = 1.1f;
/// Hits before the last are so much weaker.
constexpr int leadUpWeakness = 2;

bool IsHit(const ActKey& key) {
    return key.moment && ActMoment{*key.moment}.IsHit();
}

/// A partner who is thrown is left lying, and one who would stay on his feet falls at the last hit.
void KeepDown(Parts& parts) {
    float lastHit = 0;
    for (const std::vector<ActKey>& part : parts) {
        for (const ActKey& key : part) lastHit = std::max(lastHit, IsHit(key) ? key.time : 0);
    }
    std::vector<ActKey>& keys = parts[1];
    const auto recovery =
        std::ranges::find_if(keys, [&](const ActKey& key) { return key.beginsRecovery && key.time > lastHit; });
    if (recovery != keys.end()) {
        keys.erase(recovery, keys.end());
    } else if (const Act* fall = ActLibrary::Get().Find("knockout")) {
        // A hit that he tells himself, as that of a shot, must not be cut off.
        constexpr float justAfter = 0.01f;
        Splice(keys, fall->parts[0], lastHit + justAfter);
    }
}

/// Tells how long that takes.
float LetGetUpFirst(Parts& parts) {
    const Act* wait = ActLibrary::Get().Find("call-up");
    if (!wait) return 0;
    for (size_t role = 0; role < parts.size(); ++role) {
        const std::vector<ActKey> keys = std::exchange(parts[role], wait->parts[role]);
        Splice(parts[role], keys, wait->length);
    }
    return wait->length;
}

}  // namespace

Performance::Performance(const Act& act, Performer& leader, ActCue cue)
    : act(act), done(std::move(cue.done)), knocksDown(cue.knocksDown && act.hitCount > 0), travel(act.travel) {
    roles.reserve(act.parts.size());
    if (act.isPaired) {
        CastPair(leader, *cue.partner);
    } else if (act.pace > 0 || travel.y > 0) {
        CastTraveller(leader);
    } else {
        Cast(leader, act.parts[0], leader.mark.facesRight, leader.mark.place);
    }
    for (const Role& role : roles) length = std::max(length, role.part.GetKeys().back().time);
    if (act.pace > 0) length = travel.y;
    ListMoments();
}

void Performance::Cast(Performer& performer, std::vector<ActKey> keys, bool facesRight, Vec3 middle) {
    const float unit = performer.GetUnit();
    ActPart::Setting setting{
        performer.GetFigure().GetAsset(), {}, performer.mark.place / unit, middle / unit, facesRight, !facesRight,
        act.loops ? act.length : 0};
    if (performer.posture) {
        setting.start = *performer.posture;
        setting.start.hips -= wayBack;
    } else {
        // One who has just been placed begins in the first key.
        setting.start.hips = setting.mark;
        keys.insert(keys.begin(), keys.front())->time = 0;
        keys.front().moment.reset();
    }
    roles.push_back({&performer, ActPart(std::move(keys), std::move(setting)), facesRight});
    roles.back().part.cameraPlace = performer.GetFigure().GetCameraPlace();
}

void Performance::CastPair(Performer& leader, Performer& partner) {
    const Vec3 own = leader.mark.place;
    const Vec3 other = partner.mark.place;
    const bool facesRight = other.x == own.x ? leader.mark.facesRight : other.x > own.x;
    Parts parts = act.parts;
    if (knocksDown) KeepDown(parts);
    if (partner.IsDown() && !act.findsHimDown && !act.loops) delay = LetGetUpFirst(parts);
    Cast(leader, std::move(parts[0]), facesRight, (own + other) / 2.0f);
    Cast(partner, std::move(parts[1]), !facesRight, (own + other) / 2.0f);
    for (int round = 0; round < layingRounds; ++round) {
        for (const size_t role : {0, 1}) {
            if (roles[role].part.HasLinks()) roles[role].part.Lay(&roles[1 - role].part);
        }
    }
}

void Performance::CastTraveller(Performer& traveller) {
    const Mark& goal = traveller.mark;
    if (const Posture* from = traveller.posture.get()) {
        wayBack = Vec3(from->hips.x, from->floor, from->hips.z) - goal.place / traveller.GetUnit();
    }
    std::vector<ActKey> keys = act.parts[0];
    if (act.pace > 0) {
        travel = {0, std::max(glm::length(wayBack) / act.pace, shortestWalk)};
        const float veer = glm::degrees(std::atan2(wayBack.z, std::abs(wayBack.x) + 1));
        for (ActKey& key : keys) key.angles.x += veer * (veer < 0 ? turnTowardsPublic : turnFromPublic);
    }
    Cast(traveller, std::move(keys), std::abs(wayBack.x) > 1 ? wayBack.x < 0 : goal.facesRight, goal.place);
}

void Performance::ListMoments() {
    for (size_t role = 0; role < roles.size(); ++role) {
        for (const ActKey& key : roles[role].part.GetKeys()) {
            if (key.moment) moments.push_back({role, &key, 0});
        }
    }
    std::ranges::stable_sort(moments, {}, [](const Moment& moment) { return moment.key->time; });
    int hits = 0;
    for (Moment& moment : moments) moment.hitIndex = IsHit(*moment.key) ? hits++ : 0;
}

Ref<Performer> Performance::GetOther(const Performer& performer) const {
    for (const Role& role : roles) {
        if (role.performer && role.performer.Get() != &performer) return role.performer;
    }
    return {};
}

bool Performance::IsPacedBy(const Performer& performer) const {
    return !GetLeader() || GetLeader().Get() == &performer;
}

void Performance::Release(const Performer& performer) {
    if (GetLeader().Get() == &performer) done = {};
    for (Role& role : roles) {
        if (role.performer.Get() == &performer) role.performer = {};
    }
}

float Performance::GetTimeOfNextMoment() const {
    const size_t round = moments.empty() ? 1 : toldCount / moments.size();
    if (moments.empty() || (round > 0 && !act.loops)) return std::numeric_limits<float>::infinity();
    return static_cast<float>(round) * act.length + moments[toldCount % moments.size()].key->time;
}

Vec3 Performance::GetWayLeft() const {
    return travel.y > 0 ? wayBack * std::clamp((travel.y - time) / (travel.y - travel.x), 0.0f, 1.0f) : Vec3(0);
}

void Performance::Advance(float seconds) {
    // Nobody struggles on in a hold that the other has left.
    if (IsEndless() && std::ranges::any_of(roles, [](const Role& role) { return !role.performer; })) return End();

    time = IsEndless() ? time + seconds : std::min(time + seconds, length);
    while (GetTimeOfNextMoment() <= time && !isOver) {
        const float due = GetTimeOfNextMoment();
        const Moment& moment = moments[toldCount++ % moments.size()];
        if (IsHit(*moment.key)) time = due;
        Show();
        Tell(moment);
    }
    if (isOver) return;
    Show();
    if (time >= length && !IsEndless()) End();
}

void Performance::Skip() {
    if (IsEndless()) return;
    while (toldCount < moments.size() && !isOver) {
        const Moment& moment = moments[toldCount++];
        if (IsHit(*moment.key) || moment.key->moment == ActMoment::Kind::Flourish) Tell(moment);
    }
    if (isOver) return;
    time = length;
    Show();
    End();
}

void Performance::Show() {
    ActingBody leader = roles[0].part.MakeBody(time);
    if (roles.size() == 1) {
        roles[0].part.Grip(time, leader, leader);
        return Show(roles[0], leader);
    }
    ActingBody partner = roles[1].part.MakeBody(time);
    roles[0].part.Ride(time, leader, partner);
    roles[1].part.Ride(time, partner, leader);
    roles[1].part.Grip(time, partner, leader);
    roles[0].part.Grip(time, leader, partner);
    Show(roles[0], leader);
    Show(roles[1], partner);
}

void Performance::Show(Role& role, ActingBody& body) {
    if (!role.performer) return;
    Performer& performer = *role.performer;
    if (!performer.posture) performer.posture = std::make_unique<Posture>();
    Posture& posture = *performer.posture = body.GetPosture();
    const Vec3 way = GetWayLeft();
    posture.hips += way;
    posture.floor += way.y;
    const Vec3 foot = Vec3(posture.hips.x, posture.floor, posture.hips.z) * performer.GetUnit();
    performer.GetTransform().SetLocalPosition(foot + Vec3(0, 0, performer.sidestep));
    body.ShowOn(performer.GetFigure());
    role.part.cameraPlace = performer.GetFigure().GetCameraPlace();

    const ActPart::Span span = role.part.GetSpan(time);
    performer.Carry(span.progress < 0.5f ? span.from.prop : span.to.prop, role.facesRight ? "R_Hand" : "L_Hand");
}

Vec3 Performance::Locate(const Moment& moment) const {
    const ActKey& key = *moment.key;
    const ActingBody body = roles[moment.role].part.MakeBody(key.time);
    const Vec3 chest = body.GetCenter(ActLibrary::Get().GetPlace("chest"));
    if (key.moment == ActMoment::Kind::Slam || key.moment == ActMoment::Kind::Thud) {
        return {chest.x, body.GetPosture().floor, chest.z};
    }
    if (!key.link || roles.size() == 1) return chest;

    const ActingBody other = roles[1 - moment.role].part.MakeBody(key.time);
    const Vec3 center = other.GetCenter(key.link->other);
    const bool isStrike = key.link->kind == ActLink::Kind::Strike;
    const Vec3 from = isStrike ? body.GetLimbStart(key.link->own) : body.GetCenter(key.link->own);
    return center + GetDirection(from - center) * other.GetRadius(key.link->other);
}

void Performance::Tell(const Moment& moment) {
    const Ref<Performer> leader = GetLeader();
    if (!leader) return;
    ActMoment told{.kind = *moment.key->moment, .hitIndex = moment.hitIndex, .hitCount = act.hitCount};
    told.strength = told.IsLastHit() ? act.strength : std::max(act.strength - leadUpWeakness, 1);
    const Transform& transform = leader->GetTransform();
    told.place =
        transform.TransformPoint(Locate(moment) + GetWayLeft() - transform.GetLocalPosition() / leader->GetUnit());
    leader->momentReached.Raise(told);
}

void Performance::End() {
    isOver = true;
    const Completion answer = std::exchange(done, {});
    const Ref<Performer> leader = GetLeader();
    const Ref<Performer> partner = roles.size() > 1 ? roles[1].performer : Ref<Performer>();
    const Act* next = IsEndless() ? nullptr : ActLibrary::Get().Find(act.then);
    if (next && next->isPaired && leader && partner && !knocksDown) {
        leader->Follow(next, partner);
    } else {
        // What follows a paired act alone is the partner's, because he is the one who is left on the mat.
        if (next && next->isPaired) next = nullptr;
        if (leader) leader->Follow(act.isPaired ? nullptr : next);
        if (partner) partner->Follow(knocksDown ? ActLibrary::Get().Find("down") : next);
    }
    answer.Done();
}
