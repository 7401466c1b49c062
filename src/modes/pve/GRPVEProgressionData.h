#pragma once

#include "core/json/Json.h"
#include "modes/pve/rules/CampaignProgress.h"

struct PVEProgressRecord;

/// The client's copy of the campaign's progress, which each progress reply replaces, and the campaign's section of the
/// save: what is marked as new, and the unlocks that the map has yet to present.
class GRPVEProgressionData : public CampaignProgress {
public:
    static constexpr std::string_view saveKey = "PVEProgressionData";

    // The flags of a quest or a league.
    static constexpr std::string_view NEW_LABEL_KEY = "new";
    static constexpr std::string_view NEW_DIFFICULTY_KEY = "new_difficulty";
    /// The quest was won for the first time, and the map has not celebrated that yet.
    static constexpr std::string_view CLEAR_FIRSTTIME_KEY = "clearfirsttime";
    // The types of unlock presentations. The feature is a league's id, or for a book the book's.
    /// Its value is the number of the difficulty.
    static constexpr std::string_view UNLOCK_DIFFICULTY_KEY = "unlock_difficulty";
    static constexpr std::string_view UNLOCK_BOOK_KEY = "unlock_book";
    static constexpr std::string_view UNLOCK_LEAGUE_KEY = "unlock_league";
    static constexpr std::string_view CLEAR_DAILY_LEAGUE_KEY = "clear_daily_league";
    /// The campaign's last fight, or its last star, is won. The feature is the quest's id.
    static constexpr std::string_view CLEAR_CAMPAIGN_KEY = "clear_campaign";

    struct UnlockFeature {
        std::string feature;
        std::string value;
    };

    /// The best stars ever won in limited-time leagues.
    CampaignProgress MapNodePersistentStatus;

    // These last for the session.
    /// The quest on which the map centres.
    std::string LastActiveQuest;
    std::string LastActiveQuestMain;
    std::string WonQuestInLastPVEBattle;
    /// The map shows it once and sets it to 0.
    int EarnedFactionXP = 0;
    /// The last fight was won, so the map may ask for a rating.
    bool RatingRequestTrigger = false;

    JsonObject ToDict() const;
    void LoadFromDict(const JsonObject& section);
    void DeserializePVEProgress(const PVEProgressRecord& progress);

    /// Like `RecordResult`, and it marks what that unlocks as new and queues its presentation.
    void AddQuestToCompList(int difficulty, const QuestData* quest, int star);
    /// Records a won fight, and flags a first win. Nothing happens in a league that is not active.
    void ProcessUnlocks(int difficulty, const QuestData* quest, int star);

    void AddQuestToNewList(int difficulty, const QuestData* quest, std::string_view flag);
    void RemoveQuestFromNewList(int difficulty, const QuestData* quest, std::string_view flag);
    bool IsQuestInNewList(int difficulty, const QuestData* quest, std::string_view flag) const;
    void AddLeagueToNewList(int difficulty, const LeagueData* league, std::string_view flag);
    void RemoveLeagueFromNewList(int difficulty, const LeagueData* league, std::string_view flag);
    /// Takes the flag off every quest of the league.
    void ClearAllFlagInLeague(std::string_view flag, int difficulty, const LeagueData* league);

    void SetUnlockFeature(std::string_view type, std::string_view feature, std::string_view value = "1");
    /// The first of that type in the queue.
    std::optional<UnlockFeature> GetUnlockFeature(std::string_view type) const;
    void RemoveUnlockFeature(std::string_view type, std::string_view feature);
    /// Tells whether there was any.
    bool ClearAllUnlockFeatures(std::string_view type);
    /// Empties the queue, and saves the player if it held anything.
    void ClearAllUnlockFeatures();

private:
    /// The flags by quest line, difficulty, league and quest, and beside them the queue of presentations.
    JsonObject NewLabelStatus;
};
