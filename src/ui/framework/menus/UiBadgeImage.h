#pragma once

#include "core/Neighbour.h"
#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"

class UITweenController;

enum class BadgeTabType { Any, Quests, Friends, NeverUsedFriends, None };
ENUM_NAMES(BadgeTabType, Any, Quests, Friends, NeverUsedFriends, None);

/// The compendium, as its badges see it. It raises the global event "CHECK_BADGES" when an answer changes.
class ICompendiumBadges {
public:
    static constexpr Presence presence = Presence::Sometimes;

    virtual bool HasBadge(BadgeTabType /*type*/) const { return false; }
    /// The player has not yet played a level with this superstar.
    virtual bool HasNeverUsedFriendBadge(std::string_view /*groupId*/) const { return false; }
    virtual void RemoveNewFriendInPuzzleBadge(std::string_view /*groupId*/) {}
};

/// Shows the image beside it while a tab of the compendium has news.
class UiBadgeImage : public Component {
public:
    void Describe(Fields& f) override;
    void OnFirstFrame() override;

    BadgeTabType GetBadgeType() const { return badgeType; }
    void SetBadgeType(BadgeTabType type);
    void RefreshBadge();
    void PlayBadgeTween();

private:
    BadgeTabType badgeType = BadgeTabType::Any;
    Ref<UITweenController> badgeTween;
};
