#include "battle/fight/scene/acts/ActPart.h"

#include "engine/figures/FigureAsset.h"

namespace {

constexpr Vec3 level{1, 0, 1};
constexpr float fullTurn = 360;
/// Radians a second.
constexpr float shakeRate = 75;
/// A striker stays at least this share of his reach away, however high or low he aims.
constexpr float leastStrikeDistance = 0.5f;
constexpr float secondsToLetGo = 0.08f;

float Ease(ActKey::Ease ease, float progress) {
    switch (ease) {
    case ActKey::Ease::In: return progress * progress;
    case ActKey::Ease::Out: return 1 - (1 - progress) * (1 - progress);
    case ActKey::Ease::Linear: return progress;
    case ActKey::Ease::Jump: return progress < 1 ? 0 : 1;
    case ActKey::Ease::Smooth: break;
    }
    return glm::smoothstep(0.0f, 1.0f, progress);
}

bool Rides(const ActKey& key) {
    return key.link && key.link->kind == ActLink::Kind::Ride;
}

bool IsGrounded(const ActKey& key) {
    return !key.air && !Rides(key);
}

/// How far `body` must move to do as the link says.
Vec3 GetWay(const ActLink& link, const ActingBody& body, const ActingBody& partner) {
    const Vec3 own = body.GetCenter(link.own);
    const Vec3 other = partner.GetCenter(link.other);
    if (link.kind != ActLink::Kind::Strike) {
        const Vec3 way = other + link.side * (body.GetRadius(link.own) + partner.GetRadius(link.other)) - own;
        return link.kind == ActLink::Kind::Ride ? way : way * level;
    }
    const Vec3 start = body.GetLimbStart(link.own);
    const float reach = glm::distance(own, start) + partner.GetRadius(link.other);
    const float rise = (other.y - start.y) / reach;
    const float distance = reach * std::sqrt(std::max(1 - rise * rise, leastStrikeDistance * leastStrikeDistance));
    return (other - GetDirection((own - start) * level) * distance - start) * level;
}

const ActGrip* FindGrip(const ActKey& key, int bone) {
    const auto found = std::ranges::find(key.grips, bone, [](const ActGrip& grip) { return grip.limb.bone; });
    return found == key.grips.end() ? nullptr : &*found;
}

}  // namespace

ActPart::ActPart(std::vector<ActKey> actKeys, Setting partSetting)
    : setting(std::move(partSetting)),
      model(setting.asset->GetModel()),
      keys(std::move(actKeys)),
      postures(keys.size()) {
    for (ActKey& key : keys) Orient(key);
    // He takes the short way round from however the last act has left him.
    Posture& start = setting.start;
    start.angles += fullTurn * glm::round((keys.front().angles - start.angles) / fullTurn);
    opening.air = start.hips.y;
    Lay(nullptr);
}

void ActPart::Orient(ActKey& key) const {
    const auto mirror = [this](BodyPlace& place, bool facesRight) {
        if (facesRight) return;
        place.bone = model.skeleton.bones[place.bone].twin;
        place.point = Mirror(place.point);
    };
    for (ActGrip& grip : key.grips) {
        mirror(grip.limb, setting.facesRight);
        if (grip.side && !setting.facesRight) grip.side = Mirror(*grip.side);
        mirror(grip.target, grip.isOwn ? setting.facesRight : setting.partnerFacesRight);
    }
    if (key.link) {
        mirror(key.link->own, setting.facesRight);
        mirror(key.link->other, setting.partnerFacesRight);
    }
    if (setting.facesRight) return;
    if (key.link) key.link->side = Mirror(key.link->side);
    key.pose = key.pose.GetMirrored(model.skeleton);
    key.spot = Mirror(key.spot);
    key.angles *= Vec3(-1, 1, -1);
    key.spins *= Vec3(-1, 1, -1);
}

bool ActPart::HasLinks() const {
    return std::ranges::any_of(keys, [](const ActKey& key) { return key.link.has_value(); });
}

