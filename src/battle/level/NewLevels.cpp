#include "battle/board/tables/LevelData.h"
#include "mail/notifications/IReminders.h"
#include "profile/PlayerInfoScript.h"

namespace {

/// Tells a player once that there are more levels than when he last left the game.
void RemindOfNewLevels(IReminders& reminders) {
    const int count = LevelDataManager::Instance().GetLevelCount();
    const int seen = std::exchange(GRPlayerData::Current().numLevelsSeen, count);
    if (seen == count) return;
    if (seen > 0) reminders.Add(IReminders::hour, DisableNotificationType::NewLevels, "!!LOCAL_PUSH_NEW_LEVELS");
    PlayerInfoScript::SaveGR();
}
REMINDERS(RemindOfNewLevels);

}  // namespace
