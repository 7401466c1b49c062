#pragma once

class CampaignProgress;
class QuestData;

// What a player gets to without a fight. The server and the client apply the same rules to their progress.
namespace CampaignAccess {

/// Starts anew the limited-time leagues whose next window has come, and unlocks on normal every running league that no
/// quest has yet to unlock.
void OpenDueLeagues(CampaignProgress& progress);

/// A quest that is unlocked can be skipped once it has been won with all stars: in this window of its league or, by
/// `lifetime`, in an earlier one. Tickets and the replay limit are not looked at.
bool CanSkip(const QuestData& quest, const CampaignProgress& progress, const CampaignProgress& lifetime);

}  // namespace CampaignAccess
