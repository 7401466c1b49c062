#pragma once

#include <map>

#include "core/Singleton.h"
#include "core/time/DateTime.h"
#include "modes/pve/rules/LeagueDifficulties.h"

class LeagueData;

/// Watches the limited-time leagues on the server's clock, and renews the progress, the badges and the fight cards when
/// one opens or closes. It also remembers on this device when the player last saw each book, which decides what is
/// "new".
class LimitedTimeLeagueManager : public Singleton<LimitedTimeLeagueManager> {
public:
    void OnFrame() override;

    /// It is `zeroDateTime` for a book that was never seen.
    static DateTime GetLastSeenTime(const LeagueData& league);
    /// Takes the "new" mark off every league of this one's book, until the next window opens.
    static void LogLastSeenTime(const LeagueData& league);
    static bool IsNew(const LeagueData& league);
    /// The number of open books of a quest line that are new.
    static int GetUpdateValue(QuestLineEnum questLine);
    static void UpdateLTPVEStackCount();

private:
    /// When each limited-time league next opens or closes. A league that is not here has not been looked at yet.
    std::map<const LeagueData*, DateTime> nextChanges;
};