void ActPart::Lay(const ActPart* partner) {
    const auto getLean = [](const Posture& posture) {
        return GetMiddleTurn({0, 0, posture.angles.x}) * (posture.pose.offset * level);
    };
    Vec3 spot = setting.start.hips - getLean(setting.start);
    for (size_t index = 0; index < keys.size(); ++index) {
        const ActKey& key = keys[index];
        if (key.anchor != ActKey::Anchor::Before)
            spot = key.anchor == ActKey::Anchor::Mark ? setting.mark : setting.middle;
        Posture& posture = postures[index] = {key.pose, key.angles, Vec3(0), setting.mark.y};
        posture.hips = (spot + key.spot + getLean(posture)) * level + Vec3(0, posture.floor + key.air.value_or(0), 0);

        ActingBody body(model, posture, cameraPlace);
        if (!key.air) body.Move({0, -body.GetClearance(), 0});
        if (key.link && partner) body.Move(GetWay(*key.link, body, partner->MakeBody(key.time)));
        posture.hips = body.GetHips();
        spot = posture.hips - getLean(posture);
    }
}

ActPart::Span ActPart::GetSpan(float time) const {
    const bool isRepeating = setting.loopLength > 0 && time > setting.loopLength;
    if (isRepeating) time = std::fmod(time, setting.loopLength);
    const size_t to =
        std::min<size_t>(std::ranges::lower_bound(keys, time, {}, &ActKey::time) - keys.begin(), keys.size() - 1);
    const size_t from = (to + keys.size() - 1) % keys.size();
    const bool isOpening = to == 0 && !isRepeating;
    const float begin = to == 0 ? 0 : keys[from].time;
    const float progress = time < keys[to].time ? (time - begin) / (keys[to].time - begin) : 1;
    return {
        isOpening ? opening : keys[from], keys[to], isOpening ? setting.start : postures[from], postures[to], progress,
        Ease(keys[to].ease, progress)};
}

ActingBody ActPart::MakeBody(float time) const {
    const Span span = GetSpan(time);
    const Posture& from = span.fromPosture;
    const Posture& to = span.toPosture;
    const Posture posture{from.pose.GetBlended(to.pose, span.share, model.skeleton),
                          glm::mix(from.angles - fullTurn * span.to.spins, to.angles, span.share),
                          glm::mix(from.hips, to.hips, span.share), to.floor};
    ActingBody body(model, posture, cameraPlace);

    const float arch = 4 * span.progress * (1 - span.progress);
    const bool staysGrounded = IsGrounded(span.from) && IsGrounded(span.to) && span.to.hop == 0;
    const float clearance = body.GetClearance();
    const float rise = staysGrounded ? -clearance : std::max(span.to.hop * arch, -clearance);
    body.Move({span.to.shake * std::sin(time * shakeRate) * std::min(3 * arch, 1.0f), rise, 0});
    return body;
}

void ActPart::Ride(float time, ActingBody& body, const ActingBody& partner) const {
    const Span span = GetSpan(time);
    if (!Rides(span.from) || !Rides(span.to) || span.to.hop != 0) return;
    body.Move(glm::mix(GetWay(*span.from.link, body, partner), GetWay(*span.to.link, body, partner), span.share));
    body.Move({0, std::max(-body.GetClearance(), 0.0f), 0});
}

void ActPart::Grip(float time, ActingBody& body, const ActingBody& partner) const {
    const Span span = GetSpan(time);
    const auto reach = [&](const BodyPlace& limb, const ActGrip* from, const ActGrip* to, float share) {
        const auto getTarget = [&](const ActGrip* grip) {
            return grip ? body.GetTouch(*grip, partner) : body.GetCenter(limb);
        };
        body.Reach(limb, glm::mix(getTarget(from), getTarget(to), share));
    };
    for (const ActGrip& grip : span.to.grips) reach(grip.limb, FindGrip(span.from, grip.limb.bone), &grip, span.share);

    // A fist does not follow the one whom it has sent flying.
    const bool hasStruck = span.from.link && span.from.link->kind == ActLink::Kind::Strike;
    const float released = hasStruck ? (span.to.time - span.from.time) * span.progress / secondsToLetGo : span.share;
    for (const ActGrip& grip : span.from.grips) {
        if (released < 1 && !FindGrip(span.to, grip.limb.bone))
            reach(grip.limb, &grip, nullptr, std::max(released, span.share));
    }
}
