/*
 * Walks a figure across the stage and eases its turn and size. Leave, LookTo and SetSpot only set
 * goals, which OnFrame and Walk approach frame by frame. While isWalking is set, Perform keeps the
 * clip in nextTrigger, and Walk plays it on arrival.
 */
#include "story/narrative/NarrativeActor.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "superstars/stage/CharacterLoader.h"

COMPONENT(NarrativeActor);

namespace {

constexpr float wingsX = 480;
constexpr float walkSpeed = 760;
constexpr float walkingYaw = 62;
constexpr float listeningYaw = 32;
/// The share of a turn or a change of size that is left after a second.
constexpr float easeLeft = 0.0004f;

float Approach(float from, float to, float seconds) {
    return glm::mix(to, from, std::pow(easeLeft, seconds));
}

}  // namespace

void NarrativeActor::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, figure);
}

void NarrativeActor::Enter(std::string name, bool fromLeft) {
    Name = std::move(name);
    isWalking = true;
    nextTrigger.clear();
    figure->Clear();
    figure->LoadSuperStarGroup(Name);
    figure->SetTrigger("Walk");
    // Starts him in the wings at the height of his current spot, so a spot set beforehand lets him
    // walk in level.
    GetRect().SetAnchoredPosition({fromLeft ? -wingsX : wingsX, spot.feet.y});
}

void NarrativeActor::Leave(bool toLeft) {
    // The empty name tells Walk to clear the figure once it reaches the wings; until then it stays
    // visible.
    Name.clear();
    nextTrigger.clear();
    spot.feet.x = toLeft ? -wingsX : wingsX;
}

void NarrativeActor::LookTo(float x) {
    const float distance = x - spot.feet.x;
    // The distance serves directly as the angle, up to the limit: somebody 20 to the right gives a
    // yaw of 20, somebody 300 away gives 32.
    restingYaw = std::clamp(distance, -listeningYaw, listeningYaw);
}

void NarrativeActor::Perform(std::string trigger) {
    if (!isWalking) return figure->SetTrigger(std::move(trigger));
    nextTrigger = std::move(trigger);
}

void NarrativeActor::Talk() {
    if (isWalking ? nextTrigger.empty() : !figure->IsBusy()) Perform("Narrative_Talk");
}

void NarrativeActor::OnFrame() {
    const float seconds = World::GetClock().GetFrameTime();
    Walk(seconds);
    const float scale = Approach(GetTransform().GetLocalScale().x, spot.scale, seconds);
    GetTransform().SetLocalScale(Vec3(scale));
}

void NarrativeActor::Walk(float seconds) {
    const Vec2 place = GetRect().GetAnchoredPosition();
    const Vec2 way = spot.feet - place;
    const float distance = glm::length(way);
    // The last step lands exactly on the spot instead of passing it. A distance of 0 counts as
    // arrived, so the division below never meets it.
    const bool hasArrived = distance <= walkSpeed * seconds;
    GetRect().SetAnchoredPosition(hasArrived ? spot.feet : place + way * (walkSpeed * seconds / distance));

    const float yaw = hasArrived ? restingYaw : std::copysign(walkingYaw, way.x);
    figure->SetYaw(Approach(figure->GetYaw(), yaw, seconds));
    // Only a change between walking and standing goes on from here; otherwise the clip would be
    // triggered again in each frame.
    if (hasArrived != isWalking) return;
    isWalking = !hasArrived;
    if (isWalking) return figure->SetTrigger("Walk");
    if (Name.empty()) return figure->Clear();
    figure->SetTrigger(nextTrigger.empty() ? "RosterIdle" : std::exchange(nextTrigger, {}));
}
