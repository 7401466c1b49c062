#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "modes/pve/rules/LeagueDifficulties.h"

class LeagueData;
class QuestData;
class WireFields;
struct BooksRecord;

/// What a player has done in a quest that is unlocked.
struct QuestStatus {
    static constexpr int neverPlayed = -1;

    /// The best result. It is 0 for a quest that was played and never won.
    int star = neverPlayed;
    /// The wins that count against the replay limit, and the Unix time at which they stop counting.
    int played = 0;
    int64_t refreshTime = 0;
    // A fight card keeps these two from one attempt to the next.
    std::vector<float> opponentDamage = {};
    std::vector<std::string> winnerIds = {};

    void Describe(WireFields& f);
};

/// What a player has done in a league that is unlocked, at one difficulty.
struct LeagueStatus {
    std::map<std::string, QuestStatus> quests;
    /// The Unix time of the unlock or the last result.
    int64_t changedAt = 0;
    bool isComplete = false;
    /// The line-up that is locked into a fight card, and its talent.
    std::vector<std::string> characterIds;
    int totalTalent = 0;

    void Describe(WireFields& f);
};

/// So much of a whole.
struct StarProgress {
    int CurrentStars = 0;
    int TotalStars = 0;

    float GetRate() const { return TotalStars > 0 ? static_cast<float>(CurrentStars) / TotalStars : 0; }
    bool IsFull() const { return TotalStars > 0 && CurrentStars >= TotalStars; }
    StarProgress& operator+=(const StarProgress& other);
    bool operator==(const StarProgress&) const = default;
};

/// Which leagues and quests a player has unlocked and won, with the rules by which a result unlocks more. The server
/// keeps the true one; the client applies the same rules to its copy, so that the map shows a result at once.
///
/// A null quest or league and a difficulty that does not exist are locked, have no stars and change nothing.
class CampaignProgress {
public:
    /// What a result has opened.
    struct Unlocks {
        std::vector<const QuestData*> quests = {};
        /// Another league, at the same difficulty.
        const LeagueData* league = nullptr;
        /// The quest's own league, at the next difficulty.
        bool nextDifficulty = false;
        /// It was a daily league's last quest at its last difficulty.
        bool dailyLeagueCleared = false;
    };

    /// What is left of a quest's replay limit.
    struct LimitedPlays {
        int remaining = 0;
        /// The Unix time at which all plays come back; it is 0 while none is used.
        int64_t refreshTime = 0;
    };

    // These give null for what is locked.
    const LeagueStatus* FindLeague(int difficulty, const LeagueData* league) const;
    LeagueStatus* FindLeague(int difficulty, const LeagueData* league);
    const QuestStatus* FindQuest(int difficulty, const QuestData* quest) const;
    QuestStatus* FindQuest(int difficulty, const QuestData* quest);

    bool IsLeagueUnlocked(int difficulty, const LeagueData* league) const { return FindLeague(difficulty, league); }
    bool IsQuestUnlocked(int difficulty, const QuestData* quest) const { return FindQuest(difficulty, quest); }
    /// It is -1 for a quest that is locked or was never played.
    int GetQuestStarCount(int difficulty, const QuestData* quest) const;
    /// The stars won in a league, of all that it has.
    StarProgress LeagueQuestCompRate(int difficulty, const LeagueData* league) const;
    /// The quests won in a league, of all that it has.
    StarProgress LeagueQuestClearNodeRate(int difficulty, const LeagueData* league) const;
    int CountNeverPlayedQuestInLeague(int difficulty, const LeagueData* league) const;
    /// A league of the main line is never complete.
    bool IsLeagueComplete(int difficulty, const LeagueData* league) const;
    /// Only the difficulties at which it has quests count.
    bool IsLeagueCompleteAllDifficulties(const LeagueData* league) const;
    /// None for a quest that is locked or has no limit. Once the refresh time has come, all plays are back.
    std::optional<LimitedPlays> GetLimitedPlayInfo(int difficulty, const QuestData* quest) const;

    /// The league that the player has reached on the chain that begins with this quest.
    const LeagueData* FindFurthestLeague(int difficulty, std::string_view firstQuestId) const;
    /// The last quest on the league's main path that is unlocked and not won, or else its boss.
    const QuestData* FindFurthestQuest(int difficulty, const LeagueData* league) const;

    /// Unlocks the league and its first quest, and tells whether it was locked.
    bool AddUnlockedLeague(int difficulty, const LeagueData* league);
    /// Unlocks the quest and keeps the better of the two results, and changes nothing else.
    QuestStatus* UpdateQuestStarCount(int difficulty, const QuestData* quest, int star);
    /// Records a result and unlocks all that follows from it. A result of -1 only unlocks the quest, and 0 marks it as
    /// played.
    Unlocks RecordResult(int difficulty, const QuestData* quest, int star);
    /// Counts wins against the quest's replay limit. The first one starts the time until the refresh.
    void CountPlays(int difficulty, const QuestData* quest, int count);
    /// For the server, which chooses the times: what it has stored while its clock was ahead counts as of now.
    void CorrectTimes();
    /// Forgets the limited-time leagues whose progress is from an earlier window than the last that opened.
    void ClearLimitedTimeLeagueProgress();

    /// Leagues that the tables no longer have are left out.
    BooksRecord ToRecord() const;
    /// Replaces all progress. A difficulty with an unknown name is passed over.
    void ReadRecord(const BooksRecord& record);
    /// The form in which the server stores it.
    void Describe(WireFields& f);

private:
    bool IsDoneWith(int difficulty, const LeagueData& league) const;

    /// By difficulty and league id.
    std::array<std::map<std::string, LeagueStatus>, LeagueDifficulties::count> leagues;
};
