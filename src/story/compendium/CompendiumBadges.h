#pragma once

#include <string>
#include <vector>

// What is new in the player's book of friends. Whoever changes it raises the global event "CHECK_BADGES".
namespace CompendiumBadges {

/// The wrestlers of the player whose tiles he has not seen yet.
int CountNewFriends();
bool IsNewFriend(const std::string& posterId);
void MarkFriendsSeen(const std::vector<std::string>& posterIds);

/// The wrestlers with whom he has not played a level yet.
int CountNeverUsedFriends();
/// The quests whose open tasks he can pay for, all of them together.
int CountPayableQuests();
/// The side stories that have begun since the player last looked at them.
int CountNewSideQuests();
void MarkQuestsSeen();
int CountNewPhotos();
void MarkPhotoSeen(const std::string& photoId);

/// All friends, quests and photos are new again.
void Reset();

}  // namespace CompendiumBadges
