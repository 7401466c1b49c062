#pragma once

#include <vector>

#include "engine/scene/Component.h"

class Image;
class Label;
class PosterData;

/// A wrestler in the book of friends.
struct FriendInfo {
    const PosterData* poster = nullptr;
    bool isUnlocked = false;
    /// The player has not seen his tile yet.
    bool isNew = false;
    // Both are 0 for a wrestler whom the player has.
    int shardAmount = 0;
    int shardMax = 0;

    /// Everybody: first those whom the player has, then those of whom he holds shards. The rarest come first.
    static std::vector<FriendInfo> CollectAll();
};

/// His tile. Whoever has not been met is a shadow. A tap calls the screen's `OnClickFriend`.
class FriendsItem : public Component {
public:
    void Describe(Fields& f) override;

    void Show(const FriendInfo& newInfo);
    const FriendInfo& GetInfo() const { return info; }
    void HideBadge() { badgeGroup->SetActive(false); }

private:
    Ref<Label> friendName, shardCount;
    Ref<Image> portrait, shadow, border, shardBar;
    Ref<SceneObject> badgeGroup;

    FriendInfo info;
};
