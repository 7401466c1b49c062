/*
 * Switches the graphics of its object and of the children on or off by whether the compendium
 * reports a badge of its type, asking in the first frame, at each "CHECK_BADGES" and when the type
 * changes.
 */
#include "ui/framework/menus/UiBadgeImage.h"

#include "core/events/GlobalEvent.h"
#include "engine/canvas/Graphic.h"
#include "engine/scene/LiveComponents.h"
#include "engine/templates/Fields.h"
#include "ui/framework/tweens/UITweenController.h"

void UiBadgeImage::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, badgeType, badgeTween);
}
COMPONENT(UiBadgeImage);

void UiBadgeImage::OnFirstFrame() {
    GlobalEvent::AddListener("CHECK_BADGES", this, [this](const EventInfo&) { RefreshBadge(); });
    RefreshBadge();
}

void UiBadgeImage::SetBadgeType(BadgeTabType type) {
    if (std::exchange(badgeType, type) != type) RefreshBadge();
}

void UiBadgeImage::RefreshBadge() {
    const bool hasBadge = Neighbour<ICompendiumBadges>().HasBadge(badgeType);
    // Only the graphics are switched, so the object itself stays active and goes on listening.
    for (const Ref<Graphic>& part : GetObject().GetComponentsInChildren<Graphic>()) part->SetEnabled(hasBadge);
    if (hasBadge) return PlayBadgeTween();
    if (badgeTween) badgeTween->StopAndReset();
}

void UiBadgeImage::PlayBadgeTween() {
    if (badgeTween) badgeTween->Play();
}
